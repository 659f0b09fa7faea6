// Where the player is: the first service with a sensible answer tells it, and the next run remembers it.
#include "../engine/net/LoopbackServer.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/storage/Settings.h"
#include "server/location/GeoIP.h"
#include "server/location/GPSController.h"
#include <gtest/gtest.h>

using engine::Vector2, engine::World;

TEST(Location, IsToldByTheFirstWhoKnowsIt)
{
    using enum GPSController::eStatus;
    const struct {
        const char *first, *second, *third; // answers
        GPSController::eStatus status;
        float longitude;
    } cases[] = {
        {"", "{", "[]", FAILED, 0},
        {R"({"data":{"geo":{"latitude":48.5,"longitude":11.5}}})", "", "", SUCCESSFUL_IP, 11.5f},
        {R"({"data":{"geo":{"latitude":95,"longitude":11}}})", R"({"latitude":1,"longitude":2})", "", SUCCESSFUL_IP, 2},
        {R"({"data":{}})", R"({"latitude":0,"longitude":0})", R"({"lat":"3.5","lng":"-4.5"})", SUCCESSFUL_IP, -4.5f},
        {"", "", "", SUCCESSFUL_CACHED, -4.5f},
    };
    World outer;
    for (const auto& one : cases) {
        engine::LoopbackServer web([&](const engine::ServerAsked& asked) -> engine::ServerAnswer {
            if (asked.target == "/address") return {.body = "1.2.3.4\r\n"};
            if (asked.target == "/geo.json?host=1.2.3.4") return {.body = one.first};
            if (asked.target == "/json/1.2.3.4") return {.body = one.second};
            if (asked.target == "/get_json.php?ip=1.2.3.4&position=true") return {.body = one.third};
            return {.status = 404};
        });
        World world({.playerFolder = engine::PlayerFolder() + "/player"});
        engine::Settings::Current().Set("address_check", web.Url("http", "/address"));
        for (const char* service : {"geo_primary", "geo_secondary", "geo_tertiary"})
            engine::Settings::Current().Set(service, web.Url("http"));
        const GPSController& gps = world.Create("GPS").Add<GPSController>();
        for (int calm = 0; calm < 3; ++calm) {
            world.Step(0.01);
            engine::HttpClient::Current().Wait(1);
            if (!GeoIP::Instance() || GeoIP::Instance()->IsBusy() || gps.IsIPBusy()) calm = 0;
        }
        EXPECT_EQ(gps.GetStatus(), one.status) << one.first;
        if (gps.GetSuccessful()) EXPECT_EQ(gps.GetLonLat().x, one.longitude) << one.first;
    }
}
