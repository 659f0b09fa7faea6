// The way into the battle: the team is saved and the fuel is there. What then happens depends on the kind of mission.
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include "gamedata/heroes/LevelingParams.h"
#include "mission/MissionController.h"
#include "mission/screens/MissionPlace.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "player/versus/WarData.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "screens/base/resources/NameGoods.h"
#include "screens/base/resources/OutOfFuelDialog.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "screens/crew/team/RosterFullDialog.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Value, ZT::Localization, ZT::TimeString;

// Leads from the finished team into the mission and keeps the fuel on show up to date.
// OnLoadMission commits the team, checks the fuel and hands the team to the mission; a normal
// battle then passes through StartBattle, AskForPlaces and StartLevel, while a titan goes straight
// to BeginMission and a war attack gets there even before the fuel check. OnMissionBegun ends each
// of these ways. The fuel variables are renewed by time and by a listener on the resources, and
// m_listeningForResourcesChanged remembers whether that listener is registered.
static MissionController& Mission() { return *MissionController::Instance(); }
static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

void EditTeamScreen::OnLoadMission()
{
    // When CommitTeam returns false this pass ends. It has been given OnLoadMission as its
    // callback, so a later call starts again from the top, and each step before the mission must
    // bear being repeated.
    if (m_missionStarted || !CommitTeam(m_currentTeam, false, {this, &EditTeamScreen::OnLoadMission})) return;
    SaveOtherTeams();
    if (m_mode == eMode::WAR_ATTACK) return BeginMission(); // its fuel is the clan's
    if (!HasFuel()) return;
    const Team& team = *CurrentTeam();
    if (m_attackTeam != RosterData::eAttackTeam::NON_ROSTER) PlayerData::GetRoster()->SetAttackTeamId(team.m_id, m_attackTeam);
    // Has to come before BeginMission and StartBattle, as neither passes on the items and cars by
    // itself here.
    Mission().InitMissionTeam(team.m_id, team.m_heroes, team.m_cars, team.m_items);
    if (m_mode == eMode::TITAN)
        BeginMission();
    else if (m_mode == eMode::BATTLE)
        StartBattle();
    else
        Debug::LogError("Trying to start mission for unexpected mode " + std::string(engine::EnumText(m_mode)), this);
}

// What was changed on their pages before this one was chosen. One that costs too much stays as it was.
void EditTeamScreen::SaveOtherTeams()
{
    // The current team is left out because OnLoadMission has just committed it. The result is not
    // looked at, so another team that isn't saved does not hold up the mission.
    for (int i = 0; i < int(m_teams.size()); ++i)
        if (i != m_currentTeam && GetTeamCost(*m_teams[size_t(i)]) <= LevelingParams::Instance()->GetMaxTeamCost(PlayerData::GetLevel()))
            CommitTeam(i, true, {});
}

// Or the clan's, which goes first. Without enough fuel the player is told so.
bool EditTeamScreen::HasFuel()
{
    float wait = 0;
    // Any titan fuel of the clan is enough, whatever m_fuelCost is; UpdateFuelState judges by the
    // same rule, so change both together.
    if (m_fuelType == eFuelType::titan_fuel && PlayerData::GetClanData()->GetBuffTitanFuel(wait) > 0) return true;
    // Also sets wait, which the message below turns into a time.
    if (PlayerData::GetResources()->GetFuel(m_fuelType, wait) >= m_fuelCost) return true;
    // Only the log entry is skipped for daily_summon; the dialog opens all the same.
    if (m_fuelType != eFuelType::daily_summon)
        Analytics::Log(
            "out_of_fuel_message",
            Value::NewObject({{"fuel_type", engine::EnumText(m_fuelType)},
                              {"message", Localization::Format("TEXT_NotEnoughFuel", TimeString::FormatSecondsAsTime(int(wait)))},
                              {"source", "EditTeamScreen"}}));
    OutOfFuelDialog::Instance()->Init(m_fuelType, m_fuelCost);
    return false;
}

// Who has no room for what may be won is asked first: a quest's prize, then heroes and cars.
void EditTeamScreen::StartBattle()
{
    const MissionPlace place(Mission());
    // Without a quest there is no prize, and an empty collection goes to FindLost.
    const ResourceCollection prize = place.m_questMission ? place.m_questMission->m_rewards : ResourceCollection();
    AcceptLoss(FindLost(prize), {this, &EditTeamScreen::AskForPlaces});
}

void EditTeamScreen::AskForPlaces()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const engine::Action<> fightAnyway{this, &EditTeamScreen::StartLevel};
    // Heroes and cars are measured against the same capacity, and reaching it counts as full: 50
    // of 50 already asks. Only one question is put, so full heroes hide full cars, and cars are
    // asked about only when there is a scrapyard.
    if (roster.GetHeroCount() >= roster.GetCapacity())
        RosterFullDialog::Instance()->Init("TEXT_FightAnyway", fightAnyway);
    else if (roster.GetCarCount() >= roster.GetCapacity() && !PlayerData::GetBase()->GetBuildings(eBuildingType::scrapyard).empty())
        RosterFullDialog::Instance()->InitForCars("TEXT_FightAnyway", fightAnyway);
    else
        return StartLevel();
    // Sent only after one of the dialogs has been set up; with enough room the method has already
    // returned.
    ZT::SendFlowEvent("ON_ROSTER_FULL");
}

void EditTeamScreen::StartLevel()
{
    // The dialog may call this later, so a battle that has begun in the meantime is not begun
    // twice.
    if (!m_missionStarted) BeginMission();
}

void EditTeamScreen::BeginMission() { Mission().BeginMission(*CurrentTeam(), {this, &EditTeamScreen::OnMissionBegun}); }

void EditTeamScreen::OnMissionBegun()
{
    UnregisterResourceListener();
    if (m_mode == eMode::WAR_ATTACK) ForgetWarAttackTeam();
    // Becomes true for a normal battle only. After a titan or a war attack it is false, so
    // OnLoadMission can run again.
    m_missionStarted = m_mode == eMode::BATTLE;
    ZT::SendFlowEvent("ON_START_MISSION");
}

void EditTeamScreen::OnAutoWin() { ZT::SendFlowEvent("ON_AUTOWIN"); }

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
    // A time of 0 means that nothing is being waited for.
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
    // Turns the remaining seconds into a point in time: 90 seconds at 1000 give 1090, and the next
    // refresh comes once that has passed.
    m_fuelRefreshTime = wait > 0 ? Now() + double(wait) : 0;
    const bool canAfford =
        fuel >= m_fuelCost || (m_fuelType == eFuelType::titan_fuel && PlayerData::GetClanData()->GetBuffTitanFuel(bonusWait) > 0);
    m_dd->SetVariable("can_afford_fuel", canAfford);
    // A refill is offered only when the fuel falls short and the player holds a flask for it.
    m_dd->SetVariable("has_fuel_refill", !canAfford && resources.GetResource(PlayerResources::GetFlaskTypeForFuel(m_fuelType)) > 0);
    m_dd->SetVariable("loot_tickets", resources.GetResource(eResourceType::loot_tickets));
    // Removed before it is added, so repeated updates leave one registration and not a growing
    // number.
    UnregisterResourceListener();
    resources.m_resourcesUpdatedEvent.Add(this, &EditTeamScreen::UpdateFuelState);
    m_listeningForResourcesChanged = true;
}

void EditTeamScreen::UpdateWarFuelState()
{
    const WarData& war = PlayerData::GetClanData()->GetWarData();
    const WarData::WarPlayerPtr player = war.GetLocalWarPlayer();
    const int maxFuel = war.PlayerWarClan.GetMaxFuel(m_fuelRefreshTime);
    // Attacks already made are taken off: a maximum of 6 after 4 attacks leaves 2. Someone who
    // isn't in the war has 0.
    const int fuel = player ? maxFuel - player->m_numAttacks : 0;
    m_dd->SetVariable("fuel", fuel);
    m_dd->SetVariable("can_afford_fuel", fuel >= m_fuelCost);
    // Otherwise a change of resources would call UpdateFuelState, which overwrites can_afford_fuel
    // with the player's own fuel.
    UnregisterResourceListener();
}

void EditTeamScreen::UnregisterResourceListener()
{
    // The flag is cleared in the same step, so a second call does nothing, and the player data may
    // already be gone by then.
    if (std::exchange(m_listeningForResourcesChanged, false) && PlayerData::Instance())
        PlayerData::GetResources()->m_resourcesUpdatedEvent.Remove(this, &EditTeamScreen::UpdateFuelState);
}
