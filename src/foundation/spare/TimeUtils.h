#pragma once
// The game's own count of time starts in 2013, so that a float can hold it.

namespace ZT {

class TimeUtils {
public:
    static constexpr double START_OF_UNIX_TIME = 0; // seconds since 1970-01-01 00:00:00 UTC, as all moments are given
    static constexpr double START_OF_ZT_TIME = 1356998400;
    static constexpr double UNIX_TO_ZT_TIME = START_OF_ZT_TIME - START_OF_UNIX_TIME;

    static double ConvertToUnixTime(double moment) { return moment - START_OF_UNIX_TIME; }
    static float ConvertUnixToZTTime(double seconds) { return float(seconds - UNIX_TO_ZT_TIME); }
    static double ConvertZTToUnixTime(double seconds) { return seconds + UNIX_TO_ZT_TIME; }
};

}
