/*
 * Runs as soon as the component awakes: it measures memory, sets the collector's free-space
 * divisor on small devices, then starts loading the configured scene and raises the start event.
 * The download and progress fields are only described here as settings; StartGame doesn't read
 * them.
 */
#include "platform/spare/OrvaneOBBDownloader.h"
#include "engine/core/Describe.h"
#include "platform/core/OrvaneCore.h"
#include <fmt/format.h>

void OrvaneOBBDownloader::StartGame()
{
    constexpr int64_t LITTLE_MEMORY = 640; // megabytes
    constexpr int DIVISOR = 16;
    // The fraction is dropped: 640.9 megabytes becomes 640 and still counts as little, 641
    // doesn't.
    const int64_t memory = OrvaneCore::GetTotalMemAvailable() / OrvaneCore::k_uMegabyte;
    OrvaneCore::Log(fmt::format("Bootloader: sys memory size={}", memory));
    if (memory <= LITTLE_MEMORY) OrvaneCore::SetLibGCFreeSpaceDivisor(DIVISOR);
    // Without a scene name neither the load nor the event happens, so listeners hear only of a
    // load that was asked for.
    if (m_startSceneName.empty()) return;
    engine::World::Current().StartLoadingScene(m_startSceneName, engine::eLoad::InsteadOfCurrent);
    (*StartGameEvent)();
}

const bool OrvaneOBBDownloader::g_described = engine::Describe<OrvaneOBBDownloader>("OrvaneOBBDownloader")
                                                  .Set<&OrvaneOBBDownloader::m_startSceneName>("start_scene")
                                                  .Set<&OrvaneOBBDownloader::m_DownloadLogging>("download_logging")
                                                  .Set<&OrvaneOBBDownloader::m_ExtractLogging>("extract_logging")
                                                  .Set<&OrvaneOBBDownloader::ProgressBar>("bar")
                                                  .Set<&OrvaneOBBDownloader::PercentageCompleteText>("percentage")
                                                  .Set<&OrvaneOBBDownloader::ProgressFractionText>("fraction")
                                                  .Set<&OrvaneOBBDownloader::DownloadSpeedText>("speed")
                                                  .Set<&OrvaneOBBDownloader::TimeRemainingText>("time");
