#include "app/device/DeviceBase.h"
#include "engine/device/Machine.h"
#include <cmath>

using engine::Machine;

std::string DeviceBase::GetDeviceID() const { return Machine::Current().Id(); }

const std::string& DeviceBase::GetMacAddress()
{
    if (m_macAddress.empty())
        if (const auto addresses = Machine::Current().HardwareAddresses(); !addresses.empty()) m_macAddress = addresses.back();
    return m_macAddress;
}

std::string DeviceBase::GetDeviceModel() const { return Machine::Current().Model(); }
std::string DeviceBase::GetOSVersion() const { return Machine::Current().System(); }
int DeviceBase::GetTotalRAM() const { return int(Machine::Current().Memory() / 1024); }

bool DeviceBase::IsHighMemoryDevice() const
{
    constexpr int KILOBYTES = 1024, FEW = 2048; // megabytes
    return GetTotalRAM() / KILOBYTES > FEW;
}

int DeviceBase::GetGlesVersion() const
{
    constexpr std::string_view START = "OpenGL ES ";
    const std::string& version = Machine::Current().Graphics().version;
    return version.starts_with(START) && version.size() > START.size() ? version[START.size()] - '0' : -1;
}

int DeviceBase::GetScreenRefreshRateRounded() const
{
    constexpr float STEP = 15;
    return int(std::nearbyint(Machine::Current().Graphics().refreshRate / STEP) * STEP);
}
