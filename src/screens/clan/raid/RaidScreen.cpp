#include "screens/clan/raid/RaidScreen.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/ScrollView.h"
#include "player/base/BaseData.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "player/versus/PlayerRaidData.h"
#include "screens/clan/raid/RaidBattleScreen.h"
#include "screens/clan/raid/RaidTrophyRoadWidget.h"
#include "server/GenericServerTransactionLogic.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIMultiGridTypePopulator.h"
#include "ui/screens/WhileShown.h"
#include "ui/UiUtils.h"

using engine::Value;

void RaidScreen::Awake() { m_dd = Get<ZT::Variables>(); }

void RaidScreen::OnTransitionInStarted()
{
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &RaidScreen::PopulateResources);
    ZT::WhileShown(this, PlayerData::GetRaidData()->m_raidLeaderboardUpdated, &RaidScreen::PopulateLeaderboard);
    if (!m_trophyRoad) m_trophyRoad = GetBelow<RaidTrophyRoadWidget>(true);
    OnProgressClicked();
    OnFocus();
}

void RaidScreen::OnFocus()
{
    const bool isFull = PlayerData::GetStats()->m_heroChest.State == PlayerStats::MissionChest::eState::COMPLETE;
    m_dd->SetVariable("button_state", isFull ? "COLLECT" : "ATTACK");
    PopulateResources();
}

void RaidScreen::PopulateResources()
{
    const int cash = PlayerData::GetResources()->GetResource(eResourceType::cash);
    const int most = PlayerData::GetBase()->GetMaxStorage(eResourceType::cash);
    m_dd->SetVariable("cash", cash);
    m_dd->SetVariable("cash_percent", most > 0 ? float(cash) / float(most) : 0.0f);
}

// Tabs

void RaidScreen::OnTabSelected(const std::string& tab)
{
    if (tab == "PROGRESS") OnProgressClicked();
    if (tab == "HISTORY") OnHistoryClicked();
    if (tab == "LEADERBOARD") OnLeaderboardClicked();
}

void RaidScreen::OnProgressClicked()
{
    m_onLeaderboard = false;
    m_dd->SetVariable("screen_state", "PROGRESS");
    m_trophyRoad->Init();
}

void RaidScreen::OnHistoryClicked()
{
    m_onLeaderboard = false;
    m_dd->SetVariable("has_history", !PlayerData::GetRaidData()->GetHistory().empty());
    m_dd->SetVariable("screen_state", "HISTORY");
}

void RaidScreen::OnLeaderboardClicked()
{
    m_onLeaderboard = true;
    m_dd->SetVariable("screen_state", "LEADERBOARD");
    m_populator->Init();
    ShowOwnScore();
    if (PlayerData::GetRaidData()->IsLeaderboardValid()) return PopulateLeaderboard();
    m_dd->SetVariable("leaderboard_state", "BUSY");
    if (!m_getLeaderboardLogic.expired()) return;
    const auto request = std::make_shared<GenericServerTransactionLogic>("getRaidLeaderboard");
    m_getLeaderboardLogic = request;
    request->Submit();
}

void RaidScreen::OnFindOpponent()
{
    RaidBattleScreen::Instance()->CheckForOpponentTimeout = true;
    ZT::SendFlowEvent("ON_FIND_OPPONENT");
}

// The best players

void RaidScreen::PopulateLeaderboard()
{
    if (PlayerData::GetRaidData()->HasUnseenRaids()) ZT::SendFlowEvent("ON_RAID_UPDATE");
    if (m_onLeaderboard && IsRunning()) StartTask(m_scroll, SetScrollPosition());
}

// With a break where somebody is left out. The last entry stands for all who come after.
Value RaidScreen::ListRows(int& ownRow)
{
    const auto& scores = PlayerData::GetRaidData()->RaidLeaderboardScores();
    const Value rows = Value::NewList();
    int lastRank = -1;
    for (size_t i = 0; i + 1 < scores.size(); ++i) {
        const PlayerRaidData::RaidScore& score = scores[i];
        if (score.m_rank != lastRank + 1) rows.Add({});
        lastRank = score.m_rank;
        if (ownRow < 0 && score.m_playerId == PlayerData::GetPlayerId()) {
            ownRow = int(rows.Size());
            m_playerScoreDD->SetVariables(score.m_data);
        }
        rows.Add(score.m_data);
    }
    return rows;
}

static std::string ItemFor(const Value& row)
{
    static constexpr const char* MEDALS[] = {"gold", "silver", "bronze"};
    int64_t rank = 0;
    if (row.IsNull()) return "break";
    RaidScreen::TryGetValue(row, "rank", rank);
    return rank >= 0 && size_t(rank) < std::size(MEDALS) ? MEDALS[rank] : "entry";
}

// The own row stands apart from the list, and is there before it.
void RaidScreen::ShowOwnScore()
{
    const PlayerRaidData& raids = *PlayerData::GetRaidData();
    m_playerScoreDD->SetVariable("player_id", PlayerData::GetPlayerId());
    m_playerScoreDD->SetVariable("name", PlayerData::Instance()->GetPlayerName());
    m_playerScoreDD->SetVariable("avatar", PlayerData::GetAvatarId());
    m_playerScoreDD->SetVariable("score", raids.Score());
    m_playerScoreDD->SetVariable("rank", raids.Rank());
    m_playerScoreDD->SetVariable("level", PlayerData::GetLevel());
}

engine::Task RaidScreen::SetScrollPosition()
{
    ShowOwnScore();
    int ownRow = -1;
    m_populator->Populate(ListRows(ownRow), ItemFor);
    co_await engine::EndOfFrame();
    if (m_dd->GetString("leaderboard_state") == "AVAILABLE") co_return;
    m_dd->SetVariable("leaderboard_state", "AVAILABLE");
    if (m_populator->DataCount() > 0) ScrollTo(std::max(ownRow, 0));
}

// It comes to stand in the middle, as far as the list reaches.
void RaidScreen::ScrollTo(int row)
{
    const auto scroll = m_populator->GetAbove<engine::ScrollView>();
    auto& list = engine::RectTransform::Of(*m_populator);
    ZT::UiUtils::ForceRebuildLayoutImmediate(list);
    const float view = scroll->Viewport().Size().y;
    const float middle = -list.InverseTransformPoint(engine::RectTransform::Of(m_populator->GetItem(row)).WorldCentre()).y;
    scroll->StopMovement();
    list.SetAnchoredPosition({0, std::clamp(middle - view / 2, 0.0f, std::max(list.Size().y - view, 0.0f))});
    scroll->m_onChanged({});
}

const bool RaidScreen::g_described = engine::Describe<RaidScreen>("RaidScreen")
                                         .Set<&RaidScreen::m_playerScoreDD>("own")
                                         .Set<&RaidScreen::m_populator>("leaderboard")
                                         .Set<&RaidScreen::m_trophyRoad>("road")
                                         .On<&RaidScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                         .On<&RaidScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                         .On<&RaidScreen::OnFocus>("OnFocus")
                                         .On<&RaidScreen::OnTabSelected>("OnTabSelected")
                                         .On<&RaidScreen::OnFindOpponent>("OnFindOpponent")
                                         .Requires<ZT::Variables>();
