#include "mission/kinds/Race.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/M3Game.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/TableHooks.h"
#include "mission/MissionController.h"
#include "requests/BattleReport.h"
#include "ui/flow/FEFlowController.h"

static constexpr float SECONDS = 90;
static constexpr int RIVALS = 9;
static const std::string LAYOUT = "front_10_";
static constexpr const char* RIVAL_TEMPLATE = "Actors/DocksMob1_Vehicle"; // of them all
static const std::vector<std::string> RIVAL_IDS{"DocksMob1_R", "DocksMob1_G", "DocksMob1_B", "DocksMob1_Y", "DocksMob1_P"};

namespace Kinds {

Race::Race(MissionController& controller) : Street(controller) { controller.MissionPresentationType = ePresentationType::Race; }

void Race::RequestAssets() const { TableHooks::Current().m_requestTemplate(RIVAL_TEMPLATE); }

void Race::SetupStage()
{
    const EnemyStats& stats = MissionParams::Instance()->m_missions.at(0)->m_enemyStats;
    std::vector<MissionEnemy> rivals;
    for (int i = 0; i < RIVALS; ++i)
        rivals.push_back({.m_id = ZT::ListExtensions::GetRandomElement(RIVAL_IDS),
                          .m_attack = stats.m_attackMax,
                          .m_defence = stats.m_defenceMax,
                          .m_health = stats.m_healthMax});
    M3Game::Instance()->InitRace(GetEnemyData(rivals), LAYOUT);
    M3Game::Instance()->InitTimeLimit(SECONDS, 0, -1);
}

void Race::StageFinished(eMissionState state)
{
    EndMission(state); // the server isn't told
    const int place = M3Game::Instance()->EnemiesRemaining() + 1;
    engine::Notice::Show(
        ZT::Localization::Format("TEXT_RaceEnded", fmt::format("{}{}", place, ZT::StringUtils::GetSuffixForNumber(place))));
    ZT::SendFlowEvent("ON_RETURN_TO_FRONTEND");
    M3PlayerTeam::Instance()->ClearEnemies();
}

}
