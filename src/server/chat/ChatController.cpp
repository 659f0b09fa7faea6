/*
 * Looks up a chat room by its id and gives an empty reference when there is none.
 */
#include "server/chat/ChatController.h"
#include "engine/core/Describe.h"

engine::Ref<ChatRoom> ChatController::GetChatRoom(const std::string& id) const
{
    const auto room = m_rooms.find(id);
    return room != m_rooms.end() ? room->second : engine::Ref<ChatRoom>();
}

const bool ChatController::g_described = engine::Describe<ChatController>("ChatController");
