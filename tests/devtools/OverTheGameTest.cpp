// The developers' tools over the whole game.
#include "../play/PlayedGame.h"
#include "devtools/DevTools.h"
#include "devtools/diagnostics/LicensedCarTracker.h"
#include "devtools/diagnostics/QuestDebugPanel.h"
#include "devtools/panel/DebugPanelView.h"
#include "devtools/platform/LogAnalyticsEvent.h"
#include "devtools/platform/MainMenu.h"
#include "devtools/simulation/MissionLayoutTest.h"
#include "devtools/simulation/TestBattle.h"
#include "devtools/simulation/WatchedHeroTest.h"
#include "devtools/simulation/WatchedTitanTest.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "engine/storage/JsonFile.h"
#include "engine/ui/pointer/Pointer.h"
#include "foundation/debug/UiDebugConfig.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/goals/PlayerEvents.h"
#include "player/roster/RosterData.h"
#include "server/ServerTime.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

// Counts the quests that may still expire at the present server time. A bool is added for each, so
// the sum is their number.
static int OpenQuests()
{
    int open = 0;
    for (const auto& quest : PlayerData::GetEvents()->GetQuests())
        open += QuestDebugPanel::MayExpire(*quest, ServerTime::GetCurrentTimeInSeconds());
    return open;
}

TEST(DevToolsOverTheGame, HideTheHomeScreen)
{
    PlayedGame game;
    DevTools::AddTo(game.GetWorld());
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    game.Save("developers-button");
    engine::Pointer::PressKey(DebugPanelView::KEY);
    game.Play(0.5);
    // The click below goes by position, so the test stops here if another section has taken this
    // place. Index 3 lies at 960 - 0.75 * (101 + 3 * 38) = 798.75.
    ASSERT_STREQ(DebugPanel::Instance()->Sections()[3].sName.c_str(), "UI Hacks");
    engine::Pointer().Click(engine::Vector2{40, 799});
    game.Play(0.5);
    game.Save("developers-sections");
    // Lies inside the section just opened, so it only hits the switch once that click has been
    // dealt with.
    engine::Pointer().Click(engine::Vector2{40, 599});
    game.Play(0.2);
    EXPECT_TRUE(UiDebugConfig::Instance().DisableHomeScreen);
    // The panel is closed before the picture is taken, so that it shows the home screen's place
    // uncovered.
    engine::Pointer::PressKey(DebugPanelView::KEY);
    game.Play(0.5);
    game.Save("developers-hidden");
    EXPECT_EQ(game.Errors(), 0);
}

TEST(DevToolsOverTheGame, BeginAndEndQuests)
{
    PlayedGame game;
    DevTools::AddTo(game.GetWorld());
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    // Guards the click again: index 4 gives 960 - 0.75 * (101 + 4 * 38) = 770.25.
    ASSERT_STREQ(DebugPanel::Instance()->Sections()[4].sName.c_str(), "Quests");
    engine::Pointer::PressKey(DebugPanelView::KEY);
    game.Play(0.5);
    engine::Pointer().Click(engine::Vector2{40, 770});
    game.Play(0.5);
    game.Save("developers-quests");
    // Counted before the click, since the test can only tell by the difference that a quest has
    // ended.
    const int before = OpenQuests();
    ASSERT_GT(before, 0);
    engine::Pointer().Click(engine::Vector2{40, 713}); // the first that is open
    ASSERT_TRUE(game.PlayUntil([&] { return OpenQuests() < before; }, 5));
    // Nothing here closes the panel: acting on a quest has to do it.
    EXPECT_FALSE(DebugPanelView::IsVisible());
    EXPECT_EQ(game.Errors(), 0);
}

TEST(DevToolsOverTheGame, NoteWhoDroveInABattle)
{
    PlayedGame game({}, engine::ePicture::None);
    DevTools::AddTo(game.GetWorld());
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const RosterData& roster = *PlayerData::GetRoster();
    const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
    MissionController& mission = *MissionController::Instance();
    // The mission comes first, then its team, and only then the flow event that starts it, so that
    // both are in place when the battle is built.
    mission.InitMission(MissionParams::Instance()->m_missions.front()->m_id, 0);
    mission.InitMissionTeam(team, roster.GetTeamHeroes(team), roster.GetTeamCars(team), {});
    ZT::SendFlowEvent("ON_START_MISSION");
    ASSERT_TRUE(game.Press("Skip")) << game.Where();
    ASSERT_TRUE(game.PlayUntil([] { return ZT::FEScreenManager::Instance()->IsScreenOnStack("Match3GridScreen"); }, 10)) << game.Where();
    const auto& stages = LicensedCarTracker::Instance()->Stages();
    ASSERT_FALSE(stages.empty());
    EXPECT_EQ(stages.back().m_name, "Wave 0");
    // The tracker lists a name once, so this asks for at least three different cars.
    EXPECT_GT(stages.back().m_carsUsed.size(), 2u);
    EXPECT_EQ(game.Errors(), 0);
}

TEST(DevToolsOverTheGame, TryThePlatformsServices)
{
    using namespace OrvanePlatform::Testing;
    PlayedGame game;
    DevTools::AddTo(game.GetWorld());
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    MainMenu& menu = *game.GetWorld().Find<MainMenu>();
    // The loop below runs over the items, so without this check a menu that has lost some would
    // still pass.
    ASSERT_EQ(menu.Items().size(), 11u);
    engine::Pointer::PressKey(DebugPanelView::KEY);
    game.Play(0.5);
    // The title at index 8: 960 - 0.75 * (101 + 8 * 38) = 656.25.
    engine::Pointer().Click(engine::Vector2{40, 656});
    for (size_t i = 0; i < menu.Items().size(); ++i) {
        menu.OnMenuButtonClicked(i);
        game.Play(0.2);
        // One screen is registered after every click, so opening an item must also take away the
        // one before.
        ASSERT_EQ(TestAppScreen::RegisteredScreens().size(), 1u);
        EXPECT_EQ(TestAppScreen::RegisteredScreens()[0].Get(), menu.Items()[i].Get());
        game.Save("developers-platform-" + std::to_string(i));
    }
    // The texts are read in pairs of name and value. The "b" at the end has no value and is left
    // out.
    EXPECT_EQ(ToParameters({"a", "1", "b"}), (OrvaneAnalytics::Texts{{"a", "1"}}));
    EXPECT_EQ(game.Errors(), 0);
}

TEST(DevToolsOverTheGame, PlayBattlesAtOnce)
{
    PlayedGame game({}, engine::ePicture::None);
    DevTools::AddTo(game.GetWorld());
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    // The simulation counts into this variable through a reference, so it has to outlive the test
    // that is handed over below.
    std::atomic<int> played = 0;
    auto test = std::make_unique<HeroTest>(played);
    test->m_testType = HeroTest::eTestType::SINGLE_HERO;
    test->m_testHeroId = "pepper";
    test->m_numCombinations = 1;
    WatchedHeroTest& watched = *game.GetWorld().Find<WatchedHeroTest>();
    // The settings are made before this line, because the test is moved away and the pointer is
    // empty afterwards.
    watched.Begin(std::move(test), "build/simulations-of-tests/watched");
    EXPECT_TRUE(game.PlayUntil([&] { return !watched.IsRunning(); }, 300)) << game.Where();
    EXPECT_TRUE(engine::ReadFile(watched.Result()).starts_with("ID, DAMAGE, TESTS, AVERAGE\npepper, ")) << watched.Result();

    // The watched battle has to give way to the campaign before the raid can be started from
    // there.
    ASSERT_TRUE(game.WaitFor("CampaignScreen")) << game.Where();
    const TestBattle& battle = *game.GetWorld().Find<TestBattle>();
    battle.PlayRaid();
    EXPECT_TRUE(game.PlayUntil([] { return ZT::FEScreenManager::Instance()->IsScreenOnStack("Match3GridScreen"); }, 20)) << game.Where();
    EXPECT_EQ(game.Errors(), 0);
}

TEST(DevToolsOverTheGame, WatchATitanAndLayouts)
{
    PlayedGame game({}, engine::ePicture::None);
    DevTools::AddTo(game.GetWorld());
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const std::string folder = "build/simulations-of-tests/watched";
    std::atomic<int> played = 0;
    auto test = std::make_unique<TitanTest>(played);
    // One titan, one team and one repeat keep the watched run short.
    test->m_titanIds = {"towlord"};
    test->m_teamIndices = {0};
    test->m_numRepeats = 1;
    WatchedTitanTest& titans = *game.GetWorld().Find<WatchedTitanTest>();
    titans.Begin(std::move(test), folder);
    EXPECT_TRUE(game.PlayUntil([&] { return !titans.IsRunning(); }, 300)) << game.Where();
    // The line break in front makes sure that the match begins a row and isn't found in the middle
    // of one.
    EXPECT_NE(engine::ReadFile(titans.Result()).find("\ntowlord, 0, "), std::string::npos) << titans.Result();

    // The second tool begins only after the game has come home from the first.
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    MissionLayoutTest& layouts = *game.GetWorld().Find<MissionLayoutTest>();
    layouts.m_folder = folder + "/layouts";
    // Limits the pictures to a single scene, which keeps the run within its time.
    layouts.m_includeOnlyScenes = {"Plaza_Car_Night"};
    layouts.Begin();
    EXPECT_TRUE(game.PlayUntil([&] { return !layouts.IsRunning(); }, 300)) << game.Where();
    EXPECT_FALSE(engine::ListFiles(layouts.m_folder, "*.png").empty());
    EXPECT_EQ(game.Errors(), 0);
}

TEST(DevToolsOverTheGame, LeaveWatchedBattles)
{
    PlayedGame game({}, engine::ePicture::None);
    DevTools::AddTo(game.GetWorld());
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    std::atomic<int> played = 0;
    WatchedTitanTest& titans = *game.GetWorld().Find<WatchedTitanTest>();
    auto unknown = std::make_unique<TitanTest>(played);
    unknown->m_titanIds = {"nobody"};
    // The unknown titan is refused before anything starts, so the same tool can be used again
    // right below.
    EXPECT_THROW(titans.Begin(std::move(unknown), ""), std::invalid_argument);
    EXPECT_FALSE(titans.IsRunning());

    titans.Begin(std::make_unique<TitanTest>(played), "build/simulations-of-tests/left");
    // Waits for a turn to be played, so that the battle is left in its middle and not while it
    // loads.
    ASSERT_TRUE(game.PlayUntil([] { return M3Game::Instance() && M3Game::Instance()->TotalTurns() > 0; }, 60)) << game.Where();
    // Set before the mission is quit, so that it already holds when the end of the battle is dealt
    // with.
    titans.m_forceFinish = true;
    M3Game::Instance()->QuitMission(true);
    EXPECT_TRUE(game.PlayUntil([&] { return !titans.IsRunning(); }, 60)) << game.Where();
    // Two line breaks are the headings and the empty line that ends a table, with no row between
    // them.
    EXPECT_EQ(std::ranges::count(engine::ReadFile(titans.Result()), '\n'), 2) << "nothing was played to its end";
    // Leaving a watched battle must also give the clock its usual speed back.
    EXPECT_EQ(game.GetWorld().GetClock().TimeScale(), 1);
    EXPECT_EQ(game.Errors(), 0);
}

// A newcomer, whom the lessons would lead elsewhere.
TEST(DevToolsOverTheGame, BeginWithABattle)
{
    PlayedGame game({}, engine::ePicture::None, 540, 960, GameRun::ePlayer::Newcomer);
    // Mission, wave and crew, split by colons. Waves are counted from 1 here and stages from 0, so
    // wave 2 is stage index 1 below.
    DevTools::AddTo(game.GetWorld(), "Docks_1:2:Epic");
    ASSERT_TRUE(game.PlayUntil(&DevTools::IsInBattle)) << game.Where();
    EXPECT_EQ(MissionController::Instance()->GetCurrentStageIndex(), 1);
    EXPECT_EQ(M3PlayerTeam::Instance()->Heroes[0]->Hero->GetDefinition()->m_rarity, eRarity::Epic);
    EXPECT_EQ(game.Errors(), 0);
}

TEST(DevToolsOverTheGame, TellWhichBattlesThereAre)
{
    PlayedGame game({}, engine::ePicture::None);
    const std::pair<const char*, const char*> cases[] = {
        {"Docks:2", "mission/missions has no row \"Docks\". It has Docks_1, "},
        {"Docks_1:x", "Docks_1 has no wave \"x\". It has 1 to "},
        {"Docks_1:2:Epc", "no crew \"Epc\". There are Common, "},
        {"raid:Docks", "mission/locales has no row \"Docks\". It has Docks_Car_Day, "},
        {"hero_test:peper:5", "hero/heroes has no row \"peper\". It has "},
        {"titan_test:lord", "mission/titans has no row \"lord\". It has towlord, "},
    };
    // Each text has one mistake and must be refused with a message that names it and lists what
    // there is. Only the beginning of the list is compared, so longer tables don't break the test.
    for (const auto& [battle, told] : cases) {
        try {
            DevTools::AddTo(game.GetWorld(), battle);
            // Reached only if AddTo has thrown nothing.
            ADD_FAILURE() << battle;
        } catch (const std::invalid_argument& fault) {
            EXPECT_NE(std::string_view(fault.what()).find(told), std::string_view::npos) << fault.what();
        }
    }
}

// The player has a gift to collect, which shows first.
TEST(DevToolsOverTheGame, BeginWithAHarmlessTitan)
{
    // Owns the folder in which the player is kept, so that a second game finds the same account.
    const KeptPlayer kept;
    {
        // The first game only creates the account. The block ends it before the file is changed,
        // so the two don't work on the file at once.
        PlayedGame before(kept.m_folder, engine::ePicture::None);
        ASSERT_TRUE(before.PlayUntil(&GameRun::IsAtHome)) << before.Where();
    }
    const std::string file = kept.m_folder + "/server/account-1.json";
    const engine::Value account = engine::ReadJsonFile(file);
    account.Set("campaign", 12);
    engine::WriteFile(file, engine::WriteJson(account));
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    DevTools::AddTo(game.GetWorld(), "titan_test:towlord:1:harmless");
    const WatchedTitanTest& titans = *game.GetWorld().Find<WatchedTitanTest>();
    // Reads the titan's attack anew at each call, because the test compares it during the battle
    // and after it. The row is used unchecked, so the titan must exist.
    const auto attack = [] {
        return FindRow(MissionParams::Instance()->m_titanDefinitions, &TitanDefinition::m_id, std::string("towlord"))
            ->m_stages[0]
            .m_enemies[0]
            .m_attack;
    };
    ASSERT_TRUE(game.PlayUntil([] { return bool(M3Game::Instance()); }, 60)) << game.Where();
    // The harmless mode changes the shared definition itself, which is why it has to be put back
    // when the run is over.
    EXPECT_EQ(attack(), 0);
    ASSERT_TRUE(game.PlayUntil([&] { return !titans.IsRunning(); }, 600)) << game.Where();
    EXPECT_GT(attack(), 0) << "the player's own titan harms again";
    EXPECT_EQ(game.Errors(), 0);
}

// One after the other, and closes them again.
static void OpenEverySection(PlayedGame& game, const std::string& where)
{
    engine::Pointer::PressKey(DebugPanelView::KEY);
    game.Play(0.5);
    const auto& sections = DebugPanel::Instance()->Sections();
    for (size_t i = 0; i < sections.size(); ++i) {
        // Titles are 38 apart from 101 on, drawn at 0.75 of their size and counted from the top:
        // the first is at 884.25, the second at 855.75. This holds only while all sections are
        // closed, so each one is closed before the next is clicked.
        const engine::Vector2 title{40, 960 - 0.75f * (101 + 38 * float(i))};
        engine::Pointer().Click(title);
        game.Play(0.2);
        EXPECT_TRUE(sections[i].bOpened) << sections[i].sName;
        game.Save("developers-" + where + "-" + sections[i].sName);
        engine::Pointer().Click(title);
        game.Play(0.2);
        EXPECT_FALSE(sections[i].bOpened) << sections[i].sName;
    }
    // The same key closes the panel again, which leaves the game free for whatever the caller does
    // next.
    engine::Pointer::PressKey(DebugPanelView::KEY);
    game.Play(0.5);
}

TEST(DevToolsOverTheGame, OpenEverySection)
{
    PlayedGame game;
    DevTools::AddTo(game.GetWorld());
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    OpenEverySection(game, "home");
    // The second round runs in a battle, since sections may draw other things there than at home.
    game.GetWorld().Find<TestBattle>()->PlayMission();
    ASSERT_TRUE(game.PlayUntil(&DevTools::IsInBattle)) << game.Where();
    OpenEverySection(game, "battle");
    EXPECT_EQ(game.Errors(), 0);
}
