#include "screens/clan/home/ClanRows.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/Achievement.h"
#include "player/versus/PlayerRaidData.h"
#include "player/WhoPlays.h"
#include "server/GenericServerTransactionLogic.h"
#include "ui/dd/Variables.h"

using engine::Value;

namespace ZT {

void ClanMemberPopulatorItem::OnInitItem(const Value& data)
{
    const auto member = data.AsRecord<const ClanMember>();
    if (!member) return Debug::LogError(Debug::ContextText(this) + " received data that is not a ClanMember", this);
    Variables& dd = *Get<Variables>();
    dd.SetVariable("player_id", member->m_playerId);
    dd.SetVariable("name", member->m_name);
    dd.SetVariable("trophies", member->m_trophies);
    dd.SetVariable("avatar_id", member->m_avatar);
    dd.SetVariable("level", member->m_level);
    dd.SetVariable("role", "TEXT_ClanRole_" + engine::EnumText(member->m_role));
    dd.SetVariable("rank", member->m_clanPosition);
    dd.SetVariable("is_player", member->m_playerId == PlayerData::GetPlayerId());
}

void ClanPopulatorItem::OnInitItem(const Value& data)
{
    if (!data.IsObject())
        return Debug::LogError(Debug::ContextText(this) + " received data that is not a Dictionary<string, object>", this);
    Variables& dd = *Get<Variables>();
    const PlayerClanData& clan = *PlayerData::GetClanData();
    const Value& criteria = data["join_criteria"];
    const int needed = data["req_trophies"].ToInt32();
    dd.SetVariables(data);
    dd.SetVariable("type", ClanJoinText(criteria.IsNull() || criteria.AsText() == "E"));
    dd.SetVariable("req_trophies", needed);
    dd.SetVariable("has_trophies", PlayerData::GetRaidData()->Score() >= needed);
    dd.SetVariable("is_player", clan.IsPlayerInClan() && data["clan_id"].ToInt32() == clan.GetClanId());
}

const bool ClanMemberPopulatorItem::g_described =
    engine::Describe<ClanMemberPopulatorItem>("ZT.ClanMemberPopulatorItem").Requires<Variables>();
const bool ClanPopulatorItem::g_described = engine::Describe<ClanPopulatorItem>("ZT.ClanPopulatorItem").Requires<Variables>();
}

void ClanCard::OnInitItem(const Value& data)
{
    m_achievement = data.AsRecord<Achievement>();
    Refresh();
}

void ClanCard::Refresh()
{
    if (!m_achievement) return;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("id", m_achievement->GetId());
    dd.SetVariable("name", m_achievement->GetName());
    dd.SetVariable("is_active", m_achievement->IsActive());
    if (!m_achievement->IsActive()) return;
    dd.SetVariable("progress", m_achievement->GetProgressString());
    dd.SetVariable("description", m_achievement->GetDescription());
    dd.SetVariable("rewards", Value(std::make_shared<const ResourceCollection>(m_achievement->GetReward())));
    dd.SetVariable("collect_state", m_achievement->IsComplete() ? "COLLECT" : "NONE");
}

void ClanCard::Collect()
{
    if (!m_achievement) return;
    Get<ZT::Variables>()->SetVariable("collect_state", "BUSY");
    const auto request = std::make_shared<GenericServerTransactionLogic>("collectAchievement");
    request->AddData("id", m_achievement->GetId());
    request->Submit({this, [this](TransactionLogic&) { Refresh(); }});
}

const bool ClanCard::g_described = engine::Describe<ClanCard>("ClanCard").On<&ClanCard::Collect>("Collect").Requires<ZT::Variables>();
