#pragma once
// What the game knows about the device that it runs on.
#include "engine/core/Enum.h"
#include "engine/device/Machine.h"
#include "gamedata/GameEnums.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class DeviceBase {
public:
    using eDevicePerformance = ::eDevicePerformance;
    enum class eConnectionType { None, Wifi, Data2G, Data3G, Data4G, Data5G, DataUnknown };
    static constexpr std::string_view PLATFORM = engine::Machine::PLATFORM; // as it is named to the server

    DeviceBase();

    std::string GetDeviceID() const;
    const std::string& GetMacAddress();     // empty when there is none
    const std::string& GetMacAddressNice(); // "00:11:aa:bb:cc:dd"
    std::string GetDeviceModel() const;
    std::string GetOSVersion() const;
    bool IsEmulator() const { return false; }
    bool IsTouchScreen() const { return false; }
    std::string GetAdvertisingID() const { return {}; }
    bool IsLimitAdTrackingEnabled() const { return false; }
    int GetSDKLevel() const { return 0; }
    bool SupportsEmojis() const { return false; }
    bool HasNotch() const { return false; }
    bool HasHomeIndicator() const { return false; }
    std::string GetAccountName() const { return {}; } // of the games service; a desktop knows none
    std::vector<std::string> GetPhoneContacts(bool includePhoneNumbers) const
    {
        return (void)includePhoneNumbers, std::vector<std::string>();
    }
    bool ShowRateAppDialog(const std::string& appId) const { return (void)appId, false; } // there is no store here

    // How strong it is
    eDevicePerformance GetDevicePerformance() const; // what the preference "EditorQuality" says, else by who draws
    void ReportQuality() const;                      // once for each installation
    int GetTotalRAM() const;                         // kilobytes
    int GetSystemMemorySize() const;                 // megabytes
    int64_t GetMemoryUsageBytes() const;
    bool IsLowMemoryDevice() const;
    bool IsHighMemoryDevice() const;
    void SetMemoryWatermarks(int low, int high); // megabytes; the tweaks table tells them whenever it is read
    int GetGlesVersion() const;                  // 3 for any OpenGL ES 3, -1 when it is not known
    int GetAntiAliasing() const { return GetDevicePerformance() == eDevicePerformance::BEST ? 2 : 0; }

    // Its screen
    float GetScreenAspect() const; // width by height
    bool IsTablet() const;
    float GetScreenRefreshRate() const;
    int GetScreenRefreshRateRounded() const;   // to a multiple of 15
    static int ConvertDpToPixel(float dp);     // of which an inch has 160
    int GetResolutionCap() const { return 0; } // none: the player may make the window as large as he likes

    eConnectionType GetConnectionType() const;
    std::string_view GetConnectionTypeNice() const;
    std::string_view GetReachability() const; // as records name it

private:
    std::string m_macAddress, m_macAddressNice;
    int m_lowMemWatermark = 1024, m_highMemWatermark = 2048; // megabytes
};
ENUM_NAMES(DeviceBase::eConnectionType, None, Wifi, Data2G, Data3G, Data4G, Data5G, DataUnknown)
