#include "mission/screens/EnemiesScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/text/Localization.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "mission/MissionController.h"
#include "mission/screens/MissionPlace.h"
#include "screens/campaign/EnemyWidget.h"
#include "screens/team/EditTeamScreen.h"
#include "ui/dd/UIDataDictionary.h"
#include "ui/flow/FEFlowController.h"

using ZT::Localization;

void EnemiesScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_dd = Get<ZT::UIDataDictionary>();
    m_enemyWidgets = Owner().GetAllBelow<EnemyWidget>(true);
}

void EnemiesScreen::OnTransitionInStarted()
{
    const MissionController& mission = *MissionController::Instance();
    ShowEnemies(*mission.CurrentMission);
    const MissionPlace place(mission);
    m_dd->SetVariable("banner", place.m_banner);
    m_dd->SetVariable("mission_id", mission.CurrentMission->m_id);

    int hint = engine::World::Current().GetRandom().Range(0, 1000);
    const auto campaignMission = mission.CurrentCampaignMission();
    m_dd->SetVariable("is_numeric_mission", bool(campaignMission));
    if (campaignMission) {
        m_dd->SetVariable("district_name", "TEXT_District");
        m_dd->SetVariable("stage_name", "TEXT_Mission");
        m_dd->SetVariable("district_id", mission.DistrictIndex);
        m_dd->SetVariable("stage_id", campaignMission->m_missionIndex + 1);
        hint = campaignMission->m_campaignIndex;
    } else if (place.m_questMission) {
        m_dd->SetVariable("district_name", "TEXT_Quest_" + place.m_quest->m_defId);
        m_dd->SetVariable("stage_name", place.m_questMission->m_name);
    }
    ShowHint(mission.CurrentMission->m_id, hint);
}

// Everybody once, the bosses in the middle.
void EnemiesScreen::ShowEnemies(const MissionDefinition& mission)
{
    std::vector<std::string> ids, bosses;
    const auto add = [&ids](const std::vector<std::string>& list) {
        for (const std::string& id : list)
            if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    };
    add(mission.m_enemies);
    add(mission.m_bossMobEnemies);
    for (const MissionEnemy& boss : mission.m_bosses) {
        ids.insert(ids.begin() + ptrdiff_t(ids.size() / 2), boss.m_id);
        bosses.push_back(boss.m_id);
    }
    for (size_t i = 0; i < m_enemyWidgets.size(); ++i) {
        const std::string id = i < ids.size() ? ids[i] : "";
        m_enemyWidgets[i]->Init(id, std::ranges::find(bosses, id) != bosses.end(), false);
    }
}

// The mission's own, or else one of those that help everywhere.
void EnemiesScreen::ShowHint(const std::string& missionId, int number)
{
    const int hints = ClientTweakParams::Instance()->m_numMissionHints;
    std::string key = "TEXT_MissionHint_" + missionId;
    if (!Localization::Exists(key)) key = hints > 0 ? fmt::format("TEXT_MissionHintRR_{}", number % hints) : "";
    const bool hasHint = Localization::Exists(key);
    if (hasHint) m_dd->SetVariable("hint", key);
    m_dd->SetVariable("has_hint", hasHint);
}

void EnemiesScreen::ZoomOnNextTransition() { m_dd->SetVariable("do_zoom_transition", true); }
void EnemiesScreen::OnTransitionFinished() { m_dd->SetVariable("do_zoom_transition", false); }

void EnemiesScreen::OnExitScreen()
{
    EditTeamScreen::Instance()->Init(EditTeamScreen::eMode::BATTLE, RosterData::eAttackTeam::DEFAULT);
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_EDIT_TEAM");
}

void EnemiesScreen::OnBack()
{
    ZoomOnNextTransition();
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK");
}

const bool EnemiesScreen::g_described = engine::Describe<EnemiesScreen>("EnemiesScreen")
                                            .On<&EnemiesScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                            .On<&EnemiesScreen::OnTransitionFinished>("OnTransitionInFinished")
                                            .On<&EnemiesScreen::OnTransitionFinished>("OnTransitionOutFinished")
                                            .On<&EnemiesScreen::OnExitScreen>("OnExitScreen")
                                            .On<&EnemiesScreen::OnBack>("OnBack")
                                            .On<&EnemiesScreen::OnBack>("OnBackButton");
