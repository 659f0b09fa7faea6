#pragma once
// Joins chat rooms and carries their messages. There are no rooms yet.
#include "foundation/scene/SceneSingleton.h"

class ChatController : public ZT::SceneSingleton<ChatController> {
public:
    bool IsConnected() const { return false; }
    void DestroyAllRooms() {}

private:
    static const bool g_described;
};
