#pragma once
// Stands in a first scene: it notes how much memory there is and leads on to the scene that its settings name. All content comes with the
// game; a screen that shows a download may name its bar and labels here all the same.
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/widgets/Slider.h"

class OrvaneOBBDownloader : public engine::Component {
public:
    static inline const engine::WorldLocal<engine::Event<>> StartGameEvent; // the next scene was asked for
    static inline const engine::WorldLocal<bool> g_bIsSplitBinaryBuild;     // a part of the content came by itself
    void StartGame();
    void Awake() override { StartGame(); }

private:
    std::string m_startSceneName;
    bool m_DownloadLogging = false, m_ExtractLogging = false;
    engine::Ref<engine::Slider> ProgressBar;
    engine::Ref<engine::Label> PercentageCompleteText, ProgressFractionText, DownloadSpeedText, TimeRemainingText;
    static const bool g_described;
};
