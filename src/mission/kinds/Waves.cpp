#include "mission/kinds/Waves.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Utf8.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/missions/CutSceneParams.h"
#include "mission/MissionController.h"
#include <fmt/ranges.h>

using ZT::ListExtensions::GetRandomElement;

static const std::vector<float> ENEMY_VARIATIONS{0, 0.25f, 0.5f, 0.75f, 1}; // where the stats lie between their lowest and highest

namespace Kinds {

void Waves::TakeDefinition(std::shared_ptr<const MissionDefinition> definition)
{
    const MissionDefinition& mission = *definition;
    m_controller.CurrentMission = definition;
    m_controller.FuelCost = mission.m_fuelCost;
    m_controller.MissionPresentationType = mission.m_presentationType;
    m_played.m_resourcesPerEnemy = mission.m_resourcesPerEnemy;
    m_played.m_enemyDamageMultiplier = mission.m_enemyDamageMultiplier;
    m_played.m_enemyHealthMultiplier = mission.m_enemyHealthMultiplier;
}

void Waves::FindCutscenes()
{
    const auto find = [&](const char* when) {
        const std::string name = engine::LowerCase(m_controller.CurrentMission->m_id) + when;
        return CutSceneParams::Instance()->HasCutScene(name) ? name : "";
    };
    m_controller.IntroCutscene = find("_intro");
    m_controller.OutroCutscene = find("_outro");
}

// Making stages

static int Between(int min, int max, float at) { return int(float(min) + float(max - min) * at); }

template <class F> static MissionEnemy MakeEnemy(const MissionDefinition& definition, F variation)
{
    const EnemyStats& stats = definition.m_enemyStats;
    return {.m_id = GetRandomElement(definition.m_enemies),
            .m_attack = Between(stats.m_attackMin, stats.m_attackMax, variation()),
            .m_defence = Between(stats.m_defenceMin, stats.m_defenceMax, variation()),
            .m_health = Between(stats.m_healthMin, stats.m_healthMax, variation())};
}

static std::vector<std::string> LayoutsFor(const StageStructure& structure, int enemies)
{
    auto layouts = structure.m_layouts;
    std::erase_if(layouts, [&](const auto& layout) { return MissionParams::GetNumEnemiesFromLayoutPrefix(layout) != enemies; });
    return layouts;
}

// The mob stands on both sides of the bosses.
static void FillBossStage(const MissionDefinition& definition, const StageStructure& structure, MissionStage& stage)
{
    const int count = int(definition.m_bosses.size() + definition.m_bossMobEnemies.size());
    const auto fitting = LayoutsFor(structure, count);
    if (fitting.empty())
        Debug::LogErrorFormat("Failed to find layout for boss stage, looked for layout ending with _{} but only found {}", count,
                              fmt::join(structure.m_layouts, ","));
    stage.m_layout = GetRandomElement(fitting.empty() ? structure.m_layouts : fitting);
    stage.m_enemies = definition.m_bosses;
    for (size_t slot = 0; slot < definition.m_bossMobEnemies.size(); ++slot)
        stage.m_enemies.insert(slot % 2 ? stage.m_enemies.end() : stage.m_enemies.begin(), MakeEnemy(definition, [] { return 0.5f; }));
}

static void FillStage(const MissionDefinition& definition, const StageStructure& structure, MissionStage& stage)
{
    const MissionParams& params = *MissionParams::Instance();
    const float luck = ZT::ListExtensions::DrawRandom();
    int count = luck >= 1 - params.m_fiveEnemiesOdds ? 5 : luck <= params.m_threeEnemiesOdds ? 3 : 4;
    const auto fitting = LayoutsFor(structure, count);
    stage.m_layout = GetRandomElement(fitting.empty() ? structure.m_layouts : fitting);
    if (fitting.empty()) count = MissionParams::GetNumEnemiesFromLayoutPrefix(stage.m_layout);
    for (int i = 0; i < count; ++i) stage.m_enemies.push_back(MakeEnemy(definition, [] { return GetRandomElement(ENEMY_VARIATIONS); }));
}

void Waves::MakeStages()
{
    const MissionDefinition& definition = *m_controller.CurrentMission;
    const auto structure = MissionParams::Instance()->FindStructure(definition.m_structure);
    ZT::Assert::TestFormat(bool(structure), "Unable to find mission with structure: {0}", definition.m_structure);
    Mission& mission = m_played.m_mission;
    mission = {.m_props = definition.m_props};
    for (const StageStructure& stage : NeedRow(structure, definition.m_structure).m_stages) {
        mission.m_stages.push_back({.m_locale = stage.m_locale});
        if (mission.m_stages.size() == structure->m_stages.size())
            FillBossStage(definition, stage, mission.m_stages.back());
        else
            FillStage(definition, stage, mission.m_stages.back());
    }
}

void Waves::SetupStage() { M3Game::Instance()->Init(m_played.m_stageIndex, GetEnemyData(), Stage().m_layout); }

// The end

void Waves::StageFinished(eMissionState state)
{
    const bool isSideMission = m_controller.IsSideMission();
    if (state == eMissionState::Lost) {
        m_controller.ShowFailedMissionTips = true;
        m_controller.OutroCutscene.clear(); // the other side gives up there
        m_played.m_state = state;
        const float fraction = float(m_played.m_stageIndex) / float(m_controller.GetStageCount());
        m_controller.SendCompleteLevelLogic(m_played.m_missionIndex, isSideMission, fraction, false);
        if (const auto stage = M3StageControl::Instance()) stage->MissionLost();
    } else if (m_controller.IsFinalStage()) {
        m_controller.WinLevel(m_played.m_missionIndex, isSideMission, false);
    } else {
        GoToNextStage();
        M3PlayerTeam::Instance()->ClearEnemies();
    }
}

}
