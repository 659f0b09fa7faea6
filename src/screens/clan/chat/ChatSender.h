#pragma once
// Who has sent a line of the chat: as the player's clan knows him, else as the line itself tells.
#include "requests/chat/ChatRoom.h"

struct ChatSender {
    std::string m_name;
    int m_avatar = 0, m_level = 0;
    static ChatSender Of(const ChatRoom::Message& message);
};
