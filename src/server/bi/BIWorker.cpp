/*
 * Builds flat records and passes them as JSON to the BIService. Init gathers the parameters that
 * records share and adds the service; until then session, install and track log an error and make
 * nothing. After that they take a fresh record from NewRecord, set their own keys and end in
 * Deliver, which merges the caller's parameters.
 */
#include "server/bi/BIWorker.h"
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/core/Utf8.h"
#include "engine/storage/Preferences.h"
#include "foundation/Debug.h"
#include "foundation/text/Locale.h"
#include "server/bi/BIService.h"
#include "server/location/GPSController.h"
#include "server/ServerSettings.h"
#include "server/ServerTime.h"
#include <cmath>

using engine::Value;

static constexpr int API_VERSION = 2;

static std::string Address(const std::string& host, bool useSSL)
{
    return fmt::format("{}://{}/v{}/track/", useSSL ? "https" : "http", host, API_VERSION);
}

void BIWorker::Init(const std::string& devToken, const std::string& appToken, const std::string& host, bool useSSL)
{
    AddBaseParam("app_token", appToken);
    AddBaseParam("platform", DeviceBase::PLATFORM);
    AddBaseParam("device_uid", Device::Instance().GetDeviceID());
    AddBaseParam("device_model", Device::Instance().GetDeviceModel());
    AddBaseParam("srv_loc", "PRODUCTION");
    AddBaseParam("mac", Device::Instance().GetMacAddress());
    AddBaseParam("gv", ServerSettings::GameVersion());
    AddBaseParam("country", ZT::Locale::GetCountry());
    // From here on records are accepted, since IsAllowed is told that Init ran by m_biService
    // being set.
    m_biService = &Owner().Add<BIService>();
    m_biService->StartBiService(Address(host, useSSL), devToken);
}

void BIWorker::SetUrl(const std::string& host, bool useSSL)
{
    // Before Init there is no service to change, and Init builds the address from its own
    // arguments.
    if (m_biService) m_biService->SetUrl(Address(host, useSSL));
}

void BIWorker::PauseService(bool paused)
{
    if (m_biService) m_biService->SetPaused(paused);
}

int BIWorker::GetTimestamp()
{
    // The largest double stands for a delta that isn't known yet; until it is, the system clock
    // has to do.
    const bool isServerKnown = ServerTime::GetSecondsDelta() < std::numeric_limits<double>::max();
    return int(std::floor(isServerKnown ? ServerTime::GetCurrentTimeInSecondsUnsafe() : ServerTime::GetSystemClockCurrentUtcTime()));
}

// When m_nonce is 4, the next record gets prev_nonce 4 and nonce 5, so each record points to the
// one made before it.
Value BIWorker::NewRecord(std::string_view type)
{
    // Lies outside the range of latitudes and longitudes, so it can't be taken for a real place.
    constexpr float NOWHERE = 666;
    const auto place = GPSController::Instance();
    const engine::Vector2 lonLat = place ? place->GetLonLat() : engine::Vector2(NOWHERE, NOWHERE);
    engine::Preferences::Current().SetInt("prev_nonce", m_nonce);
    // A copy, or the keys set below would end up in m_baseParams.
    const Value record = m_baseParams.Copy();
    record.Set("ts", GetTimestamp());
    record.Set("prev_nonce", m_nonce);
    record.Set("nonce", ++m_nonce);
    record.Set("srv_api", ServerSettings::ServerAPIVersion());
    record.Set("lat", lonLat.y);
    record.Set("lon", lonLat.x);
    record.Set("type", type);
    return record;
}

void BIWorker::Deliver(const Value& record, const Value& parameters)
{
    // Runs after the record's own keys are set, which lets a "ts" among the parameters win.
    // m_biService is used unchecked, so callers must pass IsAllowed first.
    for (const auto [key, value] : parameters.Entries()) record.Set(key, value);
    m_biService->SendBiLog(engine::WriteJson(record));
}

// Whether a record of that kind may be made.
static bool IsAllowed(bool isInitialised, std::string_view kind, std::string_view action, std::initializer_list<std::string_view> allowed)
{
    if (!isInitialised)
        Debug::LogError("BIWorker is not initialised");
    else if (!std::ranges::count(allowed, action))
        Debug::LogErrorFormat("Invalid user action passed to BIWorker.{}: {}", kind, action);
    else
        return true;
    return false;
}

void BIWorker::session(std::string_view userAction, int playerId, const Value& parameters)
{
    if (!IsAllowed(bool(m_biService), "session", userAction, {"Started"})) return;
    const Value record = NewRecord("Session");
    record.Set("user_action", userAction);
    record.Set("p_id", playerId);
    Deliver(record, parameters);
}

void BIWorker::install(std::string_view userAction, int playerId, std::string_view playerUid, const Value& parameters)
{
    if (!IsAllowed(bool(m_biService), "install", userAction, {"Installed", "Updated", "Cancelled", "Visited"})) return;
    const Value record = NewRecord("Install");
    record.Set("user_action", userAction);
    record.Set("p_id", playerId);
    record.Set("p_uid", engine::Trimmed(playerUid));
    Deliver(record, parameters);
}

void BIWorker::track(std::string_view type, const Value& parameters)
{
    // The type is compared with itself and always passes, so only the check for Init counts here.
    if (!IsAllowed(bool(m_biService), "track", type, {type})) return;
    const Value record = NewRecord(type);
    // Type "Shop" without a user_action gives both keys the value "Shop"; one among the parameters
    // comes in with Deliver.
    if (!parameters.Contains("user_action")) record.Set("user_action", type);
    if (Owner().IsActive()) Deliver(record, parameters);
}

const bool BIWorker::g_described = engine::Describe<BIWorker>("BIWorker");
