#include "server/location/GPSController.h"
#include "engine/core/Describe.h"
#include "engine/storage/Preferences.h"
#include "server/location/GeoIP.h"

using engine::Preferences, engine::Until;

static constexpr const char *LONGITUDE = "LastGoodGpsLon", *LATITUDE = "LastGoodGpsLat";

void GPSController::Awake()
{
    SceneSingleton::Awake();
    Owner().Add<GeoIP>();
}

void GPSController::Start()
{
    if (m_useFakeGPS) {
        m_lonLat = m_FakeLonLat;
        m_status = eStatus::SUCCESSFUL_GPS;
        return;
    }
    const Preferences& preferences = Preferences::Current();
    m_status = eStatus::INITIALISING;
    if (preferences.Has(LONGITUDE) && preferences.Has(LATITUDE)) {
        m_lonLat = {preferences.GetFloat(LONGITUDE), preferences.GetFloat(LATITUDE)};
        m_status = eStatus::SUCCESSFUL_CACHED;
    }
    StartTask(LookUp());
}

engine::Task GPSController::LookUp()
{
    co_await Until([] { return GeoIP::Instance() && !GeoIP::Instance()->IsBusy(); });
    GeoIP& places = *GeoIP::Instance();
    m_ipBusy = true;
    for (const auto lookup : {&GeoIP::Lookup_Primary, &GeoIP::Lookup_Secondary, &GeoIP::Lookup_Tertiary}) {
        if (places.HasGoodLonLat()) break;
        (places.*lookup)({});
        co_await Until([&] { return !places.IsBusy(); });
    }
    if (places.HasGoodLonLat()) {
        m_lonLat = places.GetLastGoodLonLat();
        m_status = eStatus::SUCCESSFUL_IP;
        Preferences::Current().SetFloat(LONGITUDE, m_lonLat.x);
        Preferences::Current().SetFloat(LATITUDE, m_lonLat.y);
    } else if (m_status == eStatus::INITIALISING) {
        m_status = eStatus::FAILED;
    }
    m_ipBusy = false;
}

const bool GPSController::g_described = engine::Describe<GPSController>("GPSController")
                                            .Set<&GPSController::m_useFakeGPS>("fake")
                                            .Set<&GPSController::m_FakeLonLat>("fake_place");
