// How the crew gets better, from the home screen and back, by the pointer alone.
#include "PlayedGame.h"
#include "player/items/EquipmentData.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "server/ServerTransactionController.h"
#include <gtest/gtest.h>

TEST(Game, MakesItsCrewBetter)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    ServerTransactionController::Instance()->ProcessClientCommand("setPlayerLevel", R"({"level":30})", nullptr); // who may turn the wheel
    ServerTransactionController::Instance()->ProcessClientCommand("setHeroEquipment", R"({"items":{"b":{"d":"boots_rare"}}})", nullptr);
    for (const char* path :
         {// One of five leaves the team
          "Crew", "Bottom/Usual/Teams", "Places/5/Hero", "Buttons/Remove", "Buttons/Done", "Buttons/Save",
          // and teaches another one.
          "Heroes/List/Tiles/0", "Facts/Buttons/level_up", "Lower/List/Tiles/3", "Go/level_up", "Before/Confirm", "Choice/Buttons/Take",
          "Sea/Facts/Next", "HeroLevelUpLayer/Bar/Back",
          // Boots for the road
          "Wears/Open", "Slots/1", "Choice/List/Tiles/0", "Buttons/Apply", "HeroCardLayer/Bar/Back", "RosterLayer/Bar/Back"})
        ASSERT_TRUE(game.Press(path)) << path << ": " << game.Where();
    EXPECT_TRUE(game.WaitFor("HomeScreen")) << game.Where();
    const RosterData& roster = *PlayerData::GetRoster();
    EXPECT_EQ(roster.GetHeroCount(), 4);
    EXPECT_TRUE(std::ranges::any_of(roster.GetHeroes(), [](const auto& hero) { return hero->GetLevel() > 0; }));
    EXPECT_TRUE(std::ranges::any_of(roster.GetHeroes(), [](const auto& hero) {
        return PlayerData::GetHeroEquipment()->GetSlots(hero->m_id) == EquipmentData::Uids{"b"};
    }));
    EXPECT_EQ(game.Errors(), 0);
}
