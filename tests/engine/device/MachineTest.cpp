#include "engine/device/Machine.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace engine {

TEST(Machine, KeepsItsIdInAFile)
{
    World outer;
    const std::string folder = PlayerFolder();
    std::string first;
    {
        World world({.playerFolder = folder});
        first = Machine::Current().Id();
        EXPECT_EQ(first.size(), 32u);
    }
    {
        World world({.playerFolder = folder});
        EXPECT_EQ(Machine::Current().Id(), first);
    }
    WriteFile(folder + "/device", "damaged");
    World world({.playerFolder = folder});
    const std::string second = Machine::Current().Id();
    EXPECT_EQ(second.size(), 32u);
    EXPECT_NE(second, first);
    EXPECT_EQ(ReadFile(folder + "/device"), second);
}

TEST(Machine, SpeaksTheLanguageOfItsUser)
{
    World world;
    const struct {
        const char *all, *lang, *language, *country;
    } cases[] = {
        {"", "de_AT.UTF-8", "de", "AT"},
        {"sr_RS@latin", "de_AT", "sr", "RS"},
        {"", "eo", "eo", ""},
        {"C.UTF-8", "de_AT", "en", ""},
        {"", "", "en", ""},
    };
    unsetenv("LC_MESSAGES");
    for (const auto& one : cases) {
        setenv("LC_ALL", one.all, true);
        setenv("LANG", one.lang, true);
        EXPECT_EQ(Machine::Current().Language(), one.language) << one.lang;
        EXPECT_EQ(Machine::Current().Country(), one.country) << one.lang;
    }
}

TEST(Machine, KnowsItself)
{
    World world;
    const Machine& machine = Machine::Current();
    EXPECT_TRUE(machine.System().starts_with("Linux ")) << machine.System();
    for (const std::string& text : {machine.Name(), machine.Maker(), machine.Model(), machine.Processor()}) EXPECT_FALSE(text.empty());
    EXPECT_GE(machine.ProcessorCount(), 1);
    EXPECT_GT(machine.UsedMemory(), 1 << 20);
    EXPECT_GT(machine.FreeMemory(), 1 << 20);
    EXPECT_GT(machine.Memory(), machine.FreeMemory());
}

}
