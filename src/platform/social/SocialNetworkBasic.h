#pragma once
// Starts the social network's client with the game and tells it once that the game was installed, and at every start that it runs.
#include "engine/core/Component.h"

class SocialNetworkBasic : public engine::Component {
public:
    void Start() override;
    void SNInitComplete();
    void SNHideEngine(bool) {}

private:
    engine::Task SendStart();
    static const bool g_described;
};
