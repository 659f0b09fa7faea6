#pragma once
// Numbers for the texts that developers read: always with three decimals.
#include <fmt/format.h>
#include <string>

namespace ZT::DebugUtils {

inline std::string Print(double value) { return fmt::format("{:.3f}", value); }
inline std::string Print(float a, float b) { return fmt::format("{:.3f}, {:.3f}", a, b); }
inline std::string Print(float a, float b, float c) { return fmt::format("{:.3f}, {:.3f}, {:.3f}", a, b, c); }

}
