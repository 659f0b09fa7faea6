#pragma once
// Who provides the adverts that OrvaneAds asks for.
#include "platform/ads/OrvaneAds.h"

class IAdProviderStrategy {
public:
    using AdType = OrvaneAds::AdType;
    virtual ~IAdProviderStrategy() = default;
    virtual bool IsShowingAd() const = 0;
    virtual void IsShowingAd(bool value) = 0;
    virtual void Initialize(const OrvaneAds::Configuration& configuration) = 0;
    virtual void Shutdown() = 0;
    virtual OrvaneAds::ShowAdResult ShowAd(const std::string& placement, AdType type) = 0;
    virtual OrvaneAds::ShowAdResult ShowAd(AdType type) = 0;
    virtual bool IsAdTypeAvailable(AdType adType) const = 0;
    virtual bool IsAdZoneAvailable(const std::string& placement) const = 0;
    virtual void CacheAd(AdType adType) = 0;
    virtual void SetGDPRConsent(OrvaneAds::GDPRConsent consent) = 0;
    virtual OrvaneAds::GDPRConsent GetGDPRConsent() const = 0;
    virtual void SetDoNotSellData(bool doNotSellData) = 0;
    virtual void OptOutOfPersonalizedAds(bool optOut) = 0;
    virtual bool HideAd(AdType adType) = 0;
    virtual void OnPauseChanged(bool isPaused) = 0;
};
