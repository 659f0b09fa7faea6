#include "devtools/simulation/TitanTest.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Json.h"
#include "foundation/Debug.h"
#include "gamedata/missions/MissionParams.h"
#include "requests/BattleReport.h"
#include "server/ServerTransactionController.h"
#include <chrono>
#include <fmt/chrono.h>

using engine::Value;

static const CSVWriter::Row HEADINGS{"Titan Id",
                                     "Team Index",
                                     "Team Power",
                                     "Damage",
                                     "Tile Hits",
                                     "Hero Damage",
                                     "",
                                     "Damage Per Tile",
                                     "",
                                     "Player Tile",
                                     "Player Special",
                                     "Player Heal",
                                     "",
                                     "Gems",
                                     "Bombs",
                                     "Max Combo",
                                     "Moves",
                                     "",
                                     "Enemy Attack",
                                     "Enemy Special",
                                     "Enemy Heal",
                                     "",
                                     "Num Enemy Attacks",
                                     "Num Enemy Specials",
                                     "Num Weakpoints Hit",
                                     "",
                                     "Heroes Killed",
                                     "Time Passed",
                                     "Time Remaining"};

std::string TitanTest::Run(const engine::WorldOptions& game, const std::string& folder)
{
    m_played = 0;
    FastBattle::PlayAll(
        game, [this] { return Plan(); }, [this](FastBattle& battle, size_t index) { Play(battle, index); }, m_played, m_cores);
    return Finish(folder);
}

std::string TitanTest::Finish(const std::string& folder)
{
    if (!m_testBalance) return "";
    m_writer = {};
    m_writer.SetHeadings(HEADINGS);
    for (const Attack& attack : m_attacks) {
        if (attack.m_row.empty()) continue; // it was left
        for (size_t column = 0; column < attack.m_row.size(); ++column) m_writer.SetColumn(column, attack.m_row[column]);
        m_writer.NewRow();
    }
    const std::string file = fmt::format("{}/TitanSimulationResults_{:%Y.%m.%d_%H.%M.%S}.csv", folder, fmt::localtime(std::time(nullptr)));
    m_writer.Save(file);
    return file;
}

size_t TitanTest::Plan()
{
    const TestTeams teams = TestTeams::OfEachRarity();
    m_teams.clear();
    if (m_teamIndices.empty()) m_teams = teams.m_teams;
    for (const int index : m_teamIndices) m_teams.push_back(teams.m_teams.at(size_t(index)));
    std::ranges::stable_sort(m_teams, {}, &TestTeams::Team::m_power);

    const auto& titans = MissionParams::Instance()->m_titanDefinitions;
    std::vector<std::string> ids = m_titanIds;
    for (const auto& titan : titans)
        if (m_titanIds.empty() && !titan->m_disabled) ids.push_back(titan->m_id);
    m_attacks.clear();
    for (const std::string& id : ids) {
        const TitanDefinition& titan = ChooseRow(titans, id);
        if (titan.m_mode != eTitanMode::KILL_ALL) {
            Debug::LogErrorFormat("Titan mode not supported. mode = {}", engine::EnumText(titan.m_mode));
            continue;
        }
        if (m_testBalance) {
            for (int team = 0; team < int(m_teams.size()); ++team) m_attacks.insert(m_attacks.end(), size_t(m_numRepeats), {id, team, 0});
        } else {
            for (int stage = 0; stage < int(titan.m_stages.size()); ++stage) m_attacks.push_back({id, int(m_teams.size()) - 1, stage});
        }
    }
    return m_attacks.size();
}

// In the first stage only the titan itself is left; of another one everybody, for otherwise there would be nobody to fight.
static void TellWhoIsLeft(const TitanDefinition& titan, int stageIndex)
{
    const Value stages = Value::NewList();
    for (const MissionStage& stage : titan.m_stages) {
        const Value enemies = Value::NewList();
        for (const MissionEnemy& enemy : stage.m_enemies) {
            const bool isLeft = int(stages.Size()) == stageIndex && (stageIndex > 0 || enemies.Size() == 0);
            enemies.Add(Value::NewObject({{"health", isLeft ? enemy.m_health : 0}, {"max_health", enemy.m_health}}));
        }
        stages.Add(Value::NewObject({{"enemies", enemies}}));
    }
    const Value known = Value::NewObject({{"state", "ACTIVE"}, {"mode", "KILL_ALL"}, {"titan_id", titan.m_id}, {"stages", stages}});
    ServerTransactionController::Instance()->ProcessClientCommand("setTitanData", engine::WriteJson(known), nullptr);
}

static void Disarm(const std::string& titanId)
{
    auto& titans = MissionParams::Instance()->m_titanDefinitions;
    auto& titan = *std::ranges::find(titans, titanId, [](const auto& one) { return one->m_id; });
    const auto harmless = std::make_shared<TitanDefinition>(*titan);
    for (MissionStage& stage : harmless->m_stages)
        for (MissionEnemy& enemy : stage.m_enemies) enemy.m_attack = 0;
    titan = harmless;
}

void TitanTest::SetupMission(MissionController& mission, size_t index) const
{
    const Attack& attack = m_attacks[index];
    if (m_disableTitanAttackDamage) Disarm(attack.m_titanId);
    M3PlayerTeam::Instance()->Init(m_teams[size_t(attack.m_teamIndex)].ToRoster(), {});
    TellWhoIsLeft(*FindRow(MissionParams::Instance()->m_titanDefinitions, &TitanDefinition::m_id, attack.m_titanId), attack.m_stageIndex);
    mission.InitTitan(attack.m_titanId, attack.m_stageIndex, 0);
}

void TitanTest::FillMana()
{
    const M3Game& game = *M3Game::Instance();
    if (game.GetEnemies().size() > 4) return;
    for (const auto& enemy : game.GetEnemies()) enemy->GetBattleActor()->AddMana(1);
}
bool TitanTest::HasSeenEnough() const
{
    constexpr int TURNS_OF_A_LOOK = 3;
    return !m_testBalance && M3Game::Instance()->TotalTurns() > TURNS_OF_A_LOOK;
}

void TitanTest::Play(FastBattle& battle, size_t index)
{
    battle.Begin(m_seed * 1'000'003 + index + 1, [&](MissionController& mission) { SetupMission(mission, index); });
    if (!m_testBalance) FillMana();
    M3Autoplay::Instance()->Toggle();
    while (!battle.IsOver() && !HasSeenEnough()) battle.Wait();
    Record(index, MissionController::Instance()->TakeReport().TotalDamage());
}

void TitanTest::Record(size_t index, int totalDamage)
{
    Attack& attack = m_attacks[index];
    constexpr float SECONDS = 90;
    const M3Game& game = *M3Game::Instance();
    const GameplayTracker& tracker = *GameplayTracker::Instance();
    int heroDamage = 0, killed = 0;
    for (const auto& hero : M3PlayerTeam::Instance()->Heroes) {
        if (!hero) continue;
        heroDamage += hero->HealthStat() - int(hero->Health);
        killed += hero->Health <= 0;
    }
    const auto& dealt = tracker.GetPlayerDamageStats();
    const auto& taken = tracker.GetEnemyDamageStats();
    const auto of = [](const GameplayTracker::PerHitType& damage, eHitType type) { return damage[size_t(type)]; };
    CSVWriter row;
    row.SetHeadings(HEADINGS);
    row.SetColumn("Titan Id", attack.m_titanId);
    row.SetColumn("Team Index", attack.m_teamIndex);
    row.SetColumn("Team Power", m_teams[size_t(attack.m_teamIndex)].m_power);
    row.SetColumn("Damage", totalDamage);
    row.SetColumn("Tile Hits", game.TotalTileHits());
    row.SetColumn("Hero Damage", heroDamage);
    row.SetColumn("Damage Per Tile", game.TotalTileHits() ? totalDamage / game.TotalTileHits() : 0);
    row.SetColumn("Player Tile", of(dealt, eHitType::TILE));
    row.SetColumn("Player Special", of(dealt, eHitType::SPECIAL));
    row.SetColumn("Player Heal", tracker.PlayerHealHP());
    row.SetColumn("Gems", tracker.GemsTriggered());
    row.SetColumn("Bombs", tracker.BombsTriggered());
    row.SetColumn("Max Combo", tracker.MaxCombo());
    row.SetColumn("Moves", game.TotalTurns());
    row.SetColumn("Enemy Attack", of(taken, eHitType::TILE));
    row.SetColumn("Enemy Special", of(taken, eHitType::SPECIAL));
    row.SetColumn("Enemy Heal", tracker.EnemyHealHP());
    row.SetColumn("Num Enemy Attacks", game.TotalEnemyAttacks());
    row.SetColumn("Num Enemy Specials", game.TotalEnemySpecials());
    row.SetColumn("Num Weakpoints Hit", tracker.TitanStuns());
    row.SetColumn("Heroes Killed", killed);
    row.SetColumn("Time Passed", SECONDS - game.TimeRemaining());
    row.SetColumn("Time Remaining", game.TimeRemaining());
    attack.m_row = row.LastRow();
}
