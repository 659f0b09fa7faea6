#include "app/analytics/ServerAnalyticsTracker.h"
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "engine/device/Machine.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Settings.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "server/bi/BIWorker.h"
#include "server/ServerController.h"
#include "server/ServerSettings.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <cmath>

using engine::Machine, engine::Value;

static constexpr int PLATFORM_ID = 1;

void ServerAnalyticsTracker::Init()
{
    const engine::Settings& settings = engine::Settings::Current();
    const auto tweaks = ClientTweakParams::Instance();
    const std::string named = tweaks ? tweaks->m_biServerUrl : "", token = settings.Get("bi_app_token");
    const std::string host = named.empty() ? settings.Get("bi_host") : named;
    if (!host.empty() && !token.empty()) {
        m_worker = &Owner().Add<BIWorker>();
        m_worker->Init(ServerSettings::DevToken(), token, host, true);
    }
    AddBaseParam("srv_loc", "PRODUCTION");
    AddBaseParam("gv", ServerSettings::GameVersion());
    AddBaseParam("srv_api", ServerSettings::ServerAPIVersion());
    ServerTransactionController::RegisterResponse("setUserPathLoggingParams", {this, &ServerAnalyticsTracker::SetUserPathLoggingParams});
    ServerTransactionController::RegisterResponse("setPlayerCohorts", {this, &ServerAnalyticsTracker::SetPlayerCohorts});
}

void ServerAnalyticsTracker::SetBiServerURL(const std::string& biUrl)
{
    if (m_worker && !biUrl.empty()) m_worker->SetUrl(biUrl, true);
}

void ServerAnalyticsTracker::Deliver(std::string_view eventName, const Value& parameters)
{
    if (m_worker) m_worker->track(eventName, parameters);
}

void ServerAnalyticsTracker::AddBaseParam(std::string_view key, const Value& value)
{
    if (m_worker) m_worker->AddBaseParam(key, value);
}

// What the server's session knows

double ServerAnalyticsTracker::GetSessionTimestamp() const
{
    const auto server = ServerController::Instance();
    return server ? server->GetSessionTimestamp() : AnalyticsTracker::GetSessionTimestamp();
}

bool ServerAnalyticsTracker::IsInitialising() const { return !ServerController::Instance() || !ServerSettings::Instance(); }
bool ServerAnalyticsTracker::HasAuth() const { return ServerController::Instance() && ServerController::Instance()->HasAuth(); }

double ServerAnalyticsTracker::GetTimestamp() const
{
    return ServerTime::Instance() ? std::floor(ServerTime::GetCurrentTimeInSecondsUnsafe()) : AnalyticsTracker::GetTimestamp();
}

Value ServerAnalyticsTracker::GetBaseParamsDictionary() const
{
    const Value parameters = AnalyticsTracker::GetBaseParamsDictionary();
    if (const auto server = ServerController::Instance()) {
        parameters.Set("player_id", server->GetPlayerId());
        parameters.Set("PlayerID", server->GetPlayerId());
    }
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

// What is on the screen

bool ServerAnalyticsTracker::IsShown(const std::string& screen) const
{
    const auto screens = ZT::FEScreenManager::Instance();
    return screens && screens->IsScreenOnStack(screen, true);
}

std::string ServerAnalyticsTracker::GetFlowState() const
{
    const auto flow = ZT::FEFlowController::Instance();
    return flow ? flow->GetCurrentStateName() : "";
}

// The device

void ServerAnalyticsTracker::AddDeviceFacts(const Value& facts) const
{
    DeviceBase& device = Device::Instance();
    const engine::GraphicsFacts& graphics = Machine::Current().Graphics();
    facts.Set("device_performance", engine::EnumText(device.GetDevicePerformance()));
    facts.Set("processor_count", Machine::Current().ProcessorCount());
    facts.Set("system_memory_size", device.GetSystemMemorySize());
    facts.Set("graphics_memory_size", graphics.memory);
    facts.Set("graphics_device_name", graphics.name);
    facts.Set("graphics_device_vendor", graphics.vendor);
    facts.Set("is_low_mem", device.IsLowMemoryDevice());
}

void ServerAnalyticsTracker::NewInstall(const std::string& referrer)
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

void ServerAnalyticsTracker::StartSession()
{
    if (m_worker) m_worker->session("Started", PLATFORM_ID, GetParamsDictionary());
}

const bool ServerAnalyticsTracker::g_described = engine::Describe<ServerAnalyticsTracker>("ServerAnalyticsTracker");
