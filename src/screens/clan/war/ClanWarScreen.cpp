/*
 * Runs the map of a clan war, with two sides of garages, a zoom towards the chosen one, the scores
 * and the news. Opening records the known defeats, refreshes all and subscribes to the war's
 * events; closing unsubscribes. A change of the whole war goes through Refresh, a change of one
 * player through RefreshPlayer, and both end up in CommonRefresh. Choosing a garage zooms to it
 * and may leave a step to be run afterwards in m_afterZoom. Updates look for news and announce one
 * piece at a time.
 */
#include "screens/clan/war/ClanWarScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/layout/GridLayoutGroup.h"
#include "foundation/Debug.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/clan/WarParams.h"
#include "mission/MissionController.h"
#include "player/clan/PlayerClanData.h"
#include "player/Mailbox.h"
#include "player/WhoPlays.h"
#include "rules/WarClock.h"
#include "screens/clan/war/ClanHomeWarPanel.h"
#include "screens/clan/war/ClanWarHistoryWidget.h"
#include "screens/clan/war/ClanWarPlayerWidget.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/ItemTypes.h"
#include "ui/scrolling/UIZoomImage.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/UiUtils.h"

using engine::RectTransform, engine::Vector3, ZT::PerPlayerPrefs;
using eState = WarData::eState;

static WarData& War() { return PlayerData::GetClanData()->GetWarData(); }
// Real time rather than server time, for the short pause in CheckForFlip.
static float RealTime() { return float(engine::World::Current().GetClock().RealTime()); }

// Copies the references of either side into its Side, so that the rest of the code can treat both
// alike. They must have been set by then.
void ClanWarScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_zoomArea = GetBelow<UIZoomImage>(true);
    m_history = GetBelow<ClanWarHistoryWidget>(true);
    m_allies.m_root = m_alliesRoot;
    m_opponents.m_root = m_opponentRoot;
    m_allies.m_streets = m_alliesStreets;
    m_opponents.m_streets = m_opponentStreets;
}

// Opening

void ClanWarScreen::OnTransitionInStarted()
{
    SetSmallestZoom();
    m_notificationShowing = false;
    m_dd->SetVariable("news", "");
    m_dd->SetVariable("notification", "");
    ZT::HideTemplate(m_playerWidgetTemplate);
    // Defeats known at opening are old news. The set must be complete before Refresh, because the
    // garages consult it to mark fresh ones.
    m_deadPlayers.clear();
    for (const WarData::WarClan* clan : {&War().PlayerWarClan, &War().OpponentWarClan})
        for (const WarData::WarPlayerPtr& player : clan->m_players)
            if (player->m_isDead) m_deadPlayers.insert(player->m_playerId);
    // The opponent just attacked is taken out again, so that his defeat, if he is beaten, shows as
    // new. The exchange empties the mission's field, so this happens once per attack.
    if (const auto attacked = std::exchange(MissionController::Instance()->LastAttackedWarOpponent, nullptr))
        m_deadPlayers.erase(attacked->m_playerId);
    m_allies.m_flipTime = m_opponents.m_flipTime = 0;
    // The old choice is dropped before Refresh, which reads it for the button and the engaged
    // test.
    OnBackgroundClicked();
    Refresh();
    // Removing before adding keeps a handler from being registered twice if the screen opens again
    // without having closed.
    War().m_warDataUpdatedEvents.Remove(this, &ClanWarScreen::Refresh);
    War().m_warDataUpdatedEvents.Add(this, &ClanWarScreen::Refresh);
    War().m_warPlayerUpdatedEvents.Remove(this, &ClanWarScreen::RefreshPlayer);
    War().m_warPlayerUpdatedEvents.Add(this, &ClanWarScreen::RefreshPlayer);
}

void ClanWarScreen::OnTransitionOutStarted()
{
    // A step still waiting for the zoom is dropped, or it could run after the screen has gone.
    m_afterZoom = {};
    StopTasks();
    // Without player data there is no war to reach, and so nothing to unsubscribe from.
    if (!PlayerData::Instance()) return;
    War().m_warDataUpdatedEvents.Remove(this, &ClanWarScreen::Refresh);
    War().m_warPlayerUpdatedEvents.Remove(this, &ClanWarScreen::RefreshPlayer);
}

// Chooses the smallest zoom by the shape of the visible area, between two configured aspects. With
// 1.3 as fat and 2.3 as thin, an aspect of 1.8 lies halfway and gets the mean of both zooms.
// Shapes beyond either end are clamped. The two aspects must differ, as their difference is the
// divisor.
void ClanWarScreen::SetSmallestZoom()
{
    const engine::Vector2 area = m_activeArea->Size();
    // An area without height has no aspect; it is treated as thin instead of dividing by zero.
    const float aspect = area.y > 0 ? area.x / area.y : m_thinAspect;
    const float thinness = std::clamp((aspect - m_fatAspect) / (m_thinAspect - m_fatAspect), 0.f, 1.f);
    m_zoomArea->SetMinZoomScale(engine::Lerp(m_fatAspectZoom, m_thinAspectZoom, thinness));
}

// Jumps back to the centre at natural size, without the movement that StartZoom gives.
void ClanWarScreen::ResetScrollZoom()
{
    m_zoomArea->GetTransform().SetLocalPosition({});
    m_zoomArea->ApplyScale({1, 1, 1});
}

// What is known of the war

void ClanWarScreen::Refresh()
{
    // The garages come first, since the button and CommonRefresh below read the state of the
    // chosen one.
    m_dd->SetVariable("state", War().State());
    PopulatePlayers(m_allies, War().PlayerWarClan);
    PopulatePlayers(m_opponents, War().OpponentWarClan);
    // Filling the sides may have moved or resized garages, so the target of a zoom under way may
    // no longer fit.
    Stop(m_zoomTask);
    Stop(m_fuelTask);
    if (IsRunning()) StartTask(m_fuelTask, UpdateWarFuelState());
    ShowFacts();
    ShowBuffs();
    UpdateActionButton();
    CommonRefresh();
    if (PlayerData::GetMailbox()->HasMail("war")) ZT::SendFlowEvent("ON_CHECK_WAR_MAIL");
    // The field is emptied before the call, so that a step which starts another zoom can leave its
    // own successor there.
    if (const auto then = std::exchange(m_afterZoom, {})) then(); // whoever waits for the zoom isn't forgotten
}

void ClanWarScreen::ShowFacts()
{
    constexpr double HOUR = 3600;
    const WarData::WarClan& own = War().PlayerWarClan;
    ClanHomeWarPanel::ShowClans(*m_dd);
    m_dd->SetVariable("has_opponent", War().HasOpponent());
    // While the war is being prepared the time shown is that of the matchmaking, derived from the
    // start.
    m_dd->SetVariable("start_ts", War().State() == eState::PREPARE ? WarClock::GetMatchmakingTs(own.m_startTs) : own.m_startTs);
    m_dd->SetVariable("finish_ts", own.EndTs());
    // With the end at 10000 this turns true just after 6400, when less than 3600 seconds remain.
    m_dd->SetVariable("is_last_hour", War().State() == eState::ACTIVE && own.EndTs() - ServerTime::GetCurrentTimeInSeconds() < HOUR);
    m_dd->SetVariable("is_in_war", War().IsPlayerInWar());
}

// Levels count from the clan without flags.
void ClanWarScreen::ShowBuffs()
{
    const auto& buffs = WarParams::Instance()->m_buffStats;
    // A negative index becomes a huge unsigned one and fails the same test. The buff variables
    // then keep their earlier values.
    const size_t index = size_t(War().m_buffIndex);
    if (index >= buffs.size()) return ReportOnce("The war has a buff that nobody knows");
    const WarParams::Buff& buff = *buffs[index];
    const auto clan = PlayerData::GetClanData()->GetPlayerClan();
    const ClanBuff* flags = clan ? clan->GetBuff(eClanBuffCategory::war) : nullptr;
    // Flags at level 0 give 1 here; no clan or no flags give 0.
    const int level = flags ? flags->GetLevel() + 1 : 0;
    const auto describe = [&](const char* key, int at) {
        // Levels outside the table use its nearest end: with three entries, 5 reads the last and
        // -1 the first. An empty table gives 0 turns.
        const int turns = buff.m_levels.empty() ? 0 : buff.m_levels[std::min(size_t(std::max(at, 0)), buff.m_levels.size() - 1)].m_numTurns;
        return ZT::UiUtils::LocaliseFormat(key + std::string(engine::EnumText(buff.m_buff)), turns);
    };
    m_dd->SetVariable("war_buff", buff.m_buff);
    m_dd->SetVariable("buff_level", level);
    m_dd->SetVariable("opponent_buff_level", War().m_oppenentBuffLevel);
    m_dd->SetVariable("buff_description", describe("TEXT_WarBuffDescription_Player_", level));
    m_dd->SetVariable("opponent_buff_description", describe("TEXT_WarBuffDescription_", War().m_oppenentBuffLevel));
}

// The part shared by a full refresh and that of a single player. Scores show as 0 before the war
// is active, and the share is computed from those same numbers.
void ClanWarScreen::CommonRefresh()
{
    const eState state = War().State();
    const bool hasScores = state == eState::ACTIVE || state == eState::PROCESSING || state == eState::FINISHED;
    const int own = hasScores ? War().PlayerWarClan.GetScore() : 0, theirs = hasScores ? War().OpponentWarClan.GetScore() : 0;
    m_dd->SetVariable("clan_score", own);
    m_dd->SetVariable("opponent_score", theirs);
    m_dd->SetVariable("score_percent", WarData::GetScoreShare(own, theirs));
    m_history->Refresh();
    // If somebody else has begun to attack the chosen garage, the choice is given up.
    if (m_selectedWidget && m_selectedWidget->IsEngaged) OnBackgroundClicked();
}

engine::Task ClanWarScreen::UpdateWarFuelState()
{
    // Someone who takes no part has no fuel and nothing to wait for.
    const auto player = War().GetLocalWarPlayer();
    if (!player) {
        m_dd->SetVariable("fuel", 0);
        co_return;
    }
    // The 1 only lets the loop begin; GetMaxFuel then writes the time of the next refill. The task
    // sleeps until then and counts again, and ends when that time is 0, after publishing the 0
    // too.
    for (double refreshTime = 1; refreshTime > 0;) {
        m_dd->SetVariable("fuel", War().PlayerWarClan.GetMaxFuel(refreshTime) - player->m_numAttacks);
        m_dd->SetVariable("fuel_refresh_time", refreshTime);
        if (refreshTime > 0) co_await ServerTimeAfter(refreshTime);
    }
}

void ClanWarScreen::UpdateActionButton()
{
    const bool isActive = War().State() == eState::ACTIVE;
    const bool hasTarget = m_selectedWidget && !m_selectedWidget->IsPlayerClan;
    // The first match wins. During preparation the team can be edited whatever is chosen; in the
    // active war a garage of one's own clan counts as no target and offers the search.
    m_dd->SetVariable("action_button_state", !War().IsPlayerInWar()             ? "None"
                                             : War().State() == eState::PREPARE ? "EditTeam"
                                             : !isActive                        ? "None"
                                             : hasTarget                        ? "Attack"
                                                                                : "FindOpponent");
}

// Garages

void ClanWarScreen::PopulatePlayers(Side& side, const WarData::WarClan& clan)
{
    // Players beyond the places on the map get no garage and are reported.
    const size_t places = side.m_root->ChildCount(), count = std::min(clan.m_players.size(), places);
    if (clan.m_players.size() > places) ReportOnce("The war has more players than the map has places");
    // Garages are created when first needed and then kept. If the clan shrinks, LayOut switches
    // off the places that are left over.
    while (side.m_widgets.size() < count) {
        engine::SceneObject& place = side.m_root->Child(side.m_widgets.size());
        engine::SceneObject& garage = engine::World::Current().InstantiateAsleep(*m_playerWidgetTemplate, &place);
        garage.GetTransform().SetLocalPosition({});
        side.m_widgets.push_back(garage.Get<ClanWarPlayerWidget>());
    }
    const float scale = ScaleOfGarages(side);
    // Laying out is skipped while number and scale stay the same. The scale depends on both clans,
    // so a change in one can move the other's garages too.
    if (int(count) != side.m_lastCount || scale != side.m_scale) LayOut(side, int(count), scale);
    for (size_t i = 0; i < count; ++i) {
        // Active before Init, because the refresh in there starts its wait only on a running
        // component.
        side.m_widgets[i]->Owner().SetActive(true);
        side.m_widgets[i]->Init(clan.m_players[i], IsOurs(side));
    }
}

// 6 players stand in 2 columns, 12 in 3, 20 in 4 and 21 in 5.
static int ColumnsFor(int count) { return count < 7 ? 2 : count < 13 ? 3 : count <= 20 ? 4 : 5; }

// Where few take part, both sides have larger garages, and streets to match: as large as all of the larger side find room.
float ClanWarScreen::ScaleOfGarages(const Side& side) const
{
    constexpr float LARGEST = 1.75f;
    const engine::Vector2 room = RectTransform::Of(*side.m_root).Size(), garage = RectTransform::Of(*m_playerWidgetTemplate).Size();
    float scale = LARGEST;
    for (const WarData::WarClan* clan : {&War().PlayerWarClan, &War().OpponentWarClan}) {
        // Rows are rounded up, and are at least one for an empty clan. Ten players take 3 columns
        // and (10 + 2) / 3 = 4 rows; with room for 600 by 400 and garages of 100 by 100 that
        // allows min(1.75, 2, 1) = 1.
        const int count = int(clan->m_players.size()), columns = ColumnsFor(count), rows = std::max((count + columns - 1) / columns, 1);
        scale = std::min({scale, room.x / (float(columns) * garage.x), room.y / (float(rows) * garage.y)});
    }
    return scale;
}

// Where there is room every other row stands a little aside. A short one stands in the middle.
void ClanWarScreen::LayOut(Side& side, int count, float scale)
{
    constexpr float SOME = 0.4f, NEEDED = 1.05f;
    const int columns = ColumnsFor(count);
    const engine::Vector2 garage = RectTransform::Of(*m_playerWidgetTemplate).Size() * scale;
    // Part of the free width of a column, after a small margin: columns of 200 with garages of 100
    // leave 95, and 0.4 of that is 38. Where they barely fit it is 0.
    const float across = RectTransform::Of(*side.m_root).Size().x / float(columns),
                aside = std::max(across - garage.x * NEEDED, 0.f) * SOME;
    // The garages hang below these places, so those without a player vanish with their place.
    for (size_t place = 0; place < side.m_root->ChildCount(); ++place) side.m_root->Child(place).SetActive(int(place) < count);
    if (const auto grid = side.m_root->Get<engine::GridLayoutGroup>()) {
        grid->SetColumns(columns);
        grid->SetCellSize({across, garage.y});
    }
    // The places take their new positions now instead of at a later layout pass.
    ZT::UiUtils::ForceRebuildLayoutImmediate(RectTransform::Of(*side.m_root));
    for (int place = 0; place < count; ++place) {
        // Ten garages in 3 columns leave 2 missing in row 3, so its single one moves by 2 * across
        // / 2, a whole column, to the middle. Full rows have none missing and alternate between
        // left and right.
        const int row = place / columns, missing = std::max((row + 1) * columns - count, 0);
        const float shift = missing ? float(missing) * across / 2 : row % 2 ? aside : -aside;
        engine::Transform& widget = side.m_widgets[size_t(place)]->GetTransform();
        widget.SetLocalPosition({count > columns ? shift : 0, 0, 0}); // the layout has centred a single row
        widget.SetLocalScale({scale, scale, scale});
    }
    side.m_streets->GetTransform().SetLocalScale({scale, scale, scale});
    // Larger garages need less zoom to look the same: with a maximum of 3 and a scale of 1.5 it
    // becomes 2.
    m_zoomArea->SetMaxZoomScale(m_maxZoom / scale);
    side.m_lastCount = count;
    side.m_scale = scale;
}

// Tells whether the player belongs to this clan, so that the caller knows if the other side is
// still to be tried. If no active garage shows him yet, the whole side is filled again.
bool ClanWarScreen::RefreshGarage(Side& side, const WarData::WarClan& clan, int playerId)
{
    const auto player = std::ranges::find(clan.m_players, playerId, &WarData::WarPlayer::m_playerId);
    if (player == clan.m_players.end()) return false;
    const auto widget = std::ranges::find_if(
        side.m_widgets, [playerId](const Widget& one) { return one->Owner().IsActive() && one->Player()->m_playerId == playerId; });
    if (widget != side.m_widgets.end())
        (*widget)->Init(*player, IsOurs(side));
    else
        PopulatePlayers(side, clan);
    return true;
}

void ClanWarScreen::RefreshPlayer(const WarData::WarPlayer& player)
{
    if (!RefreshGarage(m_allies, War().PlayerWarClan, player.m_playerId))
        RefreshGarage(m_opponents, War().OpponentWarClan, player.m_playerId);
    CommonRefresh();
}

// Choosing one

void ClanWarScreen::OnSelected(Widget widget)
{
    // A garage that somebody else is attacking can't be chosen.
    if (!widget->IsEngaged) SelectWidget(widget);
}

void ClanWarScreen::SelectWidget(Widget widget, std::function<void()> then)
{
    // Already chosen, so there is no zoom to wait for and the step runs at once.
    if (widget == m_selectedWidget) {
        if (then) then();
        return;
    }
    // The old garage is released before the new one takes its place, so one at most is selected.
    if (m_selectedWidget) m_selectedWidget->SetSelected(false);
    m_selectedWidget = widget;
    widget->SetSelected(true);
    UpdateActionButton();
    const float zoom = m_zoomArea->MaxZoom();
    // The garage's position within the content. To bring it to the centre the content moves the
    // opposite way, enlarged by the zoom: x 100 at zoom 2 needs -200. RestrictScrollPos then has
    // the last word.
    const Vector3 place = m_zoomArea->GetTransform().InverseTransformPoint(widget->GetTransform().Position());
    StartZoom(zoom, m_zoomArea->RestrictScrollPos(place * -zoom, zoom), std::move(then));
}

void ClanWarScreen::OnBackgroundClicked()
{
    if (m_selectedWidget) m_selectedWidget->SetSelected(false);
    m_selectedWidget = {};
    UpdateActionButton();
    // No step is passed, so one still waiting from an earlier choice is dropped.
    StartZoom(1, {});
}

void ClanWarScreen::StartZoom(float zoom, Vector3 position, std::function<void()> then)
{
    // Kept in the field rather than in the task, so that Refresh can still run it after stopping
    // the zoom. If the screen isn't running no task starts, and the step stays there.
    m_afterZoom = std::move(then);
    Stop(m_zoomTask);
    if (IsRunning()) StartTask(m_zoomTask, DoZoomOnWidget(zoom, position));
}

engine::Task ClanWarScreen::DoZoomOnWidget(float zoom, Vector3 position)
{
    engine::Transform& content = m_zoomArea->GetTransform();
    // Start and zoom are read once, so that the steps run evenly from a fixed point.
    const float from = m_zoomArea->CurrentZoom();
    const Vector3 start = content.LocalPosition();
    const auto place = [&](float share) {
        const float scale = engine::Lerp(from, zoom, share);
        m_zoomArea->ApplyScale({scale, scale, scale});
        content.SetLocalPosition(engine::Lerp(start, position, share));
    };
    for (float t = 0; t < 1;) {
        // Capped at 1, so that the last step lands exactly on the target however long the frame
        // was.
        t = std::min(t + engine::World::Current().GetClock().DeltaTime(), 1.f);
        place(t);
        co_await engine::NextFrame();
    }
    // Emptied before the call, as in Refresh, since the step may start a zoom of its own.
    if (const auto then = std::exchange(m_afterZoom, {})) then();
}

void ClanWarScreen::OnAttack()
{
    if (m_selectedWidget) m_selectedWidget->OnAttack();
}

// Picks the open garage with the least power; of equals the first stays, so 120, 80, 80 gives the
// second. Power and CanAttack are as their last refresh left them.
void ClanWarScreen::OnFindOpponent()
{
    Widget weakest;
    // Garages past the last count are hidden and may still hold players of an earlier filling.
    for (size_t i = 0; i < m_opponents.m_widgets.size() && int(i) < m_opponents.m_lastCount; ++i)
        if (const Widget& one = m_opponents.m_widgets[i]; one->CanAttack && (!weakest || one->Power < weakest->Power)) weakest = one;
    if (weakest)
        OnSelected(weakest);
    else
        ConfirmationDialog::Instance()->Tell("TEXT_NoWarOpponentsTitle", "TEXT_NoWarOpponentsBody");
}

// Goes to the player's own garage first and opens the editor when the zoom is done. If he has no
// garage here, nothing happens.
void ClanWarScreen::OnEditTeam()
{
    for (size_t i = 0; i < m_allies.m_widgets.size() && int(i) < m_allies.m_lastCount; ++i)
        if (const Widget widget = m_allies.m_widgets[i]; widget->IsLocalPlayer())
            return SelectWidget(widget, [widget] { widget->OnEditTeam(); });
}

void ClanWarScreen::ReportOnce(const std::string& fault)
{
    // Compares with the last fault alone: the same one in a row is logged once, but A, B, A is
    // logged three times.
    if (std::exchange(m_lastFault, fault) != fault) Debug::LogError(fault, this);
}

// News, one at a time

void ClanWarScreen::Notify(const std::string& notification, const std::string& shownAs)
{
    // The notification says what has happened, the news which form it is shown in: a lost attack
    // is POINTS_SCORED shown as ATTACK_LOST. The flag holds back further news.
    m_dd->SetVariable("news", shownAs.empty() ? notification : shownAs);
    m_dd->SetVariable("notification", notification);
    m_notificationShowing = true;
}

void ClanWarScreen::OnUpdateCurrent()
{
    if (m_notificationShowing) return;
    MissionController& mission = *MissionController::Instance();
    // -1 stands for no result, so an attack worth 0 points is still announced. Taking the value
    // resets it, and the points go out before the notification that shows them.
    if (mission.WarPointsScored != -1) {
        m_dd->SetVariable("war_points_scored", std::exchange(mission.WarPointsScored, -1));
        return Notify("POINTS_SCORED", mission.GetState() == eMissionState::Won ? "POINTS_SCORED" : "ATTACK_LOST");
    }
    // The order is a ranking: state and refill first, then the own clan's flip, then the
    // opponent's. What isn't told now is looked at again in a later update.
    if (CheckWarState() || CheckForFlip(m_allies, War().PlayerWarClan, "FLIP")) return;
    CheckForFlip(m_opponents, War().OpponentWarClan, "OPPONENT_FLIP");
}

bool ClanWarScreen::CheckWarState()
{
    constexpr const char *SEEN = "war:seen_state", *REFILL = "war:fuel_refill_ts";
    // Processing counts as finished, so that the end of the war isn't announced twice as one state
    // passes into the other.
    const eState state = War().State() == eState::PROCESSING ? eState::FINISHED : War().State();
    if ((state == eState::FINISHED || state == eState::ACTIVE) && int(state) != PerPlayerPrefs::GetInt(SEEN)) {
        // Stored per player, so reopening the screen in the same state doesn't repeat the message.
        PerPlayerPrefs::SetInt(SEEN, int(state));
        Notify(std::string(engine::EnumText(state)));
        return true;
    }
    const WarData::WarClan& own = War().PlayerWarClan;
    double refreshTime = 0;
    own.GetMaxFuel(refreshTime);
    // No refresh time ahead means that the last refill has come. The war's start is stored as the
    // mark, so this is told once per war.
    const bool isRefilled = state == eState::ACTIVE && refreshTime == 0;
    if (!isRefilled || PerPlayerPrefs::GetInt(REFILL) == int(own.m_startTs)) return false;
    PerPlayerPrefs::SetInt(REFILL, int(own.m_startTs));
    Notify("FUEL_REFILLED");
    return true;
}

// For a moment one sees all of them beaten.
bool ClanWarScreen::CheckForFlip(Side& side, WarData::WarClan& clan, const char* text)
{
    constexpr float MOMENT = 2; // seconds
    if (!clan.PendingFlip) return false;
    // The first call sets the deadline and later ones wait for it: begun at 10, the flip is told
    // from 12 on. Zero means that no wait is under way.
    if (side.m_flipTime == 0) side.m_flipTime = RealTime() + MOMENT;
    if (RealTime() < side.m_flipTime) return false;
    side.m_flipTime = 0;
    Notify(text);
    // Acknowledged before Refresh, so that the garages show what the clan looks like afterwards.
    clan.AcknowledgeFlip();
    Refresh();
    // Only after Refresh, which still consults the set. From now on another defeat of these
    // players counts as new.
    for (const WarData::WarPlayerPtr& player : clan.m_players) m_deadPlayers.erase(player->m_playerId);
    return true;
}

const bool ClanWarScreen::g_described = engine::Describe<ClanWarScreen>("ClanWarScreen")
                                            .Set<&ClanWarScreen::m_alliesRoot>("allies")
                                            .Set<&ClanWarScreen::m_opponentRoot>("opponents")
                                            .Set<&ClanWarScreen::m_alliesStreets>("allies_streets")
                                            .Set<&ClanWarScreen::m_opponentStreets>("opponents_streets")
                                            .Set<&ClanWarScreen::m_playerWidgetTemplate>("player")
                                            .Set<&ClanWarScreen::m_activeArea>("area")
                                            .Set<&ClanWarScreen::m_thinAspect>("thin_aspect")
                                            .Set<&ClanWarScreen::m_fatAspect>("fat_aspect")
                                            .Set<&ClanWarScreen::m_thinAspectZoom>("thin_zoom")
                                            .Set<&ClanWarScreen::m_fatAspectZoom>("fat_zoom")
                                            .Set<&ClanWarScreen::m_maxZoom>("max_zoom")
                                            .On<&ClanWarScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                            .On<&ClanWarScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                            .On<&ClanWarScreen::OnUpdateCurrent>("OnUpdateCurrent")
                                            .On<&ClanWarScreen::OnSelected>("OnSelected")
                                            .On<&ClanWarScreen::OnBackgroundClicked>("OnBackgroundClicked")
                                            .On<&ClanWarScreen::OnAttack>("OnAttack")
                                            .On<&ClanWarScreen::OnFindOpponent>("OnFindOpponent")
                                            .On<&ClanWarScreen::OnEditTeam>("OnEditTeam")
                                            .On<&ClanWarScreen::SetWaitingForNotification>("SetWaitingForNotification")
                                            .Requires<ZT::Variables>();
