/*
 * Passes requests for adverts on to the mediation service and turns what the service reports into
 * the static events of OrvaneAds. Initialize subscribes the handlers and Shutdown removes them, so
 * reports are heard only between the two. A show that is passed on raises m_isShowingAd and
 * OnClosed lowers it. OnRewarded reads that flag: during a show the reward waits in
 * m_rewardOnClose until OnClosed pays it, otherwise it is paid at once, and both ways end in
 * VideoWatched.
 */
#include "platform/ads/MediationAdStrategy.h"

using AdType = OrvaneAds::AdType;
using eUnit = IAdMediation::eUnit;

static IAdMediation& Service() { return IAdMediation::Current(); }

static std::optional<eUnit> UnitOf(AdType type)
{
    switch (type) {
    case AdType::k_rewardedVideo: return eUnit::RewardedVideo;
    case AdType::k_interstitial: return eUnit::Interstitial;
    case AdType::k_banner: return eUnit::Banner;
    case AdType::k_offerWall: return eUnit::OfferWall;
    case AdType::k_none: break;
    }
    return {};
}

void MediationAdStrategy::Initialize(const OrvaneAds::Configuration& configuration)
{
    m_adZones = configuration.AdZones;
    m_preLoadInterstitial = configuration.PreloadInterstitial;
    OptOutOfPersonalizedAds(configuration.OptOutPersonalizedAds); // before the service starts
    Service().Initialise(configuration.ApiKey);
    if (m_preLoadInterstitial) Service().Load(eUnit::Interstitial);
    // The exchange hands back the old value, so a second Initialize renews zones, consent and key
    // but does not add the handlers again.
    if (std::exchange(m_isInitialised, true)) return;
    Service().AvailabilityChanged.Add(this, &MediationAdStrategy::OnAvailabilityChanged);
    Service().Opened.Add(this, &MediationAdStrategy::OnOpened);
    Service().Closed.Add(this, &MediationAdStrategy::OnClosed);
    Service().Rewarded.Add(this, &MediationAdStrategy::OnRewarded);
    Service().Failed.Add(this, &MediationAdStrategy::OnFailed);
}

void MediationAdStrategy::Shutdown()
{
    // Runs from OrvaneAds::OnDestroy and again from the destructor; the second run finds the flag
    // false and leaves the service alone.
    if (!std::exchange(m_isInitialised, false)) return;
    Service().AvailabilityChanged.Remove(this, &MediationAdStrategy::OnAvailabilityChanged);
    Service().Opened.Remove(this, &MediationAdStrategy::OnOpened);
    Service().Closed.Remove(this, &MediationAdStrategy::OnClosed);
    Service().Rewarded.Remove(this, &MediationAdStrategy::OnRewarded);
    Service().Failed.Remove(this, &MediationAdStrategy::OnFailed);
}

OrvaneAds::ShowAdResult MediationAdStrategy::ShowAd(const std::string& placement, AdType type)
{
    m_isShowingAd = false;
    if (placement.empty()) return OrvaneAds::ShowAdResult::ZoneNotSpecified;
    const std::optional<eUnit> unit = UnitOf(type);
    if (!unit) return OrvaneAds::ShowAdResult::UnHandledAdType;
    // Raised before Show, so that a close reported from inside that call lowers it for good and is
    // not overwritten afterwards.
    m_isShowingAd = true;
    Service().Show(*unit, placement);
    return OrvaneAds::ShowAdResult::Success;
}

OrvaneAds::ShowAdResult MediationAdStrategy::ShowAd(AdType type)
{
    const std::optional<eUnit> unit = UnitOf(type);
    m_isShowingAd = bool(unit);
    if (!unit) return OrvaneAds::ShowAdResult::UnHandledAdType;
    Service().Show(*unit, "");
    return OrvaneAds::ShowAdResult::Success;
}

bool MediationAdStrategy::IsAdTypeAvailable(AdType adType) const
{
    const std::optional<eUnit> unit = UnitOf(adType);
    return unit && Service().IsAvailable(*unit);
}

bool MediationAdStrategy::IsAdZoneAvailable(const std::string& placement) const
{
    const auto zone = std::ranges::find(m_adZones, placement, &OrvaneAds::AdZone::PlacementName);
    // The order matters: UnitOf may be dereferenced only because IsAdTypeAvailable has already
    // been true, which it cannot be for a type without a unit.
    return zone != m_adZones.end() && zone->IsValid() && IsAdTypeAvailable(zone->Type()) &&
           !Service().IsCapped(*UnitOf(zone->Type()), placement);
}

void MediationAdStrategy::CacheAd(AdType adType)
{
    if (adType == AdType::k_banner || adType == AdType::k_interstitial) Service().Load(*UnitOf(adType)); // the others load by themselves
}

// Only Given counts as consent; Unknown, NotNeeded, Pending and NotGiven are all passed on as
// false.
void MediationAdStrategy::SetGDPRConsent(OrvaneAds::GDPRConsent consent) { Service().SetConsent(consent == OrvaneAds::GDPRConsent::Given); }
void MediationAdStrategy::SetDoNotSellData(bool doNotSellData) { Service().SetMetaData("do_not_sell", doNotSellData ? "True" : "False"); }

// Opting out sends do_not_sell "True" and consent false, opting in sends "False" and true.
// SetGDPRConsent uses the same SetConsent call, so the later of the two is the last the service
// hears.
void MediationAdStrategy::OptOutOfPersonalizedAds(bool optOut)
{
    SetDoNotSellData(optOut);
    Service().SetConsent(!optOut);
}

bool MediationAdStrategy::HideAd(AdType adType)
{
    if (adType != AdType::k_banner) return false;
    Service().HideBanner();
    OnClosed(eUnit::Banner);
    return true;
}

void MediationAdStrategy::OnPauseChanged(bool isPaused) { Service().SetPaused(isPaused); }

// What the service tells

void MediationAdStrategy::OnAvailabilityChanged(eUnit unit, bool isAvailable)
{
    if (unit == eUnit::RewardedVideo) (*OrvaneAds::AdAvailabilityChanged)(AdType::k_rewardedVideo, isAvailable);
    if (unit == eUnit::Interstitial && isAvailable) (*OrvaneAds::AdAvailabilityChanged)(AdType::k_interstitial, true);
}

void MediationAdStrategy::OnOpened(eUnit unit)
{
    if (unit == eUnit::RewardedVideo) m_rewardOnClose.reset(); // of an earlier one
}

void MediationAdStrategy::OnClosed(eUnit unit)
{
    // Lowered before the listeners run, so they already see no advert, and a reward that comes
    // after the close is paid at once.
    m_isShowingAd = false;
    (*OrvaneAds::AdClosed)();
    if (unit == eUnit::Interstitial) {
        InterstitialClosed();
        if (m_preLoadInterstitial) Service().Load(unit);
    }
    if (unit != eUnit::RewardedVideo) return;
    // Emptied before paying, so a listener that brings about another close cannot get the same
    // reward twice.
    if (const auto reward = std::exchange(m_rewardOnClose, {})) VideoWatched(*reward);
}

void MediationAdStrategy::OnRewarded(const IAdMediation::Placement& placement)
{
    if (m_isShowingAd)
        m_rewardOnClose = placement;
    else
        VideoWatched(placement);
}

void MediationAdStrategy::VideoWatched(const IAdMediation::Placement& placement) const
{
    // A reward for a placement that is not among the zones given to Initialize is dropped without
    // any event.
    if (std::ranges::find(m_adZones, placement.m_name, &OrvaneAds::AdZone::PlacementName) == m_adZones.end()) return;
    (*OrvaneAds::IncentivePerformed)(placement.m_rewardName, placement.m_rewardAmount);
    (*OrvaneAds::UpdateVideoDetails)();
}

void MediationAdStrategy::OnFailed(int code, const std::string& description)
{
    (*OrvaneAds::ErrorOccured)(OrvaneAds::ShowAdResult::AdProviderError, {code, engine::EnumText(MediationErrorCode(code)), description});
}
