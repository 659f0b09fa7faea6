#include "foundation/serialiser/SerialisableStringDictionary.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"

namespace ZT {

void SerialisableStringDictionary::Serialise(DictSerialiser& serialiser)
{
    if (serialiser.IsWriting()) {
        Assert::Test(false, "SerialisableStringDictionary should not be used to serialise runtime data");
        Debug::LogError("Writing SerialisableStringDictionary when not in the editor");
        return;
    }
    m_dictionary.clear();
    const Value object = serialiser.GetHashtable();
    for (const auto& [key, value] : object.Entries()) m_dictionary[std::string(key)] = DictSerialiser::ConvertType<std::string>(value);
}

}
