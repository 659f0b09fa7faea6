/*
 * Shows one player's garage in a clan war and starts what can be done with it. Init hands over the
 * player and his side, and Refresh publishes his state and then waits for the moment when that
 * state runs out, to refresh again. An attack first passes WhyNot, then a request that reserves
 * the opponent; its answer prepares mission, downloads and team screen before the flow moves on.
 * The war screen keeps the defeats already seen, which decide whether one is marked as new.
 */
#include "screens/clan/war/ClanWarPlayerWidget.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "mission/MissionController.h"
#include "player/clan/PlayerClanData.h"
#include "player/Downloads.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "requests/WarRequests.h"
#include "screens/account/GamerCard.h"
#include "screens/clan/war/ClanWarScreen.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "server/ServerTimeWait.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value;
using eState = WarData::eState;
using ePlayerState = WarData::WarPlayer::eState;

static WarData& War() { return PlayerData::GetClanData()->GetWarData(); }

// The player must not be null, as Refresh reads him at once. The side is set before that because
// fuel and attacker are looked up by it.
void ClanWarPlayerWidget::Init(WarData::WarPlayerPtr player, bool isPlayerClan)
{
    m_player = std::move(player);
    IsPlayerClan = isPlayerClan;
    Refresh();
}

bool ClanWarPlayerWidget::IsLocalPlayer() const { return m_player && m_player->m_playerId == PlayerData::GetPlayerId(); }
const WarData::WarClan& ClanWarPlayerWidget::Clan() const { return IsPlayerClan ? War().PlayerWarClan : War().OpponentWarClan; }

// What the attacks so far have left of his guards, from 0 to 1: where a friend has begun, little is needed to finish.
static float HealthLeft(const WarData::WarPlayer& player)
{
    // Empty places are skipped and health below zero counts as none: guards with 50 of 100 and -10
    // of 100 leave 50 of 200, so 0.25. Without guards the result is 1, which avoids a division by
    // zero and shows nobody as hurt.
    int left = 0, most = 0;
    for (const auto& guard : player.m_team)
        if (guard) left += std::max(guard->Health(), 0), most += guard->m_maxHealth;
    return most > 0 ? float(left) / float(most) : 1;
}

void ClanWarPlayerWidget::Refresh()
{
    WarData::WarPlayer& player = *m_player;
    player.Update();
    Power = player.GetTeamPower();
    double refreshTime = 0;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("name", player.m_name);
    dd.SetVariable("is_selected", IsSelected);
    // What the clan allows so far minus the attacks made: 3 allowed and 1 made leave 2. The
    // refresh time is an output that GetMaxFuel demands and that isn't needed here.
    dd.SetVariable("fuel", Clan().GetMaxFuel(refreshTime) - player.m_numAttacks);
    dd.SetVariable("power", Power);
    const float health = HealthLeft(player);
    dd.SetVariable("health", health);
    dd.SetVariable("is_hurt", health < 1 && !player.m_isDead);
    dd.SetVariable("team", Value::NewList(player.m_team));
    dd.SetVariable("state", player.State);
    dd.SetVariable("respawn_ts", player.m_isDead ? player.m_stateTs : 0);
    // A dead player can return when his time comes before the war's end: due at 500 he can if it
    // ends at 600, but not if it ends at 500.
    dd.SetVariable("can_respawn", player.m_isDead && War().PlayerWarClan.EndTs() > player.m_stateTs);
    dd.SetVariable("is_player_clan", IsPlayerClan);
    dd.SetVariable("is_active", player.IsActive() || IsLocalPlayer());
    dd.SetVariable("has_full_team", !std::ranges::count(player.m_team, nullptr));
    dd.SetVariable("is_player", IsLocalPlayer());
    // New is a defeat that the screen hasn't in its set, so that set has to be filled before the
    // garages are refreshed.
    m_newlyDefeated = player.m_isDead && !ClanWarScreen::Instance()->WasPlayerDead(player.m_playerId);
    dd.SetVariable("newly_defeated", m_newlyDefeated);
    ShowAttacker();
    // The earlier wait is stopped first, so that repeated refreshes don't pile up waits. A new one
    // starts when the state has an end still ahead.
    Stop(m_stateTask);
    if (ServerTime::GetCurrentTimeInSeconds() < player.m_stateTs && IsRunning()) StartTask(m_stateTask, UpdateState());
}

void ClanWarPlayerWidget::ShowAttacker()
{
    const WarData::WarPlayer& player = *m_player;
    const WarData::WarClan& others = IsPlayerClan ? War().OpponentWarClan : War().PlayerWarClan;
    // The player's own attack doesn't count as engaged, so he can still go on with it.
    IsEngaged =
        ServerTime::GetCurrentTimeInSeconds() < player.m_stateTs && player.m_attacker > 0 && player.m_attacker != PlayerData::GetPlayerId();
    // Built on IsEngaged, so it has to follow it. Fuel and unused heroes aren't considered here;
    // WhyNot looks at those when an attack is tried.
    CanAttack = !IsEngaged && !IsPlayerClan && !player.m_isDead && War().IsPlayerInWar() && War().State() == eState::ACTIVE;
    const auto attacker = std::ranges::find(others.m_players, player.m_attacker, &WarData::WarPlayer::m_playerId);
    const bool isKnown = IsEngaged && attacker != others.m_players.end();
    // The attacker is sought in the clan opposite. If he isn't there the garage stays engaged, but
    // without a name.
    if (IsEngaged && !isKnown)
        Debug::LogErrorFormat("Unable to find war player {} attacking player {}", player.m_attacker, player.m_playerId);
    Get<ZT::Variables>()->SetVariable("attacker", isKnown ? (*attacker)->m_name : "");
    Get<ZT::Variables>()->SetVariable("can_attack", CanAttack);
}

engine::Task ClanWarPlayerWidget::UpdateState()
{
    // The half second puts the clock past the end of the state. Woken too early, Refresh would
    // find it still running and wait again.
    co_await ServerTimeAfter(m_player->m_stateTs + 0.5);
    Refresh();
}

void ClanWarPlayerWidget::SetSelected(bool selected)
{
    // Both choosing and leaving the garage take the mark away. The screen is told as well, or the
    // next Refresh would bring it back.
    if (selected != IsSelected && std::exchange(m_newlyDefeated, false)) {
        ClanWarScreen::Instance()->MarkPlayerSeenDead(m_player->m_playerId);
        Get<ZT::Variables>()->SetVariable("newly_defeated", false);
    }
    IsSelected = selected;
    Get<ZT::Variables>()->SetVariable("is_selected", selected);
}

// Into the battle

const char* ClanWarPlayerWidget::WhyNot() const
{
    // The first reason that applies is returned, so the order matters: taking part is tested
    // before the player's own attacks are read.
    const auto own = War().GetLocalWarPlayer();
    double refreshTime = 0;
    if (!own) return "TEXT_WarCantAttack_NotParticipating";
    // Both late states have to be caught before the general test below, which would say that the
    // war hasn't started.
    if (War().State() == eState::PROCESSING || War().State() == eState::FINISHED) return "TEXT_WarCantAttack_Finished";
    if (War().State() != eState::ACTIVE) return "TEXT_WarCantAttack_NotStarted";
    if (m_player->m_isDead) return "TEXT_WarCantAttack_DeadMessage";
    if (m_player->State == ePlayerState::DEFENDING && m_player->m_attacker != PlayerData::GetPlayerId())
        return "TEXT_WarCantAttack_Defending";
    if (own->m_numAttacks >= War().PlayerWarClan.GetMaxFuel(refreshTime)) return "TEXT_WarCantAttack_OutOfFuel";
    const auto hasFought = [](const RosterData::HeroPtr& hero) { return War().m_usedHeroes.contains(hero->m_id); };
    // With an empty roster this is true as well, so a player without heroes gets the same reason.
    return std::ranges::all_of(PlayerData::GetRoster()->GetHeroes(), hasFought) ? "TEXT_WarCantAttack_NoUnusedHeroes" : nullptr;
}

void ClanWarPlayerWidget::OnAttack()
{
    if (const char* reason = WhyNot()) return ConfirmationDialog::Instance()->Tell("TEXT_WarCantAttackTitle", reason);
    // Nothing of the battle is prepared yet; that waits for OnReserveWarLogicFinished.
    const auto request = std::make_shared<ReserveWarOpponentLogic>(*War().GetLocalWarPlayer(), *m_player);
    request->Submit();
    BusyTransactionDialog::Show(request, {this, &ClanWarPlayerWidget::OnReserveWarLogicFinished});
}

// The opponent is the one that the news beside the answer have left here.
void ClanWarPlayerWidget::OnReserveWarLogicFinished(TransactionLogic* logic)
{
    // The cast holds because OnAttack binds this handler to a request of that very type.
    const auto& answer = static_cast<const ReserveWarOpponentLogic&>(*logic);
    // With this result the player stays on the map, and no mission is set up.
    if (answer.GetResult() == ReserveWarOpponentLogic::eResult::OPPONENT_UPDATED) return;
    MissionController::Instance()->InitWar(m_player, answer.BuffLevel());
    // A set, so that heroes who share a bundle ask for it once.
    std::set<std::string> bundles;
    for (size_t place = 0; place < m_player->m_team.size(); ++place) {
        const auto& hero = m_player->m_team[place];
        // There may be fewer cars than heroes: with three heroes and two cars the third is asked
        // for with no car.
        if (hero) bundles.insert(hero->GetAssetBundle(place < m_player->m_cars.size() ? m_player->m_cars[place].get() : nullptr));
    }
    Downloads::Current().CheckAssetBundles(bundles);
    // The team screen gets its opponent before the event that leads on.
    EditTeamScreen::Instance()->InitWarAttackTeam(*m_player);
    ZT::SendFlowEvent("ON_ATTACK");
}

void ClanWarPlayerWidget::OnEditTeam()
{
    if (War().State() != eState::PREPARE) return;
    WarData::Team team("war_defence");
    // Guards keep their places, so a gap stays a gap, and the shorter of the two lists sets the
    // limit.
    for (size_t place = 0; place < std::min(m_player->m_team.size(), team.m_heroes.size()); ++place)
        if (m_player->m_team[place]) team.m_heroes[place] = m_player->m_team[place]->m_id;
    for (size_t place = 0; place < std::min(m_player->m_cars.size(), team.m_cars.size()); ++place)
        if (m_player->m_cars[place]) team.m_cars[place] = m_player->m_cars[place]->m_id;
    EditTeamScreen::Instance()->InitWarDefenceTeam(team, false);
    ZT::SendFlowEvent("ON_EDIT_WAR_TEAM");
}

void ClanWarPlayerWidget::OnInfo() { GamerCard::OpenOn("overlay", m_player); }

// Only the card is bound by name here; the war screen calls OnAttack and OnEditTeam directly.
const bool ClanWarPlayerWidget::g_described =
    engine::Describe<ClanWarPlayerWidget>("ClanWarPlayerWidget").On<&ClanWarPlayerWidget::OnInfo>("OnInfo").Requires<ZT::Variables>();
