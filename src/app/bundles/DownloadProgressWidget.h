#pragma once
// Shows how far the download is that a level waits for, and reports how long the player has waited. Once a finished one was shown for a second,
// the widget stays away.
#include "engine/core/Component.h"
#include <cstdint>

namespace ZT {
class Variables;
}

class DownloadProgressWidget : public engine::Component {
public:
    void OnEnable() override;
    void Update() override;

private:
    void OnDownloadStarted(int64_t bytes, float progress);
    void OnDownloadFinished();
    void Show(float target);

    engine::Ref<ZT::Variables> m_dd;
    bool m_startedDownload = false, m_isDownloading = false;
    float m_progress = 0, m_downloadedTimer = 0, m_initialProgress = 0;
    int64_t m_downloadBytes = 0;
    double m_startTime = 0;
    static const bool g_described;
};
