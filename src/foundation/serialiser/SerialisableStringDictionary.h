#pragma once
#include "foundation/serialiser/DictSerialiser.h"
#include <map>

namespace ZT {

// Free-form texts that the server adds to a record. They are only ever read.
class SerialisableStringDictionary : public DictSerialiser::SimpleSerializable {
public:
    void Serialise(DictSerialiser& serialiser) override;

    std::map<std::string, std::string> m_dictionary;
};

}
