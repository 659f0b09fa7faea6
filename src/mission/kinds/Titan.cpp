#include "mission/kinds/Titan.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/M3Game.h"
#include "foundation/Debug.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "gamedata/missions/EnemyParams.h"
#include "mission/MissionController.h"
#include "mission/MissionTools.h"
#include "player/clan/PlayerClanData.h"
#include "player/roster/RosterData.h"
#include "report/AeoEvents.h"
#include "report/Analytics.h"
#include "requests/BattleReport.h"
#include "requests/VersusRequests.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::EnumText, engine::Value;

static constexpr size_t MOST_AT_ONCE = 5; // more come one after the other
static constexpr float SECONDS = 90;

namespace Kinds {

static const TitanData::TitanStage* FindKnownStage(int index)
{
    const auto& titan = PlayerData::GetClanData()->GetTitanData().m_modeData;
    return titan && size_t(index) < titan->m_stages.size() ? &titan->m_stages[size_t(index)] : nullptr;
}

static void TakeHealth(MissionStage& stage, int index)
{
    const auto known = FindKnownStage(index);
    for (size_t i = 0; known && i < std::min(stage.m_enemies.size(), known->m_enemies.size()); ++i) {
        stage.m_enemies[i].m_health = known->m_enemies[i].m_maxHealth;
        stage.m_enemies[i].m_currentHealth = known->m_enemies[i].m_health;
    }
}

Titan::Titan(MissionController& controller, const std::string& titanId, int stageIndex, double finishTime)
    : MissionKind(controller), m_titan(FindRow(MissionParams::Instance()->m_titanDefinitions, &TitanDefinition::m_id, titanId)),
      m_startTime(std::trunc(ServerTime::GetCurrentTimeInSeconds())), m_finishTime(finishTime)
{
    m_played.m_mission = {.m_stages = NeedRow(m_titan, titanId).m_stages};
    m_played.m_titanId = titanId;
    m_played.m_stageIndex = stageIndex;
    MissionStage& stage = m_played.m_mission.m_stages.at(size_t(stageIndex));
    TakeHealth(stage, stageIndex);
    if (stage.m_enemies.size() > MOST_AT_ONCE) controller.MissionPresentationType = ePresentationType::EnemyCountdown;
}

bool Titan::UpdateHealth()
{
    const auto known = FindKnownStage(m_played.m_stageIndex);
    if (!known || known->IsDefeated()) return false;
    TakeHealth(m_played.m_mission.m_stages.at(size_t(m_played.m_stageIndex)), m_played.m_stageIndex);
    return true;
}

// Before the battle

TeamRules Titan::GetTeamRules() const
{
    return {.m_fuelType = PlayerResources::eFuelType::titan_fuel, .m_fuelCost = 1, .m_allowsItems = AllowsItems()};
}

static void StrengthenByClan(const PlayerClanData& clan)
{
    if (!clan.IsBuffEffectActive(eClanBuffCategory::titan, eClanBuffType::titan_attack_bonus)) return;
    const int power = int(ClanBuffParams::Instance()->m_titanAttackStatMultiplier * 100);
    for (const auto& hero : M3PlayerTeam::Instance()->Heroes)
        if (hero) hero->Buffs.ApplyStaticBuff(ActorBuffs::eBuffType::TitanAttack, power);
}

void Titan::Begin(const RosterData::Team&, engine::Action<> hasBegun)
{
    if (!UpdateHealth())
        return ConfirmationDialog::Instance()->Tell("TEXT_KingpinStageDefeatedTitle", "TEXT_KingpinStageDefeatedMessage", "overlay",
                                                    [](bool) { ZT::SendFlowEvent("ON_BACK"); });
    const PlayerClanData& clan = *PlayerData::GetClanData();
    StrengthenByClan(clan);
    ZT::FEScreenManager::Instance()->PushScreen("LoadingScreen", "loading");
    float wait = 0;
    const auto request = std::make_shared<GenericServerTransactionLogic>("startTitanBattle");
    request->AddData("stage", m_played.m_stageIndex);
    request->AddData("clan_id", clan.GetClanId());
    request->AddData("use_bonus_fuel", clan.GetBuffTitanFuel(wait) > 0); // the clan's goes first
    request->Submit([hasBegun, id = m_played.m_titanId, stage = m_played.m_stageIndex](TransactionLogic&) {
        Analytics::Log("start_titan", Value::NewObject({{"titan_id", id}, {"stage", stage}}));
        hasBegun();
    });
}

// The battle

void Titan::SetupStage()
{
    const MissionStage stage = Stage();
    int& index = m_played.m_stageIndex;
    if (const size_t count = m_titan->m_stages.size(); size_t(index) >= count) {
        Debug::LogErrorFormat("Stage index {} greater than stage count of {}", index, count);
        index = 0;
    }
    const EnemyRecords enemies = GetEnemyData(stage.m_enemies);
    const auto known = FindKnownStage(index);
    for (size_t i = 0; known && i < std::min(known->m_enemies.size(), enemies.size()); ++i)
        enemies[i]->Name = "TEXT_Titan_" + m_titan->m_id;
    if (index == 0) ArmTitan(enemies);
    const bool hasMoreTime = PlayerData::GetClanData()->IsBuffEffectActive(eClanBuffCategory::titan, eClanBuffType::titan_time);
    M3Game::Instance()->InitTitan(index, enemies, stage.m_layout);
    M3Game::Instance()->InitTimeLimit(SECONDS, hasMoreTime ? ClanBuffParams::Instance()->m_extraTitanTime : 0, -1);
}

void Titan::ArmTitan(const EnemyRecords& enemies) const
{
    float armour = 0, most = 0;
    PlayerData::GetClanData()->GetTitanData().GetArmorBuff(armour, most);
    for (const auto& enemy : enemies) {
        if (enemy->Health <= 0) continue;
        enemy->Armor = armour;
        enemy->MaxArmor = most;
    }
}

void Titan::StageFinished(eMissionState state)
{
    const BattleReport report = EndMission(state);
    std::make_shared<FinishTitanBattleLogic>(m_titan->m_id, m_startTime, m_finishTime, report)
        ->Submit([dict = DescribeTitan(report)](TransactionLogic&) {
            Analytics::Log("finish_titan", dict);
            Analytics::UpdateMissionBuckets(true);
        });
    ZT::SendFlowEvent("ON_TITAN_FINISHED");
    if (const auto events = AeoEvents::Instance()) events->OnFinishLevel(report.m_match5, report.IsWon(), m_titan->m_id);
    M3PlayerTeam::Instance()->ClearEnemies();
    MissionTrial::Current().OnMissionFinished(report.TotalDamage());
}

void Titan::Quit(bool)
{
    std::make_shared<QuitTitanLogic>(m_titan->m_id, m_controller.TakeReport())->Submit();
    ZT::SendFlowEvent("ON_QUIT_TITAN");
}

// For the analytics

static std::string FirstElement(const MissionStage& stage)
{
    const auto enemy = stage.m_enemies.empty() ? nullptr : EnemyParams::Instance()->FindEnemyDefinition(stage.m_enemies.front().m_id);
    return enemy ? std::string(EnumText(enemy->m_element)) : "";
}

Value Titan::DescribeTitan(const BattleReport& report) const
{
    const RosterData& roster = *PlayerData::GetRoster();
    const MissionStage& stage = m_titan->m_stages.at(size_t(report.m_waveIndex));
    const int damage = report.TotalDamage();

    const Value dict = Value::NewObject();
    dict.Set("titan_id", m_titan->m_id);
    dict.Set("titan_enemy_id", stage.m_enemies.empty() ? "" : stage.m_enemies.front().m_id);
    dict.Set("titan_finish_time", m_finishTime);
    dict.Set("is_minion", report.m_waveIndex > 0);
    dict.Set("titan_element", FirstElement(m_titan->m_stages.front()));
    dict.Set("titan_minibosses_element", FirstElement(stage));
    dict.Set("difficulty", m_titan->m_difficulty);
    dict.Set("stage", report.m_waveIndex);
    dict.Set("damage", Value::NewList(report.m_enemyDamage));
    dict.Set("team_id", report.m_teamId);
    dict.Set("total_damage", damage);
    dict.Set("tile_hits", report.m_tileHits);
    dict.Set("average_tile_damage", report.m_tileHits ? damage / report.m_tileHits : 0);
    dict.Set("team_power", roster.GetTeamPower(report.m_teamId));
    dict.Set("time_remaining", report.m_timeRemaining);
    dict.Set("state", EnumText(report.m_state));
    report.SetTurns(dict);
    report.SetEnemyTurns(dict);
    dict.Set("balance_version", MissionParams::Instance()->m_balanceVersion);
    report.SetMoves(dict);
    dict.Set("total_stuns", report.m_titanStuns);
    report.LogGems(dict);
    roster.AddTeamAnalytics(dict, report.m_teamId, "attack_team");
    report.LogAttackStats(dict);
    report.LogFramerate(dict);
    dict.Set("mission_load_time", report.m_loadTime);
    return dict;
}

}
