#include "screens/clan/raid/RaidBattleScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/World.h"
#include "engine/ui/Texts.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include "gamedata/clan/RaidParams.h"
#include "mission/MissionController.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "report/Analytics.h"
#include "requests/BattleReport.h"
#include "requests/VersusRequests.h"
#include "screens/base/resources/OutOfFuelDialog.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/HeroTile.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/screens/WhileShown.h"
#include "ui/scrolling/ScrollSnapRect.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value, ZT::Localization;
using eFuelType = PlayerResources::eFuelType;

static constexpr RosterData::eAttackTeam RAID = RosterData::eAttackTeam::RAID;
static int GetRerollCost() { return RaidParams::Instance()->GetRerollCost(PlayerData::GetRaidData()->Score()); }

void RaidBattleScreen::ShowPlayer(ZT::Variables& dd)
{
    const PlayerRaidData& raids = *PlayerData::GetRaidData();
    dd.SetVariable("player_name", PlayerData::Instance()->GetPlayerName());
    dd.SetVariable("player_avatar", PlayerData::GetAvatarId());
    dd.SetVariable("player_score", raids.Score());
    dd.SetVariable("player_rank", raids.Rank());
    dd.SetVariable("player_level", PlayerData::GetLevel());
}

void RaidBattleScreen::OnTransitionInStarted()
{
    m_hasAttacked = false;
    CoverButtons();
    ShowPlayer(*m_dd);
    const auto& clan = PlayerData::GetClanData()->GetPlayerClan();
    m_dd->SetVariable("player_in_clan", bool(clan));
    if (clan) {
        m_dd->SetVariable("player_clan_name", clan->m_name);
        m_dd->SetVariable("player_clan_symbol", clan->m_symbol);
    }

    const auto teams = PlayerData::GetRoster()->GetTeamIds();
    const auto chosen = std::ranges::find(teams, PlayerData::GetRoster()->GetAttackTeamId(RAID));
    m_currentTeam = chosen == teams.end() ? 0 : int(chosen - teams.begin());
    m_pageSnapper->m_startingPage = m_currentTeam;
    RefreshTeamList(); // makes the pages
    m_pageSnapper->Refresh();
    m_dd->SetVariable("reroll_cost", GetRerollCost());
    UpdateFuelState();
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &RaidBattleScreen::UpdateFuelState);
    FindOpponent();
}

// The opponent

void RaidBattleScreen::FindOpponent()
{
    constexpr double STAYS = 60; // seconds
    const auto& known = PlayerData::GetRaidData()->Opponent();
    if (m_history) return GetRevengeOpponent();
    if (known && (!CheckForOpponentTimeout || known->LastUpdateTime > ServerTime::GetCurrentTimeInSeconds() - STAYS)) return ShowOpponent();
    CheckForOpponentTimeout = false;
    GetNewOpponent(false);
}

void RaidBattleScreen::GetRevengeOpponent()
{
    m_isOpponentThere = false;
    m_dd->SetVariable("state", "BUSY");
    const auto request = std::make_shared<GenericServerTransactionLogic>("getRevengeRaidOpponent");
    request->AddData("attacker_id", m_history->m_attackerId);
    request->AddData("attack_ts", m_history->m_ts);
    m_history.reset();
    request->Submit({this, &RaidBattleScreen::GetOpponentCallback});
}

// The server takes the cash.
void RaidBattleScreen::GetNewOpponent(bool reroll)
{
    if (!reroll) return SendGetOpponent(false);
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::RAID_REROLL, {{{eResourceType::cash, GetRerollCost()}}},
                               {this,
                                [this](bool canAfford) {
                                    if (canAfford) SendGetOpponent(true);
                                }},
                               true);
}

void RaidBattleScreen::SendGetOpponent(bool reroll)
{
    m_isOpponentThere = false;
    m_dd->SetVariable("state", "BUSY");
    const auto request = std::make_shared<GenericServerTransactionLogic>("getRaidOpponent");
    request->AddData("is_reroll", reroll);
    request->Submit({this, &RaidBattleScreen::GetOpponentCallback});
}

// When everybody is at home the street stays empty.
void RaidBattleScreen::ShowOpponent()
{
    const auto& opponent = PlayerData::GetRaidData()->Opponent();
    m_isOpponentThere = bool(opponent);
    if (!opponent) return m_dd->SetVariable("state", "NONE");
    m_dd->SetVariable("opponent_id", opponent->m_playerId);
    m_dd->SetVariable("opponent_name", opponent->m_name);
    m_dd->SetVariable("opponent_avatar", opponent->m_avatar);
    m_dd->SetVariable("opponent_score", opponent->m_score);
    m_dd->SetVariable("opponent_rank", opponent->m_rank);
    m_dd->SetVariable("opponent_level", opponent->m_level);
    m_dd->SetVariable("opponent_team", Value::NewList(opponent->m_team));
    m_dd->SetVariable("opponent_cars", Value::NewList(opponent->m_cars));
    m_dd->SetVariable("opponent_in_clan", opponent->m_clanId > 0);
    m_dd->SetVariable("opponent_clan_name", opponent->m_clanName);
    m_dd->SetVariable("opponent_clan_symbol", opponent->m_clanSymbol);
    m_dd->SetVariable("opponent_power", RosterData::GetTeamPower(opponent->m_team, opponent->m_cars));
    m_dd->SetVariable("win_points", opponent->m_winPoints);
    m_dd->SetVariable("lose_points", opponent->m_losePoints);
    m_dd->SetVariable("state", "SHOW");
    opponent->PrecacheAssetBundles();
    CoverButtons();
}

// They lie where the one was that led here, and who presses twice has not seen yet whom he would meet.
void RaidBattleScreen::CoverButtons()
{
    constexpr double PRESSED_TWICE = 0.9;
    m_coveredUntil = engine::World::Current().GetClock().UnscaledTime() + PRESSED_TWICE;
    m_dd->SetVariable("is_covered", true);
}

// Its heroes are known by their places, whatever else the server calls them.
void RaidBattleScreen::ShowHeroCard(Dictionary dd)
{
    const auto& opponent = PlayerData::GetRaidData()->Opponent();
    const auto& index = engine::ParseInteger(dd->GetString("index", "-1"));
    if (!index || !opponent || *index < 0 || size_t(*index) >= opponent->m_team.size()) return;
    const size_t place = size_t(*index);
    HeroCardScreen::Open(opponent->m_team[place], place < opponent->m_cars.size() ? opponent->m_cars[place] : nullptr);
}

// The own side

void RaidBattleScreen::UpdateFuelState()
{
    const PlayerResources& resources = *PlayerData::GetResources();
    const bool hasFuel = resources.GetFuel(eFuelType::raid_fuel) > 0;
    m_dd->SetVariable("can_afford_fuel", hasFuel);
    m_dd->SetVariable("has_fuel_refill", !hasFuel && resources.GetResource(PlayerResources::GetFlaskTypeForFuel(eFuelType::raid_fuel)) > 0);
}

static Value DescribeTeam(const RosterData& roster, const std::string& teamId)
{
    const Value slots = Value::NewObject();
    auto heroes = roster.GetTeamHeroes(teamId);
    heroes.resize(RosterData::Team::MAX_TEAM_SIZE); // a team that was never made has none
    int place = 0;
    for (const std::string& uid : heroes) {
        const auto hero = roster.GetHero(uid);
        const Value slot = Value::NewObject({{"index", place}, {"empty", !hero}, {"selected", false}});
        if (hero) HeroTile::Fill(slot, *hero);
        slots.Set(fmt::format("hero_{}", ++place), slot);
    }
    return slots;
}

// Neighbouring pages are seen while one swipes.
void RaidBattleScreen::RefreshTeamList()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const auto teams = roster.GetTeamIds();
    m_teamDicts.clear();
    for (const std::string& team : teams) m_teamDicts.push_back(DescribeTeam(roster, team));
    m_teamGrid->Populate(Value::NewList(m_teamDicts));
    const std::string& current = teams.at(size_t(m_currentTeam));
    RosterData::Cars cars;
    for (const std::string& uid : roster.GetTeamCars(current)) cars.push_back(roster.GetCar(uid));
    m_dd->SetVariable("player_power", roster.GetTeamPower(current));
    m_dd->SetVariable("team_number", current);
    m_dd->SetVariable("cars", Value::NewList(cars));
}

void RaidBattleScreen::OnNewTeamSelected(int teamIndex)
{
    m_currentTeam = teamIndex;
    RefreshTeamList();
}

void RaidBattleScreen::Update()
{
    if (m_coveredUntil > 0 && engine::World::Current().GetClock().UnscaledTime() >= m_coveredUntil) {
        m_coveredUntil = 0;
        m_dd->SetVariable("is_covered", false);
    }
    if (m_currentTeam >= 0 && m_pageSnapper->GetCurrentPage() != m_currentTeam) OnNewTeamSelected(m_pageSnapper->GetCurrentPage());
}

void RaidBattleScreen::OnEditTeam()
{
    if (m_currentTeam < 0) return;
    RosterData& roster = *PlayerData::GetRoster();
    roster.SetAttackTeamId(roster.GetTeamIds().at(size_t(m_currentTeam)), RAID);
    EditTeamScreen::Open(EditTeamScreen::eMode::ROSTER, RAID);
}

// The attack

bool RaidBattleScreen::HasFuel() const
{
    float wait = 0;
    if (PlayerData::GetResources()->GetFuel(eFuelType::raid_fuel, wait) > 0) return true;
    Analytics::Log(
        "out_of_fuel_message",
        Value::NewObject({{"fuel_type", engine::EnumText(eFuelType::raid_fuel)},
                          {"message", Localization::Format("TEXT_NotEnoughFuel", ZT::TimeString::FormatSecondsAsTime(int(wait)))},
                          {"source", "RaidBattleScreen"}}));
    OutOfFuelDialog::Instance()->Init(eFuelType::raid_fuel, 1);
    return false;
}

void RaidBattleScreen::OnAttackClicked()
{
    if (!m_isOpponentThere || m_currentTeam < 0 || m_hasAttacked) return;
    if (!PlayerData::GetRaidData()->Opponent()) return FindOpponent(); // the server has called him off meanwhile
    if (!HasFuel()) return;
    RosterData& roster = *PlayerData::GetRoster();
    const std::string teamId = roster.GetTeamIds().at(size_t(m_currentTeam));
    roster.SetAttackTeamId(teamId, RAID);
    const RosterData::Heroes team = roster.GetAttackTeam(RAID);
    if (std::ranges::none_of(team, [](const auto& hero) { return bool(hero); }))
        return ConfirmationDialog::Instance()->Tell(engine::Texts::ToUpper(Localization::Get("TEXT_TeamEmptyTitle")),
                                                    Localization::Get("TEXT_TeamCannotBeEmptyAttack"), "game");
    m_hasAttacked = true;
    ZT::VisitOf(*this).End(); // the fuel that it takes was enough
    std::make_shared<GenericServerTransactionLogic>("startRaid")->Submit();
    const auto& defenders = PlayerData::GetRaidData()->Opponent()->m_team;
    if (std::ranges::any_of(defenders, [](const auto& hero) { return hero && !hero->m_defId.empty(); }))
        StartRaid(teamId, team);
    else
        WinAgainstNobody(teamId);
}

void RaidBattleScreen::StartRaid(const std::string& teamId, const RosterData::Heroes& team)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const PlayerRaidData::OpponentData& opponent = *PlayerData::GetRaidData()->Opponent();
    MissionController& mission = *MissionController::Instance();
    mission.InitRaidTeams(teamId, team, roster.GetAttackTeamCars(RAID), opponent.m_team, opponent.m_cars, roster.GetItemsForTeam(teamId));
    mission.InitRaid("");
    EditTeamScreen::Instance()->Init(EditTeamScreen::eMode::BATTLE, RAID);
    Analytics::Log("start_raid", Value::NewObject({{"defender_id", opponent.m_playerId}}));
    ZT::SendFlowEvent("ON_START_MISSION");
}

void RaidBattleScreen::WinAgainstNobody(const std::string& teamId)
{
    BattleReport report;
    report.m_teamId = teamId;
    const auto request = std::make_shared<FinishRaidLogic>(FinishRaidLogic::eResult::WON_EMPTY_TEAM, report);
    request->Submit();
    BusyTransactionDialog::Show(request, [](TransactionLogic*) { ZT::SendFlowEvent("ON_WIN_MISSION"); });
}

const bool RaidBattleScreen::g_described = engine::Describe<RaidBattleScreen>("RaidBattleScreen")
                                               .Set<&RaidBattleScreen::m_pageSnapper>("pages")
                                               .Set<&RaidBattleScreen::m_teamGrid>("teams")
                                               .On<&RaidBattleScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                               .On<&RaidBattleScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                               .On<&RaidBattleScreen::OnRerollClicked>("OnRerollClicked")
                                               .On<&RaidBattleScreen::OnAttackClicked>("OnAttackClicked")
                                               .On<&RaidBattleScreen::OnEditTeam>("OnEditTeam")
                                               .On<&RaidBattleScreen::ShowHeroCard>("ShowDefender")
                                               .Requires<ZT::Variables>();
