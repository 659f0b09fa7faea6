#pragma once
// What the library's services share: a log with channels, the way back to the main thread, facts about the device, folders, screenshots and
// the system's dialogs.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "platform/core/OrvaneSingleton.h"
#include <functional>
#include <span>

namespace engine {
class Font;
class Texture;
}

class OrvaneCore : public OrvaneSingleton<OrvaneCore> {
public:
    // ---- The log. Any thread may write; lines of others than the main one follow in the next frame. Lines go to the listeners, and errors
    // also to the game's log unless all their channels are switched off. A channel that nobody has met before is on.
    using Channels = std::vector<std::string>; // {} is the default one
    struct LogChannel {
        std::string m_sName = "Default";
        bool m_bActive = true;
        static const bool g_described;
    };
    static constexpr const char *k_sDefaultChannel = "Default", *k_sSystemChannel = "System";

    using LogListeners = engine::Event<const std::string&, const Channels&, bool>; // the line, its channels, whether any is on
    static inline const engine::WorldLocal<LogListeners> LogEvent, LogWarningEvent, LogErrorEvent;
    static inline const engine::WorldLocal<engine::Event<const std::exception&, const Channels&, bool>> LogExceptionEvent;

    static void Log(const std::string& sOutput, const Channels& channels = {});
    static void LogWarning(const std::string& sOutput, const Channels& channels = {});
    static void LogError(const std::string& sOutput, const Channels& channels = {});
    static void LogException(const std::exception& exception, const Channels& channels = {});
    static void SystemLog(const std::string& sOutput) { OrvaneSystemLog(sOutput); }
    static void OrvaneSystemLog(const std::string& sOutput) { Log(sOutput); }
    static void DebugLog(const std::string&, const Channels& = {}) {}
    static void LogStackTrace(const std::string& sTitle, const Channels& channels = {});
    static std::string GetStackTrace(const std::string& sTitle, bool bNewLines = true);
    static void LogLineSpacing(int) {}
    static void SetLogChannelStatus(const std::string& sName, bool bActive);
    static bool IsAnyLogChannelActive(const Channels& channels);
    static void MemLog(const std::string& msg, bool verbose = false); // what is loaded and how much memory it takes, the largest first

    static void GlobalBroadcastMessage(std::string_view sMethodName, const engine::Value& parameter = {}); // to all objects of all scenes
    static void ExecuteOnMainThread(std::function<void()> action); // any thread; at the end of this frame or the next one

    // ---- The device
    enum class ConnectionType { Unknown = -1, None, Wifi, Mobile2G, Mobile3G, Mobile4G, Mobile5G };
    enum class SystemLanguage : uint8_t;
    struct DeviceList {
        std::vector<std::string> m_devices; // models
        static const bool g_described;
    };
    struct GPUList {
        std::vector<std::string> m_gpus; // how their names begin
        static const bool g_described;
    };
    static constexpr uint32_t k_uMegabyte = 1 << 20;
    static constexpr float k_fTabletMinScreenDiagonalInches = 6;
    static constexpr const char* k_sSimulator = "Simulator";
    static constexpr int k_nShaderLevel = 35; // how reports count OpenGL ES 3

    static inline const engine::WorldLocal<std::string> g_sManufacturer, g_sModel, g_sGPU, g_sDeviceId, g_sStackTrace;
    static inline const engine::WorldLocal<float> g_fOSVersion;

    static std::string DeviceIdentifier(); // stays the same for this player's folder; empty without an instance
    static std::string VendorIdentifier();
    static std::string AdvertisingIdentifier() { return {}; } // this kind of device has none
    static std::string AdvertisingIdentifierWithFallback();

    static bool IsDeviceAndroid() { return false; }
    static bool IsDeviceIOS() { return false; }
    static bool IsDeviceTVOS() { return false; }
    static bool IsDeviceEditor() { return false; }
    static bool IsDevelopmentBuild();
    static bool IsSimulator();
    static bool IsDeviceTablet();
    static bool IsDeviceAndroidTV() { return false; }
    static bool IsDeviceTV() { return IsDeviceAndroidTV(); }
    static bool IsDeviceAmazon() { return false; }
    static bool IsDeviceAmazonTV() { return IsDeviceTV() && IsDeviceAmazon(); }
    static bool IsAndroidMOrHigher() { return false; }

    static int64_t GetTotalMemAvailable(); // bytes, like all of these
    static int64_t GetTotalMemFree();
    static int64_t GetProcessMemUsed();
    static int64_t GetFreeStorageBytes();
    static int64_t GetTotalStorageBytes();
    static int GetDevicePowerIndex(); // 0 is the weakest

    static ConnectionType GetConnectionType();
    static bool IsInternetAvailable();

    static std::string GetBundleVersion();
    static std::string GetBundleIdentifier();
    static std::string GetProductName();
    static std::vector<std::string> GetCommandLineArgs();
    static bool IsAppInstalledOnDevice(const std::string&) { return false; }
    static bool HasCameraPermissions() { return false; }
    static void RequestCameraPermissions(const std::string&, const std::string&) {}
    static std::string GetSystemCountry();        // "GB"
    static std::string GetSystemLanguageString(); // "English"
    static int GetSystemLanguageCode();
    static void LogSystemSpecs();

    static float ParseOSVersion(std::string_view system); // 8.1 of "Linux 8.1.0 / ...": its first number, 0 when there is none
    static int PowerIndexOf(int cores, int64_t megabytes);

    // ---- Files and pictures
    static std::string GetGameStorageDirectory();                                          // with a slash at its end
    static std::string GetPictureStorageDirectory();                                       // without
    static std::string CreateNumberedFilenameInPhotoStorage(const std::string& sFilename); // "shot0008.png" when the last is the seventh

    // A size of 0 is no limit; a picture that is larger than it is halved once. The callback comes in every case.
    static void TakeScreenshot(const std::string& sFilename, int maxImageSize = 0, engine::Action<> onComplete = {},
                               int superSizeFactor = 2);
    static void TakeScreenshotBytes(engine::Action<const std::vector<uint8_t>&> onComplete, int maxImageSize = 0); // a PNG
    static void SaveScreenshotToPhotoAlbum(const std::string& sFilename, int maxImageSize = 0, engine::Action<> onComplete = {});
    static int64_t RestrictImageFileSize(const std::string& sImagePath, int64_t nMaxImageFileSize); // the file's size in the end
    static std::shared_ptr<engine::Texture> DownsampleImage(const engine::Texture& orgImage);       // half as wide and high

    // ---- The system's dialogs. One at a time: another request meanwhile is dropped. Cancelling answers false.
    static void ShowSystemDialog(const std::string& sTitle, const std::string& sMessage, std::optional<std::string> sTrueButton,
                                 std::optional<std::string> sFalseButton, engine::Action<bool> completionHandler);
    void AlertButtonClicked(const std::optional<std::string>& sButtonName);
    void AlertCancelled();
    static void ShowWebPage(const std::string& sUrl, const std::string& sOfflineUrl = {}); // the second while there is no internet

    // ---- What this device doesn't offer
    static void ShareImage(const std::string&, const std::string&) {}
    static bool OrvaneStartAirplay(int, float, const std::string&) { return false; }
    static void OrvaneStopAirplay() {}
    static void SetKeychainObject(const std::string&, const std::string&) {}
    static std::optional<std::string> GetKeychainObject(const std::string&) { return {}; }
    static void SetLibGCFreeSpaceDivisor(int) {}

    // ---- The library's own texts: there are none, so keys stand for themselves
    struct LanguageGrouping {
        std::string m_sName;
        std::vector<std::string> m_sLanguages;
        static const bool g_described;
    };
    static constexpr const char* k_sFontFolder = "";
    static bool LocaliseKeyExists(const std::string&, const std::string& = {}) { return false; }
    static std::string Localise(const std::string& sKey, const std::string& = {}) { return sKey; }
    static std::string LocaliseFormat(const std::string& key, std::span<const engine::Value> parameters);
    static std::string LocaliseFormatFromSheet(const std::string& key, const std::string&, std::span<const engine::Value> parameters)
    {
        return LocaliseFormat(key, parameters);
    }
    static std::vector<std::string> LocaliseSheetNames() { return {}; }
    static std::vector<std::string> LocaliseSheetEntries(const std::string&) { return {}; }
    static bool HasLanguageOverride() { return false; }
    static SystemLanguage GetLanguageOverride();
    static void SetLanguageOverride(SystemLanguage) {}
    static void ClearLanguageOverride() {}
    template <class T> static std::shared_ptr<T> LocaliseAsset(const std::string& sName)
    {
        return engine::Assets::Load<T>("Languages/Assets/EN/" + sName);
    }
    static std::string LocaliseFontName(const std::string& sFontKey);
    static std::shared_ptr<engine::Font> LocaliseFont(const std::string& sFontKey, std::shared_ptr<engine::Font> defaultFont);
    static std::optional<std::string> LanguageScriptToCountry(std::string_view sLanguage, std::string_view sScript); // "zh", "Hans": "CN"
    static bool LanguageStringCompare(std::string_view firstLang, std::string_view secondLang);                      // "pt-BR" is "pt_BR"

    void Awake() override;

private:
    LogChannel* FindLogChannel(const std::string& sName);
    void ReadDeviceFacts();
    engine::Task ExecuteActions();
    engine::Task TakeScreenshotFile(std::string sFilename, int maxImageSize, engine::Action<> onComplete, int superSizeFactor);
    engine::Task TakeScreenshotPng(engine::Action<const std::vector<uint8_t>&> onComplete, int maxImageSize);

    std::vector<LogChannel> m_logChannels; // of two with one name the first counts
    std::vector<std::function<void()>> m_executeOnMainThread;
    std::vector<DeviceList> m_deviceQualityCategories; // their place is the power index; the last that fits counts
    std::vector<GPUList> m_gpuQualityCategories;
    std::vector<LanguageGrouping> m_languageGroupings;
    int m_powerIndex = -1; // not yet known
    bool m_isDialogOpen = false;
    engine::Action<bool> m_dialogCompletionHandler;
    std::optional<std::string> m_sDialogTrueButtonName;
    engine::Value m_fontMap;
    static const bool g_described;
};
ENUM_NAMES(OrvaneCore::ConnectionType, Unknown, None, Wifi, Mobile2G, Mobile3G, Mobile4G, Mobile5G)

enum class OrvaneCore::SystemLanguage : uint8_t {
    Afrikaans,
    Arabic,
    Basque,
    Belarusian,
    Bulgarian,
    Catalan,
    Chinese,
    Czech,
    Danish,
    Dutch,
    English,
    Estonian,
    Faroese,
    Finnish,
    French,
    German,
    Greek,
    Hebrew,
    Hungarian,
    Icelandic,
    Indonesian,
    Italian,
    Japanese,
    Korean,
    Latvian,
    Lithuanian,
    Norwegian,
    Polish,
    Portuguese,
    Romanian,
    Russian,
    SerboCroatian,
    Slovak,
    Slovenian,
    Spanish,
    Swedish,
    Thai,
    Turkish,
    Ukrainian,
    Vietnamese,
    ChineseSimplified,
    ChineseTraditional,
    Unknown
};
ENUM_NAMES(OrvaneCore::SystemLanguage, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch, English,
           Estonian, Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian, Japanese, Korean, Latvian,
           Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian, Spanish, Swedish, Thai, Turkish,
           Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Unknown)
