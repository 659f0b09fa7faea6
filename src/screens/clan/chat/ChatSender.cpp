#include "screens/clan/chat/ChatSender.h"
#include "player/clan/PlayerClanData.h"

ChatSender ChatSender::Of(const ChatRoom::Message& message)
{
    if (const auto member = PlayerData::GetClanData()->FindPlayerData(message.m_playerId))
        return {member->m_name, member->m_avatar, member->m_level};
    return {std::string(message.Data["name"].AsText()), message.GetIntData("avatar", 0), message.GetIntData("level", 0)};
}
