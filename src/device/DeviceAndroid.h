#pragma once
// What the facts that a phone or tablet tells of itself say about it: how strong its chip is, whether it is a tablet, has a notch or is only
// made believe. The same chips are found in small Linux machines.
#include "device/DeviceBase.h"
#include "engine/core/Vectors.h"
#include <span>

class DeviceAndroid {
public:
    struct Chip {
        std::string m_name, m_vendor;           // of the graphics part, in any case
        std::string m_model;                    // of the whole device
        int m_memory = 0, m_graphicsMemory = 0; // megabytes
    };
    static eDevicePerformance Rate(const Chip& chip);
    static bool IsKnown(const std::string& chipName); // one of those that such devices have

    enum class eResolutionCap { VeryLow = 960, Low = 1024, Medium = 1280, High = 1536, Best = 1728 }; // pixels of the longer side
    static int ResolutionCapOf(eDevicePerformance rating, int longerSide);                            // the latter as the device came

    struct Build { // as the system names itself
        std::string m_model, m_manufacturer, m_hardware, m_fingerprint, m_product, m_board, m_brand, m_device;
    };
    static bool IsEmulator(Build build);
    static bool IsTablet(int quarterTurns, bool isLandscape); // whether it lies on its side when nobody has turned it
    static bool HasNotch(int width, int height, std::span<const engine::Rect> cutOuts);
    static int GlesVersionOf(int required);           // of what the system says that it needs: 0x30001
    static std::string VersionOf(std::string system); // "10" of "Android OS 10 / API-29"

    enum eNetworkType {
        NETWORK_TYPE_GPRS = 1,
        NETWORK_TYPE_EDGE,
        NETWORK_TYPE_UMTS,
        NETWORK_TYPE_CDMA,
        NETWORK_TYPE_EVDO_0,
        NETWORK_TYPE_EVDO_A,
        NETWORK_TYPE_1xRTT,
        NETWORK_TYPE_HSDPA,
        NETWORK_TYPE_HSUPA,
        NETWORK_TYPE_HSPA,
        NETWORK_TYPE_IDEN,
        NETWORK_TYPE_EVDO_B,
        NETWORK_TYPE_LTE,
        NETWORK_TYPE_EHRPD,
        NETWORK_TYPE_HSPAP,
        NETWORK_TYPE_GSM,
        NETWORK_TYPE_TD_SCDMA,
        NETWORK_TYPE_NR = 20
    };
    static DeviceBase::eConnectionType ConnectionOf(int networkType);

    struct Account {
        std::string m_type, m_name;
    };
    static std::string AccountNameOf(std::span<const Account> accounts); // of the one that the games service uses, or empty
};
