#include "app/analytics/Analytics.h"
#include "app/analytics/AnalyticsTracker.h"

void Analytics::Log(std::string_view eventName, const engine::Value& parameters, int, bool logBi)
{
    const auto tracker = AnalyticsTracker::Instance();
    if (!tracker || !logBi) return;
    const engine::Value record = tracker->GetParamsDictionary();
    for (const auto [key, value] : parameters.Entries()) record.Set(key, value);
    tracker->LogEvent(eventName, record);
}

void Analytics::LogCurrencyGained(std::string_view eventName, const engine::Value& parameters, int providers, std::string_view,
                                  std::string_view, int, float)
{
    Log(eventName, parameters, providers);
}

void Analytics::DoUserUpdate() {}
