#pragma once
// Durations in the player's language, by their largest unit and the one below: "2d 5h", or in words "2 days 5 hours".
#include <cstdint>
#include <string>
#include <string_view>

namespace ZT {

class TimeString {
public:
    // Numbers and units can stand in markup of their own, such as "<color=#FFB020>"; its end is added.
    static std::string FormatSecondsAsTime(double seconds, std::string_view numberColourMarkup = {},
                                           std::string_view postfixColourMarkup = {}, bool includeSecondary = true);
    static std::string FormatSecondsAsTimeLong(double seconds, std::string_view numberColourMarkup = {},
                                               std::string_view postfixColourMarkup = {}, bool includeSecondary = true);
    template <std::same_as<bool> B> // no text may be taken for a bool
    static std::string FormatSecondsAsTime(double seconds, B includeSecondary, std::string_view numberColourMarkup = {},
                                           std::string_view postfixColourMarkup = {})
    {
        return FormatSecondsAsTime(seconds, numberColourMarkup, postfixColourMarkup, includeSecondary);
    }
    template <std::same_as<bool> B>
    static std::string FormatSecondsAsTimeLong(double seconds, B includeSecondary, std::string_view numberColourMarkup = {},
                                               std::string_view postfixColourMarkup = {})
    {
        return FormatSecondsAsTimeLong(seconds, numberColourMarkup, postfixColourMarkup, includeSecondary);
    }

    static int64_t ExtractSeconds(std::string_view time); // "1w 2d 3h 4m 5s"
};

}
