#pragma once
// The game's adverts: asks the player once whether they may be chosen for him, and shows the videos that earn something.
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include "platform/ads/OrvaneAds.h"
#include "platform/privacy/AppTrackingAuthorization.h"
#include <string>
#include <vector>

struct AdPlacements {
    static constexpr const char* xp_bonus = "xp_bonus";
};

class AdvertManager : public ZT::SceneSingleton<AdvertManager> {
public:
    bool Initialised() const { return m_initialised; } // the rest waits for it, which needs a player who is logged in

    // Answers whether the reward is earned. A video that is closed early leaves it open until the next one.
    void ShowRewardedVideo(const engine::Action<bool>& callback, const std::string& source);
    bool IsRewardedVideoAvailable() const { return m_orvaneAds->IsRewardedVideoAvailable(); }
    void Precache();
    bool IsShowingAdvert() const { return m_busy; }

    void AskForATT(const engine::Action<>& callback); // answers once nothing is left to ask
    void AskForTargetedAds(bool onlyATT, const engine::Action<>& callback);
    bool IsTargetedAdsEnabled() const { return m_targetedAds; }
    void SetTargetAdsEnabled(bool grant);

    void Start() override;
    void OnDestroy() override;

private:
    using Status = OrvanePlatform::AppTrackingAuthorization::ATTrackingManagerAuthorizationStatus;
    engine::Task StartAds();
    engine::Task DoAskForATT(engine::Action<> callback);
    bool MustAsk() const;
    void Grant(bool targeted); // tells the adverts and remembers it
    void Answer(bool earned);
    void OnAdClosed() { m_busy = false; }
    void OnErrorOccured(OrvaneAds::ShowAdResult result, const OrvaneAds::ErrorDescription& description);
    void OnAdStateChanged(OrvaneAds::AdType type, bool available);
    void OnIncentivePerformed(const std::string& reward, int amount);

    engine::Ref<OrvaneAds> m_orvaneAds;
    engine::Ref<OrvanePlatform::AppTrackingAuthorization> m_appTrackingAuthorization; // where the system asks
    engine::Action<bool> m_callback;
    std::vector<std::string> m_interstitialPlacements, m_rewardedPlacements;
    bool m_initialised = false, m_busy = false, m_targetedAds = false, m_askForTargetedAds = true, m_askForATT = true;
    static const bool g_described;
};
