#pragma once
// Asks players who have played for a while to rate the game. Who declines is asked again later, but not for ever.
#include "foundation/scene/SceneSingleton.h"

class RateThisGameManager : public ZT::SceneSingleton<RateThisGameManager> {
public:
    static bool Show(bool force); // if it is time, or in any case; whether it asks
    static void RateGameConfirmation(bool confirmed);

    void Start() override;

private:
    engine::Task Load();
    bool IsTime() const;
    bool m_gameRated = false;
    int m_skipCount = 0;
    double m_timeForNextDialog = 0; // by the server's clock
    static const bool g_described;
};
