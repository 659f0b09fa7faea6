/*
 * Turns the attribution service's callbacks, which arrive as text, into two events that carry a
 * success flag and an object; each handler builds its object and raises its event at once, with
 * nothing kept between calls.
 */
#include "platform/analytics/OrvaneAnalyticsAttributionEventBridge.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"

using engine::Value;

// JSON that is no object, such as a bare list, becomes an empty object, so listeners can look up
// keys without checking the kind first.
static Value ReadTable(const std::string& text)
{
    const Value read = engine::ReadJson(text);
    return read.IsObject() ? read : Value::EmptyObject();
}

void OrvaneAnalyticsAttributionEventBridge::onConversionDataSuccess(const std::string& text)
{
    OnDidReceiveConversionData(true, ReadTable(text));
}
void OrvaneAnalyticsAttributionEventBridge::onConversionDataFail(const std::string& error)
{
    OnDidReceiveConversionData(false, Value::NewObject({{"error", error}}));
}
void OrvaneAnalyticsAttributionEventBridge::onAppOpenAttribution(const std::string& text) { OnAppOpenAttribution(true, ReadTable(text)); }
void OrvaneAnalyticsAttributionEventBridge::onAppOpenAttributionFailure(const std::string& error)
{
    OnAppOpenAttribution(false, Value::NewObject({{"error", error}}));
}

// The handlers are offered under these texts, which renaming a method in C++ doesn't change.
const bool OrvaneAnalyticsAttributionEventBridge::g_described =
    engine::Describe<OrvaneAnalyticsAttributionEventBridge>("OrvaneAnalyticsAttributionEventBridge")
        .On<&OrvaneAnalyticsAttributionEventBridge::onConversionDataSuccess>("onConversionDataSuccess")
        .On<&OrvaneAnalyticsAttributionEventBridge::onConversionDataFail>("onConversionDataFail")
        .On<&OrvaneAnalyticsAttributionEventBridge::onAppOpenAttribution>("onAppOpenAttribution")
        .On<&OrvaneAnalyticsAttributionEventBridge::onAppOpenAttributionFailure>("onAppOpenAttributionFailure");
