#include "screens/clan/raid/RaidHistoryWidget.h"
#include "engine/core/Describe.h"
#include "player/WhoPlays.h"
#include "screens/clan/raid/RaidBattleScreen.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/lists/UIGridPopulator.h"

using engine::Value;
using History = PlayerRaidData::RaidHistory;

void RaidHistoryWidget::OnEnable()
{
    if (!PlayerData::Instance()) return;
    const PlayerRaidData& raids = *PlayerData::GetRaidData();
    std::vector<History> shown = m_filter == eFilter::ALL ? raids.GetHistory() : raids.UnseenRaids();
    if (m_filter == eFilter::UNSEEN) std::ranges::stable_partition(shown, &History::CanRevenge); // the news have room for a few
    const Value rows = Value::NewList();
    for (const History& raid : shown) rows.Add(Value(std::make_shared<const History>(raid)));
    Get<ZT::UIGridPopulator>()->Populate(rows);
}

void RaidHistoryWidget::OnTransitionInFinished()
{
    if (m_filter == eFilter::UNSEEN) PlayerData::GetRaidData()->SetAllRaidsSeen();
}

static double MinutesSince(int64_t milliseconds)
{
    constexpr double MINUTE = 60;
    const double minutes = std::floor((ServerTime::GetCurrentTimeInSeconds() - double(milliseconds) / 1000) / MINUTE);
    return std::max(minutes, 1.) * MINUTE; // "0s ago" reads like a fault
}

void RaidHistoryItem::OnInitItem(const Value& data)
{
    m_history = data.AsRecord<const History>();
    if (!m_history) return;
    const bool isOwn = m_history->m_attackerId == PlayerData::GetPlayerId();
    const int points = isOwn ? m_history->m_points : -m_history->m_points;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("state", m_history->GetAttackType());
    dd.SetVariable("name", m_history->m_name);
    dd.SetVariable("avatar", m_history->m_avatar);
    dd.SetVariable("level", m_history->m_level);
    dd.SetVariable("player_id", isOwn ? m_history->m_defenderId : m_history->m_attackerId);
    dd.SetVariable("won", points > 0);
    dd.SetVariable("points", points);
    dd.SetVariable("can_revenge", m_history->CanRevenge());
    dd.SetVariable("ts", MinutesSince(m_history->m_ts));
    dd.SetVariable("note", m_history->m_note);
}

void RaidHistoryItem::OnRevengeClicked()
{
    if (m_history) RaidBattleScreen::Open(*m_history);
}

const bool RaidHistoryWidget::g_described = engine::Describe<RaidHistoryWidget>("RaidHistoryWidget")
                                                .Set<&RaidHistoryWidget::m_filter>("filter")
                                                .On<&RaidHistoryWidget::OnTransitionInFinished>("OnTransitionInFinished")
                                                .Requires<ZT::UIGridPopulator>();
const bool RaidHistoryItem::g_described = engine::Describe<RaidHistoryItem>("RaidHistoryItem")
                                              .On<&RaidHistoryItem::OnRevengeClicked>("OnRevengeClicked")
                                              .Requires<ZT::Variables>();
