#include "server/location/GeoIP.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/core/Utf8.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "server/http/HttpEncoder.h"
#include "server/http/HttpRequest.h"
#include "server/ServerSettings.h"

using engine::Preferences, engine::Settings, engine::Until, engine::Value, engine::Vector2;

static constexpr const char* LAST_ADDRESS = "LastGoodIpAddress";
static const engine::WorldLocal<engine::Ref<GeoIP>> g_instance;

engine::Ref<GeoIP> GeoIP::Instance() { return *g_instance; }

void GeoIP::Start() { StartTask(LearnAddress()); }

engine::Task GeoIP::LearnAddress()
{
    m_externalIP = Preferences::Current().GetText(LAST_ADDRESS);
    if (!m_externalIP.empty()) m_status = eStatus::SUCCESS_CACHED;
    *g_instance = this;
    if (const std::string service = Settings::Current().Get("address_check"); !service.empty()) {
        const auto request = std::make_shared<HttpRequest>(service);
        request->Send();
        co_await Until([&] { return request->isDone(); });
        if (const std::string_view address = engine::Trimmed(request->Text(), "\r\n"); request->error().empty() && !address.empty()) {
            m_externalIP = address;
            m_status = eStatus::SUCCESS_REAL;
            Preferences::Current().SetText(LAST_ADDRESS, m_externalIP);
        }
    }
    if (m_externalIP.empty()) m_status = eStatus::FAILED;
    m_isBusy = false;
}

void GeoIP::Lookup_Primary(const std::string& address)
{
    Lookup("geo_primary", "geo.json?host=" + HttpEncoder::UrlEncode(AddressOr(address)), [](const Value& answer) {
        const Value& place = answer["data"]["geo"];
        return Vector2(place["longitude"].ToFloat(), place["latitude"].ToFloat());
    });
}

void GeoIP::Lookup_Secondary(const std::string& address)
{
    Lookup("geo_secondary", "json/" + HttpEncoder::UrlEncode(AddressOr(address)),
           [](const Value& answer) { return Vector2(answer["longitude"].ToFloat(), answer["latitude"].ToFloat()); });
}

void GeoIP::Lookup_Tertiary(const std::string& address)
{
    const std::string asked = AddressOr(address);
    Lookup("geo_tertiary", (asked.empty() ? "get_json.php?" : "get_json.php?ip=" + HttpEncoder::UrlEncode(asked) + "&") + "position=true",
           [](const Value& answer) { return Vector2(answer["lng"].ToFloat(), answer["lat"].ToFloat()); });
}

void GeoIP::Lookup(std::string_view setting, const std::string& question, ReadPlace read)
{
    const std::string service = Settings::Current().Get(std::string(setting));
    if (m_isBusy || service.empty()) return;
    m_isBusy = true;
    StartTask(Ask(ServerSettings::AsFolder(service) + question, read));
}

// Nobody lives at 0, 0: who answers that doesn't know.
static bool IsPlace(Vector2 lonLat) { return std::abs(lonLat.x) <= 180 && std::abs(lonLat.y) <= 90 && lonLat != Vector2(0, 0); }

engine::Task GeoIP::Ask(std::string url, ReadPlace read)
{
    const auto request = std::make_shared<HttpRequest>(std::move(url));
    request->Send();
    co_await Until([&] { return request->isDone(); });
    m_isBusy = false;
    if (!request->error().empty()) co_return;
    const Vector2 lonLat = read(engine::ReadJson(request->Text()));
    if (!IsPlace(lonLat)) co_return;
    m_lastGoodGPS = lonLat;
    m_hasGoodGPS = true;
}

const bool GeoIP::g_described = engine::Describe<GeoIP>("GeoIP");
