#include "app/GameManager.h"
#include "app/GameRun.h"
#include "app/device/DeviceSettings.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3StageControl.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/content/ProjectFolders.h"
#include "engine/graph/Graph.h"
#include "engine/picture/Picture.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/storage/PlayerFolder.h"
#include "mission/MissionController.h"
#include "mission/screens/CutSceneScreen.h"
#include "mission/screens/ResultsScreen.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "server/requests/MissionRequests.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>
#include <cstdlib>

TEST(MissionScratch, Plays)
{
    const char* pictures = std::getenv("PICTURES");
    GameRun game({.content = "content",
                  .builtContent = engine::BuiltContentFolder(),
                  .picture = pictures ? engine::ePicture::OffScreen : engine::ePicture::None,
                  .width = 540,
                  .height = 960,
                  .seed = 3});
    game.GetWorld().GetLog().AddSink([](engine::eLog level, std::string_view line) { if (level == engine::eLog::Error) fmt::print("! {}\n", line); });
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome));
    DeviceSettings::Instance()->ApplySettings(eDevicePerformance::BEST);
    RosterData& roster = *PlayerData::GetRoster();
    const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
    MissionController& mission = *MissionController::Instance();
    const char* id = std::getenv("MISSION");
    if (std::getenv("ELSEWHERE")) {
        auto& structures = MissionParams::Instance()->m_structures;
        const auto old = std::ranges::find(structures, "Docks_Short", [](const auto& one) { return one->m_id; });
        const auto changed = std::make_shared<MissionStructure>(**old);
        changed->m_stages.back().m_locale = "OldTown_Car_Night";
        *old = changed;
    }
    const std::string kind = id ? id : "Docks_1";
    mission.InitMissionTeam(team, roster.GetTeamHeroes(team), roster.GetTeamCars(team), roster.GetItemsForTeam(team));
    if (kind == "race") mission.InitRace();
    else if (kind == "raid") {
        mission.InitRaidTeams(team, roster.GetAttackTeam(RosterData::eAttackTeam::DEFAULT), {}, roster.GetAttackTeam(RosterData::eAttackTeam::DEFAULT), {}, {});
        mission.InitRaid("");
    } else if (kind == "tutorial") mission.InitTutorial(std::getenv("INDEX") ? std::atoi(std::getenv("INDEX")) : 0);
    else if (kind == "titan") mission.InitTitan(MissionParams::Instance()->m_titanDefinitions.at(0)->m_id, 0, 0);
    else {
        mission.InitMission(kind, 0);
        mission.DistrictIndex = mission.CurrentCampaignMission()->m_districtIndex;
        std::make_shared<StartLevelLogic>(kind)->Submit();
    }
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_START_MISSION");
    ASSERT_TRUE(game.PlayUntil([&] { return GameManager::Instance()->CurrentLevel() == GameManager::eLevel::MISSION && !GameManager::Instance()->IsLoading(); }));
    fmt::print("in the mission: {}\n", ZT::FEFlowController::Instance()->GetCurrentStateName());
    if (!std::getenv("QUIET") && !M3Autoplay::Instance()->IsActive()) M3Autoplay::Instance()->Toggle();
    const int stage = std::getenv("STAGE") ? std::atoi(std::getenv("STAGE")) : 0;
    engine::Picture::Instance();
    while (mission.GetCurrentStageIndex() < stage) {
        game.Step(1 / 30.);
        if (const auto cut = CutSceneScreen::Loaded()) cut->OnSkipClicked();
        const auto control = M3StageControl::Instance();
        if (!control || control->Get<engine::Graph>()->ActiveStateName() != "Fight") continue;
        for (const auto& enemy : M3Game::Instance()->GetEnemies())
            if (enemy && enemy->Health().IsAlive()) M3Game::Instance()->InstantDamage(*enemy->GetBattleActor(), nullptr, 100'000, eHitType::TILE, eAttackStrength::NORMAL, false);
        M3Game::Instance()->CheckForWin();
    }
    if (std::getenv("LOSE")) {
        while (!M3StageControl::Instance() || M3StageControl::Instance()->Get<engine::Graph>()->ActiveStateName() != "Fight") game.Step(1 / 30.);
        for (int i = 0; i < 60; ++i) game.Step(1 / 30.);
        for (const auto& hero : M3Game::Instance()->PlayerActors()) M3Game::Instance()->InstantDamage(*hero->GetBattleActor(), nullptr, 100'000, eHitType::TILE, eAttackStrength::NORMAL, false);
    }
    const double every = std::getenv("EVERY") ? std::atof(std::getenv("EVERY")) : 2;
    const double until = std::getenv("UNTIL") ? std::atof(std::getenv("UNTIL")) : 120;
    const double from = std::getenv("FROM") ? std::atof(std::getenv("FROM")) : 0;
    double next = from;
    int shot = 0;
    std::string last;
    int waited = 0;
    bool killed = false;
    for (double time = 0; time < until; time += 1 / 30.) {
        game.Step(1 / 30.);
        if (const auto cut = CutSceneScreen::Loaded(); cut && cut->IsPlaying() && int(time * 30) % 40 == 0) cut->OnNextClicked();
        if (const auto screens = ZT::FEScreenManager::Instance(); screens->IsAtScreen("ResultsScreen") && ++waited == 150) { waited = -100000; ResultsScreen::Instance()->OnNext(); }
        if (std::getenv("KILL") && time > std::atof(std::getenv("KILL")) && !killed) {
            killed = true;
            for (const auto& enemy : M3Game::Instance()->GetEnemies())
                if (enemy && enemy->Health().IsAlive()) M3Game::Instance()->InstantDamage(*enemy->GetBattleActor(), nullptr, 1000, eHitType::TILE, eAttackStrength::STRONG, false);
        }
        if (killed && M3Game::Instance()) M3Game::Instance()->CheckForWin();
        if (M3Game::Instance() && std::getenv("LOSE")) M3Game::Instance()->CheckForLoss();
        if (time < next) continue;
        next += every;
        const auto control = M3StageControl::Instance();
        std::string text = fmt::format("{:3} {:5.1f} {} {} stage {} {}:", shot, time, engine::EnumText(mission.GetState()), ZT::FEFlowController::Instance()->GetCurrentStateName(),
                                       mission.GetCurrentStageIndex(), control ? control->Get<engine::Graph>()->ActiveStateName() : "-");
        if (M3Game::Instance()) {
            for (const auto& enemy : M3Game::Instance()->GetEnemies()) if (enemy) text += fmt::format(" {}", enemy->Health().CurrentHealth());
            text += " |";
            for (const auto& hero : M3Game::Instance()->PlayerActors()) if (hero) text += fmt::format(" {}", hero->Health().CurrentHealth());
        }
        const auto screen = ZT::FEScreenManager::Instance()->GetCurrentScreen();
        text += std::string(" ") + (screen ? screen->Name() : "");
        if (std::getenv("VERBOSE") || text.substr(9, 45) != last) fmt::print("{}\n", text);
        last = text.substr(9, 45);
        if (pictures) engine::Picture::Instance().Capture().Save(fmt::format("{}/{:03}.png", pictures, shot));
        ++shot;
    }
}
