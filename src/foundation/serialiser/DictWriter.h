#pragma once
// The writing side of the serialiser: builds a tree from fields, to be used as it is or as JSON text.
#include "foundation/serialiser/DictSerialiser.h"

namespace ZT {

class DictWriter : public DictSerialiser {
public:
    explicit DictWriter(Value root = {}); // adds to an object that is there already
    explicit DictWriter(const std::string& json);
    explicit DictWriter(const char* json) : DictWriter(std::string(json)) {}

    using DictSerialiser::Serialise;
    template <class T>
        requires std::is_arithmetic_v<T> || std::convertible_to<const T&, std::string_view>
    void Serialise(std::string_view id, const T& computed)
    {
        Current().Set(id, computed);
    }

    static Value Passthrough(const Value& element) { return element; }
    std::string ToJSON() const; // of the current object
};

}
