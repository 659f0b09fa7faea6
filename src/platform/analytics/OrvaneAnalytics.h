#pragma once
// The one front to all analytics services. A call reaches a service when it is asked for, switched on by the settings and started.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "platform/clients/IAttribution.h"
#include "platform/clients/ICloudSuite.h"
#include "platform/core/OrvaneSingleton.h"
#include <map>
#include <optional>
#include <span>

namespace engine {
class TextFile;
}

class OrvaneAnalytics : public OrvaneSingleton<OrvaneAnalytics> {
public:
    enum EAnalyticsProvider : int { // bits of a set; none given means the default set of the settings
        k_eNone = 0,
        k_eReserved1 = 1,
        k_eReserved2 = 2,
        k_eReserved4 = 4,
        k_eProductAnalytics = 8,
        k_eWebAnalytics = 16,
        k_eHelpDesk = 32,
        k_eReserved64 = 64,
        k_eSocialNetwork = 128,
        k_eReserved256 = 256,
        k_eReserved512 = 512,
        k_eAttribution = 1024,
        k_eReserved2048 = 2048,
        k_eReserved4096 = 4096,
        k_eCloudSuite = 8192,
        k_eAll = (1 << 28) - 1
    };
    enum class EAnalyticsGender { k_eUnknown, k_eMale, k_eFemale };
    enum class CollectType { k_eScreen, k_eEvent };
    using Texts = IAttribution::Texts; // keys with their texts, in order

    // ---- Services and sessions
    static int GetEventProviders(int providers);
    static int GetConfigProviders(int providers);
    static bool IsSessionStarted(int providers); // of all of them that are switched on
    void InitAttribution();
    void SetUserID(const std::string& userID);
    static void StartSession();
    static void StartAttributionSession();
    static void EndSession();
    static void DisplayNotifications(int providers);
    static void RegisterForPushNotifications() {}
    static inline const engine::WorldLocal<engine::Event<int>> SessionStarted; // of one service

    // ---- Events and user properties. Those of texts are sent by the devices of the sample only, those of values (an object) by all.
    static void Log(const std::string& name, int providers = k_eNone);
    static void Log(const std::string& name, const Texts& parameters, int providers = k_eNone);
    static void Log(const std::string& name, const engine::Value& parameters, int providers = k_eNone);
    static void LogUserUpdate(const Texts& parameters, int providers = k_eNone);
    static void LogUserUpdate(const engine::Value& parameters, int providers = k_eNone);
    void Log_SN(std::string name, const std::optional<Texts>& parameters);
    void Log_Attribution(const std::string& name, const Texts& parameters);
    void DetermineEventSampling();
    static void ShowAnalytics(const std::string& name);
    static void ShowAnalytics(const std::string& name, const std::optional<Texts>& parameters);
    static void ShowAnalytics(const std::string& name, std::string_view format, std::span<const engine::Value> arguments);
    static void DebugLogReserved4(std::string_view format, std::span<const engine::Value> arguments);
    static void CloudSuiteLog(std::string_view format, std::span<const engine::Value> arguments);
    static std::string CloudSuiteFormatEvent(std::string_view name);
    static std::string CloudSuiteFormatParam(std::string_view name);
    static std::string CloudSuiteFormatValue(std::string_view value);
    static std::string CloudSuiteFormatUserProp(std::string_view name);
    static std::string CloudSuiteFormatUserValue(std::string_view value);

    // ---- Web analytics: one request for each event or screen, from a fixed share of the players
    void WebAnalyticsLogEvent(const std::string& category, const std::string& action, const std::optional<std::string>& label = {},
                              std::optional<int> value = {});
    void WebAnalyticsLogScreen(const std::string& name);
    void WebAnalyticsLogEventParameters(const std::string& name, const std::optional<Texts>& parameters);
    void AddCommonParams(std::string& query) const;
    static void AddUrlParam(std::string& query, std::string_view key, std::string_view value, bool escape);
    static std::optional<uint64_t> SampleNumber(std::string_view deviceId); // none when it isn't 32 hexadecimal digits
    static void TestSampling(int rate);

    // ---- The cloud suite and the attribution service
    void OnDependencyCheckComplete(bool ok);
    void OnCloudSuiteStarted();
    void ConversionDataReceived(bool success, const engine::Value& data);
    void AppOpenAttribution(bool success, const engine::Value& data);
    static inline const engine::WorldLocal<engine::Event<bool, const engine::Value&>> OnConversionDataReceived, OnAppOpenAttribution;

    // ---- Purchases, currencies and what was reached. Receipts are only kept.
    static void LogPurchaseItem(const std::string& item, const std::string& currency, int cost, int quantity, int providers = k_eNone);
    static void LogPurchaseAttempt(const std::string& productId, const std::string& transactionId, const std::string& receipt,
                                   std::span<const uint8_t> receiptBytes, const std::string& signature, bool successful, bool actualSale,
                                   int providers = k_eNone);
    static void LogBuyIn(const std::string& paymentProvider, const std::string& rewardCurrency, int rewardAmount, double localCost,
                         const std::string& localCurrency, int providers = k_eNone);
    static void LogRevenue(double revenue, const std::string& currencyCode, int providers = k_eNone);
    static void LogCurrencyGiven(const std::string& currency, int amount, const std::string& rewardType, float bonus,
                                 int providers = k_eNone);
    static void LogCurrencySpent(const std::string& currency, int amount, const std::string& itemType, const std::string& itemName,
                                 float discount, int providers = k_eNone);
    static void LogCurrencyBalance(const std::string& currency, int balance, int providers = k_eNone);
    static void LogTutorialComplete(int providers = k_eNone);
    static void LogLevelComplete(int level, int providers = k_eNone);
    static void LogGender(EAnalyticsGender gender, int providers = k_eNone);
    static void LogScreen(const std::string& name, int providers = k_eNone);
    static void LogPurchase_Attribution(const std::string& productId, const std::string& price, const std::string& currencyCode);
    static void LogPurchase_SN(float price, const std::string& currencyCode, const std::optional<Texts>& parameters);

    // ---- Values that the cloud suite sets from afar, by name. One that is missing or empty is as the caller says; one that can't be read
    // as what is asked for throws a ValueError.
    static std::optional<std::string> GetABTestAttributeString(const std::string& attribute, const std::optional<std::string>& otherwise,
                                                               int providers = k_eNone);
    static int GetABTestAttributeInt(const std::string& attribute, int otherwise, int providers = k_eNone);
    static bool GetABTestAttributeBool(const std::string& attribute, bool otherwise, int providers = k_eNone);
    static float GetABTestAttributeFloat(const std::string& attribute, float otherwise, int providers = k_eNone);
    static std::optional<std::string> GetABTestItemAttributeString(const std::string& item, const std::string& attribute,
                                                                   const std::optional<std::string>& otherwise, int providers = k_eNone)
    {
        return GetABTestAttributeString(OfItem(item, attribute), otherwise, providers);
    }
    static int GetABTestItemAttributeInt(const std::string& item, const std::string& attribute, int otherwise, int providers = k_eNone)
    {
        return GetABTestAttributeInt(OfItem(item, attribute), otherwise, providers);
    }
    static bool GetABTestItemAttributeBool(const std::string& item, const std::string& attribute, bool otherwise, int providers = k_eNone)
    {
        return GetABTestAttributeBool(OfItem(item, attribute), otherwise, providers);
    }
    static float GetABTestItemAttributeFloat(const std::string& item, const std::string& attribute, float otherwise,
                                             int providers = k_eNone)
    {
        return GetABTestAttributeFloat(OfItem(item, attribute), otherwise, providers);
    }
    static engine::Value GetABTestData(int = k_eNone) { return {}; } // no service tells whole tests
    static engine::Value GetABTestItem(const std::string&, int = k_eNone) { return {}; }
    static std::string OfItem(const std::string& item, const std::string& attribute) { return item + "." + attribute; }
    ICloudSuite* CloudSuiteApp() const;                                                          // none before it has started
    std::optional<std::string> CloudSuiteGetGameConfigValue(const std::string& attribute) const; // likewise; empty when it isn't set
    bool HasReceivedABTestData() const { return m_cloudSuiteLatestABTestDataStringDict.has_value(); }
    const std::optional<ICloudSuite::Data>& ABTestData() const { return m_cloudSuiteLatestABTestDataStringDict; }
    engine::Event<> ABTestDataPrepare, ABTestDataReceived, ABTestDataFinished; // at the start, and again once new ones have come
    // Those whose names begin with the item's, put onto components: by the message "SetAttribute", or into their fields.
    static void ApplyABTestAttributes(const std::string& item = {}, int providers = k_eNone);
    static void AutoApplyABTestAttributes(const std::string& item = {}, int providers = k_eNone);
    static void ApplyAttributeUsingMessage(const std::string& key, const std::string& value);
    static void ApplyAttributeUsingReflection(const std::string& key, const std::string& value);
    static void SplitAttributeName(const std::string& name, std::string& object, std::string& script, std::string& variable);

    // ---- Parameters that a file adds to the events of some names, read from components. What the caller gives comes first.
    class IAttributeSource { // a component that has more to tell than its fields
    public:
        virtual ~IAttributeSource() = default;
        virtual std::optional<std::string> GetAttribute(const std::string& name) const = 0;
    };
    // A method without arguments is read when its class offers it, beside its description; only texts count:
    //     const bool g_offered = OrvaneAnalytics::OfferPayloadMethod<&Progress::GetDistrict>("Progress.GetDistrict");
    template <auto METHOD> static bool OfferPayloadMethod(const char* name) { return AddPayloadMethod(name, &CallPayloadMethod<METHOD>); }
    static void LogWithPayload(const std::string& name, const std::optional<Texts>& parameters = {}, int providers = k_eNone);
    static Texts GetPayload(const std::string& name, const std::optional<Texts>& parameters = {});
    void LoadPayloadConfigDefault();
    void LoadPayloadConfigTextAsset(const std::shared_ptr<engine::TextFile>& file); // none: nothing
    void LoadPayloadConfigFile(const std::string& path);
    void SetupPayloadConfig(std::string_view text);
    void PayloadLog(const std::string& message) const;

    void Awake() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

private:
    struct AttributionEvent {
        std::string EventName;
        Texts Parameters;
    };
    struct PayloadParameter {
        std::string m_sKey, m_sValue;                            // the value's place: "object.class.field", or "#"
        mutable engine::Ref<engine::Component> m_scriptInstance; // where it was found
        mutable std::string m_member;
    };
    using PayloadMethod = std::optional<std::string> (*)(const engine::Component& component);
    template <auto METHOD> static std::optional<std::string> CallPayloadMethod(const engine::Component& component)
    {
        return CallPayloadMethod(component, METHOD);
    }
    template <class C, class R>
    static std::optional<std::string> CallPayloadMethod(const engine::Component& component, R (C::*method)() const)
    {
        if constexpr (std::convertible_to<R, std::string>)
            return (static_cast<const C&>(component).*method)();
        else
            return {};
    }
    static bool AddPayloadMethod(const char* name, PayloadMethod method);
    struct PayloadConfig {
        std::string m_sName;
        std::vector<PayloadParameter> m_params;
    };
    void FetchConfig();
    void CloudSuiteProcessLatestData();
    void CloudSuiteConvertToStringDict();
    void ProcessABTestData();
    void LogApplied(const std::string& key, const std::string& value) const;
    static engine::Component* FindAttributeTarget(const std::string& object, const std::string& script);
    static void ForEachAttribute(const std::string& item, int providers, void (*apply)(const std::string&, const std::string&));
    void AddPayloadParameters(const std::string& payload, Texts& parameters, std::vector<std::string>& opened) const;
    void CachePayloadParameterReflection(const PayloadParameter& parameter) const;
    std::optional<std::string> ReadPayloadValue(const PayloadParameter& parameter) const;
    static void LogSampled(const std::string& name, const std::optional<Texts>& parameters, int providers);
    void WebAnalyticsInit();
    std::string WebAnalyticsAddress(CollectType type) const;
    void StartSession_Attribution();
    engine::Task SNWaitForInit();
    engine::Task ExecuteSendEvent();
    engine::Task Submit(std::string address);
    void LeaveBreadcrumb(const std::string& text);
    void LeaveBreadcrumb(std::string_view operation, const std::string& breadcrumb);
    void SendProductEvent(const std::string& name, const Texts& properties, std::string_view line);
    void LogTutorialComplete_Attribution();
    void LogProductAnalytics(std::string_view line) const;

    // Settings
    int m_eDefaultEventProviders = k_eAll, m_eDefaultConfigProviders = k_eAll;
    int m_nEventSamplingRate = 1; // one device in so many
    bool m_bAutoInitAttribution = true;
    bool m_bReserved1Active = true, m_bReserved2Active = true, m_bReserved4Active = true, m_bReserved64Active = true;
    bool m_bReserved256Active = true, m_bReserved512Active = true, m_bReserved4096Active = false;
    bool m_bReserved2Logging = false, m_bReserved4Logging = false;
    bool m_bProductAnalyticsActive = false, m_bProductAnalyticsLogging = true;
    std::string m_sProductAnalyticsApiKey;
    bool m_bHelpDeskActive = true, m_bHelpDeskLogging = false;
    bool m_bAttributionActive = true, m_bAttributionLogging = false;
    std::string m_sAttributionDevKey, m_sAttributionIOSAppId;
    bool m_bLogPurchasesToAttribution = false;
    bool m_rateLimitLogs = true;       // attribution events leave one by one, frames apart
    bool m_logAllToAttribution = true; // ordinary events too
    bool m_bSocialNetworkActive = true, m_bSocialNetworkLogging = false;
    bool m_bCloudSuiteActive = false, m_bCloudSuiteLogging = false;
    int m_cloudSuiteCacheExpirationHours = 0; // in minutes, whatever its name says
    bool m_bWebAnalyticsActive = true, m_bWebAnalyticsLogScreens = true, m_bWebAnalyticsLogEvents = true, m_bWebAnalyticsLogging = false;
    std::string m_sWebAnalyticsHost, m_sWebAnalyticsPropertyID, m_sWebAnalyticsAppName, m_sWebAnalyticsDefaultEventCategory = "Game";
    int m_nWebAnalyticsSampleRate = 100; // one player in so many
    bool m_bUsePayloads = false, m_bPreCacheReflection = true, m_bPayloadLogging = false;
    std::shared_ptr<engine::TextFile> m_payloadConfig;
    std::string m_sPayloadDataSourceSceneObject, m_sPayloadDataSourceScript; // where a value is that names only its field

    int m_eProvidersActive = k_eAll, m_eProvidersStarted = k_eNone;
    bool m_bAttributionInited = false, m_bEventsSampled = true, m_bSample = false;
    std::vector<AttributionEvent> m_eventQueue;
    std::map<std::string, std::string> m_transactionReceiptDict; // by transaction
    std::string m_sLang, m_sScreenRes, m_sClientId;
    std::optional<ICloudSuite::Data> m_cloudSuiteLatestABTestDataStringDict;
    std::vector<PayloadConfig> m_config;
    static const bool g_described;
};
ENUM_NAMES(OrvaneAnalytics::EAnalyticsGender, k_eUnknown, k_eMale, k_eFemale)
