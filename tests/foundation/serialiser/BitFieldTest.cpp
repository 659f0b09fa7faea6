/*
 * Checks that flags travel as a list of bytes, eight flags to a byte with the lowest flag in the
 * highest bit: flags 0 and 9 give [128,64]. No flags still give one zero byte.
 */
#include "foundation/serialiser/BitField.h"
#include "engine/core/Json.h"
#include <gtest/gtest.h>

namespace ZT {

TEST(BitField, TravelsAsBytes)
{
    const std::pair<std::vector<int>, const char*> cases[] = {
        {{}, "[0]"}, {{7}, "[1]"}, {{8}, "[0,128]"}, {{0, 9}, "[128,64]"}, {{0, 1, 2, 3, 4, 5, 6, 7}, "[255]"}};
    for (const auto& [flags, json] : cases) {
        BitField field, read;
        for (int flag : flags) field.Set(flag, true);
        EXPECT_EQ(engine::WriteJson(field.Write()), json);
        read.Read(engine::ReadJson(json));
        for (int i = 0; i < 20; ++i) EXPECT_EQ(read.Get(i), std::ranges::count(flags, i) == 1);
        EXPECT_EQ(engine::WriteJson(read.Write()), json);
    }
}

TEST(BitField, Edges)
{
    BitField field;
    field.Set(20, false);
    EXPECT_EQ(field.Write().Size(), 3u);
    EXPECT_FALSE(field.Get(1000));
    EXPECT_THROW(field.Get(-1), std::out_of_range);
    EXPECT_THROW(field.Set(-1, true), std::out_of_range);
    field.Read(engine::ReadJson("[2.5, \"7\"]"));
    EXPECT_EQ(engine::WriteJson(field.Write()), "[2,7]");
    // A value above 255 rejects the whole list, so the earlier bytes stay.
    EXPECT_THROW(field.Read(engine::ReadJson("[1, 256]")), engine::ValueError);
    EXPECT_EQ(engine::WriteJson(field.Write()), "[2,7]");
    field.Read(engine::ReadJson("[]"));
    // Flag 6 was set by the byte 2 before, so this shows that reading replaces.
    EXPECT_FALSE(field.Get(6));
}

}
