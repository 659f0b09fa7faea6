#pragma once
// What the game reports about the device that it runs on.
#include <string>
#include <string_view>

class DeviceBase {
public:
    static constexpr std::string_view PLATFORM = "Linux"; // as it is named to the server

    std::string GetDeviceID() const;
    const std::string& GetMacAddress(); // empty when there is none
    std::string GetDeviceModel() const;
    std::string GetOSVersion() const;
    int GetTotalRAM() const; // kilobytes
    bool IsHighMemoryDevice() const;
    int GetGlesVersion() const; // 3 for any OpenGL ES 3, -1 when it is not known
    bool IsEmulator() const { return false; }
    int GetScreenRefreshRateRounded() const; // to a multiple of 15

private:
    std::string m_macAddress;
};
