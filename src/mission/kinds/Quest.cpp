#include "mission/kinds/Quest.h"
#include "engine/ui/Texts.h"
#include "foundation/text/Localization.h"
#include "mission/MissionController.h"
#include "player/goals/PlayerEvents.h"
#include "report/Analytics.h"
#include "requests/BattleReport.h"
#include "requests/MissionRequests.h"
#include "server/ServerTime.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value;

namespace Kinds {

Quest::Quest(MissionController& controller, int missionIndex, const std::string& missionId) : Waves(controller)
{
    m_played.m_missionIndex = missionIndex;
    const auto definition = FindRow(MissionParams::Instance()->m_questMissions, &QuestMissionDefinition::m_id, missionId);
    NeedRow(definition, missionId);
    TakeDefinition(definition);
    MakeStages();
    FindCutscenes();
}

TeamRules Quest::GetTeamRules() const { return {.m_fuelCost = m_controller.FuelCost, .m_allowsItems = AllowsItems()}; }

static void TellThatItIsOver()
{
    ConfirmationDialog::Instance()->Tell(engine::Texts::ToUpper(ZT::Localization::Get("TEXT_QuestExpiredTitle")), "TEXT_QuestExpired",
                                         "overlay", [](bool) {
                                             ZT::SendFlowEvent("ON_BACK");
                                             ZT::SendFlowEvent("ON_BACK"); // from the quest too
                                         });
}

void Quest::Begin(const RosterData::Team&, engine::Action<> hasBegun)
{
    const int questId = m_controller.DistrictIndex, mission = m_played.m_missionIndex;
    const auto quest = PlayerData::GetEvents()->GetQuest(questId);
    if (!quest || ServerTime::GetCurrentTimeInSeconds() > quest->m_finishTime) return TellThatItIsOver();
    std::make_shared<StartQuestMissionLogic>(questId, mission)->Submit();
    Analytics::Log(
        "start_quest_mission",
        Value::NewObject({{"quest_def_id", quest->m_defId}, {"quest_level", mission}, {"quest_id", questId}, {"mission_index", mission}}));
    hasBegun();
}

void Quest::Quit(bool)
{
    std::make_shared<QuitMissionLogic>(m_controller.DistrictIndex, m_played.m_missionIndex, m_controller.TakeReport())->Submit();
    ZT::SendFlowEvent("ON_QUIT_QUEST");
}

}
