/*
 * Takes named events, completes them with what is known about the player and the cohort, and
 * passes them to AnalyticsTracker for our own record and to OrvaneAnalytics for the outside
 * services. Begin() waits for a player id and then prepares times, session and day counters; until
 * it is done, Log() parks events in LogLater(). Currency gains are gathered in a queue that
 * Update() and a pause empty through Send(). State that must outlive or precede the instance sits
 * in g_state, and DoUserUpdate() refreshes the player's share of it.
 */
#include "report/Analytics.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/ServerGameParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/TableHooks.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/clients/ICloudSuite.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include "report/AnalyticsTracker.h"
#include "report/DayRing.h"
#include "report/ReportedPlayer.h"

using engine::Until, engine::Value, engine::World, ZT::PerPlayerPrefs;

static constexpr const char *INSTALLED = "InstallDateTime", *SESSION = "SessionDateTime", *APP_OPEN = "AppOpen";

// What holds for the whole run, also before there is an instance
struct AnalyticsState {
    // -1 stands for not known yet, and DaysSince() turns that into 0 days.
    double m_installTime = -1, m_lastSessionTime = -1; // Unix seconds
    double m_bootTime = -1;                            // seconds from the start to the first level
    Value m_baseParams = Value::NewObject();           // part of what the outside services get
    // Event names that are kept from the outside services but still go into our own record.
    std::vector<std::string> m_excluded;
};
static const engine::WorldLocal<AnalyticsState> g_state;

static double UtcNow() { return World::Current().GetClock().UtcSeconds(); }

static double KeptTime(const char* key)
{
    const std::string text = OrvanePlayerPrefs::GetString(key);
    return text.empty() ? -1 : Value(text).ToDouble();
}

static int DaysSince(double time) // 0 also for one that a clock set back has put into the future
{
    constexpr double DAY = 86'400;
    // Only full days count: 200,000 seconds are about 2.3 days and give 2.
    return time < 0 ? 0 : std::max(0, int((UtcNow() - time) / DAY));
}

int Analytics::DaysSinceInstall() { return DaysSince(g_state->m_installTime); }
int Analytics::DaysSinceLastSession() { return DaysSince(g_state->m_lastSessionTime); }

void Analytics::Start()
{
    // The event brings in tweaks from later table reads, and the direct call below those that are
    // there already.
    if (const auto tables = ServerGameParams::Instance()) tables->m_postReadEvent.Add(this, &Analytics::TakeTweaks);
    TakeTweaks();
    StartTask(Begin());
}

void Analytics::TakeTweaks()
{
    const auto tweaks = ClientTweakParams::Instance();
    if (!tweaks) return;
    SetupExclusionFilter(tweaks->m_biLogExcludeFilter);
    if (const auto tracker = AnalyticsTracker::Instance()) tracker->SetBiServerURL(tweaks->m_biServerUrl);
}

engine::Task Analytics::Begin()
{
    OrvaneAnalytics::Create();
    // A negative id means that the player is not known yet. The id has to be set before the
    // session starts below.
    co_await Until([] { return ReportedPlayer::Current().Id() >= 0; });
    OrvaneAnalytics::Get()->SetUserID(std::to_string(ReportedPlayer::Current().Id()));
    OrvaneAnalytics::StartSession();
    g_state->m_installTime = KeptTime(INSTALLED);
    // No kept time means that this is the first run on this device, which OnLoadComplete() later
    // reports as first_boot.
    if (g_state->m_installTime < 0) {
        m_firstBoot = true;
        g_state->m_installTime = UtcNow();
        OrvanePlayerPrefs::SetString(INSTALLED, Value(g_state->m_installTime).ToText());
    }
    // Read before the next line overwrites it, or DaysSinceLastSession() would measure from this
    // session.
    g_state->m_lastSessionTime = KeptTime(SESSION);
    OrvanePlayerPrefs::SetString(SESSION, Value(UtcNow()).ToText());
    OrvanePlayerPrefs::SetString(APP_OPEN, "General");
    if (const auto& registerResponse = TableHooks::Current().m_registerResponse)
        registerResponse("sendBiLog", {this, &Analytics::SendServerLog});
    // Both need m_installTime from above, as the install day picks the place in the ring. The
    // session is counted here, while the missions are only loaded.
    UpdateSessionBuckets();
    UpdateMissionBuckets(false);
    ICloudSuite::Current().SetAnalyticsCollectionEnabled(true);
    // Comes last because it releases every event waiting in LogLater(), which should find the user
    // id and the session in place.
    m_initialised = true;
}

void Analytics::OnApplicationPause(bool paused)
{
    OrvanePlayerPrefs::SetString(APP_OPEN, paused ? "" : "General");
    if (!paused) return;
    // The whole queue goes out now, whatever delay is left, because Update() may not run again.
    // The exchange empties it first, so nothing is sent a second time on return.
    for (const BatchedLog& batch : std::exchange(m_logQueue, {})) Send(batch);
}

// Events

// An object within the object becomes entries with dots in their names.
static void DotifyParams(const Value& root, const Value& node, const std::string& prefix)
{
    // The entries are copied first because the loop adds to and removes from root, which in the
    // outermost call is the very object being walked.
    std::vector<std::pair<std::string, Value>> entries;
    for (const auto [key, value] : node.Entries()) entries.emplace_back(key, value);
    for (const auto& [key, value] : entries) {
        if (value.IsObject()) {
            DotifyParams(root, value, prefix + key + ".");
            // Only the outermost object is removed, and its inner ones go with it. {"a": {"b":
            // {"c": 1}}} becomes "a.b.c" = 1: the calls go down with the prefixes "a." and "a.b.",
            // the last one writes to root, and "a" is then dropped.
            if (prefix.empty()) root.Remove(key);
        } else if (!prefix.empty()) {
            root.Set(prefix + key, value);
        }
    }
}

void Analytics::Log(std::string_view eventName, const Value& parameters, int providers, bool logBi)
{
    const auto analytics = Get(); // made by who comes first; none once the game ends
    if (analytics && !analytics->m_initialised) {
        // The name is copied into a string, since the caller's view may be gone when the wait
        // ends.
        analytics->StartTask(analytics->LogLater(std::string(eventName), parameters, providers, logBi));
        return;
    }
    // Works on a copy, so that the cohort entries do not show up in the caller's object.
    Value all = parameters.Copy();
    ServerGameParams::AddCohortParams(all);
    const auto tracker = AnalyticsTracker::Instance();
    if (logBi && tracker) {
        // A stream_id shows that the record was already built from the tracker's dictionary, as
        // SendServerLog() does. Otherwise the event's entries are laid over that dictionary and
        // win where names clash.
        if (!all.Contains("stream_id")) {
            const Value record = tracker->GetParamsDictionary();
            for (const auto [key, value] : all.Entries()) record.Set(key, value);
            all = record;
        }
        tracker->LogEvent(eventName, all);
    }
    // Our own record is made by now, so an excluded event, an empty provider mask or a missing
    // instance only stops the outside part.
    if (!providers || std::ranges::count(g_state->m_excluded, eventName) || !analytics) return;
    const Value outside = all.Copy();
    // Base values only fill gaps; what the event itself says is kept.
    for (const auto [key, value] : g_state->m_baseParams.Entries())
        if (!outside.Contains(key)) outside.Set(key, value);
    // Taken out of the outside copy only, and before anything is handed to the services.
    outside.Remove("authToken");
    DotifyParams(outside, outside, "");
    OrvaneAnalytics::Log(std::string(eventName), outside, providers);
}

engine::Task Analytics::LogLater(std::string eventName, Value parameters, int providers, bool logBi)
{
    co_await Until([this] { return m_initialised; });
    Log(eventName, parameters, providers, logBi);
}

void Analytics::SetupExclusionFilter(std::string_view filter) { g_state->m_excluded = ZT::StringUtils::Split(filter, ','); }

void Analytics::SendServerLog(const std::string& json, TransactionLogic*)
{
    const auto tracker = AnalyticsTracker::Instance();
    // Starting from the tracker's dictionary brings a stream_id along, so Log() will not merge
    // that dictionary a second time.
    const Value record = tracker ? tracker->GetParamsDictionary() : Value::NewObject(), pushed = ZT::DictReader(json).GetHashtable();
    std::string table;
    // table_name becomes the name of the event and is not part of the record. doc_id and
    // global_index get an underscore in front, so a doc_id of 7 is stored as "_doc_id", and are
    // left out when empty. Everything else is copied as it is.
    for (const auto [key, value] : pushed.Entries()) {
        if (key == "table_name")
            table = value.ToText();
        else if (key != "doc_id" && key != "global_index")
            record.Set(key, value);
        else if (const std::string text = value.ToText(); !text.empty())
            record.Set(fmt::format("_{}", key), text);
    }
    Log(table, record);
}

void Analytics::LogCurrencyGained(std::string_view eventName, const Value& parameters, int providers, std::string_view source,
                                  std::string_view currency, int amount, float delay)
{
    // Asks Exists() first because Get() would create an instance.
    const auto analytics = Exists() ? Get() : engine::Ref<Analytics>();
    const auto tweaks = ClientTweakParams::Instance();
    const std::string filter = tweaks ? tweaks->m_currencyGainedLogSourceFilter : "";
    // An empty filter lets every source be batched. With a filter, a source that is not listed is
    // logged at once, with its parameters just as given.
    if (!analytics || (!filter.empty() && !std::ranges::count(ZT::StringUtils::Split(filter, ','), source)))
        return Log(eventName, parameters, providers);
    const auto isSame = [&](const BatchedLog& one) {
        return one.m_eventName == eventName && one.m_source == source && one.m_currency == currency && one.m_providers == providers;
    };
    auto& queue = analytics->m_logQueue;
    auto found = std::ranges::find_if(queue, isSame);
    if (found == queue.end())
        found = queue.insert(found, {std::string(eventName), std::string(source), std::string(currency), {}, providers, 0, 0, 0});
    // The newest parameters and delay replace the older ones, while amounts add up. Gains of 5 and
    // then 7 with a delay of 2 seconds leave an amount of 12, a batch size of 2 and a fresh wait
    // of 2 seconds, so steady gains keep putting the event off.
    found->m_parameters = parameters;
    found->m_delay = delay;
    found->m_amount += amount;
    ++found->m_batchSize;
}

void Analytics::Send(const BatchedLog& batch) const
{
    // The sum replaces any amount that the last caller put into the parameters.
    batch.m_parameters.Set("amount", batch.m_amount);
    batch.m_parameters.Set("batch_size", batch.m_batchSize);
    Log(batch.m_eventName, batch.m_parameters, batch.m_providers);
}

void Analytics::Update()
{
    if (m_logQueue.empty()) return;
    // Goes backwards, so that erasing an entry does not move those still to be visited.
    for (size_t i = m_logQueue.size(); i-- > 0;) {
        m_logQueue[i].m_delay -= World::Current().DeltaTime();
        if (m_logQueue[i].m_delay > 0) continue;
        // Moved out before the erase, which would otherwise destroy the entry that Send() needs.
        const BatchedLog batch = std::move(m_logQueue[i]);
        m_logQueue.erase(m_logQueue.begin() + ptrdiff_t(i));
        Send(batch);
    }
}

bool Analytics::OnLoadComplete()
{
    if (g_state->m_bootTime >= 0) return false;
    // Set before DoUserUpdate(), which adds BootTime only once it is above 0. It also makes every
    // later call return false.
    g_state->m_bootTime = World::Current().GetClock().RealTime();
    DoUserUpdate();
    const bool firstBoot = Exists() && Get()->m_firstBoot;
    Log("load_time", Value::NewObject({{"boot_time", float(g_state->m_bootTime)}, {"first_boot", firstBoot}}));
    return true;
}

// The player

void Analytics::DoUserUpdate()
{
    const ReportedPlayer& player = ReportedPlayer::Current();
    if (player.Id() < 0) return;
    const Value properties = Value::NewObject();
    player.AddUserProperties(properties);
    if (g_state->m_bootTime > 0) properties.Set("BootTime", float(g_state->m_bootTime));
    const Value& base = g_state->m_baseParams;
    base.Set("VIPDaysRemaining", player.VipDaysRemaining());
    // Pairs the name that outside services get with the name of the player's property. Only these
    // and the VIP days go into the outside base, whereas the tracker below receives all
    // properties.
    for (const auto& [key, property] : std::initializer_list<std::pair<const char*, const char*>>{{"clan_id", "ClanId"},
                                                                                                  {"player_level", "PlayerLevel"},
                                                                                                  {"gems_balance", "GemsBalance"},
                                                                                                  {"cash_balance", "CashBalance"},
                                                                                                  {"metal_balance", "MetalBalance"},
                                                                                                  {"recruits_balance", "RecruitsBalance"},
                                                                                                  {"keys_balance", "KeysBalance"},
                                                                                                  {"cubes_balance", "CubesBalance"}})
        base.Set(key, properties[property]);
    if (const auto tracker = AnalyticsTracker::Instance())
        for (const auto [key, value] : properties.Entries()) tracker->AddBaseParam(key, value);
    if (Exists()) OrvaneAnalytics::LogUserUpdate(properties, k_eNone);
}

// Sessions and missions by day

static const engine::WorldLocal<DayRing> g_sessions, g_missions;

void Analytics::UpdateSessionBuckets()
{
    // Load() comes first because Count() saves the whole ring, and would otherwise wipe the kept
    // days with zeros.
    g_sessions->Load("SessionBuckets");
    g_sessions->Count("SessionBuckets", DaysSinceInstall());
    DoUserUpdate();
}

void Analytics::UpdateMissionBuckets(bool incrementMissionCount)
{
    g_missions->Load("MissionBuckets");
    // With false, this only reads the kept counts and refreshes the player's properties.
    if (incrementMissionCount) g_missions->Count("MissionBuckets", DaysSinceInstall());
    DoUserUpdate();
}

int CountSessions(int days) { return g_sessions->Sum(Analytics::DaysSinceInstall(), days); }
int CountMissions(int days) { return g_missions->Sum(Analytics::DaysSinceInstall(), days); }

// A number for each mission, which this device keeps for each player
static Value LoadCounts(const char* key) { return ZT::DictReader(PerPlayerPrefs::GetString(key)).GetHashtable().Copy(); }
static void SaveCounts(const char* key, const Value& counts) { PerPlayerPrefs::SetString(key, engine::WriteJson(counts)); }

int Analytics::GetMissionAttempts(int missionIndex, bool won)
{
    const Value counts = LoadCounts("MissionAttempts");
    const std::string mission = std::to_string(missionIndex);
    // Two losses and then a win return 1, 2 and 3. The win removes the entry, so the next attempt
    // is 1 again.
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
    // If the next campaign level is 10 and mission 4 has no count, one earlier win is assumed: a
    // new win returns and saves 2, a loss returns 1 and saves nothing.
    if (wins == 0 && missionIndex < TableHooks::Current().m_nextCampaignLevel()) wins = 1; // before this device counted
    if (!won) return wins;
    counts.Set(mission, ++wins);
    SaveCounts("MissionWinCount", counts);
    return wins;
}

const bool Analytics::g_described = engine::Describe<Analytics>("Analytics");
