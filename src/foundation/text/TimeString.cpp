#include "foundation/text/TimeString.h"
#include "engine/core/TextNumbers.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include <fmt/format.h>
#include <limits>

namespace ZT {

static constexpr int64_t MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR, WEEK = 7 * DAY;
static constexpr double LONGEST = 1e15;

namespace {

struct Part {
    int64_t m_number;
    std::string_view m_unit; // "Day"
};

class Duration {
public:
    explicit Duration(double seconds)
    {
        const int64_t whole = seconds == seconds ? int64_t(std::clamp(seconds, -LONGEST, LONGEST)) : 0;
        m_parts = {{{whole / DAY, "Day"}, {whole % DAY / HOUR, "Hour"}, {whole % HOUR / MINUTE, "Minute"}, {whole % MINUTE, "Second"}}};
    }
    // The largest part above 0 and, when wanted and above 0, the next; seconds when there is nothing larger.
    template <class F> std::string Write(bool includeSecondary, F write) const
    {
        size_t first = 0;
        while (first < 3 && m_parts[first].m_number <= 0) ++first;
        std::string text = write(m_parts[first]);
        if (includeSecondary && first < 3 && m_parts[first + 1].m_number > 0) text += " " + write(m_parts[first + 1]);
        return text;
    }

private:
    std::array<Part, 4> m_parts;
};

std::string InMarkup(const std::string& text, std::string_view markup)
{
    return markup.empty() ? text : fmt::format("{}{}</color>", markup, text);
}

}

std::string TimeString::FormatSecondsAsTime(double seconds, std::string_view numberColourMarkup, std::string_view postfixColourMarkup,
                                            bool includeSecondary)
{
    return Duration(seconds).Write(includeSecondary, [&](const Part& part) {
        return InMarkup(std::to_string(part.m_number), numberColourMarkup) +
               InMarkup(Localization::Get(fmt::format("TEXT_Time_Postfix_{}s", part.m_unit)), postfixColourMarkup);
    });
}

std::string TimeString::FormatSecondsAsTimeLong(double seconds, std::string_view numberColourMarkup, std::string_view postfixColourMarkup,
                                                bool includeSecondary)
{
    return Duration(seconds).Write(includeSecondary, [&](const Part& part) {
        const bool isSingular = part.m_number == 0 || part.m_number == 1;
        return InMarkup(std::to_string(part.m_number), numberColourMarkup) + " " +
               InMarkup(Localization::Get(fmt::format("TEXT_Time_{}{}", part.m_unit, isSingular ? "" : "s")), postfixColourMarkup);
    });
}

int64_t TimeString::ExtractSeconds(std::string_view time)
{
    int64_t seconds = 0;
    std::string digits;
    const auto add = [&](int64_t unit) {
        const int64_t count = engine::ParseInteger(digits).value_or(0);
        if (count <= std::numeric_limits<int32_t>::max()) seconds += count * unit;
    };
    for (const char letter : time) {
        if (letter >= '0' && letter <= '9') digits += letter;
        const char upper = char(letter & ~0x20);
        if (upper < 'A' || upper > 'Z') continue;
        const size_t unit = std::string_view("WDHMS").find(upper);
        if (unit == std::string_view::npos)
            Debug::LogError(fmt::format("Unknown time letter {}", upper));
        else
            add(std::array{WEEK, DAY, HOUR, MINUTE, int64_t(1)}[unit]);
        digits.clear();
    }
    add(1);
    return seconds;
}

}
