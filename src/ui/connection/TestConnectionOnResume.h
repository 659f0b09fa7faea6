#pragma once
// Tests the connection to the server whenever the player comes back to the game.
#include "engine/core/Component.h"

namespace ZT {

class TestConnectionOnResume : public engine::Component {
public:
    void OnApplicationPause(bool paused) override;

private:
    static const bool g_described;
};

}
