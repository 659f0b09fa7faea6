/*
 * Checks at which moments a battle opens a lesson. TestLessons takes the place of the real lessons
 * and only writes down what is started, while the battle is brought step by step into the state
 * that each lesson waits for. A lesson counts as running while the list isn't empty, so the test
 * must empty it before another can be expected.
 */
#include "player/Lessons.h"
#include "app/bundles/AssetBundleManager.h"
#include "Battle.h"
#include "engine/core/Describe.h"
#include "player/PlayerData.h"
#include "player/roster/RosterHero.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include <gtest/gtest.h>

using eLesson = PlayerTutorial::eLesson;

// Each lesson runs until the test has taken it.
class TestLessons : public engine::Component, public Lessons {
public:
    std::vector<eLesson> m_started;
    bool HasLessons() const override { return true; }
    bool IsLessonRunning() const override { return !m_started.empty(); }
    void StartLesson(eLesson lesson) override { m_started.push_back(lesson); }
    void Awake() override { Provide(this); }
    static const bool g_described;
};
const bool TestLessons::g_described = engine::Describe<TestLessons>("TestLessons");

TEST(Lessons, BeginWhenTheyAreNeeded)
{
    Battle battle;
    // The services live in the battle's own world, so the battle comes first; they have to stand
    // before Start.
    engine::SceneObject& services = battle.m_world.Create("services");
    services.Add<ServerTime>();
    services.Add<ServerTransactionController>();
    services.Add<AssetBundleManager>();
    services.Add<PlayerDataRoot>();
    TestLessons& lessons = services.Add<TestLessons>();
    const auto pepper = std::make_shared<RosterHero>();
    pepper->m_defId = "pepper";
    M3PlayerTeam::Instance()->Init(M3PlayerTeam::RosterHeroes{pepper}, {});
    const MissionEnemy foe{"DocksMob1_G", 100, 100, 1000};
    battle.Start({foe, foe});
    battle.Wait(0.5);
    EXPECT_TRUE(lessons.m_started.empty()) << "nobody can cast yet";

    const auto hitBlue = [&] { battle.Game().DoGridAttack({}, eElement::Blue, 1, 0.1f, {&battle.Enemy(0)}, {}, Cell::eTileBuff::None); };
    // With a limit of 90 seconds the lesson is held back although the hero has his mana; once the
    // limit is taken away, it starts without another hit.
    battle.Game().InitTimeLimit(90, 0, -1);
    battle.Hero(0).AddMana(1);
    hitBlue();
    battle.Wait(2);
    EXPECT_TRUE(lessons.m_started.empty()) << "the clock would run on meanwhile";

    battle.Game().InitTimeLimit(-1, 0, -1); // none
    battle.Wait(0.1);
    // exchange reads the list and empties it in one go, which also ends the running lesson.
    EXPECT_EQ(std::exchange(lessons.m_started, {}), std::vector{eLesson::AimSpecial});

    battle.Hero(0).SpendMana(0);
    hitBlue();
    battle.Wait(0.5);
    EXPECT_EQ(std::exchange(lessons.m_started, {}), std::vector{eLesson::ExplainMissingHeroColour});
    hitBlue();
    battle.Wait(0.5);
    EXPECT_TRUE(lessons.m_started.empty()) << "once in a battle";
}
