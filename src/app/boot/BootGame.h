#pragma once
// Starts the whole game, step by step: tables, screens, server, login. Its object ends once the first level is chosen.
#include "app/boot/LoadTimeTracker.h"
#include "engine/core/Component.h"

class BootGame : public engine::Component {
public:
    void Awake() override;
    void Start() override;
    void OnDestroy() override;

private:
    engine::Task StartGame();
    engine::Task LoadTables();
    engine::Task ShowLoadingScreen();
    engine::Task Connect(); // to the server
    engine::Task LogIn();   // until the first level is chosen
    void PreReadGameParams() { m_timeTracker.Track("PreGameParamsRead"); }
    void PostReadGameParams() { m_timeTracker.Track("PostGameParamsRead"); }
    LoadTimeTracker m_timeTracker;
    static const bool g_described;
};
