#pragma once
// Shows while the game can't reach its server: tells why, and tries again and again.
#include "server/ServerController.h"

namespace engine {
class Label;
class SceneObject;
}

class ConnectionIssuesScreen : public engine::Component {
public:
    void Awake() override;

private:
    void OnTransitionInStarted();
    void OnUpdateCurrent();
    engine::Ref<engine::SceneObject> m_testingGO; // shows while a test runs
    engine::Ref<engine::Label> m_message;
    float m_wait = 0; // seconds until the next test
    ServerController::eConnectivityState m_connectionState = ServerController::eConnectivityState::UNINITIALISED; // the last failure
    std::string m_whyNothingIsKept; // a full disk, which the game's own server waits for
    static const bool g_described;
};
