// The way into the battle: the team is saved, the fuel is there, and the server hears of it.
#include "battle/actors/M3PlayerTeam.h"
#include "engine/ui/Texts.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "mission/MissionController.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerEvents.h"
#include "player/PlayerData.h"
#include "report/Analytics.h"
#include "requests/MissionRequests.h"
#include "requests/WarRequests.h"
#include "screens/base/resources/OutOfFuelDialog.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "screens/crew/team/RosterFullDialog.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/UIDataDictionary.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value, ZT::Localization, ZT::TimeString;

static MissionController& Mission() { return *MissionController::Instance(); }
static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

static void Tell(const std::string& title, const std::string& message, ConfirmationDialog::Callback answer = {})
{
    ConfirmationDialog::Instance()->Tell(title, message, "overlay", std::move(answer));
}

void EditTeamScreen::OnLoadMission()
{
    if (m_missionStarted || !CommitTeam(m_currentTeam, false, {this, &EditTeamScreen::OnLoadMission})) return;
    const Team& team = *CurrentTeam();
    if (m_mode == eMode::WAR_ATTACK) return StartWarAttack(team);
    bool useBonusFuel = false;
    if (!HasFuel(useBonusFuel)) return;
    if (m_attackTeam != RosterData::eAttackTeam::NON_ROSTER) PlayerData::GetRoster()->SetAttackTeamId(team.m_id, m_attackTeam);
    Mission().InitMissionTeam(team.m_id, team.m_heroes, team.m_cars, team.m_items);
    if (m_mode == eMode::TITAN)
        StartTitanBattle(useBonusFuel);
    else if (m_mode == eMode::BATTLE)
        StartBattle();
    else
        Debug::LogError("Trying to start mission for unexpected mode " + std::string(engine::EnumText(m_mode)), this);
}

// A clan's bonus fuel goes first. Without enough fuel the player is told so.
bool EditTeamScreen::HasFuel(bool& useBonusFuel)
{
    float wait = 0;
    useBonusFuel = m_fuelType == eFuelType::titan_fuel && PlayerData::GetClanData()->GetBuffTitanFuel(wait) > 0;
    if (useBonusFuel || PlayerData::GetResources()->GetFuel(m_fuelType, wait) >= m_fuelCost) return true;
    if (m_fuelType != eFuelType::daily_summon)
        Analytics::Log(
            "out_of_fuel_message",
            Value::NewObject({{"fuel_type", engine::EnumText(m_fuelType)},
                              {"message", Localization::Format("TEXT_NotEnoughFuel", TimeString::FormatSecondsAsTime(int(wait)))},
                              {"source", "EditTeamScreen"}}));
    OutOfFuelDialog::Instance()->Init(m_fuelType, m_fuelCost);
    return false;
}

// Campaign and quests

void EditTeamScreen::StartBattle()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const engine::Action<> fightAnyway{this, &EditTeamScreen::StartLevel};
    if (roster.GetHeroCount() >= roster.GetCapacity())
        RosterFullDialog::Instance()->Init("TEXT_FightAnyway", fightAnyway);
    else if (roster.GetCarCount() >= roster.GetCapacity() && !PlayerData::GetBase()->GetBuildings(eBuildingType::scrapyard).empty())
        RosterFullDialog::Instance()->InitForCars("TEXT_FightAnyway", fightAnyway);
    else
        return StartLevel();
    ZT::SendFlowEvent("ON_ROSTER_FULL");
}

void EditTeamScreen::StartLevel()
{
    if (m_missionStarted) return;
    if (Mission().GetMissionType() != eMissionType::Campaign) {
        if (!StartQuestMission()) return;
    } else {
        UnregisterResourceListener();
        const std::string mission = Mission().GetMissionId();
        std::make_shared<StartLevelLogic>(mission)->Submit();
        Analytics::Log("start_level", Value::NewObject({{"mission_name", mission}, {"loot_ticket", false}}));
    }
    m_missionStarted = true;
    ZT::SendFlowEvent("ON_START_MISSION");
}

// False when it has closed meanwhile.
bool EditTeamScreen::StartQuestMission()
{
    const int questId = Mission().DistrictIndex, mission = Mission().MissionIndex();
    const auto quest = PlayerData::GetEvents()->GetQuest(questId);
    if (!quest || Now() > quest->m_finishTime) {
        Tell(engine::Texts::ToUpper(Localization::Get("TEXT_QuestExpiredTitle")), "TEXT_QuestExpired", [](bool) {
            ZT::SendFlowEvent("ON_BACK");
            ZT::SendFlowEvent("ON_BACK"); // from the quest too
        });
        return false;
    }
    UnregisterResourceListener();
    std::make_shared<StartQuestMissionLogic>(questId, mission)->Submit();
    Analytics::Log(
        "start_quest_mission",
        Value::NewObject({{"quest_def_id", quest->m_defId}, {"quest_level", mission}, {"quest_id", questId}, {"mission_index", mission}}));
    return true;
}

void EditTeamScreen::OnAutoWin() { ZT::SendFlowEvent("ON_AUTOWIN"); }

// Titans

void EditTeamScreen::StartTitanBattle(bool useBonusFuel)
{
    if (!Mission().UpdateTitanHealth())
        return Tell("TEXT_KingpinStageDefeatedTitle", "TEXT_KingpinStageDefeatedMessage", [](bool) { ZT::SendFlowEvent("ON_BACK"); });
    const PlayerClanData& clan = *PlayerData::GetClanData();
    if (clan.IsBuffEffectActive(eClanBuffCategory::titan, eClanBuffType::titan_attack_bonus))
        for (const auto& hero : M3PlayerTeam::Instance()->Heroes)
            if (hero)
                hero->Buffs.ApplyStaticBuff(ActorBuffs::eBuffType::TitanAttack,
                                            int(ClanBuffParams::Instance()->m_titanAttackStatMultiplier * 100));
    UnregisterResourceListener();
    ZT::FEScreenManager::Instance()->PushScreen("LoadingScreen", "loading");
    const auto request = std::make_shared<GenericServerTransactionLogic>("startTitanBattle");
    request->AddData("stage", Mission().GetCurrentStageIndex());
    request->AddData("clan_id", clan.GetClanId());
    request->AddData("use_bonus_fuel", useBonusFuel);
    request->Submit({this, &EditTeamScreen::OnTitanBattleAnswered});
}

void EditTeamScreen::OnTitanBattleAnswered(TransactionLogic&)
{
    Analytics::Log("start_titan", Value::NewObject({{"titan_id", Mission().GetTitanId()}, {"stage", Mission().GetCurrentStageIndex()}}));
    ZT::SendFlowEvent("ON_START_MISSION");
}

// War

void EditTeamScreen::StartWarAttack(const Team& team)
{
    const WarData& war = PlayerData::GetClanData()->GetWarData();
    const WarData::WarPlayerPtr player = war.GetLocalWarPlayer();
    double refreshTime = 0;
    const int maxFuel = war.PlayerWarClan.GetMaxFuel(refreshTime);
    if (!player || player->m_numAttacks >= maxFuel) {
        const double wait = std::max(0.0, refreshTime - Now()); // the last attacks don't come back
        return Tell("TEXT_NotEnoughWarFuelTitle",
                    Localization::Format("TEXT_NotEnoughWarFuelMessage", TimeString::FormatSecondsAsTimeLong(wait)));
    }
    Mission().InitMissionTeam(team.m_id, team.m_heroes, team.m_cars, team.m_items);
    const auto request = std::make_shared<StartWarAttackLogic>(*player, *Mission().WarOpponent, team.m_heroes);
    request->Submit();
    BusyTransactionDialog::Show(request, {this, &EditTeamScreen::OnWarAttackAnswered});
}

void EditTeamScreen::OnWarAttackAnswered(TransactionLogic* logic)
{
    using eResult = StartWarAttackLogic::eResult;
    const auto back = [](bool) { ZT::SendFlowEvent("ON_BACK"); };
    const eResult result = static_cast<StartWarAttackLogic*>(logic)->GetResult();
    if (result == eResult::OPPONENT_UPDATED) return Tell("TEXT_OpponentBeingAttackedTitle", "TEXT_OpponentBeingAttackedMessage", back);
    if (result == eResult::TIME_UP) {
        const double end =
            PlayerData::GetClanData()->GetWarData().PlayerWarClan.m_startTs + double(WarParams::Instance()->m_warHours) * 3600;
        return Tell("TEXT_WarCantAttackTitle", Now() > end ? "TEXT_WarCantAttack_Finished" : "TEXT_WarCantAttack_InsufficientTime", back);
    }
    ForgetWarAttackTeam();
    const Team& team = *CurrentTeam();
    const RosterData& roster = *PlayerData::GetRoster();
    const auto heroes = ZT::ListExtensions::ConvertList(team.m_heroes, [&](const std::string& uid) { return roster.GetHero(uid); });
    const auto cars = ZT::ListExtensions::ConvertList(team.m_cars, [&](const std::string& uid) { return roster.GetCar(uid); });
    const WarData::WarPlayer& opponent = *Mission().WarOpponent;
    Mission().InitWarTeams(team.m_id, heroes, cars, opponent.m_team, {opponent.m_cars.begin(), opponent.m_cars.end()});
    ZT::SendFlowEvent("ON_START_MISSION");
}

void EditTeamScreen::ReleaseWarOpponent()
{
    const WarData::WarPlayerPtr opponent = Mission().WarOpponent;
    if (!opponent) return;
    const auto request = std::make_shared<GenericServerTransactionLogic>("releaseWarOpponent");
    request->AddData("clan_id", PlayerData::GetClanData()->GetClanId());
    request->AddData("opponent_id", opponent->m_playerId);
    request->AddData("opponent_clan_id", opponent->m_clanId);
    request->Submit();
}

// The fuel on show

void EditTeamScreen::RefreshFuelWhenItIsTime()
{
    if (m_fuelRefreshTime == 0 || Now() <= m_fuelRefreshTime) return;
    if (m_mode == eMode::WAR_ATTACK)
        UpdateWarFuelState();
    else
        UpdateFuelState();
}

void EditTeamScreen::UpdateFuelState()
{
    PlayerResources& resources = *PlayerData::GetResources();
    float wait = 0, bonusWait = 0;
    const int fuel = resources.GetFuel(m_fuelType, wait);
    m_fuelRefreshTime = wait > 0 ? Now() + double(wait) : 0;
    const bool canAfford =
        fuel >= m_fuelCost || (m_fuelType == eFuelType::titan_fuel && PlayerData::GetClanData()->GetBuffTitanFuel(bonusWait) > 0);
    m_dd->SetVariable("can_afford_fuel", canAfford);
    m_dd->SetVariable("has_fuel_refill", !canAfford && resources.GetResource(PlayerResources::GetFlaskTypeForFuel(m_fuelType)) > 0);
    m_dd->SetVariable("loot_tickets", resources.GetResource(eResourceType::loot_tickets));
    UnregisterResourceListener();
    resources.m_resourcesUpdatedEvent.Add(this, &EditTeamScreen::UpdateFuelState);
    m_listeningForResourcesChanged = true;
}

void EditTeamScreen::UpdateWarFuelState()
{
    const WarData& war = PlayerData::GetClanData()->GetWarData();
    const WarData::WarPlayerPtr player = war.GetLocalWarPlayer();
    const int maxFuel = war.PlayerWarClan.GetMaxFuel(m_fuelRefreshTime);
    const int fuel = player ? maxFuel - player->m_numAttacks : 0;
    m_dd->SetVariable("fuel", fuel);
    m_dd->SetVariable("can_afford_fuel", fuel >= m_fuelCost);
    UnregisterResourceListener();
}

void EditTeamScreen::UnregisterResourceListener()
{
    if (std::exchange(m_listeningForResourcesChanged, false) && PlayerData::Instance())
        PlayerData::GetResources()->m_resourcesUpdatedEvent.Remove(this, &EditTeamScreen::UpdateFuelState);
}
