/*
 * Adds one to the stored session count on each awake, raises the consent event once the count
 * reaches the threshold, and passes the player's answer on to the adverts.
 */
#include "platform/spare/PrivacyConsent.h"
#include "engine/core/Describe.h"
#include "platform/ads/OrvaneAds.h"
#include "platform/prefs/OrvanePlayerPrefs.h"

static constexpr const char* k_numSessionsKey = "AdSessions";

void PrivacyConsent::Awake()
{
    // A stored 1 makes this session 2, which meets the default threshold of 2.
    m_currentSession = OrvanePlayerPrefs::GetInt(k_numSessionsKey) + 1;
    OrvanePlayerPrefs::SetInt(k_numSessionsKey, m_currentSession);
    if (CanAskForConsent()) (*AskForConsent)();
}

static void SetConsent(OrvaneAds::GDPRConsent consent)
{
    if (const auto adverts = OrvaneAds::Get()) adverts->SetGDPRConsent(consent);
}

void PrivacyConsent::HasGivenConsent() { SetConsent(OrvaneAds::GDPRConsent::Given); }
void PrivacyConsent::HasNotGivenConsent() { SetConsent(OrvaneAds::GDPRConsent::NotGiven); }

const bool PrivacyConsent::g_described =
    engine::Describe<PrivacyConsent>("PrivacyConsent").Set<&PrivacyConsent::SessionUntilConsentPrompt>("sessions");
