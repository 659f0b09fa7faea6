// How one event, or one set of user properties, reaches each service.
#include "engine/core/Json.h"
#include "foundation/Debug.h"
#include "foundation/text/FormatText.h"
#include "foundation/text/StringExtensions.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/clients/ICloudSuite.h"
#include "platform/clients/IHelpDesk.h"
#include "platform/clients/IProductAnalytics.h"
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneCore.h"
#include <charconv>

using engine::eKind, engine::Value;

static constexpr size_t LONGEST_CLOUD_EVENT = 25; // parameters
static constexpr const char* USER_UPDATE = "UserUpdate";

static Value ToObject(const OrvaneAnalytics::Texts& texts)
{
    Value object = Value::NewObject(texts.size());
    for (const auto& [key, text] : texts) object.Set(key, text);
    return object;
}

std::string OrvaneAnalytics::CloudSuiteFormatEvent(std::string_view name) { return CloudSuiteFormatParam(name); }
std::string OrvaneAnalytics::CloudSuiteFormatParam(std::string_view name)
{
    // Filtering comes before cutting, so the 40 characters are counted among those kept. Names
    // that differ only after that become the same.
    return StringExtensions::Truncate(StringExtensions::KeepWordLetters(name), 40);
}
std::string OrvaneAnalytics::CloudSuiteFormatValue(std::string_view value) { return StringExtensions::Truncate(value, 100); }
std::string OrvaneAnalytics::CloudSuiteFormatUserProp(std::string_view name)
{
    // Like a parameter's name but cut at 24, so long property names that begin alike end up as one
    // property.
    return StringExtensions::Truncate(StringExtensions::KeepWordLetters(name), 24);
}
std::string OrvaneAnalytics::CloudSuiteFormatUserValue(std::string_view value) { return StringExtensions::Truncate(value, 36); }

// Keeps numbers as numbers, widened to 64 bits or double, and sends the rest as text of at most
// 100 characters. Null goes as the text "Null", whereas LogUserUpdate leaves nulls out.
static Value ToCloudParameter(const Value& value)
{
    switch (value.Kind()) {
    case eKind::Null: return "Null";
    case eKind::Int64:
    case eKind::Int32:
    case eKind::Byte: return value.ToInt64();
    case eKind::Double:
    case eKind::Float: return value.ToDouble();
    default: return OrvaneAnalytics::CloudSuiteFormatValue(value.ToText());
    }
}

static void LogToCloudSuite(const std::string& name, const Value& parameters)
{
    Value sent = Value::NewObject();
    size_t count = 0;
    for (const auto& [key, value] : parameters.Entries())
        if (count++ < LONGEST_CLOUD_EVENT) sent.Set(OrvaneAnalytics::CloudSuiteFormatParam(key), ToCloudParameter(value));
    ICloudSuite::Current().LogEvent(OrvaneAnalytics::CloudSuiteFormatEvent(name), sent);
}

void OrvaneAnalytics::LeaveBreadcrumb(const std::string& text)
{
    // Having no help desk is normal here; the log line below is written all the same when its
    // switch is on.
    if (IHelpDesk* helpDesk = IHelpDesk::Find()) helpDesk->LeaveBreadcrumb(text);
    if (m_bHelpDeskLogging) OrvaneCore::Log("OrvaneAnalytics[HelpDesk] - log event " + text);
}

void OrvaneAnalytics::Log(const std::string& name, int providers) { LogSampled(name, {}, providers); }
void OrvaneAnalytics::Log(const std::string& name, const Texts& parameters, int providers) { LogSampled(name, parameters, providers); }

// Both Log calls with texts end here. Parameters that are none differ from an empty list: the
// product log then omits "params:", and Log_SN passes a null instead of an empty object.
void OrvaneAnalytics::LogSampled(const std::string& name, const std::optional<Texts>& parameters, int providers)
{
    const auto self = Get();
    // A device outside the sample drops the event for every service at once, before any conversion
    // is done.
    if (!self || !self->m_bEventsSampled) return;
    const int served = GetEventProviders(providers);
    const Value object = parameters ? ToObject(*parameters) : Value::EmptyObject();
    if (served & k_eProductAnalytics) {
        IProductAnalytics::Current().LogEvent(name, object);
        self->LogProductAnalytics("log event " + name + (parameters ? " params: " + engine::WriteJson(object) : ""));
    }
    if (served & k_eWebAnalytics) self->WebAnalyticsLogEventParameters(name, parameters);
    if (served & k_eHelpDesk) self->LeaveBreadcrumb(name);
    if (served & k_eSocialNetwork) self->Log_SN(name, parameters);
    if (served & k_eAttribution) self->Log_Attribution(name, parameters.value_or(Texts()));
    if (served & k_eCloudSuite) LogToCloudSuite(name, object);
}

// Skips the sampling check, so every device sends these. Of the services asked for, product
// analytics, attribution and the cloud suite are served; the others get nothing from this
// overload.
void OrvaneAnalytics::Log(const std::string& name, const Value& parameters, int providers)
{
    const auto self = Get();
    if (!self) return;
    const int served = GetEventProviders(providers);
    if (served & k_eProductAnalytics) {
        IProductAnalytics::Current().LogEvent(name, parameters);
        self->LogProductAnalytics("log event " + name + " params: " + engine::WriteJson(parameters));
    }
    if (served & k_eAttribution) {
        Texts texts;
        // The attribution service takes texts, so numbers and nested values are written out first.
        for (const auto& [key, value] : parameters.Entries()) texts.emplace_back(key, value.ToText());
        self->Log_Attribution(name, texts);
    }
    if (served & k_eCloudSuite) LogToCloudSuite(name, parameters);
}

// Serves web analytics and the help desk itself, then passes the same set on to the overload with
// values, which ignores those two bits; so no service is told twice.
void OrvaneAnalytics::LogUserUpdate(const Texts& parameters, int providers)
{
    const int served = GetEventProviders(providers);
    if (served & k_eWebAnalytics) Get()->WebAnalyticsLogEventParameters(USER_UPDATE, parameters);
    if (served & k_eHelpDesk) Get()->LeaveBreadcrumb(USER_UPDATE);
    LogUserUpdate(ToObject(parameters), providers);
}

void OrvaneAnalytics::LogUserUpdate(const Value& parameters, int providers)
{
    const int served = GetEventProviders(providers);
    if (served & k_eProductAnalytics) {
        IProductAnalytics::Current().SetUserProperties(parameters);
        Get()->LogProductAnalytics("setUserProperties: " + engine::WriteJson(parameters));
    }
    if (!(served & k_eCloudSuite)) return;
    for (const auto& [key, value] : parameters.Entries()) {
        // A null is reported and left out, and the other properties are still set.
        if (value.IsNull())
            Debug::LogErrorFormat("Value of parameter with key {} was null", key);
        else
            ICloudSuite::Current().SetUserProperty(CloudSuiteFormatUserProp(key), CloudSuiteFormatUserValue(value.ToText()));
    }
}

void OrvaneAnalytics::Log_SN(std::string name, const std::optional<Texts>& parameters)
{
    // Works on its own copy of the name, so "shop.open" becomes "shop_open" for this service while
    // the others keep the dot.
    std::ranges::replace(name, '.', '_');
    if (m_bSocialNetworkLogging) OrvaneCore::Log("OrvaneAnalytics[SN]: logged event " + name);
    ISocialNetwork::Current().LogAppEvent(name, parameters ? ToObject(*parameters) : Value());
}

void OrvaneAnalytics::Log_Attribution(const std::string& name, const Texts& parameters)
{
    if (!m_logAllToAttribution) return OrvaneCore::Log("OrvaneAnalytics[Attribution]: Skipping logged event " + name);
    if (!(m_eProvidersActive & k_eAttribution)) return;
    if (m_bAttributionLogging) OrvaneCore::Log("OrvaneAnalytics[Attribution]: logged event " + name);
    // Queued events leave later, through ExecuteSendEvent; without the limit they go out within
    // this call.
    if (m_rateLimitLogs)
        m_eventQueue.push_back({name, parameters});
    else
        IAttribution::Current().SendEvent(name, parameters);
}

engine::Task OrvaneAnalytics::ExecuteSendEvent()
{
    while (true) {
        // Takes the whole queue and leaves an empty one behind. Log_Attribution may add events
        // while this task waits, which would invalidate a loop over the member itself; those wait
        // for the next round.
        const std::vector<AttributionEvent> batch = std::exchange(m_eventQueue, {});
        for (const AttributionEvent& event : batch) {
            IAttribution::Current().SendEvent(event.EventName, event.Parameters);
            // Two frames pass after each event, so a batch of three takes six.
            co_await engine::Frames(2);
        }
        // Also needed when the queue was empty: without this wait the loop would never give
        // control back.
        co_await engine::NextFrame();
    }
}

void OrvaneAnalytics::DetermineEventSampling()
{
    // Rates of 1, 0 or below take in every device, which also keeps a zero or negative rate out of
    // the remainder below.
    if (m_nEventSamplingRate < 2) {
        m_bEventsSampled = true;
        return;
    }
    constexpr size_t DIGITS = 8;
    const std::string id = OrvaneCore::AdvertisingIdentifier();
    // An identifier that is too short leaves the earlier decision standing, which is "sampled" at
    // first.
    if (id.size() < DIGITS) return;
    uint32_t number = 0;
    const char* const end = id.data() + id.size();
    // The last eight digits, read as hexadecimal, just fill 32 bits. An ending of 0000000A is 10:
    // in the sample at rate 5, out of it at rate 4, where 2 is left. The same identifier and rate
    // give the same answer at each start. If any of the eight isn't a digit, reading stops short
    // of the end and the decision stays as it was.
    if (std::from_chars(end - DIGITS, end, number, 16).ptr == end) m_bEventsSampled = number % uint32_t(m_nEventSamplingRate) == 0;
}

void OrvaneAnalytics::ShowAnalytics(const std::string& name) { OrvaneCore::LogWarning("Analytics event: " + name); }

void OrvaneAnalytics::ShowAnalytics(const std::string& name, const std::optional<Texts>& parameters)
{
    std::string text = "Analytics event: " + name + "\n";
    // None is treated as an empty list, so just the line with the name is shown.
    for (const auto& [key, value] : parameters.value_or(Texts())) text.append("\t").append(key).append(" => ").append(value).append("\n");
    OrvaneCore::LogWarning(text);
}

void OrvaneAnalytics::ShowAnalytics(const std::string& name, std::string_view format, std::span<const Value> arguments)
{
    OrvaneCore::LogWarning("Analytics event: " + name + "\n" + ZT::FormatText(format, arguments));
}

void OrvaneAnalytics::DebugLogReserved4(std::string_view format, std::span<const Value> arguments)
{
    // Can be called before the singleton exists, and the text is put together only when it will be
    // logged.
    if (const auto self = Get(); self && self->m_bReserved4Logging)
        OrvaneCore::Log("OrvaneAnalytics[Reserved4]: " + ZT::FormatText(format, arguments));
}

void OrvaneAnalytics::CloudSuiteLog(std::string_view format, std::span<const Value> arguments)
{
    if (const auto self = Get(); self && self->m_bCloudSuiteLogging)
        OrvaneCore::Log("OrvaneAnalytics[CloudSuite]: " + ZT::FormatText(format, arguments), {"CloudSuite"});
}
