#pragma once
// Provides adverts where no service does: all are always there, each is a MockAd, counts as closed at once and earns its reward.
#include "platform/ads/IAdProviderStrategy.h"

class MockAd;

class EditorStrategy : public IAdProviderStrategy {
public:
    bool IsShowingAd() const override { return m_isShowingAd; }
    void IsShowingAd(bool value) override { m_isShowingAd = value; }
    void Initialize(const OrvaneAds::Configuration& configuration) override;
    void Shutdown() override;
    OrvaneAds::ShowAdResult ShowAd(const std::string& placement, AdType type) override;
    OrvaneAds::ShowAdResult ShowAd(AdType type) override { return ShowAd({}, type); }
    bool IsAdTypeAvailable(AdType) const override { return true; }
    bool IsAdZoneAvailable(const std::string&) const override { return true; }
    void CacheAd(AdType) override {}
    void SetGDPRConsent(OrvaneAds::GDPRConsent consent) override { m_gdrpDecision = consent; }
    OrvaneAds::GDPRConsent GetGDPRConsent() const override { return m_gdrpDecision; }
    void SetDoNotSellData(bool) override {}
    void OptOutOfPersonalizedAds(bool) override {}
    bool HideAd(AdType type) override;
    void OnPauseChanged(bool) override {}
    void OnAdClosed();

private:
    engine::Ref<MockAd> m_adDialog;
    std::vector<OrvaneAds::AdZone> m_adZones;
    OrvaneAds::GDPRConsent m_gdrpDecision = OrvaneAds::GDPRConsent::Unknown;
    bool m_isShowingAd = false;
};
