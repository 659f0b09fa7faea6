#include "screens/clan/titan/ClanHomeTitanPanel.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "foundation/text/TimeString.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/clan/PlayerClanData.h"
#include "player/WhoPlays.h"
#include "screens/clan/titan/TitanWidgets.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value, ZT::Localization, ZT::StringUtils;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }
static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

void ClanHomeTitanPanel::OnEnable()
{
    if (!PlayerData::Instance()) return;
    Clan().m_titanUpdatedEvents.Add(this, &ClanHomeTitanPanel::UpdateTitanData);
    UpdateTitanData();
}

void ClanHomeTitanPanel::OnDisable()
{
    if (PlayerData::Instance()) Clan().m_titanUpdatedEvents.Remove(this, &ClanHomeTitanPanel::UpdateTitanData);
}

void ClanHomeTitanPanel::RefreshIfActive()
{
    if (Owner().IsActive()) UpdateTitanData();
}

std::string ClanHomeTitanPanel::GetPip() const { return TitanBreadcrumbWidget::GetState(); }

// What is there of it

void ClanHomeTitanPanel::UpdateTitanData()
{
    Stop(m_historyTask);
    Stop(m_expiryWait);
    ZT::Variables& dd = *Get<ZT::Variables>();
    const TitanData& titan = Clan().GetTitanData();
    const bool isThere = titan.m_mode != TitanData::eMode::NONE && titan.m_state != TitanData::eState::NONE;
    const auto definition = isThere ? titan.GetTitanDefinition() : nullptr;
    if (isThere && !definition) ReportOnce("The clan fights a titan that nobody knows");
    if (!definition) {
        dd.SetVariable("state", "None");
        dd.SetVariable("time", titan.m_nextTS);
        return;
    }
    const bool canFight = ShowState(titan);
    const Value stages = DescribeStages(titan, *definition, canFight);
    if (stages.Size()) dd.SetVariable("element", stages[size_t(0)]["element"]);
    dd.SetVariable("stages", stages);
    dd.SetVariable("stage_count", int(stages.Size()));
    dd.SetVariable("name", definition->m_id);
    dd.SetVariable("difficulty", definition->m_difficulty + 1);
    m_cachedTitanHistory = titan.m_history;
    std::ranges::stable_sort(m_cachedTitanHistory, std::greater(), &TitanData::History::m_ts);
    UpdateTitanHistory();
    if (IsRunning()) StartTask(m_historyTask, RenewHistory());
}

bool ClanHomeTitanPanel::ShowState(const TitanData& titan)
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    if (titan.m_state == TitanData::eState::WAIT) {
        dd.SetVariable("state", titan.m_modeData->IsDefeated() ? "Defeat" : "Escape");
        dd.SetVariable("time", titan.m_nextTS);
        return false;
    }
    const bool isActive = Now() < titan.m_finishTS;
    dd.SetVariable("state", isActive ? "Active" : "Processing");
    if (!isActive) return false;
    dd.SetVariable("time", titan.m_finishTS);
    if (IsRunning()) StartTask(m_expiryWait, RefreshTitan(titan.m_finishTS));
    return true;
}

static Value DescribeStage(const TitanData::TitanStage& stage, const EnemyDefinition& enemy, bool canFight)
{
    int64_t health = 0, full = 0;
    for (const auto& one : stage.m_enemies) health += one.m_health, full += one.m_maxHealth;
    return Value::NewObject({{"image", enemy.m_frontendImage},
                             {"health_portion", full > 0 ? float(health) / float(full) : 0.f},
                             {"health_string", StringUtils::GetNiceNumber(health) + " / " + StringUtils::GetNiceNumber(full)},
                             {"can_fight", canFight && health > 0},
                             {"is_dead", health <= 0},
                             {"element", enemy.m_element}});
}

Value ClanHomeTitanPanel::DescribeStages(const TitanData& titan, const TitanDefinition& definition, bool canFight)
{
    const Value stages = Value::NewList();
    for (size_t i = 0; i < definition.m_stages.size(); ++i) {
        const auto& enemies = definition.m_stages[i].m_enemies;
        const auto enemy = enemies.empty() ? nullptr : EnemyParams::Instance()->FindEnemyDefinition(enemies.front().m_id);
        if (!enemy || i >= titan.m_modeData->m_stages.size()) {
            ReportOnce(fmt::format("Nobody knows stage {} of titan {}", i, definition.m_id));
            continue;
        }
        const Value stage = DescribeStage(titan.m_modeData->m_stages[i], *enemy, canFight);
        if (i == 0) {
            float armour = 0, most = 0;
            titan.GetArmorBuff(armour, most);
            stage.Set("has_armor", armour > 0);
            stage.Set("armor", armour);
            stage.Set("max_armor", most);
            stage.Set("armor_percent", most > 0 ? armour / most : 0.f);
        } else {
            const bool hasBuff = i <= definition.m_minionBuffs.size();
            if (!hasBuff) ReportOnce(fmt::format("Titan {} gets nothing from its stage {}", definition.m_id, i));
            const auto buff = hasBuff ? definition.m_minionBuffs[i - 1] : TitanDefinition::MinionBuff();
            stage.Set("buff", buff.m_type);
            stage.Set("buff_amount", buff.m_amount);
        }
        stages.Add(stage);
    }
    return stages;
}

void ClanHomeTitanPanel::ReportOnce(const std::string& fault)
{
    if (std::exchange(m_lastFault, fault) != fault) Debug::LogError(fault, this);
}

engine::Task ClanHomeTitanPanel::RefreshTitan(double finishTime)
{
    co_await ServerTimeAfter(finishTime + 1);
    UpdateTitanData();
}

// Who has hit it

static std::string DescribeAge(double seconds)
{
    constexpr double MINUTE = 60;
    return seconds < MINUTE ? "just now" : Localization::Format("TEXT_X_ago", ZT::TimeString::FormatSecondsAsTime(seconds));
}

void ClanHomeTitanPanel::UpdateTitanHistory()
{
    const Value lines = Value::NewList();
    for (const auto& attack : m_cachedTitanHistory) {
        const auto member = Clan().FindPlayerData(attack.m_playerId);
        lines.Add(
            Value::NewObject({{"text", fmt::format("{}: {} attacked for {} damage", DescribeAge(Now() - attack.m_ts),
                                                   member ? member->m_name : "Ex-member", StringUtils::GetNiceNumber(attack.m_damage))}}));
    }
    Get<ZT::Variables>()->SetVariable("history", lines);
    Get<ZT::Variables>()->SetVariable("has_history", lines.Size() > 0);
}

engine::Task ClanHomeTitanPanel::RenewHistory()
{
    constexpr float INTERVAL = 60; // seconds
    while (true) {
        co_await engine::RealSeconds(INTERVAL);
        UpdateTitanHistory();
    }
}

// Into the battle

void ClanHomeTitanPanel::OnFightTitanClicked(int stage)
{
    const TitanData& titan = Clan().GetTitanData();
    if (titan.m_mode == TitanData::eMode::NONE || titan.m_state != TitanData::eState::ACTIVE || !titan.m_modeData) return;
    const auto& stages = titan.m_modeData->m_stages;
    if (stage < 0 || size_t(stage) >= stages.size()) return ReportOnce(fmt::format("A titan has no stage {}", stage));
    ConfirmationDialog& dialog = *ConfirmationDialog::Instance();
    if (stages[size_t(stage)].IsDefeated())
        return dialog.Tell("TEXT_KingpinStageDefeatedTitle", "TEXT_KingpinStageDefeatedMessage", "game");
    const auto attack = [id = titan.m_modeData->m_titanId, finish = titan.m_finishTS, stage](bool yes) {
        if (yes) DoTitanAttack(id, finish, stage);
    };
    float armour = 0, most = 0;
    if (stage == 0) titan.GetArmorBuff(armour, most);
    if (armour <= 0) return attack(true);
    dialog.Ask("TEXT_TitanBuffActiveTitle",
               Localization::Format("TEXT_TitanArmorBuffActiveMessage", StringUtils::GetNiceNumber(int64_t(armour))), "TEXT_AttackAnyway",
               "TEXT_FallBack", "game", attack);
}

void ClanHomeTitanPanel::DoTitanAttack(const std::string& titanId, double finishTime, int stage)
{
    MissionController::Instance()->InitTitan(titanId, stage, finishTime);
    EditTeamScreen::Instance()->Init(EditTeamScreen::eMode::TITAN, RosterData::eAttackTeam::TITAN);
    ZT::SendFlowEvent("ON_TITAN", "clan");
}

const bool ClanHomeTitanPanel::g_described = engine::Describe<ClanHomeTitanPanel>("ClanHomeTitanPanel")
                                                 .On<&ClanHomeTitanPanel::OnFightTitanClicked>("OnFightTitanClicked")
                                                 .Requires<ZT::Variables>();
