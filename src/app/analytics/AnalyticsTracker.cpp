#include "app/analytics/AnalyticsTracker.h"
#include "app/device/DeviceBase.h"
#include "engine/core/Describe.h"
#include "foundation/text/Locale.h"
#include "server/BIWorker.h"
#include "server/ServerController.h"

using engine::Value;

static const engine::WorldLocal<engine::Ref<AnalyticsTracker>> g_instance;

engine::Ref<AnalyticsTracker> AnalyticsTracker::Instance() { return *g_instance; }

void AnalyticsTracker::Awake() { *g_instance = this; }

Value AnalyticsTracker::GetParamsDictionary() const
{
    const Value parameters = Value::NewObject();
    parameters.Set("stream_id", m_streamID);
    if (const auto server = ServerController::Instance()) {
        parameters.Set("session_ts", server->GetSessionTimestamp());
        parameters.Set("player_id", server->GetPlayerId());
    }
    parameters.Set("language", ZT::Locale::GetLanguage());
    parameters.Set("country", ZT::Locale::GetCountry());
    parameters.Set("platform", DeviceBase::PLATFORM);
    return parameters;
}

void AnalyticsTracker::LogEvent(std::string_view eventName, const Value& parameters)
{
    Get<BIWorker>()->track(eventName, parameters.IsNull() ? GetParamsDictionary() : parameters);
}

void AnalyticsTracker::LogUserPathEvent(std::string_view, const engine::Action<const Value&>&) {}

const bool AnalyticsTracker::g_described = engine::Describe<AnalyticsTracker>("AnalyticsTracker").Requires<BIWorker>();
