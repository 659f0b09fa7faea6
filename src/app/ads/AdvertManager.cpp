#include "app/ads/AdvertManager.h"
#include "engine/core/Describe.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "platform/clients/IAdMediation.h"
#include "platform/core/OrvaneCore.h"
#include "report/Analytics.h"
#include "server/ServerController.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Until, engine::Value, OrvanePlatform::AppTrackingAuthorization, ZT::PerPlayerPrefs;

static constexpr const char *ALLOWED = "ADS_ALLOW_TARGETED", *ASKED = "ADS_TARGETED_ASKED", *SYSTEM_ASKED = "ADS_ATT_ASKED";

void AdvertManager::Start() { StartTask(StartAds()); }

engine::Task AdvertManager::StartAds()
{
    co_await Until([] { return ServerController::Instance() && ServerController::Instance()->HasAuth(); });
    m_targetedAds = PerPlayerPrefs::GetInt(ALLOWED) == 1;
    m_askForTargetedAds = PerPlayerPrefs::GetInt(ASKED) == 0;
    m_askForATT = PerPlayerPrefs::GetInt(SYSTEM_ASKED) == 0;

    m_orvaneAds = OrvaneAds::Create();
    m_orvaneAds->Initialize(!m_targetedAds);
    OrvaneAds::AdClosed->Add({this, &AdvertManager::OnAdClosed});
    OrvaneAds::ErrorOccured->Add({this, &AdvertManager::OnErrorOccured});
    OrvaneAds::AdAvailabilityChanged->Add({this, &AdvertManager::OnAdStateChanged});
    OrvaneAds::IncentivePerformed->Add({this, &AdvertManager::OnIncentivePerformed});
    for (const OrvaneAds::AdZone& zone : m_orvaneAds->AdZones()) {
        if (zone.Type() == OrvaneAds::AdType::k_rewardedVideo) m_rewardedPlacements.push_back(zone.Name());
        if (zone.Type() == OrvaneAds::AdType::k_interstitial) m_interstitialPlacements.push_back(zone.Name());
    }
    m_orvaneAds->SetGDPRConsent(m_targetedAds ? OrvaneAds::GDPRConsent::Given : OrvaneAds::GDPRConsent::NotGiven);
    IAdMediation::Current().SetMetaData("do_not_sell", "true");
    if (AppTrackingAuthorization::IsAppTrackingPermissionRequired()) m_appTrackingAuthorization = &Owner().Add<AppTrackingAuthorization>();
    m_initialised = true;
}

void AdvertManager::OnDestroy()
{
    OrvaneAds::AdClosed->Remove({this, &AdvertManager::OnAdClosed});
    OrvaneAds::ErrorOccured->Remove({this, &AdvertManager::OnErrorOccured});
    OrvaneAds::AdAvailabilityChanged->Remove({this, &AdvertManager::OnAdStateChanged});
    OrvaneAds::IncentivePerformed->Remove({this, &AdvertManager::OnIncentivePerformed});
}

bool AdvertManager::MustAsk() const
{
    return AppTrackingAuthorization::IsAppTrackingPermissionRequired() ? m_askForATT : m_askForTargetedAds;
}

void AdvertManager::ShowRewardedVideo(const engine::Action<bool>& callback, const std::string& source)
{
    if (!IsRewardedVideoAvailable()) return callback(false);
    if (MustAsk()) return AskForTargetedAds(false, {this, [=, this] { ShowRewardedVideo(callback, source); }});
    Analytics::Log("ad_started", Value::NewObject({{"reward", source}}));
    m_busy = true;
    m_callback = callback;
    m_orvaneAds->ShowRewardedVideo(m_rewardedPlacements.empty() ? OrvaneAds::Placement() : m_rewardedPlacements.front());
}

void AdvertManager::Precache()
{
    if (!IsRewardedVideoAvailable()) m_orvaneAds->CacheRewardedVideo();
}

void AdvertManager::Answer(bool earned) { std::exchange(m_callback, {})(earned); }

void AdvertManager::OnErrorOccured(OrvaneAds::ShowAdResult result, const OrvaneAds::ErrorDescription& description)
{
    Analytics::Log("ad_error", Value::NewObject({{"ad_result", engine::EnumText(result)},
                                                 {"error_code", description.ErrorCode},
                                                 {"error_name", description.ErrorName},
                                                 {"error_message", description.Description}}));
    m_busy = false;
    Answer(false);
}

void AdvertManager::OnAdStateChanged(OrvaneAds::AdType type, bool available)
{
    if (type == OrvaneAds::AdType::k_rewardedVideo && !available) Analytics::Log("ad_unavailable", Value::NewObject());
}

void AdvertManager::OnIncentivePerformed(const std::string&, int amount) { Answer(amount >= 0); }

// What the player allows

void AdvertManager::AskForATT(const engine::Action<>& callback) { StartTask(DoAskForATT(callback)); }

engine::Task AdvertManager::DoAskForATT(engine::Action<> callback)
{
    co_await Until([this] { return m_initialised; });
    if (m_askForATT && AppTrackingAuthorization::IsAppTrackingPermissionRequired())
        AskForTargetedAds(true, callback);
    else
        callback();
}

void AdvertManager::AskForTargetedAds(bool onlyATT, const engine::Action<>& callback)
{
    if (AppTrackingAuthorization::IsAppTrackingPermissionRequired())
        return m_appTrackingAuthorization->RequestAppTrackingAuthorization(
            {this, [=, this](Status status) {
                 Analytics::Log("att_auth_response", Value::NewObject({{"advertising_id", OrvaneCore::AdvertisingIdentifier()},
                                                                       {"auth_status", engine::EnumText(status)}}));
                 m_askForATT = false;
                 Grant(status == Status::ATTrackingManagerAuthorizationStatusAuthorized);
                 PerPlayerPrefs::SetInt(SYSTEM_ASKED, 1);
                 callback();
             }});
    if (onlyATT) return;
    ConfirmationDialog::Instance()->Init(ConfirmationDialog::eDialogType::ADVERT_PREFS, "TEXT_TargetedAdvertising",
                                         "TEXT_TargetedAdsAskConsent", "TEXT_TargetedAdsConsentGiven", "TEXT_TargetedAdsConsentNotGiven",
                                         "overlay", {this, [=, this](bool yes) {
                                                         Grant(yes);
                                                         callback();
                                                     }});
}

void AdvertManager::Grant(bool targeted)
{
    m_askForTargetedAds = false;
    m_targetedAds = targeted;
    m_orvaneAds->SetGDPRConsent(targeted ? OrvaneAds::GDPRConsent::Given : OrvaneAds::GDPRConsent::NotGiven);
    PerPlayerPrefs::SetInt(ALLOWED, targeted);
    PerPlayerPrefs::SetInt(ASKED, 1);
}

void AdvertManager::SetTargetAdsEnabled(bool grant)
{
    if (grant == m_targetedAds) return;
    m_targetedAds = grant;
    m_orvaneAds->SetGDPRConsent(grant ? OrvaneAds::GDPRConsent::Given : OrvaneAds::GDPRConsent::NotGiven);
    PerPlayerPrefs::SetInt(ALLOWED, grant);
}

const bool AdvertManager::g_described = engine::Describe<AdvertManager>("AdvertManager");
