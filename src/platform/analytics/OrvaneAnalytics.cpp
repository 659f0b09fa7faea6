// Which services are switched on, and their sessions.
#include "platform/analytics/OrvaneAnalytics.h"
#include "engine/content/TextFile.h"
#include "engine/core/Describe.h"
#include "platform/analytics/CloudSuiteDependencyCheck.h"
#include "platform/analytics/OrvaneAnalyticsAttributionEventBridge.h"
#include "platform/clients/ICloudSuite.h"
#include "platform/clients/IProductAnalytics.h"
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneCore.h"
#include "platform/privacy/UserDetails.h"

using engine::Value;

// Sets up what the rest of the class works with: m_eProvidersActive holds what is switched on,
// m_eProvidersStarted what counts as started. The product analytics client is initialised before
// the user id is passed on at the end, since SetUserID calls that client.
void OrvaneAnalytics::Awake()
{
    DetermineEventSampling();
    // Pairs each switch with its bit. Attribution, the social network and the cloud suite are not
    // in the table because their bits are added further on, under conditions of their own.
    const std::pair<bool, int> switches[] = {{m_bReserved1Active, k_eReserved1},      {m_bReserved2Active, k_eReserved2},
                                             {m_bReserved4Active, k_eReserved4},      {m_bProductAnalyticsActive, k_eProductAnalytics},
                                             {m_bHelpDeskActive, k_eHelpDesk},        {m_bReserved64Active, k_eReserved64},
                                             {m_bReserved256Active, k_eReserved256},  {m_bReserved512Active, k_eReserved512},
                                             {m_bReserved4096Active, k_eReserved4096}};
    // Cleared before InitAttribution and the cloud suite step add their bits; a later reset would
    // lose them.
    m_eProvidersActive = k_eNone;
    for (const auto& [isActive, provider] : switches) m_eProvidersActive |= isActive ? provider : k_eNone;
    if (m_bProductAnalyticsActive) IProductAnalytics::Current().Initialise(m_sProductAnalyticsApiKey, m_bProductAnalyticsLogging);
    // When this is off, InitAttribution has to be called before StartSession, or the attribution
    // part of the session is skipped.
    if (m_bAutoInitAttribution) InitAttribution();
    if (m_bUsePayloads) LoadPayloadConfigDefault();
    WebAnalyticsInit();
    if (m_bCloudSuiteActive) {
        // Switched on now, but counted as started only when OnCloudSuiteStarted has run; until
        // then GetEventProviders and GetConfigProviders leave it out.
        m_eProvidersActive |= k_eCloudSuite;
        CloudSuiteDependencyCheck::StartDependencyCheck({this, &OrvaneAnalytics::OnDependencyCheckComplete});
    }
    auto& details = Owner().Add<OrvanePlatform::UserDetails>();
    // An id known already is applied directly, and the subscription then covers later changes.
    if (details.HasUserId()) SetUserID(details.UserId());
    details.OnUserIdUpdated.Add(this, &OrvaneAnalytics::SetUserID);
}

// A provider has to be asked for, switched on and started to be in the result. With product and
// web analytics asked for, both active but only product analytics started, the answer is product
// analytics alone. Asking with k_eNone means the defaults; getting k_eNone back means that no
// provider is ready, which is also the answer without an instance.
int OrvaneAnalytics::GetEventProviders(int providers)
{
    const auto self = Get();
    if (!self) return k_eNone;
    return (providers == k_eNone ? self->m_eDefaultEventProviders : providers) & self->m_eProvidersActive & self->m_eProvidersStarted;
}

int OrvaneAnalytics::GetConfigProviders(int providers)
{
    const auto self = Get();
    if (!self) return k_eNone;
    return (providers == k_eNone ? self->m_eDefaultConfigProviders : providers) & self->m_eProvidersActive & self->m_eProvidersStarted;
}

// Looks for providers that are active but not started, and is true when there are none. A provider
// that is switched off therefore does not hold the answer back: asking for product and web
// analytics with web analytics off gives true as soon as product analytics has started. Without an
// instance the answer is false.
bool OrvaneAnalytics::IsSessionStarted(int providers)
{
    const auto self = Get();
    return self && !(providers & self->m_eProvidersActive & ~self->m_eProvidersStarted);
}

void OrvaneAnalytics::DisplayNotifications(int) { Get(); }

void OrvaneAnalytics::InitAttribution()
{
    // The flag lets the bits be added only once and also opens StartAttributionSession, even when
    // both switches are off.
    if (std::exchange(m_bAttributionInited, true)) return;
    OrvaneCore::Log("OrvaneAnalytics: InitAttribution");
    if (m_bSocialNetworkActive) m_eProvidersActive |= k_eSocialNetwork;
    if (m_bAttributionActive) m_eProvidersActive |= k_eAttribution;
}

void OrvaneAnalytics::SetUserID(const std::string& userID)
{
    if (userID.empty()) return;
    OrvaneCore::Log("OrvaneAnalytics Setting user id to " + userID);
    // Tests the active bit, not the started one: the client is initialised in Awake and is given
    // the id even before a session begins.
    if (m_eProvidersActive & k_eProductAnalytics)
        IProductAnalytics::Current().SetUserId(userID);
    else if (m_bProductAnalyticsLogging)
        OrvaneCore::LogError("OrvaneAnalytics[ProductAnalytics] - can't set the user id: the client has not been created");
    IAttribution::Current().SetCustomerUserId(userID);
}

void OrvaneAnalytics::LogProductAnalytics(std::string_view line) const
{
    if (m_bProductAnalyticsLogging) OrvaneCore::Log("OrvaneAnalytics[ProductAnalytics] - " + std::string(line));
}

// Marks product analytics, web analytics and the help desk as started within the call; the social
// network may follow later, when its task finds it ready.
void OrvaneAnalytics::StartSession()
{
    const auto self = Get();
    if (!self) return;
    OrvaneCore::Log("OrvaneAnalytics: StartSession");
    if (self->m_eProvidersActive & k_eProductAnalytics) {
        self->LogProductAnalytics("Starting session");
        // Set before the client and the listeners are told, so that a listener of SessionStarted
        // who asks GetEventProviders already finds the provider ready.
        self->m_eProvidersStarted |= k_eProductAnalytics;
        IProductAnalytics::Current().StartSession();
        (*SessionStarted)(k_eProductAnalytics);
        self->LogProductAnalytics("log event StartSession");
        IProductAnalytics::Current().LogEvent("StartSession");
    }
    if (self->m_eProvidersActive & k_eWebAnalytics) {
        OrvaneCore::Log("OrvaneAnalytics[WebAnalytics] Starting session for property ID: " + self->m_sWebAnalyticsPropertyID);
        self->m_eProvidersStarted |= k_eWebAnalytics;
        (*SessionStarted)(k_eWebAnalytics);
    }
    // The help desk has no session of its own here: the bit alone makes it count as started, and
    // SessionStarted is not raised.
    if (self->m_eProvidersActive & k_eHelpDesk) self->m_eProvidersStarted |= k_eHelpDesk;
    StartAttributionSession();
}

void OrvaneAnalytics::StartAttributionSession()
{
    const auto self = Get();
    // Lets the method be called by itself after a late InitAttribution; before that it does
    // nothing, though StartSession calls it too.
    if (!self || !self->m_bAttributionInited) return;
    OrvaneCore::Log("OrvaneAnalytics: StartAttributionSession");
    if (self->m_eProvidersActive & k_eSocialNetwork) self->StartTask(self->SNWaitForInit());
    if (self->m_eProvidersActive & k_eAttribution) self->StartSession_Attribution();
}

engine::Task OrvaneAnalytics::SNWaitForInit()
{
    // Waits without blocking until the network reports itself ready. There is no time limit: if
    // that never happens, neither the event nor the started bit comes, and the other providers are
    // not held up.
    co_await engine::Until([] { return ISocialNetwork::Current().IsInitialised(); });
    ISocialNetwork::Current().LogAppEvent("fb_mobile_activate_app");
    if (m_bSocialNetworkLogging) OrvaneCore::Log("OrvaneAnalytics[SN]: logged ActivatedApp event");
    (*SessionStarted)(k_eSocialNetwork);
    m_eProvidersStarted |= k_eSocialNetwork;
}

void OrvaneAnalytics::StartSession_Attribution()
{
    auto& bridge = engine::World::Current().Create("AttributionConversionData", &Owner()).Add<OrvaneAnalyticsAttributionEventBridge>();
    if (m_rateLimitLogs) StartTask(ExecuteSendEvent());
    // Both handlers are attached before Initialise hands the bridge over, so that an answer which
    // comes at once is not lost.
    bridge.OnDidReceiveConversionData.Add(this, &OrvaneAnalytics::ConversionDataReceived);
    bridge.OnAppOpenAttribution.Add(this, &OrvaneAnalytics::AppOpenAttribution);
    IAttribution::Current().Initialise(m_sAttributionDevKey, m_sAttributionIOSAppId, &bridge);
    IAttribution::Current().Start();
    if (m_bAttributionLogging) OrvaneCore::Log("OrvaneAnalytics[Attribution]: initialised.");
    (*SessionStarted)(k_eAttribution);
    m_eProvidersStarted |= k_eAttribution;
}

// Clears the started bits of all providers but leaves the active ones, so GetEventProviders gives
// k_eNone until started bits are set again. Only product analytics is told by a call to its
// client.
void OrvaneAnalytics::EndSession()
{
    const auto self = Get();
    if (!self) return;
    if (self->m_eProvidersActive & k_eProductAnalytics) {
        self->LogProductAnalytics("ending session");
        IProductAnalytics::Current().EndSession();
    }
    self->m_eProvidersStarted = k_eNone;
}

void OrvaneAnalytics::OnApplicationPause(bool paused)
{
    // Only a return from the pause is logged, and only while product analytics is both active and
    // started; a return before StartSession or after EndSession logs nothing.
    if (paused || !(m_eProvidersActive & m_eProvidersStarted & k_eProductAnalytics)) return;
    LogProductAnalytics("log event ResumeSession");
    IProductAnalytics::Current().LogEvent("ResumeSession");
}

void OrvaneAnalytics::OnApplicationQuit() { OrvaneCore::Log("OrvaneAnalytics - Application quit."); }

void OrvaneAnalytics::OnDependencyCheckComplete(bool ok)
{
    // The rest is put off to the main thread, whatever thread the answer came on. The Ref is
    // tested there because the component may be gone by the time the action runs; a plain this
    // would then dangle.
    if (ok)
        OrvaneCore::ExecuteOnMainThread([self = engine::Ref<OrvaneAnalytics>(this)] {
            if (self) self->OnCloudSuiteStarted();
        });
    else
        OrvaneCore::LogError("OrvaneAnalytics[CloudSuite]: Could not resolve all CloudSuite dependencies.");
}

void OrvaneAnalytics::OnCloudSuiteStarted()
{
    m_eProvidersStarted |= k_eCloudSuite;
    ICloudSuite& suite = ICloudSuite::Current();
    if (m_bCloudSuiteLogging) suite.SetVerbose(true);
    // Without an advertising identifier no user id is set, and the fetch goes ahead all the same.
    if (const std::string id = OrvaneCore::AdvertisingIdentifier(); !id.empty()) suite.SetUserId(id);
    FetchConfig();
}

// Receives the bridge's event and raises the static one. Failures are passed on too, with success
// telling listeners which it was; the logging switch affects only the log.
void OrvaneAnalytics::ConversionDataReceived(bool success, const Value& data)
{
    if (m_bAttributionLogging)
        OrvaneCore::Log("OrvaneAnalytics[Attribution] ConversionDataReceived. Successful " + Value(success).ToText());
    (*OnConversionDataReceived)(success, data);
}

void OrvaneAnalytics::AppOpenAttribution(bool success, const Value& data)
{
    if (m_bAttributionLogging) OrvaneCore::Log("OrvaneAnalytics[Attribution] AppOpenAttribution. Successful " + Value(success).ToText());
    (*OnAppOpenAttribution)(success, data);
}

// Awake reads the switches of its table while building the mask; a field changed afterwards leaves
// m_eProvidersActive as it is. InitAttribution reads the attribution and social network switches
// when it is first called, which may be later.
const bool OrvaneAnalytics::g_described = engine::Describe<OrvaneAnalytics>("OrvaneAnalytics")
                                              .Set<&OrvaneAnalytics::m_eDefaultEventProviders>("default_event_providers")
                                              .Set<&OrvaneAnalytics::m_eDefaultConfigProviders>("default_config_providers")
                                              .Set<&OrvaneAnalytics::m_nEventSamplingRate>("event_sampling_rate")
                                              .Set<&OrvaneAnalytics::m_bAutoInitAttribution>("auto_init_attribution")
                                              .Set<&OrvaneAnalytics::m_bReserved1Active>("reserved1_active")
                                              .Set<&OrvaneAnalytics::m_bReserved2Active>("reserved2_active")
                                              .Set<&OrvaneAnalytics::m_bReserved4Active>("reserved4_active")
                                              .Set<&OrvaneAnalytics::m_bReserved64Active>("reserved64_active")
                                              .Set<&OrvaneAnalytics::m_bReserved256Active>("reserved256_active")
                                              .Set<&OrvaneAnalytics::m_bReserved512Active>("reserved512_active")
                                              .Set<&OrvaneAnalytics::m_bReserved4096Active>("reserved4096_active")
                                              .Set<&OrvaneAnalytics::m_bReserved2Logging>("reserved2_logging")
                                              .Set<&OrvaneAnalytics::m_bReserved4Logging>("reserved4_logging")
                                              .Set<&OrvaneAnalytics::m_bProductAnalyticsActive>("product_analytics_active")
                                              .Set<&OrvaneAnalytics::m_bProductAnalyticsLogging>("product_analytics_logging")
                                              .Set<&OrvaneAnalytics::m_sProductAnalyticsApiKey>("product_analytics_key")
                                              .Set<&OrvaneAnalytics::m_bHelpDeskActive>("help_desk_active")
                                              .Set<&OrvaneAnalytics::m_bHelpDeskLogging>("help_desk_logging")
                                              .Set<&OrvaneAnalytics::m_bAttributionActive>("attribution_active")
                                              .Set<&OrvaneAnalytics::m_bAttributionLogging>("attribution_logging")
                                              .Set<&OrvaneAnalytics::m_sAttributionDevKey>("attribution_key")
                                              .Set<&OrvaneAnalytics::m_sAttributionIOSAppId>("attribution_app_id")
                                              .Set<&OrvaneAnalytics::m_bLogPurchasesToAttribution>("purchases_to_attribution")
                                              .Set<&OrvaneAnalytics::m_rateLimitLogs>("rate_limit_logs")
                                              .Set<&OrvaneAnalytics::m_logAllToAttribution>("all_to_attribution")
                                              .Set<&OrvaneAnalytics::m_bSocialNetworkActive>("social_network_active")
                                              .Set<&OrvaneAnalytics::m_bSocialNetworkLogging>("social_network_logging")
                                              .Set<&OrvaneAnalytics::m_bCloudSuiteActive>("cloud_suite_active")
                                              .Set<&OrvaneAnalytics::m_bCloudSuiteLogging>("cloud_suite_logging")
                                              .Set<&OrvaneAnalytics::m_cloudSuiteCacheExpirationHours>("cloud_suite_cache_minutes")
                                              .Set<&OrvaneAnalytics::m_bWebAnalyticsActive>("web_analytics_active")
                                              .Set<&OrvaneAnalytics::m_bWebAnalyticsLogScreens>("web_analytics_screens")
                                              .Set<&OrvaneAnalytics::m_bWebAnalyticsLogEvents>("web_analytics_events")
                                              .Set<&OrvaneAnalytics::m_bWebAnalyticsLogging>("web_analytics_logging")
                                              .Set<&OrvaneAnalytics::m_sWebAnalyticsHost>("web_analytics_host")
                                              .Set<&OrvaneAnalytics::m_sWebAnalyticsPropertyID>("web_analytics_property")
                                              .Set<&OrvaneAnalytics::m_sWebAnalyticsAppName>("web_analytics_app_name")
                                              .Set<&OrvaneAnalytics::m_sWebAnalyticsDefaultEventCategory>("web_analytics_category")
                                              .Set<&OrvaneAnalytics::m_nWebAnalyticsSampleRate>("web_analytics_sample_rate")
                                              .Set<&OrvaneAnalytics::m_bUsePayloads>("payloads_active")
                                              .Set<&OrvaneAnalytics::m_bPreCacheReflection>("payloads_read_ahead")
                                              .Set<&OrvaneAnalytics::m_bPayloadLogging>("payloads_logging")
                                              .Set<&OrvaneAnalytics::m_payloadConfig>("payloads")
                                              .Set<&OrvaneAnalytics::m_sPayloadDataSourceSceneObject>("payload_object")
                                              .Set<&OrvaneAnalytics::m_sPayloadDataSourceScript>("payload_class");
