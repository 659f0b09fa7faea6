#pragma once
// Keeps the rooms of the chat. So far none can be joined.
#include "foundation/scene/SceneSingleton.h"
#include "server/chat/ChatRoom.h"
#include <map>

class ChatController : public ZT::SceneSingleton<ChatController> {
public:
    bool IsConnected() const { return false; }
    void AddRoom(ChatRoom& room) { m_rooms[room.Id] = &room; } // in place of an older one
    engine::Ref<ChatRoom> GetChatRoom(const std::string& id) const;
    void DestroyAllRooms() { m_rooms.clear(); }

private:
    std::map<std::string, engine::Ref<ChatRoom>> m_rooms;
    static const bool g_described;
};
