#pragma once
// The lasting connection over which the server pushes commands and chat goes. There is none yet: it stays disconnected, and pushed commands
// come with the replies to requests.
#include "engine/core/Enum.h"
#include "foundation/scene/SceneSingleton.h"

class ClientSocketController : public ZT::SceneSingleton<ClientSocketController> {
public:
    enum class eState { DISCONNECTED, DISCOVERING, CONNECTING, CONNECTED };
    eState State() const { return eState::DISCONNECTED; }
    void Disconnect() {}

private:
    static const bool g_described;
};
ENUM_NAMES(ClientSocketController::eState, DISCONNECTED, DISCOVERING, CONNECTING, CONNECTED)
