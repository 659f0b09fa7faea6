#include "requests/ClanRequests.h"
#include "foundation/serialiser/DictReader.h"
#include "player/clan/PlayerClanData.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"

using engine::Value;

static int ClanId() { return PlayerData::GetClanData()->GetClanId(); }

// The role after so many steps
static ClanMember::eRole RoleOf(int playerId, int steps)
{
    return ClanMember::eRole(std::clamp(int(PlayerData::GetClanData()->GetMemberRole(playerId)) + steps, 0, int(ClanMember::eRole::OWNER)));
}

void KickPlayerFromClanLogic::GetData(ZT::DictWriter& writer)
{
    writer.Serialise("clan_id", ClanId());
    writer.Serialise("kick_id", m_kickId);
    writer.Serialise("msg", m_message);
}

bool KickPlayerFromClanLogic::HandleResponse(const std::string&)
{
    Analytics::Log("clan_kick_player", Value::NewObject({{"clan_id", ClanId()}, {"kicked_player_id", m_kickId}, {"msg", m_message}}));
    return true;
}

void PromotePlayerInClanLogic::GetData(ZT::DictWriter& writer)
{
    m_newRole = RoleOf(m_promoteId, 1);
    writer.Serialise("clan_id", ClanId());
    writer.Serialise("promote_id", m_promoteId);
    writer.Serialise("role", m_newRole);
}

bool PromotePlayerInClanLogic::HandleResponse(const std::string&)
{
    Analytics::Log("clan_promote", Value::NewObject({{"clan_id", ClanId()},
                                                     {"promoter_player_id", PlayerData::GetPlayerId()},
                                                     {"promoted_player_id", m_promoteId},
                                                     {"new_rank", engine::EnumText(m_newRole)}}));
    return true;
}

void DemotePlayerInClanLogic::GetData(ZT::DictWriter& writer)
{
    m_newRole = RoleOf(m_demoteId, -1);
    writer.Serialise("clan_id", ClanId());
    writer.Serialise("demote_id", m_demoteId);
    writer.Serialise("role", m_newRole);
}

bool DemotePlayerInClanLogic::HandleResponse(const std::string&)
{
    Analytics::Log("clan_demote", Value::NewObject({{"clan_id", ClanId()},
                                                    {"demoter_player_id", PlayerData::GetPlayerId()},
                                                    {"demoted_player_id", m_demoteId},
                                                    {"new_rank", engine::EnumText(m_newRole)}}));
    return true;
}

CollectClanBuildingHelpLogic::CollectClanBuildingHelpLogic(std::shared_ptr<ClanHelp> help) : m_help(std::move(help))
{
    m_data.Serialise("clan_id", ClanId());
    m_data.Serialise("help_uid", m_help->m_helpId);
    m_data.Serialise("building_type", m_help->m_request["building_type"].ToText());
}

bool CollectClanBuildingHelpLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader(json).Serialise("time_bonus", m_timeBonus);
    return true;
}

ExpireClanBuildingHelpLogic::ExpireClanBuildingHelpLogic(std::shared_ptr<ClanHelp> help) : m_help(std::move(help))
{
    m_data.Serialise("clan_id", ClanId());
    m_data.Serialise("help_uid", m_help->m_helpId);
}

void ExpireClanBuildingHelpLogic::Apply() { PlayerData::GetClanData()->_ExpireHelp(*m_help); }
