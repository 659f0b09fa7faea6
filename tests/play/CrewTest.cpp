// How the crew gets better, from the home screen and back, by the pointer alone.
#include "battle/actors/BattleActor.h"
#include "battle/actors/BattleActorData.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"
#include "engine/picture/Picture.h"
#include "PlayedGame.h"
#include <gtest/gtest.h>

class Crew : public testing::Test {
protected:
    Crew() { engine::Picture::Instance().DrawOnlyWhenCaptured(); }
    struct Fighter {
        std::string m_id;
        int m_attack = 0, m_health = 0;
    };
    void Press(std::initializer_list<const char*> way)
    {
        for (const char* path : way) ASSERT_TRUE(m_game.Press(path)) << path << ": " << m_game.Where();
    }
    // Those who go to the first mission, by their place. The player looks at the board and turns round.
    std::vector<Fighter> GoToBattle(const std::string& picture)
    {
        Press({"Campaign", "district_0", "mission_0", "CampaignEnemiesScreen/next", "EditTeamScreen/Start", "Skip"});
        m_game.PlayUntil([] { return M3Game::Instance() && !M3Game::Instance()->PlayerActors().empty(); });
        std::vector<Fighter> team;
        for (const auto& actor : M3Game::Instance()->PlayerActors()) {
            const BattleActorData& data = *actor->GetBattleActor()->Data();
            team.push_back({data.GetDefId(), data.AttackStat(), data.HealthStat()});
        }
        m_game.Play(4);
        m_game.Save(picture);
        Press({"Quit", "OtherYes", "CampaignScreen/Bar/Back", "CampaignScreen/Bar/Back"});
        EXPECT_TRUE(m_game.WaitFor("HomeScreen")) << m_game.Where();
        return team;
    }
    PlayedGame m_game;
};

TEST_F(Crew, GetsBetterAndTheNextBattleShowsIt)
{
    ASSERT_TRUE(m_game.PlayUntil(&GameRun::IsAtHome)) << m_game.Where();
    const std::vector<Fighter> before = GoToBattle("crew-1-battle-before");
    constexpr size_t STUDENT = 1, LAST = 4;
    ASSERT_EQ(before.size(), LAST + 1);
    ASSERT_EQ(before[STUDENT].m_id, "moss");

    // Somebody new answers the phone.
    Press({"Summons", "Free", "One/Free", "Open"});
    m_game.Save("crew-2-somebody-new");
    Press({"Claim", "SummonLayer/Bar/Back", "SummonSelectLayer/Bar/Back"});
    // All who teach take the bus, until there is nothing left to learn on this floor.
    Press({"Crew", "Heroes/List/Tiles/0", "Facts/Buttons/level_up", "Lower/List/Tiles/1", "Lower/List/Tiles/2", "Lower/List/Tiles/3",
           "Lower/List/Tiles/4"});
    m_game.Save("crew-3-teachers");
    Press({"Go/level_up", "Before/Confirm", "Sea/Facts/Next"});
    Press({"Buttons/Rise", "AscendLayer/Facts/Ascend"});
    m_game.Save("crew-4-ascended");
    Press({"HeroAscendedLayer/Facts/Done", "Wears/Open", "Slots/1", "Choice/List/Tiles/0", "Buttons/Apply", "HeroCardLayer/Bar/Back"});
    // Who is new takes the last seat.
    Press({"Bottom/Usual/Teams", "Places/5/Hero", "Choose/Heroes/List/Tiles/5", "Buttons/Done", "Buttons/Save"});
    Press({"RosterLayer/Bar/Back"});

    const std::vector<Fighter> after = GoToBattle("crew-5-battle-after");
    ASSERT_EQ(after.size(), before.size());
    EXPECT_GT(after[STUDENT].m_attack, before[STUDENT].m_attack);
    EXPECT_GT(after[STUDENT].m_health, before[STUDENT].m_health);
    EXPECT_NE(after[LAST].m_id, before[LAST].m_id) << "there is somebody new in the last seat";
    EXPECT_EQ(m_game.Errors(), 0);
}
