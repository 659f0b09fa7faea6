// The campaign by pointer, against the game's own server.
#include "gamedata/missions/MissionParams.h"
#include "PlayedGame.h"
#include "player/Mailbox.h"
#include "player/PlayerProgress.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "requests/MissionRequests.h"
#include "server/GenericServerTransactionLogic.h"
#include <gtest/gtest.h>

using engine::Value;

// Wins without fighting: it submits the start and then the result that a level would have sent. It
// then plays until things are quiet, so that one mission is settled before the next is started.
static void Win(GameRun& game, const CampaignMissionDefinition& mission)
{
    std::make_shared<StartLevelLogic>(mission.m_id)->Submit();
    const Value result = Value::NewObject({{"mission_name", mission.m_id},
                                           {"won", true},
                                           {"enemies_killed", 9},
                                           {"heroes_alive", 5},
                                           {"heroes_used", Value::NewList({"pepper", "moss", "nan", "luna", "bea"})},
                                           {"items", Value::NewObject()}});
    std::make_shared<GenericServerTransactionLogic>("completeLevel", result)->Submit();
    game.PlayUntil(&PlayedGame::IsQuiet);
}

TEST(Campaign, PaysOutWhatWasWonInADistrict)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    // Taken before the missions are won, so the prize at the end shows up as exactly one car more.
    const int cars = PlayerData::GetRoster()->GetCarCount();
    for (const auto& mission : MissionParams::Instance()->m_missions)
        if (mission->m_districtIndex == 0) Win(game, *mission);
    // The district has missions 0 to 4, so the next one is 5. The rest makes no sense unless this
    // holds, hence the ASSERT.
    ASSERT_EQ(PlayerData::GetNextCampaignLevel(), 5);

    ASSERT_TRUE(game.Press("Campaign")) << game.Where();
    ASSERT_TRUE(game.WaitFor("CampaignScreen")) << game.Where();
    ASSERT_TRUE(game.Press("district_0")) << game.Where();
    // Both prizes lead through the same rewards screen and back to the campaign, so the second can
    // be pressed where the first was.
    for (const char* prize : {"Chest", "mission_4/Prize"}) {
        ASSERT_TRUE(game.Press(prize)) << game.Where();
        ASSERT_TRUE(game.WaitFor("CampaignRewardsScreen")) << prize << ": " << game.Where();
        ASSERT_TRUE(game.Press("Collect")) << game.Where();
        ASSERT_TRUE(game.WaitFor("CampaignScreen")) << prize << ": " << game.Where();
    }
    EXPECT_EQ(PlayerData::GetProgress()->GetStarChestLevel(0), 1);
    EXPECT_EQ(PlayerData::GetRoster()->GetCarCount(), cars + 1);
    // Lets the outstanding requests finish, so the mailbox is looked at after the server has had
    // its say.
    game.PlayUntil(&PlayedGame::IsQuiet);
    EXPECT_FALSE(PlayerData::GetMailbox()->HasMail("Docks_5"));
    EXPECT_EQ(game.Errors(), 0);
}
