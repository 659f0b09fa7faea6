#pragma once
// The panel's section "UI Hacks": hides parts of the screens, for pictures and films, and refreshes those that show at once.
#include "engine/core/Component.h"
#include <string>
#include <string_view>
#include <vector>

class UiHacks : public engine::Component {
public:
    // What no screen reads yet: it is kept, and the screens that it is about are refreshed.
    bool DisableWaves = false, ForceMaxOffers = false, FakeClanHelp = false, ForceDailyReward = false, ForceChatUnlocked = false,
         ForceRaidsUnlocked = false, ForceUpdateButton = false;
    std::string ForceContextualEvent, ForceHintState; // empty for none

    static size_t ChosenOption(const std::vector<std::string>& options, std::string_view value); // the first when it isn't among them
    void OnRenderDisableUiGUI();
    void Start() override;
    void OnDestroy() override;

private:
    void DrawBattleSwitches();
    void DrawHomeSwitches();
    static const bool g_described;
};
