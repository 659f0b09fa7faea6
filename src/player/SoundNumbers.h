#pragma once
// Pushed numbers are held between these, so that sums and products of them stay numbers.
#include <algorithm>

inline constexpr int MOST_LEVELS = 1000, LARGEST_AMOUNT = 1'000'000'000;

inline void KeepSound(int& number, int lowest, int highest) { number = std::clamp(number, lowest, highest); }
