#include "screens/clan/chat/ChatSender.h"
#include "player/clan/PlayerClanData.h"

ChatSender ChatSender::Of(const ChatRoom::Message& message)
{
    if (const auto member = PlayerData::GetClanData()->FindPlayerData(message.m_playerId))
        return {member->m_name, member->m_avatar, member->m_level};
    const auto number = [&](const char* key) { return int(std::clamp<int64_t>(message.Data[key].AsInt(), INT32_MIN, INT32_MAX)); };
    return {std::string(message.Data["name"].AsText()), number("avatar"), number("level")};
}
