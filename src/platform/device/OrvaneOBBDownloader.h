#pragma once
// Stands in a first scene: it notes how much memory there is and leads on to the scene that its settings name.
#include "engine/core/Event.h"
#include "engine/core/World.h"

class OrvaneOBBDownloader : public engine::Component {
public:
    static inline const engine::WorldLocal<engine::Event<>> StartGameEvent; // the next scene was asked for
    void StartGame();
    void Awake() override { StartGame(); }

private:
    std::string m_startSceneName;
    static const bool g_described;
};
