/*
 * Answers questions about the machine, its screen and its network by asking engine::Machine and
 * engine::Picture at the time of the call; the object itself keeps the hardware address and the
 * memory watermarks. The answers build on each other: total memory gives the megabytes, these
 * decide low and high memory and feed the rating, and the rating goes into the quality report.
 * Preferences can overrule the rating and feign low memory.
 */
#include "device/DeviceBase.h"
#include "device/Device.h"
#include "device/DeviceAndroid.h"
#include "device/DeviceSettings.h"
#include "engine/core/Utf8.h"
#include "engine/device/Machine.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Preferences.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/TableHooks.h"
#include "report/AnalyticsTracker.h"
#include <algorithm>
#include <cmath>

using engine::Machine, engine::Picture, engine::Preferences;

// The table may have been read before anybody asked for the device.
DeviceBase::DeviceBase()
{
    // Without the table the default marks of 1024 and 2048 megabytes stay until the hook below is
    // called.
    if (const auto tweaks = ClientTweakParams::Instance()) SetMemoryWatermarks(tweaks->m_lowMemoryWatermark, tweaks->m_highMemoryWatermark);
    // The lambda captures nothing and looks the device up when it is called, so it doesn't touch
    // the instance that is still being built here.
    TableHooks::Current().m_setMemoryWatermarks = [](int low, int high) { Device::Instance().SetMemoryWatermarks(low, high); };
}

std::string DeviceBase::GetDeviceID() const { return Machine::Current().Id(); }

const std::string& DeviceBase::GetMacAddress()
{
    // Empty means not found yet, so a machine without an address is asked again at each call. Of
    // several addresses the last one counts.
    if (m_macAddress.empty())
        if (const auto addresses = Machine::Current().HardwareAddresses(); !addresses.empty()) m_macAddress = addresses.back();
    return m_macAddress;
}

const std::string& DeviceBase::GetMacAddressNice()
{
    if (!m_macAddressNice.empty()) return m_macAddressNice;
    m_macAddressNice = GetMacAddress();
    if (m_macAddressNice.find(':') != std::string::npos) return m_macAddressNice;
    constexpr size_t PAIR = 2;
    // Each step skips a pair and the colon just put in: "001122AABBCC" gets colons at 2, 5, 8, 11
    // and 14 and grows from 12 to 17 characters, where the loop ends. An empty address stays
    // empty.
    for (size_t at = PAIR; at < m_macAddressNice.size(); at += PAIR + 1) m_macAddressNice.insert(at, ":");
    m_macAddressNice = engine::LowerCase(m_macAddressNice);
    return m_macAddressNice;
}

std::string DeviceBase::GetDeviceModel() const { return Machine::Current().Model(); }
std::string DeviceBase::GetOSVersion() const { return Machine::Current().System(); }

eDevicePerformance DeviceBase::GetDevicePerformance() const
{
    const engine::GraphicsFacts& card = Machine::Current().Graphics();
    // A card that is neither a software renderer nor one of the known mobile chips keeps the best
    // rating.
    auto own = eDevicePerformance::BEST;
    if (engine::IsDrawnByProcessor(card.name))
        own = eDevicePerformance::LOW;
    else if (DeviceAndroid::IsKnown(card.name))
        own = DeviceAndroid::Rate({card.name, card.vendor, GetDeviceModel(), GetSystemMemorySize(), card.memory});
    return eDevicePerformance(Preferences::Current().GetInt("EditorQuality", int(own)));
}

void DeviceBase::ReportQuality() const
{
    constexpr const char* SENT = "DeviceQualitySent";
    const auto tracker = AnalyticsTracker::Instance();
    // Without a tracker nothing is marked as sent, so a later call can still report.
    if (!tracker || Preferences::Current().Has(SENT)) return;
    const engine::GraphicsFacts& card = Machine::Current().Graphics();
    const engine::Value facts = tracker->GetParamsDictionary();
    facts.Set("device_performance", engine::EnumText(GetDevicePerformance()));
    facts.Set("processor_count", Machine::Current().ProcessorCount());
    facts.Set("system_memory_size", GetSystemMemorySize());
    facts.Set("graphics_memory_size", card.memory);
    facts.Set("graphics_device_name", card.name);
    facts.Set("graphics_device_vendor", card.vendor);
    facts.Set("unity_device_model", Machine::Current().Model());
    facts.Set("native_device_model", GetDeviceModel());
    facts.Set("is_low_mem", IsLowMemoryDevice());
    facts.Set("os_version", GetOSVersion());
    facts.Set("screen_width", DeviceSettings::GetOriginalScreenWidth());
    facts.Set("screen_height", DeviceSettings::GetOriginalScreenHeight());
    facts.Set("screen_dpi", DeviceSettings::GetOriginalScreenDPI());
    facts.Set("refresh_rate", GetScreenRefreshRate());
    tracker->LogEvent("device_quality", facts);
    Preferences::Current().SetInt(SENT, 1);
}

// Dividing before the cast keeps large memories within int: 8 GiB are 8589934592 bytes, too many
// for 32 bits, but 8388608 kilobytes.
int DeviceBase::GetTotalRAM() const { return int(Machine::Current().Memory() / 1024); }
int DeviceBase::GetSystemMemorySize() const { return GetTotalRAM() / 1024; }
int64_t DeviceBase::GetMemoryUsageBytes() const { return Machine::Current().UsedMemory(); }

// The bounds differ: with the default marks 1024 is still low and 2048 not yet high, so 1025 to
// 2048 is neither.
bool DeviceBase::IsHighMemoryDevice() const { return GetSystemMemorySize() > m_highMemWatermark; }

bool DeviceBase::IsLowMemoryDevice() const
{
    return GetSystemMemorySize() <= m_lowMemWatermark || Preferences::Current().GetInt("EditorLowMemoryEmulation") == 1;
}

void DeviceBase::SetMemoryWatermarks(int low, int high)
{
    m_lowMemWatermark = low;
    m_highMemWatermark = high;
}

int DeviceBase::GetGlesVersion() const
{
    constexpr std::string_view START = "OpenGL ES ";
    const std::string& version = Machine::Current().Graphics().version;
    // Reads a single digit: "OpenGL ES 3.2" gives '3' - '0' = 3. The size check keeps the index
    // inside a text that ends with the prefix.
    return version.starts_with(START) && version.size() > START.size() ? version[START.size()] - '0' : -1;
}

float DeviceBase::GetScreenAspect() const { return float(Picture::Instance().Width()) / float(Picture::Instance().Height()); }

bool DeviceBase::IsTablet() const
{
    constexpr float WIDEST = 1.45f;
    // A 4:3 screen has 1.33 and counts as a tablet, a 16:9 screen has 1.78 and doesn't.
    return GetScreenAspect() < WIDEST;
}

float DeviceBase::GetScreenRefreshRate() const { return Machine::Current().Graphics().refreshRate; }

int DeviceBase::ConvertDpToPixel(float dp)
{
    constexpr float USUAL = 160;
    // At a density of 320, 10 dp become 320 / 160 * 10 = 20 pixels.
    return int(std::nearbyint(Picture::Instance().Density() / USUAL * dp));
}

int DeviceBase::GetScreenRefreshRateRounded() const
{
    constexpr float STEP = 15;
    // A rate of 59.94 gives 3.996 steps, rounded to 4, and so 60.
    return int(std::nearbyint(GetScreenRefreshRate() / STEP) * STEP);
}

DeviceBase::eConnectionType DeviceBase::GetConnectionType() const
{
    switch (Machine::Current().Reach()) {
    case engine::eReach::None: return eConnectionType::None;
    // The engine's answer has one value for mobile networks and no generation, so 4G stands for
    // them all.
    case engine::eReach::Mobile: return eConnectionType::Data4G;
    case engine::eReach::LocalNetwork: return eConnectionType::Wifi;
    }
    return eConnectionType::DataUnknown;
}

std::string_view DeviceBase::GetReachability() const
{
    switch (Machine::Current().Reach()) {
    case engine::eReach::Mobile: return "ReachableViaCarrierDataNetwork";
    case engine::eReach::LocalNetwork: return "ReachableViaLocalAreaNetwork";
    case engine::eReach::None: break;
    }
    return "NotReachable";
}

std::string_view DeviceBase::GetConnectionTypeNice() const
{
    switch (GetConnectionType()) {
    case eConnectionType::Wifi: return "Wifi";
    case eConnectionType::Data2G: return "2G";
    case eConnectionType::Data3G: return "3G";
    case eConnectionType::Data4G: return "4G";
    case eConnectionType::Data5G: return "5G";
    case eConnectionType::DataUnknown: return "Data";
    case eConnectionType::None: break;
    }
    return "None";
}
