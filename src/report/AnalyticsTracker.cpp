#include "report/AnalyticsTracker.h"
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/device/Machine.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/text/Locale.h"
#include "server/bi/BIWorker.h"
#include "server/ServerController.h"
#include "server/ServerSettings.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <cmath>

using engine::Machine, engine::Preferences, engine::Until, engine::Value, engine::World;

static constexpr const char *EXIT = "gracefull_exit", *NONCE = "prev_nonce";
static constexpr int PLATFORM_ID = 1;

static const engine::WorldLocal<engine::Ref<AnalyticsTracker>> g_instance;

engine::Ref<AnalyticsTracker> AnalyticsTracker::Instance() { return *g_instance; }

void AnalyticsTracker::Start() { StartTask(Begin()); }

engine::Task AnalyticsTracker::Begin()
{
    m_sessionTimestamp = GetTimestamp();
    const int lastNonce = Preferences::Current().GetInt(NONCE, -1);
    co_await Until([this] { return !IsInitialising() && ServerSettings::Instance(); });
    *g_instance = this;
    Init();
    co_await Until([this] { return HasAuth(); });
    CheckForCrash(lastNonce);
    KeepExit(Value(GetSessionTimestamp()).ToText());
}

void AnalyticsTracker::Init()
{
    const engine::Settings& settings = engine::Settings::Current();
    const std::string host = settings.Get("bi_host"), token = settings.Get("bi_app_token");
    if (host.empty() || token.empty()) return;
    m_worker = &Owner().Add<BIWorker>();
    m_worker->Init(ServerSettings::DevToken(), token, host, true);
}

void AnalyticsTracker::KeepExit(const std::string& session) const { Preferences::Current().SetText(EXIT, session); }

// Whoever neither slept nor ended last time has crashed.
void AnalyticsTracker::CheckForCrash(int lastNonce)
{
    const std::string last = Preferences::Current().GetText(EXIT);
    if (last.empty() || last == Value(GetSessionTimestamp()).ToText()) return;
    const auto tellSession = [&](const Value& facts) {
        facts.Set("c_prev_nonce", lastNonce);
        facts.Set("c_nonce", lastNonce + 1);
        facts.Set("session_ts", Value(last).ToDouble());
    };
    LogUserPathEvent("crash", tellSession, true);
    const Value facts = GetParamsDictionary();
    tellSession(facts);
    DeviceBase& device = Device::Instance();
    const engine::GraphicsFacts& graphics = Machine::Current().Graphics();
    facts.Set("device_performance", engine::EnumText(device.GetDevicePerformance()));
    facts.Set("processor_count", Machine::Current().ProcessorCount());
    facts.Set("system_memory_size", device.GetSystemMemorySize());
    facts.Set("graphics_memory_size", graphics.memory);
    facts.Set("graphics_device_name", graphics.name);
    facts.Set("graphics_device_vendor", graphics.vendor);
    facts.Set("is_low_mem", device.IsLowMemoryDevice());
    LogEvent("crash", facts);
}

void AnalyticsTracker::OnApplicationPause(bool paused)
{
    LogUserPathEvent(paused ? "paused" : "resumed");
    if (paused)
        KeepExit("");
    else if (GetSessionTimestamp() > 0)
        KeepExit(Value(GetSessionTimestamp()).ToText());
}

void AnalyticsTracker::OnApplicationQuit()
{
    LogUserPathEvent("quit");
    KeepExit("");
}

double AnalyticsTracker::GetTimestamp() const { return std::floor(World::Current().GetClock().UtcSeconds()); }

Value AnalyticsTracker::GetBaseParamsDictionary() const
{
    const Value parameters = Value::NewObject({{"session_ts", GetSessionTimestamp()}, {"stream_id", m_streamID}});
    if (const auto server = ServerController::Instance()) parameters.Set("player_id", server->GetPlayerId());
    return parameters;
}

Value AnalyticsTracker::GetParamsDictionary() const
{
    const Value parameters = GetBaseParamsDictionary();
    parameters.Set("language", ZT::Locale::GetLanguage());
    parameters.Set("country", ZT::Locale::GetCountry());
    parameters.Set("platform", DeviceBase::PLATFORM);
    return parameters;
}

void AnalyticsTracker::LogEvent(std::string_view eventName, const Value& parameters)
{
    if (m_worker) m_worker->track(eventName, parameters.IsNull() ? GetParamsDictionary() : parameters);
}

void AnalyticsTracker::AddBaseParam(std::string_view key, const Value& value)
{
    if (m_worker) m_worker->AddBaseParam(key, value);
}

void AnalyticsTracker::NewInstall(const std::string& referrer)
{
    if (!m_worker) return;
    DeviceBase& device = Device::Instance();
    const Value facts = GetParamsDictionary();
    facts.Set("referrer", referrer);
    facts.Set("total_ram", device.GetTotalRAM());
    facts.Set("screen_width", engine::Picture::Instance().Width());
    facts.Set("screen_height", engine::Picture::Instance().Height());
    facts.Set("device_performance", engine::EnumText(device.GetDevicePerformance()));
    m_worker->install("Installed", PLATFORM_ID, device.GetDeviceID(), facts);
}

void AnalyticsTracker::StartSession()
{
    if (m_worker) m_worker->session("Started", PLATFORM_ID, GetParamsDictionary());
}

// The player's path

void AnalyticsTracker::UserPathRule::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("tutorial", m_tutorial);
    serialiser.Serialise("screens", m_screens);
    serialiser.Serialise("states", m_states);
    serialiser.Serialise("force", m_force);
    serialiser.Serialise("include", m_include);
    serialiser.Serialise("cull", m_cull);
}

bool AnalyticsTracker::IsUserPathLocationEnabled(std::string_view eventName) const
{
    const auto names = [&](const std::vector<std::string>& list) {
        return std::ranges::any_of(list, [&](const std::string& one) { return one == "all" || one == eventName; });
    };
    const auto isShown = [](const std::string& screen) {
        const auto screens = ZT::FEScreenManager::Instance();
        return screens && screens->IsScreenOnStack(screen, true);
    };
    bool isIncluded = false;
    for (const UserPathRule& rule : m_userPathRules) {
        if (!rule.m_states.empty() && !std::ranges::count(rule.m_states, World::Current().ActiveScene().Name())) continue;
        if (!rule.m_screens.empty() && !std::ranges::any_of(rule.m_screens, isShown)) continue;
        if (names(rule.m_cull)) return false;
        if (names(rule.m_force)) return true;
        isIncluded |= names(rule.m_include);
    }
    return isIncluded;
}

void AnalyticsTracker::LogUserPathEvent(std::string_view eventName, const engine::Action<const Value&>& populate, bool forceLog)
{
    if (!m_userPathBI || (!forceLog && !IsUserPathLocationEnabled(eventName))) return;
    const Value facts = GetBaseParamsDictionary();
    facts.Set("low_level", 1);
    if (const auto flow = ZT::FEFlowController::Instance()) facts.Set("flow_state", flow->GetCurrentStateName());
    facts.Set("rt", float(World::Current().GetClock().RealTime()));
    facts.Set("frame", int(World::Current().Frame()));
    populate(facts);
    facts.Set("event_name", eventName);
    LogEvent("user_path", facts);
}

// What the server's session knows

double ServerAnalyticsTracker::GetSessionTimestamp() const
{
    const auto server = ServerController::Instance();
    return server ? server->GetSessionTimestamp() : AnalyticsTracker::GetSessionTimestamp();
}

bool ServerAnalyticsTracker::IsInitialising() const { return !ServerController::Instance(); }
bool ServerAnalyticsTracker::HasAuth() const { return ServerController::Instance() && ServerController::Instance()->HasAuth(); }

double ServerAnalyticsTracker::GetTimestamp() const
{
    return ServerTime::Instance() ? std::floor(ServerTime::GetCurrentTimeInSecondsUnsafe()) : AnalyticsTracker::GetTimestamp();
}

void ServerAnalyticsTracker::Init()
{
    AnalyticsTracker::Init();
    AddBaseParam("srv_loc", "PRODUCTION");
    AddBaseParam("gv", ServerSettings::GameVersion());
    AddBaseParam("srv_api", ServerSettings::ServerAPIVersion());
    ServerTransactionController::RegisterResponse("setUserPathLoggingParams", {this, &ServerAnalyticsTracker::SetUserPathLoggingParams});
    ServerTransactionController::RegisterResponse("setPlayerCohorts", {this, &ServerAnalyticsTracker::SetPlayerCohorts});
}

Value ServerAnalyticsTracker::GetBaseParamsDictionary() const
{
    const Value parameters = AnalyticsTracker::GetBaseParamsDictionary();
    if (const auto server = ServerController::Instance()) parameters.Set("PlayerID", server->GetPlayerId());
    return parameters;
}

void ServerAnalyticsTracker::SetPlayerCohorts(const std::string& json, TransactionLogic*)
{
    const Value cohorts = ZT::DictReader(json).GetHashtable();
    for (const auto [name, value] : cohorts.Entries()) AddBaseParam(fmt::format("cohort_{}", name), value);
}

void ServerAnalyticsTracker::SetUserPathLoggingParams(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    m_userPathBI = false;
    reader.Serialise("rules", m_userPathRules);
    reader.Serialise("bi", m_userPathBI);
}

const bool AnalyticsTracker::g_described = engine::Describe<AnalyticsTracker>("AnalyticsTracker");
const bool ServerAnalyticsTracker::g_described = engine::Describe<ServerAnalyticsTracker>("ServerAnalyticsTracker");
