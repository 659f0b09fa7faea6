// How a stage and a mission end: what the server is told, and where the player is led.
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "foundation/Debug.h"
#include "mission/MissionController.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "report/FramerateTracker.h"
#include "requests/MissionRequests.h"
#include "requests/VersusRequests.h"
#include "tutorial/TutorialManager.h"
#include "ui/flow/FEFlowController.h"

using eType = eMissionType;

// The stage's own graph leads on.
static void TellStage(void (M3StageControl::*tell)())
{
    if (const auto stage = M3StageControl::Instance()) (stage.Get()->*tell)();
}

void MissionController::StageFinished(eState state, int enemiesKilled)
{
    m_enemiesKilled += enemiesKilled;
    switch (m_missionType) {
    case eType::Tutorial:
        if (IsFinalStage()) {
            m_state = state;
        } else {
            ++m_currentStageIndex;
            TellStage(&M3StageControl::StageFinished);
        }
        if (const auto tutorial = TutorialManager::Instance()) tutorial->WaveFinished();
        break;
    case eType::Raid:
        m_state = state;
        OnMissionFinished();
        FinishRaid(state);
        ZT::SendFlowEvent("ON_RAID_FINISHED");
        break;
    case eType::Titan:
        m_state = state;
        OnMissionFinished();
        FinishTitan(state);
        ZT::SendFlowEvent("ON_TITAN_FINISHED");
        break;
    case eType::War:
        m_state = state;
        OnMissionFinished();
        FinishWarAttack();
        ZT::SendFlowEvent("ON_WAR_FINISHED");
        break;
    case eType::Race:
        m_state = state;
        OnMissionFinished();
        ZT::SendFlowEvent("ON_RETURN_TO_FRONTEND");
        break;
    case eType::HeroTest: m_state = state; break;
    case eType::TitanTest: break;
    default: return EndSequentialStage(state);
    }
    M3PlayerTeam::Instance()->ClearEnemies();
}

void MissionController::EndSequentialStage(eState state)
{
    if (state == eState::Lost) {
        ShowFailedMissionTips = true;
        OutroCutscene.clear(); // the other side gives up there
        m_state = state;
        SendCompleteLevelLogic(m_currentMissionIndex, IsSideMission(), float(m_currentStageIndex) / float(GetStageCount()), false);
        TellStage(&M3StageControl::MissionLost);
    } else if (IsFinalStage()) {
        WinLevel(m_currentMissionIndex, IsSideMission(), false);
    } else {
        ++m_currentStageIndex;
        TellStage(&M3StageControl::StageFinished);
        M3PlayerTeam::Instance()->ClearEnemies();
    }
}

void MissionController::WinLevel(int missionIndex, bool isSideMission, bool forceCampaign)
{
    m_state = eState::Won;
    SendCompleteLevelLogic(missionIndex, isSideMission, 1, forceCampaign);
    TellStage(&M3StageControl::MissionWon);
}

MissionResult MissionController::DescribeResult(bool won) const
{
    return {.m_resourceTotal = ResourceTotal,
            .m_enemiesKilled = m_enemiesKilled,
            .m_enemiesKilledByColour = m_enemiesKilledByColour,
            .m_teamId = m_currentTeamId,
            .m_waveIndex = m_currentStageIndex,
            .m_numWaves = GetStageCount(),
            .m_won = won};
}

void MissionController::SendCompleteLevelLogic(int missionIndex, bool isSideMission, float fractionCompleted, bool forceCampaign)
{
    const MissionResult result = DescribeResult(fractionCompleted == 1);
    if (!forceCampaign && m_missionType != eType::Campaign) {
        std::make_shared<FinishQuestMissionLogic>(DistrictIndex, missionIndex, result)->Submit();
        return;
    }
    const MissionParams& params = *MissionParams::Instance();
    const std::string& id =
        isSideMission ? params.m_sideMissions.at(size_t(missionIndex))->m_id : params.m_missions.at(size_t(missionIndex))->m_id;
    std::make_shared<CompleteLevelLogic>(id, missionIndex, result)->Submit();
}

void MissionController::OnMissionFinished()
{
    if (const auto framerate = FramerateTracker::Instance()) {
        framerate->End();
        framerate->SendAnalytics();
    }
    int used = 0;
    for (const auto& item : M3PlayerTeam::Instance()->BattleItems)
        if (item.m_id != eResourceType::NUM) used += item.m_spent;
    if (used > 0) PlayerData::GetStats()->OnBattleItemsUsed(used);
}

void MissionController::QuitMission(bool submitResults)
{
    // It may have ended while the player was asked.
    if (m_state != eState::Active) return;
    if (m_missionType == eType::Tutorial || m_missionType == eType::HeroTest) { // goes on as it was
        Debug::LogErrorCat("Can't quit mission type ", engine::EnumText(m_missionType));
        return;
    }
    m_state = m_missionType == eType::MissionTest ? eState::Active : eState::Lost;
    M3PlayerTeam::Instance()->ClearEnemies();
    switch (m_missionType) {
    case eType::Campaign:
        std::make_shared<QuitMissionLogic>(GetMissionId())->Submit();
        ZT::SendFlowEvent("ON_QUIT_CAMPAIGN");
        break;
    case eType::Quest:
        std::make_shared<QuitMissionLogic>(DistrictIndex, m_currentMissionIndex)->Submit();
        ZT::SendFlowEvent("ON_QUIT_QUEST");
        break;
    case eType::Raid:
        std::make_shared<FinishRaidLogic>(FinishRaidLogic::eResult::QUIT, m_currentTeamId, 0, std::array<int, COLOURS>{})->Submit();
        ZT::SendFlowEvent("ON_QUIT_RAID");
        break;
    case eType::Titan:
        std::make_shared<QuitTitanLogic>(GetTitanId())->Submit();
        ZT::SendFlowEvent("ON_QUIT_TITAN");
        break;
    case eType::War:
        if (submitResults) FinishWarAttack();
        ZT::SendFlowEvent("ON_QUIT_WAR");
        break;
    default: break;
    }
}
