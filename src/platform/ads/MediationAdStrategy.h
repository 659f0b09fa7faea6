/*
 * Declares the provider that OrvaneAds holds when its setting asks for mediation. OrvaneAds
 * reaches it through the virtual methods, while the private handlers are subscribed to the
 * service's events in Initialize. The object must outlive those subscriptions, which is why the
 * destructor runs Shutdown.
 */
#pragma once
// Provides the adverts of the mediation service, where that has some. What a video earns is handed out once it is closed.
#include "platform/ads/IAdProviderStrategy.h"
#include "platform/clients/IAdMediation.h"

class MediationAdStrategy : public IAdProviderStrategy {
public:
    // Inside a destructor the call goes to this class's own Shutdown, not to an override further
    // down.
    ~MediationAdStrategy() override { Shutdown(); }
    bool IsShowingAd() const override { return m_isShowingAd; }
    void IsShowingAd(bool value) override { m_isShowingAd = value; }
    void Initialize(const OrvaneAds::Configuration& configuration) override;
    void Shutdown() override;
    OrvaneAds::ShowAdResult ShowAd(const std::string& placement, AdType type) override;
    OrvaneAds::ShowAdResult ShowAd(AdType type) override;
    bool IsAdTypeAvailable(AdType adType) const override;
    bool IsAdZoneAvailable(const std::string& placement) const override;
    void CacheAd(AdType adType) override;
    void SetGDPRConsent(OrvaneAds::GDPRConsent consent) override;
    OrvaneAds::GDPRConsent GetGDPRConsent() const override { return OrvaneAds::GDPRConsent::Unknown; }
    void SetDoNotSellData(bool doNotSellData) override;
    void OptOutOfPersonalizedAds(bool optOut) override;
    bool HideAd(AdType adType) override;
    void OnPauseChanged(bool isPaused) override;
    engine::Event<> InterstitialClosed;

    // Where no number is given the value is one more than the one before: NoAdsToShow is 509,
    // LoadFailed 510, NoRewardedVideosAvailable 1023. An entry put in between would shift them.
    enum class MediationErrorCode { // of the service; others are told by their numbers
        MediationInitFailure = 508,
        NoAdsToShow,
        LoadFailed,
        NoInternetConnection = 520,
        PlacementHasReachedPaceLimit = 524,
        DailyCapReached = 526,
        AlreadyShowingRewardedVideo = 1022,
        NoRewardedVideosAvailable,
        AlreadyShowingAnInterstitial = 1036,
        CannotLoadInterstitialWhileInterstitialIsPlaying
    };

private:
    using eUnit = IAdMediation::eUnit;
    void OnAvailabilityChanged(eUnit unit, bool isAvailable);
    void OnOpened(eUnit unit);
    void OnClosed(eUnit unit);
    void OnRewarded(const IAdMediation::Placement& placement);
    void OnFailed(int code, const std::string& description);
    void VideoWatched(const IAdMediation::Placement& placement) const;

    // A copy taken in Initialize; later changes to the zones of OrvaneAds do not reach it.
    std::vector<OrvaneAds::AdZone> m_adZones;
    // Filled by a reward that comes during a show, and emptied by the close or the next opening of
    // a rewarded video.
    std::optional<IAdMediation::Placement> m_rewardOnClose;
    bool m_isShowingAd = false, m_isInitialised = false, m_preLoadInterstitial = true;
};
ENUM_NAMES(MediationAdStrategy::MediationErrorCode, MediationInitFailure, NoAdsToShow, LoadFailed, NoInternetConnection,
           PlacementHasReachedPaceLimit, DailyCapReached, AlreadyShowingRewardedVideo, NoRewardedVideosAvailable,
           AlreadyShowingAnInterstitial, CannotLoadInterstitialWhileInterstitialIsPlaying)
