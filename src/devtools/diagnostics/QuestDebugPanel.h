#pragma once
// The panel's section "Quests": ends open quests and begins new ones, through the server.
#include "engine/core/Component.h"
#include "player/goals/PlayerEvents.h"

class QuestDebugPanel : public engine::Component {
public:
    static bool MayExpire(const PlayerEvents::Quest& quest, double now); // who hasn't started only when it is shown early
    void OnRenderDebugBuffGUI();
    void Start() override;
    void OnDestroy() override;

private:
    static const bool g_described;
};
