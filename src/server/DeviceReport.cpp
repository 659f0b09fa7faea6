/*
 * Writes facts about the game, the device and its place into a body that the caller owns. Each
 * method sets its keys on the object it is given, so calls can be combined freely, and AddDevice
 * is itself built from the smaller ones. A fact that can't be had is left out.
 */
#include "server/DeviceReport.h"
#include "device/Device.h"
#include "device/DeviceSettings.h"
#include "device/GLExtManager.h"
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
}

void DeviceReport::AddMacAddress(const Value& body)
{
    if (const std::string& mac = Device::Instance().GetMacAddress(); !mac.empty()) body.Set("mac", mac);
}

void DeviceReport::AddPlace(const Value& body)
{
    const auto place = GPSController::Instance();
    // Without a controller or a successful fix the key is missing, so that no made-up position is
    // sent.
    if (!place || !place->GetSuccessful()) return;
    const engine::Vector2 lonLat = place->GetLonLat();
    // Longitude goes first, as the key says.
    body.Set("geo_lon_lat", Value::NewList({lonLat.x, lonLat.y}));
}

void DeviceReport::AddModel(const Value& body) { body.Set("device_model", Device::Instance().GetDeviceModel()); }

void DeviceReport::AddDevice(const Value& body, bool withModel)
{
    AddMacAddress(body);
    AddPlace(body);
    body.Set("screen_width", DeviceSettings::GetOriginalScreenWidth());
    body.Set("screen_height", DeviceSettings::GetOriginalScreenHeight());
    body.Set("total_ram", Device::Instance().GetTotalRAM());
    if (withModel) {
        AddModel(body);
        // The texture compression depends on the GL manager, which may not be there; the model is
        // sent regardless.
        if (const auto driver = GLExtManager::Instance()) body.Set("tex_comp", engine::EnumText(driver->GetTextureCompression()));
    }
    body.Set("gles_ver", Device::Instance().GetGlesVersion());
    if (const std::string& address = NetworkUtils::GetPublicIP(true); !address.empty()) body.Set("ip_address", address);
    body.Set("os_version", Device::Instance().GetOSVersion());
}
