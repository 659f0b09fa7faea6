#include "requests/chat/ClanChatRoom.h"
#include "player/clan/PlayerClanData.h"
#include "server/ServerTime.h"

ClanChatRoom::ClanChatRoom(int clanId, bool isNotificationRoom)
    : ChatRoom(fmt::format("{}:{}", isNotificationRoom ? "clan_notif" : "clan", clanId)), ClanId(clanId)
{
}

// Nobody hears of a help that is long over, or of somebody who doesn't want to join any more.
bool ClanChatRoom::IsMessageValid(const Message& message) const
{
    constexpr double GRACE = 300; // seconds
    if (!ChatRoom::IsMessageValid(message)) return false;
    const PlayerClanData& clan = *PlayerData::GetClanData();
    if (message.m_type == "build_help") {
        const auto help = clan.GetHelpData(message.GetStringData("help_uid"));
        return help && ServerTime::GetCurrentTimeInSeconds() <= help->m_expireTS + GRACE;
    }
    return message.m_type != "join_request" || clan.GetInviteData(message.m_playerId);
}
