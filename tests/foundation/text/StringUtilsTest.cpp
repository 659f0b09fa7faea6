#include "foundation/text/StringUtils.h"
#include "engine/core/World.h"
#include "foundation/spare/TimeUtils.h"
#include "foundation/text/CultureInfo.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringExtensions.h"
#include "foundation/text/TimeString.h"
#include <gtest/gtest.h>

namespace ZT {

class Texts : public testing::Test {
public:
    Texts()
    {
        Localization::Set("en",
                          "TEXT_Time_Postfix_Days=d\nTEXT_Time_Postfix_Hours=h\nTEXT_Time_Postfix_Minutes=m\nTEXT_Time_Postfix_Seconds=s\n"
                          "TEXT_Time_Day=day\nTEXT_Time_Days=days\nTEXT_Time_Hour=hour\nTEXT_Time_Hours=hours\nTEXT_Time_Minute=minute\n"
                          "TEXT_Time_Minutes=minutes\nTEXT_Time_Second=second\nTEXT_Time_Seconds=seconds\n"
                          "TEXT_NiceNumberSeperator=,\nTEXT_NiceNumberDecimalPlace=.\n",
                          false);
    }
    engine::World m_world;
};

TEST_F(Texts, Durations)
{
    const struct {
        double seconds;
        bool includeSecondary;
        std::string brief, words;
    } cases[] = {
        {0, true, "0s", "0 second"},
        {1, true, "1s", "1 second"},
        {45.9, true, "45s", "45 seconds"},
        {60, true, "1m", "1 minute"},
        {120, true, "2m", "2 minutes"},
        {250, true, "4m 10s", "4 minutes 10 seconds"},
        {3600, true, "1h", "1 hour"},
        {3661, false, "1h", "1 hour"},
        {86399, true, "23h 59m", "23 hours 59 minutes"},
        {90061, true, "1d 1h", "1 day 1 hour"},
        {86459, true, "1d", "1 day"},
        {-3661, true, "-1s", "-1 seconds"},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(TimeString::FormatSecondsAsTime(one.seconds, one.includeSecondary), one.brief);
        EXPECT_EQ(TimeString::FormatSecondsAsTimeLong(one.seconds, one.includeSecondary), one.words);
    }
    EXPECT_EQ(TimeString::FormatSecondsAsTime(3661, "<b>", "<i>"), "<b>1</color><i>h</color> <b>1</color><i>m</color>");
    EXPECT_EQ(TimeString::FormatSecondsAsTime(3661, "<b>", "", false), "<b>1</color>h");

    const std::pair<std::string_view, int64_t> texts[] = {{"1d 2h", 93600}, {"90", 90}, {"1x5", 5},          {"1W 2d3H 4m 5s", 788645},
                                                          {"h", 0},         {"", 0},    {"99999999999s1", 1}};
    for (const auto& [text, seconds] : texts) EXPECT_EQ(TimeString::ExtractSeconds(text), seconds) << text;
}

TEST_F(Texts, Numbers)
{
    enum eForm { Plain, Metric, Forced };
    const std::tuple<int64_t, eForm, std::string> cases[] = {
        {0, Forced, "0"},
        {999, Plain, "999"},
        {-1234567, Plain, "-1,234,567"},
        {-100000, Metric, "-100,000"},
        {1500, Metric, "1.5K"},
        {1250, Metric, "1,250"},
        {10000, Metric, "10K"},
        {123400, Metric, "123.4K"},
        {2250000, Metric, "2.25M"},
        {2255500, Metric, "2,255,500"},
        {1230000000, Metric, "1.23B"},
        {1234000000, Metric, "1,234,000,000"},
        {999, Forced, "999"},
        {1500, Forced, "1.5K"},
        {1050, Forced, "1K"},
        {999999, Forced, "999.9K"},
        {1000000, Forced, "1M"},
        {-1500, Forced, "-1.5K"},
    };
    for (const auto& [number, form, text] : cases) EXPECT_EQ(StringUtils::GetNiceNumber(number, form != Plain, form == Forced), text);

    const std::pair<int, std::string> suffixes[] = {{1, "st"},   {21, "st"}, {101, "st"}, {11, "th"}, {12, "th"}, {13, "th"},
                                                    {111, "th"}, {0, "th"},  {22, "nd"},  {33, "rd"}, {4, "th"},  {-1, "th"}};
    for (const auto& [number, suffix] : suffixes) EXPECT_EQ(StringUtils::GetSuffixForNumber(number), suffix) << number;
}

TEST_F(Texts, Moments)
{
    EXPECT_EQ(StringUtils::GetNiceTime(3725.9, "-"), "01:02:05");
    EXPECT_EQ(StringUtils::GetNiceTime(360000, "-"), "100:00:00");
    EXPECT_EQ(StringUtils::GetNiceTime(-1, "-"), "-");
    EXPECT_EQ(StringUtils::GetNiceTimeHoursMinutes(0, "--"), "--");
    EXPECT_EQ(StringUtils::GetNiceTimeHoursMinutes(3725, "--"), "01:02");
    setenv("TZ", "UTC", true);
    EXPECT_EQ(CultureInfo("de-DE").ShortDateAndTime(1356998400 + 3723), "01.01.13 01:02");
    EXPECT_EQ(CultureInfo("en-US").ShortDateAndTime(1356998400 + 3723), "1/1/13 1:02 AM");
    EXPECT_EQ(TimeUtils::ConvertZTToUnixTime(TimeUtils::ConvertUnixToZTTime(1356998401)), 1356998401);
}

TEST_F(Texts, Prices)
{
    const std::tuple<std::string, std::string, std::optional<double>> cases[] = {
        {"de_DE.UTF-8", "1.234,56 €", 1234.56}, {"en_US.UTF-8", "$1,234.56", 1234.56}, {"en_US.UTF-8", "US$ 0.99-", -0.99},
        {"en_US.UTF-8", "1.234,56", 1.234},     {"en_US.UTF-8", "free", std::nullopt}, {"en_US.UTF-8", "", std::nullopt},
    };
    unsetenv("LC_MESSAGES");
    for (const auto& [language, text, expected] : cases) {
        setenv("LC_ALL", language.c_str(), true);
        double value = 1;
        EXPECT_EQ(StringUtils::TryGetCurrencyValue(text, value), expected.has_value()) << text;
        EXPECT_EQ(value, expected.value_or(0)) << text;
    }
}

TEST_F(Texts, Names)
{
    const std::pair<std::string, bool> addresses[] = {{" a@b.c ", true}, {"a@b", false},     {"@b.c", false}, {"a@.c", false},
                                                      {"a@b.", false},   {"a b@c.d", false}, {"", false}};
    for (const auto& [address, isValid] : addresses) EXPECT_EQ(StringUtils::IsValidEmail(address), isValid) << address;

    const std::pair<std::string, std::string> names[] = {{"plain", "plain"},     {R"(Zo\u00eb)", "Zoë"}, {R"(Zo\\\\u00eb)", "Zoë"},
                                                         {R"(bad\)", R"(bad\)"}, {R"(a\qb)", R"(a\qb)"}, {R"(\u0041"}b)", R"(\u0041"}b)"}};
    for (const auto& [name, repaired] : names) EXPECT_EQ(StringUtils::FixBadJsonEncodedName(name), repaired) << name;

    EXPECT_EQ(StringUtils::Md5Sum("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(StringUtils::ToHexString(std::array<uint8_t, 2>{0x0A, 0xFF}, false), "0AFF");
    EXPECT_EQ(StringExtensions::Truncate("aé🚗b", 4), "aé🚗");
    EXPECT_EQ(StringExtensions::Truncate("aé🚗b", 3), "aé");
    EXPECT_EQ(StringExtensions::StripEmojis("aé🚗b"), "aéb");
}

TEST(StringUtils, LetsPlayersTypeWhatIsAllowed)
{
    const std::string fourteen(14, 'a');
    const struct {
        char32_t letter;
        bool name, message, anything;
    } cases[] = {
        {U'a', true, true, true},        {U'é', true, true, true},
        {U'_', true, true, true},        {U' ', true, true, true},
        {U'-', true, true, true},        {U'.', false, true, true},
        {U'@', false, true, false},      {U'~', false, true, false},
        {U'€', false, true, false},      {U'¿', false, true, false},
        {U'À', true, true, true},        {U'車', true, true, true},
        {U'\uFDD0', false, false, true}, {U'\U0001F697', false, false, true},
    };
    for (const auto& one : cases) {
        const auto allowed = [&](bool isAllowed) { return isAllowed ? one.letter : 0; };
        EXPECT_EQ(StringUtils::ValidateAccountCreationNameAndPassword(fourteen, 0, one.letter), allowed(one.name)) << uint32_t(one.letter);
        EXPECT_EQ(StringUtils::ValidateAccountCreationNameAndPassword(fourteen + "a", 0, one.letter), 0u);
        EXPECT_EQ(StringUtils::ValidateChatMessage("", 0, one.letter), allowed(one.message)) << uint32_t(one.letter);
        EXPECT_EQ(StringUtils::ValidateTextInput("", 0, one.letter, 65, true, true), allowed(one.anything)) << uint32_t(one.letter);
    }
}

}
