/*
 * Holds the zones and settings that come from the description, a single provider, and the events
 * through which results are told. A request names a type, a placement or a zone's index; the
 * latter two are looked up in m_adZones before the provider is asked to show or load. ShowAd only
 * answers whether the request was taken, while closing, rewards and the provider's failures are
 * told through the static events. Those can be reached without an instance.
 */
#pragma once
// The one front to adverts: it knows the places where they may show, and asks whoever provides them.
#include "engine/core/Event.h"
#include "platform/core/OrvaneSingleton.h"
#include "platform/privacy/CCPAConsent.h"
#include <optional>

class IAdProviderStrategy;

class OrvaneAds : public OrvaneSingleton<OrvaneAds> {
public:
    enum class AdType { k_none, k_rewardedVideo, k_interstitial, k_banner, k_offerWall };
    // The numbers count up from 10001, so NoCachedAd is 10002 and AdProviderError 10006. ShowAd
    // passes them on as ErrorCode, so a value put in between would change the codes that listeners
    // see.
    enum class ShowAdResult {
        Success,
        ZoneNotSpecified = 10001,
        NoCachedAd,
        ZoneNotCorrect,
        ZoneNotHandled,
        UnHandledAdType,
        AdProviderError
    };
    enum class GDPRConsent { Unknown, NotNeeded, Pending, Given, NotGiven };
    class AdZone {
    public:
        const std::string& Name() const { return m_name; }
        AdType Type() const { return m_adType; }
        const std::string& PlacementName() const { return m_placementName; }
        const std::string& RewardMessage() const { return m_rewardMessage; }
        const std::string& RewardCurrencyType() const { return m_rewardCurrency; }
        const std::string& RewardMessageConfirmationMessage() const { return m_rewardConfirm; }
        // The reward texts may be empty; a zone without name, placement or type is skipped by
        // FindZone and refused by ShowAd.
        bool IsValid() const { return !m_name.empty() && !m_placementName.empty() && m_adType != AdType::k_none; }

    private:
        std::string m_name, m_placementName, m_rewardMessage, m_rewardCurrency, m_rewardConfirm;
        AdType m_adType = AdType::k_none;
        static const bool g_described;
    };
    // Initialize fills it with designated initialisers, which must follow the order of
    // declaration; ApiSecret is left out there and stays empty.
    struct Configuration {
        std::string ApiKey, ApiSecret;
        std::vector<AdZone> AdZones;
        bool PreloadInterstitial = true, VerboseLogging = false, OptOutPersonalizedAds = false;
    };
    struct ErrorDescription {
        // The service's own number when mediation reports an AdProviderError; for a refusal in
        // ShowAd it is the number of the ShowAdResult.
        int ErrorCode = 0;
        std::string ErrorName, Description;
    };
    static constexpr int k_nDefaultAdZone = -1, k_nCurrentAdZone = -2; // in place of a zone's number: the first

    static inline const engine::WorldLocal<engine::Event<const std::string&, int>> IncentivePerformed; // what was earned and how much
    static inline const engine::WorldLocal<engine::Event<>> InterstitialClosed, AdClosed, UpdateVideoDetails;
    // From mediation, an interstitial is only told when it becomes available; a rewarded video is
    // told both ways.
    static inline const engine::WorldLocal<engine::Event<AdType, bool>> AdAvailabilityChanged;
    static inline const engine::WorldLocal<engine::Event<ShowAdResult, const ErrorDescription&>> ErrorOccured;

    void Initialize(bool optOutOfPersonalizedAds); // once after its creation
    static bool IsShowingAd();

    // True when an advert started. Without a placement any of the type; an empty placement is none that exists.
    using Placement = std::optional<std::string>;
    bool ShowAd(AdType type, const Placement& placement);
    bool ShowAd(int adZoneIndex);
    // The type is fixed here, so a placement whose zone has another type is refused, not shown as
    // that other type.
    bool ShowRewardedVideo(const Placement& placement) { return ShowAd(AdType::k_rewardedVideo, placement); }
    bool ShowInterstitial(const Placement& placement) { return ShowAd(AdType::k_interstitial, placement); }
    bool ShowBanner(const Placement& placement) { return ShowAd(AdType::k_banner, placement); }
    bool ShowOfferWall(const Placement& placement) { return ShowAd(AdType::k_offerWall, placement); }
    void HideBanner();

    // With mediation this loads banners and interstitials and does nothing for the other types.
    void TryCacheAd(AdType type);
    void CacheRewardedVideo() { TryCacheAd(AdType::k_rewardedVideo); }
    void CacheInterstitial() { TryCacheAd(AdType::k_interstitial); }
    void CacheBanner() { TryCacheAd(AdType::k_banner); }
    void CacheOfferWall() { TryCacheAd(AdType::k_offerWall); }
    void CachePlacement(const std::string& placement);
    void CacheAd(int adZoneIndex);

    bool IsAdTypeAvailable(AdType type) const;
    bool IsRewardedVideoAvailable() const { return IsAdTypeAvailable(AdType::k_rewardedVideo); }
    bool IsInterstitialAvailable() const { return IsAdTypeAvailable(AdType::k_interstitial); }
    bool IsBannerAvailable() const { return IsAdTypeAvailable(AdType::k_banner); }
    bool IsOfferWallAvailable() const { return IsAdTypeAvailable(AdType::k_offerWall); }
    bool IsAdZoneAvailable(const AdZone& zone) const { return IsAdZoneAvailable(zone.PlacementName()); }
    bool IsAdZoneAvailable(const std::string& placementName) const;
    bool IsAdCached(int adZoneIndex) const;
    // The number is ignored; the answer is for the type.
    bool IsVideoIncentiveAvailable(int) const { return IsRewardedVideoAvailable(); }
    bool IsBannerCached(int) const { return IsBannerAvailable(); }
    bool OfferWallAvailable(int) const { return IsOfferWallAvailable(); }

    const std::vector<AdZone>& AdZones() const { return m_adZones; }
    const AdZone* GetAdInfo(std::string_view placementName) const; // the first with that placement, valid or not

    void SetGDPRConsent(GDPRConsent consent);
    GDPRConsent GetGDPRConsent() const;
    void OptOutOfPersonalizedAds(bool optOut);
    void OnCCPAConsentUpdated(OrvanePlatform::CCPAConsent::CCPADecision decision);

    void Awake() override;
    void OnApplicationPause(bool paused) override;
    void OnDestroy() override;

private:
    const AdZone* FindZone(int adZoneIndex) const; // a valid one, else none

    // A shared_ptr keeps the deleter it got from make_shared, so this header does without the full
    // type; a unique_ptr would need it wherever the destructor is compiled.
    std::shared_ptr<IAdProviderStrategy> m_adProvider;
    std::vector<AdZone> m_adZones;
    std::string m_appKey;
    bool m_verboseLogging = false, m_manageInterstitialCaching = true;
    static const bool g_described;
};
ENUM_NAMES(OrvaneAds::AdType, k_none, k_rewardedVideo, k_interstitial, k_banner, k_offerWall)
ENUM_NAMES(OrvaneAds::ShowAdResult, Success, ZoneNotSpecified, NoCachedAd, ZoneNotCorrect, ZoneNotHandled, UnHandledAdType, AdProviderError)
ENUM_NAMES(OrvaneAds::GDPRConsent, Unknown, NotNeeded, Pending, Given, NotGiven)
