#include "app/bundles/DownloadProgressWidget.h"
#include "app/bundles/AssetBundleManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "platform/core/OrvaneCore.h"
#include "report/Analytics.h"
#include "ui/dd/Variables.h"

using engine::World;

void DownloadProgressWidget::OnEnable()
{
    m_dd = Get<ZT::Variables>();
    m_dd->SetVariable("is_downloading", false);
    m_progress = 0;
    m_isDownloading = false;
}

void DownloadProgressWidget::Update()
{
    const auto bundles = AssetBundleManager::Instance();
    if (!bundles) return; // the game has only just begun
    int64_t total = 0;
    const float progress = bundles->GetDownloadProgress(total);
    const bool isDownloading = total > 0 && progress < 1;
    if (isDownloading && !m_isDownloading) OnDownloadStarted(total, progress);
    if (!isDownloading && m_isDownloading) OnDownloadFinished();
    m_downloadBytes = std::max(m_downloadBytes, total);
    m_startedDownload |= isDownloading;
    if (m_startedDownload) Show(progress);
}

// A full bar takes a second at least.
void DownloadProgressWidget::Show(float progress)
{
    if (m_downloadedTimer > 1) return m_dd->SetVariable("is_downloading", false);
    const float frame = World::Current().GetClock().DeltaTime();
    const float left = 1 - m_initialProgress;
    const float target = left > 0 ? std::clamp((progress - m_initialProgress) / left, 0.f, 1.f) : 1;
    if (target > m_progress) m_progress = std::min(target, m_progress + frame);
    m_dd->SetVariable("is_downloading", true);
    m_dd->SetVariable("progress", m_progress);
    if (m_progress >= 1) m_downloadedTimer += frame;
}

void DownloadProgressWidget::OnDownloadStarted(int64_t bytes, float progress)
{
    m_isDownloading = true;
    m_downloadBytes = bytes;
    m_startTime = World::Current().GetClock().RealTime();
    m_initialProgress = progress;
}

void DownloadProgressWidget::OnDownloadFinished()
{
    m_isDownloading = false;
    const double duration = World::Current().GetClock().RealTime() - m_startTime;
    Analytics::Log("addressables_delay",
                   engine::Value::NewObject({{"size", m_downloadBytes},
                                             {"speed", duration > 0 ? float(double(m_downloadBytes) / duration) : 0.f},
                                             {"duration", float(duration)},
                                             {"connection", engine::EnumText(OrvaneCore::GetConnectionType())},
                                             {"initial_progress", m_initialProgress}}),
                   Analytics::k_eNone);
}

const bool DownloadProgressWidget::g_described = engine::Describe<DownloadProgressWidget>("DownloadProgressWidget");
