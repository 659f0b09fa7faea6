#pragma once
// The writing side of the serialiser: builds a tree from fields, to be used as it is or as JSON text.
#include "foundation/serialiser/DictSerialiser.h"

namespace ZT {

class DictWriter : public DictSerialiser {
public:
    explicit DictWriter(Value root = {}); // adds to an object that is there already, or to that of a JSON text

    // Takes not only fields, but whatever is at hand: constants, results of calls, const lists, maps and records.
    using DictSerialiser::Serialise;
    template <class T>
        requires(!std::invocable<T, DictSerialiser&>)
    void Serialise(std::string_view id, const T& computed)
    {
        if constexpr (std::is_arithmetic_v<T> || std::convertible_to<const T&, std::string_view>)
            Current().Set(id, computed);
        else if constexpr (requires { typename T::element_type; }) // a std::shared_ptr
            Serialise(id, computed ? *computed : throw engine::ValueError("there is no record"));
        else
            DictSerialiser::Serialise(id, const_cast<T&>(computed)); // a writer changes nothing in it
    }

    static Value Passthrough(const Value& element) { return element; }
    std::string ToJSON() const; // of the current object
};

}
