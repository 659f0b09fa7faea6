#include "device/DeviceAndroid.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/Utf8.h"
#include <cmath>
#include <regex>

using enum eDevicePerformance;

// Chips

static bool Has(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

static bool HasAny(std::string_view text, std::initializer_list<std::string_view> parts)
{
    return std::ranges::any_of(parts, [&](std::string_view part) { return Has(text, part); });
}

struct Series {
    int m_last; // number
    eDevicePerformance m_rating;
};

static eDevicePerformance Find(std::span<const Series> series, int number)
{
    const auto found = std::ranges::find_if(series, [&](const Series& one) { return number <= one.m_last; });
    return found == series.end() ? LOW : found->m_rating;
}

static eDevicePerformance RateAdreno(const std::string& name)
{
    static constexpr Series SERIES[] = {{329, LOW}, {399, HIGH}, {417, LOW},  {418, MED},  {499, HIGH}, {504, MED},  {505, LOW},
                                        {517, MED}, {529, HIGH}, {530, BEST}, {539, HIGH}, {540, BEST}, {599, HIGH}, {999, BEST}};
    std::smatch number;
    return std::regex_search(name, number, std::regex("\\d{3}")) ? Find(SERIES, std::stoi(number.str())) : LOW;
}

static bool IsHalfOfT760(const std::string& model) // they have fewer cores of it than others
{
    return HasAny(model, {"lenovo p70-t",    "lenovo p70-a",
                          "lenovo a7000-a",  "mitv3-48",
                          "mitv3",           "lenovo p70",
                          "lenovo a936",     "k3 note",
                          "htc desire 820s", "htc 0pfj4",
                          "e5353",           "e5306",
                          "e5303",           "e5343",
                          "e5333",           "e5363",
                          "lenovo k50a40",   "lenovo k50-t3s",
                          "lenovo k50-t5",   "htc one e9 dual sim",
                          "htc 0pl31",       "htc one e9plus dual sim",
                          "htc_e9sx",        "htc one e9s dual sim",
                          "htc d826sw",      "htc_d630x",
                          "htc_d626x",       "htc d626d",
                          "e2033",           "e2043",
                          "pantech p4",      "huawei g629-ul00",
                          "e5553",           "e5506",
                          "e5533",           "e5563"});
}

static eDevicePerformance RateMali(const std::string& name, const DeviceAndroid::Chip& chip)
{
    static constexpr Series SERIES[] = {{623, LOW},     {699, MED},  {720, UNKNOWN}, {759, HIGH},
                                        {760, UNKNOWN}, {799, HIGH}, {830, LOW},     {899, HIGH}};
    constexpr int MUCH = 1000; // megabytes
    std::smatch found;
    if (!std::regex_search(name, found, std::regex("(t|g)(\\d+)"))) return LOW;
    const int number = int(std::min<int64_t>(engine::ParseInteger(found[2].str()).value_or(0), MUCH));
    if (found[1] == "g") return number > 75 ? BEST : number == 71 || number == 72 ? HIGH : number == 52 && Has(name, "mc2") ? MED : LOW;
    const eDevicePerformance rating = Find(SERIES, number);
    if (rating != UNKNOWN) return rating;
    if (number == 760) return IsHalfOfT760(engine::LowerCase(chip.m_model)) ? MED : HIGH;
    return chip.m_graphicsMemory >= MUCH ? HIGH : LOW;
}

static eDevicePerformance RatePowerVR(const std::string& name)
{
    static constexpr std::pair<const char*, eDevicePerformance> SERIES[] = {
        {"ge7\\d", LOW},      {"gt7[01]\\d", LOW},   {"gt72\\d", MED},      {"gt7[4689]\\d", HIGH}, {"gt7\\d", LOW},
        {"gx6[012]\\d", LOW}, {"gx6[46]\\d", MED},   {"gx6[789]\\d", HIGH}, {"gx6\\d", LOW},        {"g6[012]\\d", LOW},
        {"g64\\d", MED},      {"g6[6789]\\d", HIGH}, {"g6\\d", LOW},        {"sgx \\d{3}", LOW},    {"rogue han", HIGH}};
    for (const auto& [pattern, rating] : SERIES)
        if (std::regex_search(name, std::regex(pattern))) return rating;
    return LOW;
}

bool DeviceAndroid::IsKnown(const std::string& chipName)
{
    return HasAny(engine::LowerCase(chipName), {"adreno", "mali", "tegra", "sgx", "powervr"});
}

eDevicePerformance DeviceAndroid::Rate(const Chip& chip)
{
    constexpr int LITTLE = 1000; // megabytes
    const std::string name = engine::LowerCase(chip.m_name), vendor = engine::LowerCase(chip.m_vendor);
    if (chip.m_memory < LITTLE) return LOW;
    if (Has(name, "adreno") || Has(vendor, "qualcomm")) return RateAdreno(name);
    if (Has(name, "mali") || Has(vendor, "arm")) return RateMali(name, chip);
    if (Has(name, "tegra") || Has(vendor, "nvidia")) return HasAny(name, {"tegra 1", "tegra 2", "tegra 3", "tegra 4"}) ? LOW : HIGH;
    if (HasAny(name, {"sgx", "powervr"}) || Has(vendor, "imagination")) return RatePowerVR(name);
    return Has(name, "intel") && HasAny(name, {"x5", "x7"}) ? MED : LOW;
}

int DeviceAndroid::ResolutionCapOf(eDevicePerformance rating, int longerSide)
{
    if (rating == LOW) return int(eResolutionCap::VeryLow);
    return rating == HIGH || rating == BEST ? longerSide * 3 / 4 : int(eResolutionCap::Medium);
}

// What it is

bool DeviceAndroid::IsEmulator(Build build)
{
    for (std::string* text : {&build.m_model, &build.m_manufacturer, &build.m_hardware, &build.m_fingerprint, &build.m_product,
                              &build.m_board, &build.m_brand, &build.m_device})
        *text = engine::LowerCase(*text);
    const std::string &hardware = build.m_hardware, &print = build.m_fingerprint;
    return HasAny(build.m_model, {"google_sdk", "droid4x", "emulator", "android sdk built for x86"}) ||
           Has(build.m_manufacturer, "genymotion") || hardware == "goldfish" || hardware == "vbox86" || Has(hardware, "nox") ||
           print.starts_with("generic") || build.m_product == "sdk" || print == "google_sdk" || print == "sdk_x86" || print == "vbox86p" ||
           Has(print, "nox") || Has(build.m_board, "nox") || build.m_brand.starts_with("generic") || build.m_device.starts_with("generic");
}

bool DeviceAndroid::IsTablet(int quarterTurns, bool isLandscape)
{
    const bool isUpright = quarterTurns == 0 || quarterTurns == 2, isTurned = quarterTurns == 1 || quarterTurns == 3;
    return (isUpright && isLandscape) || (isTurned && !isLandscape);
}

bool DeviceAndroid::HasNotch(int width, int height, std::span<const engine::Rect> cutOuts)
{
    constexpr float EDGE = 0.025f; // of the height
    const float margin = std::nearbyint(float(height) * EDGE), middle = float(width / 2);
    return std::ranges::any_of(
        cutOuts, [&](const engine::Rect& one) { return one.Contains({middle, margin}) || one.Contains({middle, float(height) - margin}); });
}

int DeviceAndroid::GlesVersionOf(int required) { return required > 0x2FFFF ? 3 : required > 0x1FFFF ? 2 : 1; }

std::string DeviceAndroid::VersionOf(std::string system)
{
    constexpr std::string_view NAME = "Android OS";
    const size_t at = system.find(NAME);
    if (at == system.npos) return system;
    system.erase(at, NAME.size());
    const std::string_view rest = engine::Trimmed(system);
    return std::string(rest.substr(0, rest.find(' ')));
}

DeviceBase::eConnectionType DeviceAndroid::ConnectionOf(int networkType)
{
    using enum DeviceBase::eConnectionType;
    switch (networkType) {
    case NETWORK_TYPE_GPRS:
    case NETWORK_TYPE_EDGE:
    case NETWORK_TYPE_CDMA:
    case NETWORK_TYPE_1xRTT:
    case NETWORK_TYPE_IDEN:
    case NETWORK_TYPE_GSM: return Data2G;
    case NETWORK_TYPE_LTE: return Data4G;
    case NETWORK_TYPE_NR: return Data5G;
    default: return networkType >= NETWORK_TYPE_GPRS && networkType <= NETWORK_TYPE_TD_SCDMA ? Data3G : DataUnknown;
    }
}

std::string DeviceAndroid::AccountNameOf(std::span<const Account> accounts)
{
    const auto found = std::ranges::find(accounts, "com.google", [](const Account& one) { return engine::LowerCase(one.m_type); });
    return found == accounts.end() ? "" : found->m_name;
}
