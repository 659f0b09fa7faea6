// What the graph of a stage does to bring its scenes, its actors and its camera.
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3StageControl.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"
#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/M3GameplayCamera.h"
#include "battleview/cameras/VirtualCamera.h"
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "mission/MissionController.h"

using engine::Describe, engine::GraphAction, engine::GraphEvent;

namespace Match3 {

// Which way a stage begins, by the layout in which its enemies stand.
struct Transition {
    std::string m_layoutPrefix;
    GraphEvent m_event;
    static const bool g_described;
};
const bool Transition::g_described =
    Describe<Transition>("Match3.Transition").Set<&Transition::m_layoutPrefix>("layout").Set<&Transition::m_event>("event");

class StageAction : public GraphAction {
protected:
    std::vector<Transition> m_transitions;

    void ChooseTransition(const std::string& layout)
    {
        const auto fits = [&](const Transition& one) { return layout.starts_with(one.m_layoutPrefix); };
        const auto found = layout.empty() ? m_transitions.end() : std::ranges::find_if(m_transitions, fits);
        m_transition = found == m_transitions.end() ? "" : found->m_event;
    }
    void OnReady()
    {
        if (!IsActive()) return;
        if (!m_transition.empty()) SendEvent(m_transition);
        Finish();
    }

private:
    std::string m_transition;
    static const bool g_described;
};
const bool StageAction::g_described = Describe<StageAction>("Match3.StageAction").Set<&StageAction::m_transitions>("transition");

// When the next stage is elsewhere, the whole scene goes, and its graph with it: then this never finishes.
class PrepareForNextStage : public StageAction {
    void OnEnter() override
    {
        ChooseTransition(MissionController::Instance()->GetNextLayoutInSameScene());
        MissionController::Instance()->PrepareForNextStage({this, &PrepareForNextStage::OnReady});
    }
    static const bool g_described;
};
const bool PrepareForNextStage::g_described = Describe<PrepareForNextStage>("Match3.PrepareForNextStage");

class SetupStageActors : public StageAction {
    std::string m_storeCamera;
    int m_storeWaveIndex = 0;

    void OnEnter() override
    {
        MissionController& mission = *MissionController::Instance();
        const std::string layout = mission.GetStageLayout();
        ChooseTransition(layout);
        FindCamera(layout);
        m_storeWaveIndex = mission.GetCurrentStageIndex();
        mission.SetupNextStage({this, &SetupStageActors::OnReady});
    }

    // "front_10_" is shown by the camera for "front_10", or else by that for "front".
    void FindCamera(const std::string& layout)
    {
        const auto cameras = ZT::CameraManager::CameraManager::Instance()->Owner().GetAllBelow<M3GameplayCamera>(true);
        std::string root = layout;
        for (size_t cut = root.rfind('_'); cut != std::string::npos; cut = root.rfind('_')) {
            root.erase(cut);
            for (const auto& camera : cameras)
                if (camera->LayoutGroupRoot() && camera->LayoutGroupRoot()->Name() == root) {
                    m_storeCamera = camera->GetAbove<ZT::CameraManager::VirtualCamera>()->m_id;
                    return;
                }
        }
        LogError("No camera found pointing at layout root for " + layout);
    }
    static const bool g_described;
};
const bool SetupStageActors::g_described = Describe<SetupStageActors>("Match3.SetupStageActors")
                                               .Set<&SetupStageActors::m_storeCamera>("camera")
                                               .Set<&SetupStageActors::m_storeWaveIndex>("wave");

class WaitForStageReady : public GraphAction {
    void OnUpdate() override
    {
        if (MissionController::Instance()->IsStageReady()) Finish();
    }
    static const bool g_described;
};
const bool WaitForStageReady::g_described = Describe<WaitForStageReady>("Match3.WaitForStageReady");

class ReInitMission : public GraphAction {
    GraphEvent m_quest; // sent when it belongs to one
    void OnEnter() override
    {
        MissionController& mission = *MissionController::Instance();
        if (mission.GetMissionType() == eMissionType::Campaign) {
            mission.InitMission(mission.GetMissionId(), 0);
        } else {
            mission.InitQuest(mission.DistrictIndex, mission.MissionIndex(), mission.GetMissionId());
            SendEvent(m_quest);
        }
        Finish();
    }
    static const bool g_described;
};
const bool ReInitMission::g_described = Describe<ReInitMission>("Match3.ReInitMission").Set<&ReInitMission::m_quest>("quest");

class ProcessMissionEnd : public GraphAction {
    void OnEnter() override
    {
        MissionController::Instance()->OnMissionFinished();
        Finish();
    }
    static const bool g_described;
};
const bool ProcessMissionEnd::g_described = Describe<ProcessMissionEnd>("Match3.ProcessMissionEnd");

}

class SetActorsEnabled : public GraphAction {
    eActorType m_actorType = eActorType::ENEMY;
    bool m_enable = false;

    void OnEnter() override
    {
        const M3Game& game = *M3Game::Instance();
        if (m_actorType == eActorType::ENEMY) {
            for (const auto& enemy : game.GetEnemies())
                if (enemy->Health().IsAlive()) enemy->GetActor()->Owner().SetActive(m_enable);
        } else if (m_actorType != eActorType::PROP) {
            for (const auto& hero : game.PlayerActors())
                if (hero) hero->GetBattleActor()->GetActor()->Owner().SetActive(m_enable);
        }
        Finish();
    }
    static const bool g_described;
};
const bool SetActorsEnabled::g_described =
    Describe<SetActorsEnabled>("SetActorsEnabled").Set<&SetActorsEnabled::m_actorType>("type").Set<&SetActorsEnabled::m_enable>("enabled");

class SetEnemiesSpawnInCar : public GraphAction {
    bool m_spawnInCar = true;
    void OnEnter() override
    {
        M3StageControl::Instance()->m_spawnEnemiesInCar = m_spawnInCar;
        Finish();
    }
    static const bool g_described;
};
const bool SetEnemiesSpawnInCar::g_described =
    Describe<SetEnemiesSpawnInCar>("SetEnemiesSpawnInCar").Set<&SetEnemiesSpawnInCar::m_spawnInCar>("in_car");
