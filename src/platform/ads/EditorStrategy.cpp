#include "platform/ads/EditorStrategy.h"
#include "foundation/Debug.h"
#include "platform/ads/MockAd.h"

static constexpr int REWARD = 100;
static constexpr const char* NO_PLACEMENT = "None";

using engine::World;

void EditorStrategy::Initialize(const OrvaneAds::Configuration& configuration)
{
    m_adZones = configuration.AdZones;
    if (m_adZones.empty()) Debug::LogError("No Adzones have been setup.");
    for (const AdType type : {AdType::k_rewardedVideo, AdType::k_interstitial, AdType::k_banner, AdType::k_offerWall})
        (*OrvaneAds::AdAvailabilityChanged)(type, true);
    Shutdown(); // of an earlier call
    engine::SceneObject& dialog = World::Current().Instantiate("MockAd");
    World::Current().KeepThroughLoads(dialog);
    m_adDialog = dialog.GetBelow<MockAd>(true);
    m_adDialog->Hide();
}

void EditorStrategy::Shutdown()
{
    if (m_adDialog) World::Current().Destroy(m_adDialog->Owner());
}

OrvaneAds::ShowAdResult EditorStrategy::ShowAd(const std::string& placement, AdType type)
{
    const auto zone = std::ranges::find_if(m_adZones, [&](const OrvaneAds::AdZone& one) {
        return one.Type() == type && (placement.empty() || one.PlacementName() == placement);
    });
    const bool isKnown = zone != m_adZones.end();
    const std::string reward = isKnown ? zone->RewardCurrencyType() : "";
    m_adDialog->Show(type, isKnown && zone->IsValid() ? zone->PlacementName() : NO_PLACEMENT, [this, type, reward] {
        m_isShowingAd = false;
        OnAdClosed();
        if (type == AdType::k_rewardedVideo) (*OrvaneAds::IncentivePerformed)(reward, REWARD);
        if (type == AdType::k_interstitial) (*OrvaneAds::InterstitialClosed)();
    });
    return OrvaneAds::ShowAdResult::Success;
}

void EditorStrategy::OnAdClosed() { (*OrvaneAds::AdClosed)(); }

bool EditorStrategy::HideAd(AdType)
{
    if (m_adDialog) m_adDialog->Hide();
    return true;
}
