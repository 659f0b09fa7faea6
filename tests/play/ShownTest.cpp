// Only what changes on the screen is drawn. After any number of such frames it must look as if all of it had been drawn anew.
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "engine/ui/pointer/Pointer.h"
#include "PlayedGame.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

using engine::Picture, engine::Pixels;

// How many pixels differ by more than a rounding. Both pictures are kept when there are any.
static int Differences(const std::string& name)
{
    constexpr int ROUNDING = 8; // of pictures that are drawn larger: a part begins elsewhere than the whole
    const Pixels shown = Picture::Instance().LastFrame(), whole = Picture::Instance().Capture();
    const auto differs = [](engine::Color32 a, engine::Color32 b) {
        return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}) > ROUNDING;
    };
    int count = 0;
    for (size_t i = 0; i < whole.m_colors.size(); ++i) count += differs(shown.m_colors[i], whole.m_colors[i]);
    if (count)
        engine::MakeFolder("build/pictures"), shown.Save("build/pictures/" + name + "_shown.png"),
            whole.Save("build/pictures/" + name + "_whole.png");
    return count;
}

TEST(Shown, IsAsIfDrawnAnew)
{
    PlayedGame game;
    const auto look = [&](const std::string& name) {
        for (int round = 0; round < 2; ++round) {
            for (int frame = 0; frame < 7 + round * 5; ++frame) game.Step(1 / 30.);
            EXPECT_EQ(Differences(fmt::format("{}_{}", name, round)), 0) << name << ' ' << round;
        }
    };
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    look("home");
    engine::Pointer().Drag({300, 500}, {200, 420});
    look("dragged");
    for (const char* button : {"Shop", "ShopScreen/Bar/Back", "Crew", "Heroes/List/Tiles/0", "HeroCardLayer/Bar/Back",
                               "RosterLayer/Bar/Back", "More", "Settings", "SettingsScreen/Back", "Campaign", "district_0", "mission_0",
                               "CampaignEnemiesScreen/next", "EditTeamScreen/Start", "Skip", "Quit"}) {
        ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
        std::string name = button;
        std::ranges::replace(name, '/', '_');
        look(name);
    }
}
