#pragma once
// Pushed numbers are held between these, so that sums and products of them stay numbers.
#include "foundation/serialiser/DictSerialiser.h"
#include <algorithm>

inline constexpr int MOST_LEVELS = 1000, LARGEST_AMOUNT = 1'000'000'000;

template <class T>
void SerialiseWithin(ZT::DictSerialiser& serialiser, std::string_view id, T& number, std::type_identity_t<T> lowest,
                     std::type_identity_t<T> highest)
{
    serialiser.Serialise(id, number);
    number = std::clamp(number, lowest, highest);
}
