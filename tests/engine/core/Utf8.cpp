#include "engine/core/Utf8.h"
#include <gtest/gtest.h>

namespace engine {

TEST(Utf8, RepairsWhatIsBroken)
{
    const std::pair<const char*, const char*> cases[] = {
        {"plain", "plain"},
        {"\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80", "é€😀"},
        {"a\xFFz", "a\uFFFDz"},
        {"\xC0\x80", "\uFFFD\uFFFD"},           // a needlessly long form
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"}, // half of a pair
        {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"\xE2\x82", "\uFFFD"}, // cut off
        {"\xE2\x82z", "\uFFFDz"},
    };
    for (const auto& [text, repaired] : cases) EXPECT_EQ(RepairText(text), repaired);
}

}
