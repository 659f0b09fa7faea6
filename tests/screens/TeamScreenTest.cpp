// The screen that puts a team together and sends it into a battle.
#include "app/GameRun.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/M3Game.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/missions/MissionParams.h"
#include "GameScreens.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/PlayerTutorial.h"
#include "player/versus/WarData.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/shared/ConfirmationDialog.h"
#include <fmt/ranges.h>
#include <gtest/gtest.h>

namespace {

using eMode = EditTeamScreen::eMode;
constexpr std::string_view COLOURS = "RGBPY";

eElement ColourOf(char letter) { return eElement(COLOURS.find(letter)); }

// Uids say what they are: "R2" is a red hero with some experience, who drives the car "cR2".
struct Team : GameScreens {
    explicit Team(const std::string& heroes, const std::string& cars, const std::string& teams) : GameScreens()
    {
        Push("setPlayerLevel", R"({"level":30})");
        Push("setRoster", fmt::format(R"({{"capacity":50,"heroes":{{{}}},"cars":{{{}}},"teams":{}}})", Heroes(heroes), Cars(cars), teams));
    }
    static std::string Heroes(std::string_view letters)
    {
        std::vector<std::string> all;
        for (size_t i = 0; i + 1 < letters.size(); i += 3) {
            const char kind = letters[i + 1]; // a trainer, a legend, or how much experience
            const auto hero = std::ranges::find_if(HeroParams::Instance()->m_heroes, [&](const auto& one) {
                return one->m_element == ColourOf(letters[i]) && one->IsTrainer() == (kind == 'T') &&
                       (kind != 'L' || one->m_rarity == eRarity::Legendary);
            });
            all.push_back(fmt::format(R"("{}":{{"d":"{}","x":{}}})", letters.substr(i, 2), (*hero)->m_id, (kind - '0') * 60));
        }
        return fmt::format("{}", fmt::join(all, ","));
    }
    static std::string Cars(std::string_view letters)
    {
        std::vector<std::string> all;
        for (size_t i = 0; i + 1 < letters.size(); i += 3)
            for (const auto& car : CarParams::Instance()->m_cars) {
                if (car->m_element != ColourOf(letters[i])) continue;
                all.push_back(fmt::format(R"("c{}":{{"d":"{}","l":{}}})", letters.substr(i, 2), car->m_id, letters[i + 1] - '0'));
                break;
            }
        return fmt::format("{}", fmt::join(all, ","));
    }
    void Open(eMode mode = eMode::BATTLE)
    {
        EditTeamScreen::Instance()->Init(mode, RosterData::eAttackTeam::DEFAULT);
        ZT::FEFlowController::Instance()->SetState(mode == eMode::ROSTER ? "RosterTeam" : "Team");
        Step();
    }
    static std::string Now()
    {
        const EditTeamScreen::Team& team = *EditTeamScreen::Instance()->CurrentTeam();
        return fmt::format("{} {}", fmt::join(team.m_heroes, ","), fmt::join(team.m_cars, ","));
    }
    // What the dialog says, which goes away.
    std::string Answer(bool yes)
    {
        Step();
        if (!IsAt("ConfirmationDialog")) return "";
        const std::string title = Shown("ConfirmationDialog").GetString("title");
        yes ? ConfirmationDialog::Instance()->OnYesClicked() : ConfirmationDialog::Instance()->OnNoClicked();
        Step();
        return title;
    }
};

}

TEST(TeamScreen, FillsTheFreePlaces)
{
    const struct {
        const char *m_roster, *m_cars, *m_team, *m_filled;
    } cases[] = {
        {"R1 R2 G1 B1 P3 Y1 Y2", "R1 R4 B1", "[]", "R2,G1,B1,P3,Y2 cR4,,cB1,,"},
        {"R1 R2 R3 G1 G2 B1 P1 Y1", "", R"(["R1","","","R2",""])", "R1,G2,B1,R2,P1 ,,,,"},
        {"R1 R2 R3 RT YT", "R1", R"(["","R2"])", "R3,R2,R1,, cR1,,,,"}, // nobody goes who only teaches
    };
    for (const auto& one : cases) {
        Team game(one.m_roster, one.m_cars, fmt::format(R"({{"1":{},"2":["P3"]}})", one.m_team));
        game.Open();
        game.Press("EditTeamLayer", "Bottom/Buttons/Autofill");
        EXPECT_EQ(game.Now(), one.m_filled) << one.m_roster;
    }
    Team game("R1 R2", "", R"({"1":[]})");
    PlayerData::GetClanData()->GetWarData().m_usedHeroes["R2"] = 1;
    game.Open();
    EditTeamScreen::Instance()->OnAutofillTeam();
    EXPECT_EQ(game.Now(), "R1,,,, ,,,,");
}

TEST(TeamScreen, GetsStrongerWhereItHelpsMost)
{
    Team game("R1 R3 R4 G1 G6 B1 P1 Y1", "", R"({"1":["R1","G1","B1","P1"]})");
    game.Open();
    game.Press("EditTeamLayer", "Bottom/Stronger");
    EXPECT_EQ(game.Now(), "R1,G6,B1,P1, ,,,,") << "one at a time";
    game.Press("EditTeamLayer", "Bottom/Buttons/Autofill");
    EXPECT_EQ(game.Now(), "R1,G6,B1,P1,Y1 ,,,,") << "what is empty comes first";
    game.Press("EditTeamLayer", "Bottom/Buttons/Autofill");
    EXPECT_EQ(game.Now(), "R4,G6,B1,P1,Y1 ,,,,");
    EXPECT_EQ(game.Shown("EditTeamScreen").GetString("fill"), "FULL");
}

TEST(TeamScreen, ChangesPlacesByThePointer)
{
    Team game("R1 R2 G1 B1", "R1 B1 B3", R"({"1":["R1","G1"],"2":["R2"],"cars":{"1":["cR1"]}})");
    game.Open();
    const auto choose = [&](const char* uid) {
        const int index = EditTeamScreen::Instance()->GetIndex(*PlayerData::GetRoster()->GetHero(uid));
        game.Press(game.Find("EditTeamLayer", "Lower/Choose/Heroes/List/Tiles").Child(size_t(index)));
    };
    game.Press("EditTeamLayer", "Street/Pages/Teams/0/Places/1/Hero");
    game.Step();
    choose("R2");
    EXPECT_EQ(game.Now(), "R2,G1,,, cR1,,,,") << "the same colour keeps the car";
    choose("G1");
    EXPECT_EQ(game.Now(), "R2,G1,,, cR1,,,,") << "is there already";
    choose("B1");
    EXPECT_EQ(game.Now(), "B1,G1,,, cB3,,,,") << "the strongest of the colour";
    game.Press("EditTeamLayer", "Lower/Choose/Bottom/Buttons/Remove");
    EXPECT_EQ(game.Now(), ",G1,,, ,,,,");
    game.Press("EditTeamLayer", "Bar/Back");
    EXPECT_FALSE(EditTeamScreen::Instance()->IsInEditMode());
    game.Press("EditTeamLayer", "Free/Others/After");
    game.Step();
    EXPECT_EQ(EditTeamScreen::Instance()->CurrentTeamId(), "2");
    EXPECT_EQ(game.m_world.Errors(), 0);

    // Who is fed away meanwhile leaves a free place, and no change to save.
    PlayerData::GetRoster()->RemoveHero(PlayerData::GetRoster()->GetHero("R2"));
    EXPECT_TRUE(EditTeamScreen::Instance()->CommitTeam(1, true, {}));
    EXPECT_EQ(game.Now(), ",,,, ,,,,");
}

TEST(TeamScreen, EachItemGoesToTheNextFreePlace)
{
    Team game("R1", "", R"({"1":["R1"]})");
    for (const eResourceType item : {eResourceType::b1_1, eResourceType::b1_2}) PlayerData::GetResources()->_SetResource(item, 2);
    game.Open(eMode::ROSTER);
    for (const char* tap : {"Bottom/Items/Slots/0", "Lower/Choose/Items/List/Tiles/0", "Lower/Choose/Items/List/Tiles/1"}) {
        game.Press("EditTeamLayer", tap);
        game.Step(30);
    }
    const auto& items = EditTeamScreen::Instance()->CurrentTeam()->m_items;
    EXPECT_EQ(std::pair(items[0], items[1]), std::pair(eResourceType::b1_1, eResourceType::b1_2));
}

TEST(TeamScreen, TellsWhatIsWrong)
{
    Team game("RL GL BL PL", "", R"({"1":[],"2":["RL","GL","BL","PL"],"def":"2"})");
    EditTeamScreen& screen = *EditTeamScreen::Instance();
    game.Open();
    screen.OnLoadMission();
    EXPECT_EQ(game.Answer(true), "NOBODY THERE");
    screen.SetDefenseTeam();
    EXPECT_EQ(game.Answer(true), "NOBODY THERE");

    game.Push("setPlayerLevel", R"({"level":0})");
    EXPECT_FALSE(screen.CommitTeam(1, false, {}));
    EXPECT_EQ(game.Answer(true), "TEAM COST");
    game.Push("setPlayerLevel", R"({"level":30})");

    // Once, who knows the game hears of a missing colour. Then it goes on where it was.
    game.Push("setPlayerTutorial", R"({"tutorial_bits":[0,2]})");
    EditTeamScreen::Instance()->Init(eMode::BATTLE, RosterData::eAttackTeam::DEFAULT);
    int retries = 0;
    const auto commit = [&] { return screen.CommitTeam(0, true, [&] { ++retries; }); };
    EXPECT_FALSE(commit());
    EXPECT_EQ(game.Answer(false), "A COLOUR IS MISSING");
    EXPECT_EQ(retries, 0);
    EXPECT_FALSE(commit());
    EXPECT_EQ(game.Answer(true), "A COLOUR IS MISSING");
    EXPECT_EQ(retries, 1);
    EXPECT_TRUE(commit());

    // A clan needs five defenders, and the first ones are always sent.
    RosterData::Team defence("war_defence");
    defence.m_heroes = {"RL", "GL", "BL", "PL", ""};
    screen.InitWarDefenceTeam(defence, true);
    EXPECT_FALSE(screen.CommitTeam(0, true, {}));
    EXPECT_EQ(game.Answer(true), "DEFENCE TEAM");
    EXPECT_TRUE(screen.CurrentTeam()->HasChanges());
}

TEST(TeamScreen, WarnsOfAStrongerGang)
{
    for (const auto& [mission, advice] : {std::pair("Docks_1", "TEXT_TapToChangeTeam"),
                                          std::pair("TollPlaza_10", "This takes about 2,920. Let your heroes learn first!")}) {
        Team game("R0 G0 B0 P0 Y0", "", R"({"1":["R0","G0","B0","P0","Y0"],"def":"1"})");
        MissionController::Instance()->InitMission(mission, 0);
        game.Open();
        EXPECT_EQ(game.Shown("EditTeamScreen").GetString("how_to"), advice);
    }
}

TEST(TeamScreen, AsksBeforeAQuestsPrizeIsLost)
{
    Team game("R1", "", R"({"1":["R1"],"def":"1"})");
    MissionController& mission = *MissionController::Instance();
    game.Push("setQuests", R"({"quests":[{"id":1,"def_id":"scrap_run","start_time":1,"finish_time":9e9,"progress":1}]})");
    game.m_world.Create("Fighters").Add<M3PlayerTeam>();
    mission.DistrictIndex = 1;
    mission.InitQuest(1, 1, "Quest_scrap_run_2");
    const int room = PlayerData::GetBase()->GetMaxStorage(eResourceType::metal);
    PlayerData::GetResources()->_FillFuel(PlayerResources::eFuelType::campaign_fuel);
    PlayerData::GetResources()->_SetResource(eResourceType::metal, room);
    game.Open();
    const auto start = [&](bool yes) {
        EditTeamScreen::Instance()->OnLoadMission();
        return game.Answer(yes);
    };
    EXPECT_EQ(start(false), "TEXT_NoRoomTitle");
    EXPECT_TRUE(game.IsAt("EditTeamScreen"));
    EXPECT_EQ(start(true), "TEXT_NoRoomTitle");
    EXPECT_FALSE(game.IsAt("EditTeamScreen"));
}

TEST(TeamScreen, AsksWhetherToSave)
{
    Team game("R1 G1", "", R"({"1":["R1"],"def":"1"})");
    game.Open(eMode::ROSTER);
    EditTeamScreen& screen = *EditTeamScreen::Instance();
    screen.OnAutofillTeam();
    screen.OnBackButton();
    EXPECT_EQ(game.Answer(true), "SAVE CHANGES?");
    EXPECT_EQ(PlayerData::GetRoster()->GetTeamHeroes("1"), (RosterData::Uids{"R1"})) << "thrown away";
    game.Open(eMode::ROSTER);
    screen.OnAutofillTeam();
    screen.OnBackButton();
    game.Answer(false);
    EXPECT_EQ(PlayerData::GetRoster()->GetTeamHeroes("1")[1], "G1");
    EXPECT_FALSE(screen.CurrentTeam()->HasChanges());
}

TEST(TeamScreen, SendsATeamIntoTheFirstMission)
{
    GameRun game({.content = "content", .builtContent = engine::BuiltContentFolder()});
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome));
    MissionController& mission = *MissionController::Instance();
    mission.InitMission(MissionParams::Instance()->m_missions[0]->m_id, 0);
    EditTeamScreen& screen = *EditTeamScreen::Instance();
    screen.Init(eMode::BATTLE, RosterData::eAttackTeam::DEFAULT);
    ZT::FEFlowController::Instance()->SetState("Team");
    game.Play(1);

    const PlayerResources& resources = *PlayerData::GetResources();
    const int fuel = resources.GetFuel(PlayerResources::eFuelType::campaign_fuel);
    PlayerData::GetResources()->_EmptyFuel(PlayerResources::eFuelType::campaign_fuel);
    const auto press = [&](const char* button) {
        engine::Pointer().Click(*ZT::FEScreenManager::Instance()->FindLayer("EditTeamLayer")->Owner().Find(button));
        game.Play(0.5);
    };
    press("Free/Others/After");
    EXPECT_EQ(screen.CurrentTeam()->m_id, "2");
    screen.OnAutofillTeam();
    const RosterData::Uids others = screen.CurrentTeam()->m_heroes;
    press("Free/Others/Before");
    press("Bottom/Buttons/Start");
    EXPECT_TRUE(ZT::FEFlowController::Instance()->IsAtState("Team")) << "the tank is empty";
    PlayerData::GetResources()->_FillFuel(PlayerResources::eFuelType::campaign_fuel);
    screen.OnLoadMission();
    screen.OnLoadMission(); // pressed twice
    EXPECT_FALSE(ZT::FEFlowController::Instance()->IsAtState("Team"));
    EXPECT_EQ(mission.GetTeamId(), "1");
    EXPECT_EQ(PlayerData::GetRoster()->GetTeamHeroes("2"), others) << "what was put together on the other page is kept";
    EXPECT_TRUE(game.PlayUntil([&] { return resources.GetFuel(PlayerResources::eFuelType::campaign_fuel) == fuel - mission.FuelCost; }));
}

TEST(TeamScreen, SendsATeamAgainstTheClansTitan)
{
    GameRun game({.content = "content", .builtContent = engine::BuiltContentFolder()});
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome));
    const auto push = [](const char* command, const std::string& json) {
        ServerTransactionController::Instance()->ProcessClientCommand(command, json, nullptr);
    };
    MissionController& mission = *MissionController::Instance();
    EditTeamScreen& screen = *EditTeamScreen::Instance();
    const auto start = [&] {
        ZT::FEFlowController::Instance()->SetState("Team");
        game.Play(1);
        screen.OnLoadMission();
        return game.PlayUntil([] { return ZT::FEFlowController::Instance()->IsAtState("Mission"); });
    };
    const auto titan = MissionParams::Instance()->m_titanDefinitions.front();
    const auto tell = [&](int health) {
        push("setTitanData",
             fmt::format(
                 R"({{"state":"ACTIVE","mode":"KILL_ALL","titan_id":"{}","stages":[{{"enemies":[{{"health":{},"max_health":900}}]}}]}})",
                 titan->m_id, health));
    };
    tell(900);
    mission.InitTitan(titan->m_id, 0, 0);
    screen.Init(eMode::TITAN, RosterData::eAttackTeam::TITAN);
    tell(0);
    EXPECT_FALSE(start()) << "others have beaten it meanwhile";
    ConfirmationDialog::Instance()->OnYesClicked();
    tell(300);
    screen.Init(eMode::TITAN, RosterData::eAttackTeam::TITAN);
    ASSERT_TRUE(start());
    EXPECT_EQ(mission.CurrentStage().m_enemies.at(0).m_currentHealth, 300);
    M3Game::Instance()->QuitMission(true);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome));
}
