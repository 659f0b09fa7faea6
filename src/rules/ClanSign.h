#pragma once
// What fits on the sign over a clan's door.

namespace ClanSign {

inline constexpr int LONGEST_NAME = 24, LONGEST_MOTTO = 65; // letters
inline constexpr int MOST_TROPHIES = 4000;                  // that it can ask for

}
