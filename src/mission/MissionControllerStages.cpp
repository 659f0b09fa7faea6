// What a mission's stages are made of, how each begins, and which tiles fall in it.
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "battle/board/Cell.h"
#include "battle/rules/M3Game.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/maths/MathUtils.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "mission/MissionController.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include <fmt/ranges.h>

using engine::World;
using ZT::ListExtensions::GetRandomElement;
using eType = eMissionType;

static constexpr float SHORT_BATTLE = 90; // seconds: of titans and races
static constexpr int RIVALS = 9;          // in a race
static const std::string RACE_LAYOUT = "front_10_";
static const std::vector<std::string> RIVAL_IDS{"DocksMob1_R", "DocksMob1_G", "DocksMob1_B", "DocksMob1_Y", "DocksMob1_P"};
static const std::vector<float> ENEMY_VARIATIONS{0, 0.25f, 0.5f, 0.75f, 1}; // where the stats lie between their lowest and highest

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

void MissionController::InitStructure(const MissionDefinition& definition)
{
    const auto structure = MissionParams::Instance()->FindStructure(definition.m_structure);
    ZT::Assert::TestFormat(bool(structure), "Unable to find mission with structure: {0}", definition.m_structure);
    m_mission = {.m_props = definition.m_props};
    for (const StageStructure& stage : NeedRow(structure).m_stages) {
        m_mission.m_stages.push_back({.m_locale = stage.m_locale});
        if (m_mission.m_stages.size() == structure->m_stages.size())
            FillBossStage(definition, stage, m_mission.m_stages.back());
        else
            FillStage(definition, stage, m_mission.m_stages.back());
    }
}

static std::vector<std::string> LayoutsFor(const StageStructure& structure, int enemies)
{
    auto layouts = structure.m_layouts;
    std::erase_if(layouts, [&](const auto& layout) { return MissionParams::GetNumEnemiesFromLayoutPrefix(layout) != enemies; });
    return layouts;
}

// The mob stands on both sides of the bosses.
void MissionController::FillBossStage(const MissionDefinition& definition, const StageStructure& structure, MissionStage& stage)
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

void MissionController::FillStage(const MissionDefinition& definition, const StageStructure& structure, MissionStage& stage)
{
    const MissionParams& params = *MissionParams::Instance();
    const float luck = ZT::ListExtensions::DrawRandom();
    int count = luck >= 1 - params.m_fiveEnemiesOdds ? 5 : luck <= params.m_threeEnemiesOdds ? 3 : 4;
    const auto fitting = LayoutsFor(structure, count);
    stage.m_layout = GetRandomElement(fitting.empty() ? structure.m_layouts : fitting);
    if (fitting.empty()) count = MissionParams::GetNumEnemiesFromLayoutPrefix(stage.m_layout);
    for (int i = 0; i < count; ++i) stage.m_enemies.push_back(MakeEnemy(definition, [] { return GetRandomElement(ENEMY_VARIATIONS); }));
}

// Beginning one

MissionController::EnemyRecords MissionController::GetEnemyData(const std::vector<MissionEnemy>& enemies)
{
    const auto control = M3StageControl::Instance();
    EnemyRecords records;
    for (const MissionEnemy& enemy : enemies)
        records.push_back(std::make_shared<BattleEnemyData>(enemy, !control || control->m_spawnEnemiesInCar));
    return records;
}

void MissionController::InitStage()
{
    M3Game& game = *M3Game::Instance();
    const MissionStage stage = CurrentStage();
    switch (m_missionType) {
    case eType::Raid:
    case eType::War: {
        const auto& defenders = M3PlayerTeam::Instance()->Enemies;
        game.InitRaid({defenders.begin(), defenders.end()}, stage.m_layout);
        const bool isWar = m_missionType == eType::War;
        game.InitTimeLimit(isWar ? WarParams::Instance()->m_attackTime : ClientTweakParams::Instance()->m_raidAttackTime, 0,
                           isWar ? MaxBattleTimestamp : -1);
        break;
    }
    case eType::Tutorial:
        game.InitTutorial(m_currentStageIndex, GetEnemyData(stage.m_enemies), stage.m_layout, m_tutorialMission->m_enemyMoves);
        break;
    case eType::Titan: InitTitanStage(stage); break;
    case eType::Race: InitRaceStage(); break;
    default: game.Init(m_currentStageIndex, GetEnemyData(stage.m_enemies), stage.m_layout);
    }
}

void MissionController::InitTitanStage(const MissionStage& stage)
{
    const PlayerClanData& clan = *PlayerData::GetClanData();
    const TitanData& titan = clan.GetTitanData();
    if (const size_t count = m_titan->m_stages.size(); size_t(m_currentStageIndex) >= count) {
        Debug::LogErrorFormat("Stage index {} greater than stage count of {}", m_currentStageIndex, count);
        m_currentStageIndex = 0;
    }
    const EnemyRecords enemies = GetEnemyData(stage.m_enemies);
    const size_t index = size_t(m_currentStageIndex);
    const size_t known =
        titan.m_modeData && index < titan.m_modeData->m_stages.size() ? titan.m_modeData->m_stages[index].m_enemies.size() : 0;
    for (size_t i = 0; i < std::min(known, enemies.size()); ++i) enemies[i]->Name = "TEXT_Titan_" + m_titan->m_id;
    if (index == 0) { // the others are its minions, which lend it armour
        float armour = 0, maxArmour = 0;
        titan.GetArmorBuff(armour, maxArmour);
        for (const auto& enemy : enemies) {
            if (enemy->Health <= 0) continue;
            enemy->Armor = armour;
            enemy->MaxArmor = maxArmour;
        }
    }
    const bool hasMoreTime = clan.IsBuffEffectActive(eClanBuffCategory::titan, eClanBuffType::titan_time);
    M3Game::Instance()->InitTitan(m_currentStageIndex, enemies, stage.m_layout);
    M3Game::Instance()->InitTimeLimit(SHORT_BATTLE, hasMoreTime ? ClanBuffParams::Instance()->m_extraTitanTime : 0, -1);
}

void MissionController::InitRaceStage()
{
    const EnemyStats& stats = MissionParams::Instance()->m_missions.at(0)->m_enemyStats;
    std::vector<MissionEnemy> rivals;
    for (int i = 0; i < RIVALS; ++i)
        rivals.push_back({.m_id = GetRandomElement(RIVAL_IDS),
                          .m_attack = stats.m_attackMax,
                          .m_defence = stats.m_defenceMax,
                          .m_health = stats.m_healthMax});
    M3Game::Instance()->InitRace(GetEnemyData(rivals), RACE_LAYOUT);
    M3Game::Instance()->InitTimeLimit(SHORT_BATTLE, 0, -1);
}

// Tiles

static constexpr int NEVER = std::numeric_limits<int>::max(); // draws until the scores are drawn anew

void MissionController::SetTileScore(eElement colour, int score)
{
    m_tileScores.at(size_t(colour)) = score;
    m_tilesToRefreshScores = NEVER;
}

void MissionController::ClearTileScores()
{
    m_tilesToRefreshScores = MissionParams::Instance()->m_tilesToRefreshScores;
    ResetTileScores(true);
}

void MissionController::ReadTileScores()
{
    const MissionParams& params = *MissionParams::Instance();
    m_minTileScore = params.m_minTileScore;
    m_maxTileScore = params.m_maxTileScoreV2;
    if (m_tilesToRefreshScores != NEVER) ClearTileScores();
}

void MissionController::ResetTileScores(bool forceAll)
{
    for (int& score : m_tileScores)
        if (forceAll || score > 0) score = World::Current().GetRandom().Range(m_minTileScore, m_maxTileScore);
    m_scoredTileCount = 0;
}

eElement MissionController::GetRandomTileColour()
{
    static const std::vector<eElement> COLOURS_IN_ORDER(Cell::ALL_COLOURS.begin(), Cell::ALL_COLOURS.end());
    if (++m_scoredTileCount > m_tilesToRefreshScores) ResetTileScores(false);
    const float luck = std::min(ZT::ListExtensions::DrawRandom(), std::nextafter(1.f, 0.f)); // 1 would give the last one, even if it is off
    return GetRandomElement(COLOURS_IN_ORDER, m_tileScores, luck);
}

void MissionController::OverrideGemPattern(const std::vector<std::string>& rows)
{
    m_overrideGems = rows;
    m_nextOverrideGemRow = {};
}

eElement MissionController::GetNextGem(int column)
{
    size_t& row = m_nextOverrideGemRow.at(size_t(column));
    if (row < m_overrideGems.size()) {
        const std::string& letters = m_overrideGems[row++];
        const char letter = size_t(column) < letters.size() ? letters[size_t(column)] : 'x';
        if (const size_t colour = std::string_view("RGBPY").find(letter); colour != std::string_view::npos) return eElement(colour);
    }
    return GetRandomTileColour();
}
