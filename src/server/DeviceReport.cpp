#include "server/DeviceReport.h"
#include "app/device/Device.h"
#include "engine/picture/Picture.h"
#include "foundation/text/Locale.h"
#include "server/http/NetworkUtils.h"
#include "server/location/GPSController.h"
#include "server/ServerSettings.h"

using engine::Value;

void DeviceReport::AddIdentity(const Value& body)
{
    body.Set("device_id", Device::Instance().GetDeviceID());
    body.Set("platform", DeviceBase::PLATFORM);
    body.Set("gv", ServerSettings::GameVersion());
    body.Set("lang", ZT::Locale::GetLanguage());
    if (const std::string& mac = Device::Instance().GetMacAddress(); !mac.empty()) body.Set("mac", mac);
}

void DeviceReport::AddPlace(const Value& body)
{
    const auto place = GPSController::Instance();
    if (!place || !place->GetSuccessful()) return;
    const engine::Vector2 lonLat = place->GetLonLat();
    body.Set("geo_lon_lat", Value::NewList({lonLat.x, lonLat.y}));
}

void DeviceReport::AddAll(const Value& body)
{
    AddIdentity(body);
    body.Set("device_country", ZT::Locale::GetCountry());
    AddPlace(body);
    body.Set("screen_width", engine::Picture::Instance().Width());
    body.Set("screen_height", engine::Picture::Instance().Height());
    body.Set("total_ram", Device::Instance().GetTotalRAM());
    body.Set("gles_ver", Device::Instance().GetGlesVersion());
    if (const std::string& address = NetworkUtils::GetPublicIP(true); !address.empty()) body.Set("ip_address", address);
    body.Set("os_version", Device::Instance().GetOSVersion());
}
