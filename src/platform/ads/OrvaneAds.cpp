/*
 * Checks what is asked for against the configured zones and hands it to the provider that Awake
 * picks. Awake has to come first, since showing, caching and asking use m_adProvider without
 * testing it; Initialize then passes the zones, the key and the privacy choice on. Showing by
 * index becomes showing by type and placement, and a refusal there is raised as ErrorOccured.
 */
#include "platform/ads/OrvaneAds.h"
#include "engine/core/Describe.h"
#include "engine/storage/Settings.h"
#include "platform/ads/EditorStrategy.h"
#include "platform/ads/MediationAdStrategy.h"

using OrvanePlatform::CCPAConsent;

void OrvaneAds::Awake()
{
    // Any other value chooses EditorStrategy.
    if (engine::Settings::Current().Get("adverts") == "mediation")
        m_adProvider = std::make_shared<MediationAdStrategy>();
    else
        m_adProvider = std::make_shared<EditorStrategy>();
}

void OrvaneAds::OnApplicationPause(bool paused) { m_adProvider->OnPauseChanged(paused); }

void OrvaneAds::OnDestroy()
{
    if (m_adProvider) m_adProvider->Shutdown();
}

void OrvaneAds::Initialize(bool optOutOfPersonalizedAds)
{
    m_adProvider->Initialize({.ApiKey = m_appKey,
                              .AdZones = m_adZones,
                              .PreloadInterstitial = m_manageInterstitialCaching,
                              .VerboseLogging = m_verboseLogging,
                              .OptOutPersonalizedAds = optOutOfPersonalizedAds});
    auto& consent = Owner().Add<CCPAConsent>();
    // Comes after the provider's Initialize, which sets do-not-sell from the opt-out flag, so that
    // a stored decision wins. With the flag false and LimitedDataUse stored, mediation is told
    // "False" first and "True" last.
    if (consent.HasCCPADecision()) OnCCPAConsentUpdated(consent.UserCCPADecision());
    consent.CCPAConsentUpdated.Add(this, &OrvaneAds::OnCCPAConsentUpdated);
}

void OrvaneAds::OnCCPAConsentUpdated(CCPAConsent::CCPADecision decision)
{
    m_adProvider->SetDoNotSellData(decision == CCPAConsent::CCPADecision::LimitedDataUse);
}

bool OrvaneAds::IsShowingAd()
{
    const auto self = Get();
    return self && self->m_adProvider->IsShowingAd();
}

const OrvaneAds::AdZone* OrvaneAds::GetAdInfo(std::string_view placementName) const
{
    // The pointer leads into m_adZones and holds only as long as that vector is not changed.
    const auto found = std::ranges::find(m_adZones, placementName, &AdZone::PlacementName);
    return found == m_adZones.end() ? nullptr : &*found;
}

const OrvaneAds::AdZone* OrvaneAds::FindZone(int adZoneIndex) const
{
    // With two valid zones, -1, -2 and 0 mean the first and 1 the second, while 2 and -3 give
    // nothing. The negative test comes before the cast, which would turn -3 into a huge number.
    if (adZoneIndex == k_nDefaultAdZone || adZoneIndex == k_nCurrentAdZone) adZoneIndex = 0;
    if (adZoneIndex < 0 || size_t(adZoneIndex) >= m_adZones.size()) return nullptr;
    const AdZone& zone = m_adZones[size_t(adZoneIndex)];
    return zone.IsValid() ? &zone : nullptr;
}

bool OrvaneAds::ShowAd(AdType type, const Placement& placement)
{
    // Stays so when the placement is unknown or its zone is invalid or of another type; the
    // provider is then not asked, and the error carries 10003.
    ShowAdResult result = ShowAdResult::ZoneNotCorrect;
    if (!placement)
        result = m_adProvider->ShowAd(type);
    else if (const AdZone* zone = GetAdInfo(*placement); zone && zone->IsValid() && zone->Type() == type)
        result = m_adProvider->ShowAd(zone->PlacementName(), type);
    if (result == ShowAdResult::Success) return true;
    (*ErrorOccured)(result, {int(result), engine::EnumText(result), "Unable to show ad. Placement or type is incorrect."});
    return false;
}

bool OrvaneAds::ShowAd(int adZoneIndex)
{
    const AdZone* zone = FindZone(adZoneIndex);
    // An index without a valid zone gives false without ErrorOccured, since the other ShowAd is
    // not reached.
    return zone && ShowAd(zone->Type(), zone->PlacementName());
}

void OrvaneAds::HideBanner() { m_adProvider->HideAd(AdType::k_banner); }
void OrvaneAds::TryCacheAd(AdType type) { m_adProvider->CacheAd(type); }

void OrvaneAds::CachePlacement(const std::string& placement)
{
    // Caching goes by type: the placement only serves to find it.
    if (const AdZone* zone = GetAdInfo(placement); zone && zone->IsValid()) TryCacheAd(zone->Type());
}

void OrvaneAds::CacheAd(int adZoneIndex)
{
    if (const AdZone* zone = FindZone(adZoneIndex)) TryCacheAd(zone->Type());
}

bool OrvaneAds::IsAdTypeAvailable(AdType type) const { return m_adProvider->IsAdTypeAvailable(type); }
bool OrvaneAds::IsAdZoneAvailable(const std::string& placementName) const { return m_adProvider->IsAdZoneAvailable(placementName); }

bool OrvaneAds::IsAdCached(int adZoneIndex) const
{
    const AdZone* zone = FindZone(adZoneIndex);
    // Asks for the type alone, so two valid zones of one type get the same answer;
    // IsAdZoneAvailable also gives the provider the placement.
    return zone && IsAdTypeAvailable(zone->Type());
}

void OrvaneAds::SetGDPRConsent(GDPRConsent consent) { m_adProvider->SetGDPRConsent(consent); }
OrvaneAds::GDPRConsent OrvaneAds::GetGDPRConsent() const { return m_adProvider->GetGDPRConsent(); }
void OrvaneAds::OptOutOfPersonalizedAds(bool optOut) { m_adProvider->OptOutOfPersonalizedAds(optOut); }

const bool OrvaneAds::AdZone::g_described = engine::Describe<AdZone>("OrvaneAds.AdZone")
                                                .Set<&AdZone::m_name>("name")
                                                .Set<&AdZone::m_adType>("type")
                                                .Set<&AdZone::m_placementName>("placement")
                                                .Set<&AdZone::m_rewardMessage>("reward_message")
                                                .Set<&AdZone::m_rewardCurrency>("reward_currency")
                                                .Set<&AdZone::m_rewardConfirm>("reward_confirm");
const bool OrvaneAds::g_described = engine::Describe<OrvaneAds>("OrvaneAds")
                                        .Set<&OrvaneAds::m_adZones>("zone")
                                        .Set<&OrvaneAds::m_appKey>("app_key")
                                        .Set<&OrvaneAds::m_verboseLogging>("verbose")
                                        .Set<&OrvaneAds::m_manageInterstitialCaching>("preload_interstitial");
