#pragma once
// A clan has two rooms: in one its members talk, in the other they are told what goes on.
#include "requests/chat/ChatRoom.h"

class ClanChatRoom : public ChatRoom {
public:
    ClanChatRoom(int clanId, bool isNotificationRoom);
    const int ClanId;

protected:
    bool IsMessageValid(const Message& message) const override;
};
