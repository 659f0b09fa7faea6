/*
 * Gathers the attacks of both clans into one list and fills the rows that show them. The widget
 * copies the records, sorts them and publishes them as a variable. A row takes one record in
 * OnInitItem, looks up its two players in the war as it stands and publishes their details. It
 * keeps both players for the handlers that open a card. The war is reached through the player's
 * clan data, so that has to exist first.
 */
#include "screens/clan/war/ClanWarHistoryWidget.h"
#include "engine/core/Describe.h"
#include "player/clan/PlayerClanData.h"
#include "screens/account/GamerCard.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"

using engine::Value;
using History = WarData::History;

static WarData& War() { return PlayerData::GetClanData()->GetWarData(); }

void ClanWarHistoryWidget::Refresh()
{
    std::vector<std::shared_ptr<const History>> attacks;
    for (const WarData::WarClan* clan : {&War().PlayerWarClan, &War().OpponentWarClan})
        for (const History& attack : clan->m_history) attacks.push_back(std::make_shared<const History>(attack));
    // Descending by time. Being stable, the sort leaves equal times in gathering order, own clan
    // first: own 100, theirs 250, theirs 100 become 250, own 100, theirs 100.
    std::ranges::stable_sort(attacks, std::greater(), [](const auto& attack) { return attack->m_ts; });
    Get<ZT::Variables>()->SetVariable("num_attacks", int(attacks.size()));
    Get<ZT::Variables>()->SetVariable("history", Value::NewList(attacks));
}

void ClanWarHistoryItem::ShowPlayer(const std::string& who, const WarData::WarPlayerPtr& player)
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    // Without a player the variables are still set, so a row that is filled again keeps nothing of
    // whoever stood there before.
    dd.SetVariable(who + "_id", player ? player->m_playerId : 0);
    dd.SetVariable(who + "_name", player ? player->m_name : "");
    dd.SetVariable(who + "_avatar", player ? player->m_avatar : -1);
    dd.SetVariable(who + "_level", player ? player->m_level : 0);
}

void ClanWarHistoryItem::OnInitItem(const Value& data)
{
    const auto attack = data.AsRecord<const History>();
    if (!attack) return;
    m_attacker = War().FindWarPlayer(attack->m_playerId);
    m_defender = War().FindWarPlayer(attack->m_opponentId);
    ShowPlayer("attacker", m_attacker);
    ShowPlayer("defender", m_defender);
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("points", attack->m_points);
    dd.SetVariable("ts", attack->m_ts);
    // The local idea of server time may lag behind the attack, hence the floor: at 1000 an attack
    // of 940 is 60 old, one of 1003 is 0.
    dd.SetVariable("ago", std::max(ServerTime::GetCurrentTimeInSeconds() - attack->m_ts, 0.));
    dd.SetVariable("is_player_clan", m_attacker && m_attacker->m_clanId == PlayerData::GetClanData()->GetClanId());
}

void ClanWarHistoryItem::OpenGamerCard(const WarData::WarPlayerPtr& player)
{
    if (player) GamerCard::OpenOn("overlay", player);
}

const bool ClanWarHistoryWidget::g_described = engine::Describe<ClanWarHistoryWidget>("ClanWarHistoryWidget").Requires<ZT::Variables>();
const bool ClanWarHistoryItem::g_described = engine::Describe<ClanWarHistoryItem>("ClanWarHistoryItem")
                                                 .On<&ClanWarHistoryItem::OnOpenAttackerGamerCard>("OnOpenAttackerGamerCard")
                                                 .On<&ClanWarHistoryItem::OnOpenDefenderGamerCard>("OnOpenDefenderGamerCard")
                                                 .Requires<ZT::Variables>();
