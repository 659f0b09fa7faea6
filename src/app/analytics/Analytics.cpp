#include "app/analytics/Analytics.h"
#include "app/analytics/AnalyticsTracker.h"
#include "engine/core/Json.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "player/PlayerData.h"

using engine::Value, ZT::PerPlayerPrefs;

void Analytics::Log(std::string_view eventName, const Value& parameters, int, bool logBi)
{
    const auto tracker = AnalyticsTracker::Instance();
    if (!tracker || !logBi) return;
    const Value record = tracker->GetParamsDictionary();
    for (const auto [key, value] : parameters.Entries()) record.Set(key, value);
    tracker->LogEvent(eventName, record);
}

void Analytics::LogCurrencyGained(std::string_view eventName, const Value& parameters, int providers, std::string_view, std::string_view,
                                  int, float)
{
    Log(eventName, parameters, providers);
}

static const engine::WorldLocal<bool> g_wasLoaded;

bool Analytics::OnLoadComplete() { return !std::exchange(*g_wasLoaded, true); }
void Analytics::DoUserUpdate() {}

// A number for each mission, which this device keeps for each player
static Value LoadCounts(const char* key) { return ZT::DictReader(PerPlayerPrefs::GetString(key)).GetHashtable().Copy(); }
static void SaveCounts(const char* key, const Value& counts) { PerPlayerPrefs::SetString(key, engine::WriteJson(counts)); }

int Analytics::GetMissionAttempts(int missionIndex, bool won)
{
    const Value counts = LoadCounts("MissionAttempts");
    const std::string mission = std::to_string(missionIndex);
    const int attempt = int(counts[mission].AsInt()) + 1;
    if (won)
        counts.Remove(mission);
    else
        counts.Set(mission, attempt);
    SaveCounts("MissionAttempts", counts);
    return attempt;
}

int Analytics::GetMissionWinCount(int missionIndex, bool won)
{
    const Value counts = LoadCounts("MissionWinCount");
    const std::string mission = std::to_string(missionIndex);
    int wins = int(counts[mission].AsInt());
    if (wins == 0 && missionIndex < PlayerData::GetNextCampaignLevel()) wins = 1; // before this device counted
    if (!won) return wins;
    counts.Set(mission, ++wins);
    SaveCounts("MissionWinCount", counts);
    return wins;
}
