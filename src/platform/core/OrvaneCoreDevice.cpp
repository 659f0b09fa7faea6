// Facts about the device.
#include "engine/core/TextNumbers.h"
#include "engine/core/Utf8.h"
#include "engine/device/Machine.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "foundation/Debug.h"
#include "foundation/text/FormatText.h"
#include "platform/core/OrvaneCore.h"
#include <fmt/format.h>

using engine::Machine, engine::World;

// Awake runs this once the task is started. It fills the shared fields that the rest of the class
// reads later: GetDevicePowerIndex needs g_sGPU and g_sModel, DeviceIdentifier needs g_sDeviceId.
void OrvaneCore::ReadDeviceFacts()
{
    Machine& machine = Machine::Current();
    *g_sManufacturer = machine.Maker();
    *g_sModel = machine.Model();
    *g_sGPU = machine.Graphics().name;
    *g_fOSVersion = ParseOSVersion(machine.System());
    *g_sDeviceId = machine.Id();
    // Must follow the assignments above, because it prints the maker and the parsed version from
    // the shared fields, not from the machine.
    LogSystemSpecs();
    const auto logSpace = [](std::string_view name, int64_t bytes) {
        constexpr float GIGABYTE = 1 << 30;
        // The same count goes in twice: divided by 2^30 for the first placeholder and exact for
        // the second. 1610612736 bytes are shown as 1.50GB. The inner format is an argument to
        // fmt, so fmt doesn't read its braces.
        const engine::Value values[] = {float(bytes) / GIGABYTE, bytes};
        Log(fmt::format("{} STORAGE: {}", name, ZT::FormatText("{0:0.00}GB ({1:0,0} bytes)", values)));
    };
    logSpace("AVAILABLE", GetFreeStorageBytes());
    logSpace("TOTAL", GetTotalStorageBytes());
}

// Collects the first number in the text, skipping whatever stands before it and stopping at the
// first other character behind it. Only the first point is kept, while digits after a later point
// are still appended: "iOS 9.3.1 (x)" gives "9.31", so 9.31.
float OrvaneCore::ParseOSVersion(std::string_view system)
{
    std::string number;
    bool hasPoint = false;
    for (const char c : system) {
        const bool isDigit = c >= '0' && c <= '9';
        // The order of the tests matters. A point before the first digit is rejected by the empty
        // check, so it doesn't use up the one point that std::exchange allows.
        if (isDigit || (c == '.' && !number.empty() && !std::exchange(hasPoint, true)))
            number += c;
        else if (c != '.' && !number.empty())
            break;
    }
    // Text without a digit leaves the number empty; whatever can't be parsed counts as version 0.
    return engine::ParseFloat(number).value_or(0);
}

// Asks for the instance first, because its Awake leads to the filling of g_sDeviceId. This may
// make the instance; if there is none, the answer is empty.
std::string OrvaneCore::DeviceIdentifier() { return Get() ? *g_sDeviceId : ""; }
std::string OrvaneCore::VendorIdentifier() { return Machine::Current().Id(); }

std::string OrvaneCore::AdvertisingIdentifierWithFallback()
{
    const std::string id = AdvertisingIdentifier();
    return id.empty() ? VendorIdentifier() : id;
}

bool OrvaneCore::IsDevelopmentBuild() { return Debug::isDebugBuild; }
bool OrvaneCore::IsSimulator() { return Machine::Current().Name().find(k_sSimulator) != std::string::npos; }

// Divides pixels by density to get both sides in inches and compares squares, which saves the
// root. 1600 by 2560 at a density of 320 is 5 by 8 inches, so 25 + 64 = 89 is held against the
// squared limit.
bool OrvaneCore::IsDeviceTablet()
{
    const engine::Picture& picture = engine::Picture::Instance();
    const float density = picture.Density();
    // An unknown density can't give a size. Dividing by it would make the sides infinite and call
    // every screen a tablet.
    if (density == 0) return false;
    const float width = float(picture.Width()) / density, height = float(picture.Height()) / density;
    return width * width + height * height > k_fTabletMinScreenDiagonalInches * k_fTabletMinScreenDiagonalInches;
}

int64_t OrvaneCore::GetTotalMemAvailable() { return Machine::Current().Memory(); }
int64_t OrvaneCore::GetTotalMemFree() { return Machine::Current().FreeMemory(); }
int64_t OrvaneCore::GetProcessMemUsed() { return Machine::Current().UsedMemory(); }
int64_t OrvaneCore::GetFreeStorageBytes() { return engine::SpaceAt(engine::PlayerFolder()).free; }
int64_t OrvaneCore::GetTotalStorageBytes() { return engine::SpaceAt(engine::PlayerFolder()).total; }

// Both limits of a step have to be met, so the weaker part decides: 8 cores with 2048 MB give 1,
// and 4 cores with 1024 MB give 0.
int OrvaneCore::PowerIndexOf(int cores, int64_t megabytes)
{
    if (cores >= 4 && megabytes >= 3072) return 2;
    return cores >= 2 && megabytes >= 2048 ? 1 : 0;
}

// Starts from an estimate by cores and memory, lets the GPU lists replace it and then the device
// lists, so the most exact knowledge has the last word. The result is kept in the instance, so
// later changes to the lists have no effect on it.
int OrvaneCore::GetDevicePowerIndex()
{
    const auto core = Get();
    // A negative m_powerIndex counts as not worked out yet.
    if (core && core->m_powerIndex >= 0) return core->m_powerIndex;
    int index = PowerIndexOf(Machine::Current().ProcessorCount(), GetTotalMemAvailable() / k_uMegabyte);
    // Without an instance there are no lists to consult and no place to keep the result, so the
    // bare estimate is returned and worked out again on the next call.
    if (!core) return index;

    const std::string card = engine::LowerCase(*g_sGPU);
    const auto& cards = core->m_gpuQualityCategories;
    // An entry matches when the card's name starts with it, whatever the case. The loop doesn't
    // stop at a match, so a card listed in categories 0 and 2 ends up with 2.
    for (size_t i = 0; i < cards.size(); ++i)
        if (std::ranges::any_of(cards[i].m_gpus, [&](const std::string& start) { return card.starts_with(engine::LowerCase(start)); }))
            index = int(i);
    const auto& devices = core->m_deviceQualityCategories;
    // Models have to match exactly, case included. Here too the last matching category wins, and
    // it overrides the one found by GPU.
    for (size_t i = 0; i < devices.size(); ++i)
        if (std::ranges::count(devices[i].m_devices, *g_sModel)) index = int(i);
    Log(fmt::format("OrvaneCore: Device Power Index {}", index), {k_sSystemChannel});
    return core->m_powerIndex = index;
}

OrvaneCore::ConnectionType OrvaneCore::GetConnectionType()
{
    switch (Machine::Current().Reach()) {
    case engine::eReach::None: return ConnectionType::None;
    case engine::eReach::LocalNetwork: return ConnectionType::Wifi;
    case engine::eReach::Mobile: break; // of which kind isn't told
    }
    // A mobile connection ends here as well, so Unknown doesn't mean offline; IsInternetAvailable
    // still answers yes for it.
    return ConnectionType::Unknown;
}

bool OrvaneCore::IsInternetAvailable() { return Machine::Current().Reach() != engine::eReach::None; }

std::string OrvaneCore::GetBundleVersion() { return World::Current().Options().version; }
std::string OrvaneCore::GetBundleIdentifier() { return World::Current().Options().identifier; }
std::string OrvaneCore::GetProductName() { return World::Current().Options().name; }
std::vector<std::string> OrvaneCore::GetCommandLineArgs() { return World::Current().Options().arguments; }
std::string OrvaneCore::GetSystemCountry() { return Machine::Current().Country(); }

// The position of a code in CODES is cast to the enum, "en" at position 10 becoming value 10. The
// order of the table must therefore stay in step with SystemLanguage, and an entry may not be
// removed or inserted alone.
static OrvaneCore::SystemLanguage FindSystemLanguage()
{
    using enum OrvaneCore::SystemLanguage;
    constexpr std::string_view CODES[] = {"af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl", "en", "et", "fo", "fi",
                                          "fr", "de", "el", "he", "hu", "is", "id", "it", "ja", "ko", "lv", "lt", "no", "pl",
                                          "pt", "ro", "ru", "sr", "sk", "sl", "es", "sv", "th", "tr", "uk", "vi"};
    const std::string code = Machine::Current().Language(), country = Machine::Current().Country();
    // Chinese is told apart by country and returns before the search, so "zh" in the table only
    // holds its place for the codes behind it.
    if (code == "zh") return country == "TW" || country == "HK" || country == "MO" ? ChineseTraditional : ChineseSimplified;
    // These codes and the two below aren't in the table and would end as Unknown without their own
    // lines.
    if (code == "nb" || code == "nn") return Norwegian;
    if (code == "hr" || code == "bs") return SerboCroatian;
    const auto found = std::ranges::find(CODES, code);
    return found == std::end(CODES) ? Unknown : OrvaneCore::SystemLanguage(found - CODES);
}

std::string OrvaneCore::GetSystemLanguageString() { return engine::EnumText(FindSystemLanguage()); }
int OrvaneCore::GetSystemLanguageCode() { return int(FindSystemLanguage()); }

// Gathers all lines in one string and logs it once, so the specs reach the listeners as a single
// message.
void OrvaneCore::LogSystemSpecs()
{
    const Machine& machine = Machine::Current();
    const engine::GraphicsFacts& card = machine.Graphics();
    // The version appears twice, as the system's own text and as the number parsed from it. System
    // memory is divided by k_uMegabyte for its MB line, while the card's memory is printed as it
    // comes.
    std::string text = fmt::format("System Specs:\n"
                                   "  MANUFACTURER: {}\n"
                                   "  DEVICE: {} \"{}\"  ({})\n"
                                   "  DEVICETYPE: Desktop\n"
                                   "  OS: {} ({})\n"
                                   "  CPU: {} (x{})\n"
                                   "  GPU: {} ({}) Vendor: {}\n"
                                   "  SYSMEM: {} MB\n"
                                   "  GPUMEM: {} MB\n",
                                   *g_sManufacturer, machine.Model(), machine.Name(), VendorIdentifier(), machine.System(), *g_fOSVersion,
                                   machine.Processor(), machine.ProcessorCount(), card.name, card.version, card.vendor,
                                   machine.Memory() / k_uMegabyte, card.memory);
    for (const char* missing : {"ACCELEROMETER", "GYROSCOPE", "VIBRATION"}) text += fmt::format("  {}: False\n", missing);
    text += fmt::format("  GPUSHADERLVL: {}\n  MAXTEXTURESIZE: {}\n  NONPOWEROFTWO_TEXTURES: Full\n  RENDERTARGETCOUNT: 4\n",
                        k_nShaderLevel, card.largestTexture); // what every OpenGL ES 3 has
    // Fixed answers that aren't asked of the card. A change in what the renderer supports has to
    // be entered here by hand.
    constexpr std::pair<const char*, bool> ABILITIES[] = {{"3DTEXTURES", true}, {"COMPUTERSHADERS", false}, {"IMAGEEFFECTS", true},
                                                          {"INSTANCING", true}, {"LOCATIONSERVICE", false}, {"RENDERTOCUBEMAP", true},
                                                          {"SHADOWS", true},    {"SPARSETEXTURES", false}};
    for (const auto& [ability, isThere] : ABILITIES) text += fmt::format("  {}: {}\n", ability, isThere ? "True" : "False");
    // Each line above ends with a line break, so the last one is taken off.
    text.pop_back();
    Log(text, {k_sSystemChannel});
}
