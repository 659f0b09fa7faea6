/*
 * Chooses what the picture may cost and applies it to the engine's quality and physics clock. On
 * start a task notes the untouched screen, settles the rating, applies plain defaults, waits until
 * profiles can be had and then applies the one for the rating. The static getters read the
 * instance kept in g_instance and fall back to fixed answers while it or its profile is missing.
 * Rating, resolution cap and frame rates are kept in the preferences, from where later calls and
 * runs take them.
 */
#include "device/DeviceSettings.h"
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Preferences.h"
#include "gamedata/settings/QualityParams.h"
#include "report/AnalyticsTracker.h"
#include <cmath>

using engine::Picture, engine::Preferences, engine::Quality, engine::Until, engine::World;

static constexpr const char *PERFORMANCE = "device_performance", *RESOLUTION = "screen_cap_width", *FPS_FRONTEND = "fps_fe",
                            *FPS_GAMEPLAY = "fps_game", *VSYNC = "fps_vsync";

static const engine::WorldLocal<engine::Ref<DeviceSettings>> g_instance;

// Values of -1 mean that nothing has been noted yet.
struct ScreenFacts {
    int m_width = -1, m_height = -1;
    float m_dpi = -1;
    void Note()
    {
        const Picture& picture = Picture::Instance();
        // The first usable size stays, since later ones may already be changed by a cap. A width
        // of 0 isn't accepted, so a call before the picture has a size does no harm.
        if (m_width > 0) return;
        // The longer side becomes the width however the screen is held: 1080 by 1920 is noted as
        // 1920 by 1080.
        m_width = std::max(picture.Width(), picture.Height());
        m_height = std::min(picture.Width(), picture.Height());
        m_dpi = picture.Density();
    }
};
static const engine::WorldLocal<ScreenFacts> g_original;

// Changes a copy and sets it as a whole, so fields that the function leaves alone keep their
// values. Calls must not be nested: the outer copy would overwrite what the inner call has set.
template <class F> static void ChangeQuality(F change)
{
    Quality quality = Picture::Instance().GetQuality();
    change(quality);
    Picture::Instance().SetQuality(quality);
}

engine::Ref<DeviceSettings> DeviceSettings::Instance() { return *g_instance; }

void DeviceSettings::Start() { StartTask(Begin()); }

engine::Task DeviceSettings::Begin()
{
    g_original->Note();
    *g_instance = this;
    // ReportQuality gives up without a tracker, so the task waits for one first. The instance is
    // already set by then, and the getters answer without a profile meanwhile.
    co_await Until([] { return AnalyticsTracker::Instance(); });
    eDevicePerformance rating = eDevicePerformance(Preferences::Current().GetInt(PERFORMANCE));
    // A remembered rating wins if it lies strictly between UNKNOWN and NUM; anything else makes
    // the device rate itself.
    if (rating <= eDevicePerformance::UNKNOWN || rating >= eDevicePerformance::NUM) rating = Device::Instance().GetDevicePerformance();
    Device::Instance().ReportQuality();
    // These settings bridge the wait for the profile, which may replace them below.
    DefaultSettings(rating);
    co_await Until([this] { return IsReady(); });
    ApplySettings(rating);
}

void DeviceSettings::DefaultSettings(eDevicePerformance perf)
{
    ChangeQuality([&](Quality& quality) {
        quality.m_targetFrameRate = -1;
        quality.m_anisotropic = perf == eDevicePerformance::BEST ? engine::eAnisotropic::Enable : engine::eAnisotropic::Disable;
        quality.m_textureLimit = perf == eDevicePerformance::LOW || Device::Instance().IsLowMemoryDevice();
    });
    m_fixedDeltaTime = FIXED_STEP;
    World::Current().GetClock().SetFixedStep(m_fixedDeltaTime);
}

void DeviceSettings::ApplySettings(eDevicePerformance perf)
{
    m_currentPerformance = perf;
    // The rating is remembered even if no profile is found for it; quality and physics step then
    // stay as they were.
    Preferences::Current().SetInt(PERFORMANCE, int(perf));
    m_currentProfile = GetProfile(perf);
    if (!m_currentProfile) return;
    ChangeQuality([&](Quality& quality) {
        m_currentProfile->ApplyTo(quality);
        // Must follow ApplyTo, so that low memory has the last word on the texture limit whatever
        // the profile says.
        if (Device::Instance().IsLowMemoryDevice()) quality.m_textureLimit = 1;
    });
    m_fixedDeltaTime = m_currentProfile->m_fixedTimeDelta;
    World::Current().GetClock().SetFixedStep(m_fixedDeltaTime);
}

std::shared_ptr<const DeviceProfile> DeviceSettings::GetProfile(eDevicePerformance) const { return std::make_shared<DeviceProfile>(); }

std::shared_ptr<const DeviceProfile> DeviceSettings::GetCurrentProfile() { return Instance() ? Instance()->m_currentProfile : nullptr; }
eDevicePerformance DeviceSettings::CurrentPerformance()
{
    return Instance() ? Instance()->m_currentPerformance : eDevicePerformance::UNKNOWN;
}
int DeviceSettings::AntiAliasing() { return GetCurrentProfile() ? int(GetCurrentProfile()->m_antiAliasing) : 0; }
// The fallback of 0.032 seconds makes 31.25 physics steps a second.
float DeviceSettings::FixedDeltaTime() { return Instance() ? Instance()->m_fixedDeltaTime : FIXED_STEP; }
bool DeviceSettings::CarLightVFX() { return GetCurrentProfile() && GetCurrentProfile()->m_carLightVFX; }
bool DeviceSettings::ScreenshotUploads() { return GetCurrentProfile() && GetCurrentProfile()->m_allowScreenshotUpload; }
bool DeviceSettings::DisablePostProcessing() { return Device::Instance().IsLowMemoryDevice(); }

bool DeviceSettings::IsDisabledSceneObject(const std::string& id)
{
    return GetCurrentProfile() && GetCurrentProfile()->IsDisabledSceneObject(id);
}

// The screen

int DeviceSettings::GetOriginalScreenWidth() { return g_original->m_width > 0 ? g_original->m_width : Picture::Instance().Width(); }
// Before the screen is noted this is the picture's present height, without the swap of long and
// short side.
int DeviceSettings::GetOriginalScreenHeight() { return g_original->m_height > 0 ? g_original->m_height : Picture::Instance().Height(); }

float DeviceSettings::GetOriginalScreenDPI()
{
    constexpr float USUAL = 0.1f; // of the width
    const float dpi = g_original->m_dpi > 0 ? g_original->m_dpi : Picture::Instance().Density();
    // With no known density a tenth of the width is assumed: 1920 pixels give 192, which makes the
    // screen ten inches wide.
    return dpi > 0 ? dpi : float(GetOriginalScreenWidth()) * USUAL;
}

float DeviceSettings::GetScreenSizeInInches()
{
    return std::hypot(float(GetOriginalScreenWidth()), float(GetOriginalScreenHeight())) / GetOriginalScreenDPI();
}

void DeviceSettings::ApplyResolutionCap()
{
    const int remembered = Preferences::Current().GetInt(RESOLUTION, -1);
    // A remembered 0 is an answer too, so the device's own cap is asked for just when nothing is
    // stored.
    ApplyResolutionCap(remembered >= 0 ? remembered : Device::Instance().GetResolutionCap());
}

void DeviceSettings::ApplyResolutionCap(int newLandscapeWidth)
{
    // Must come before the scale changes, or the original size could be lost.
    g_original->Note();
    const int longest = std::max(Picture::Instance().Width(), Picture::Instance().Height());
    if (newLandscapeWidth > 0)
        ChangeQuality([&](Quality& quality) { quality.m_resolutionScale = std::min(1.f, float(newLandscapeWidth) / float(longest)); });
    Preferences::Current().SetInt(RESOLUTION, newLandscapeWidth);
}

void DeviceSettings::SetFramerateLimits(int fpsFrontend, int fpsGameplay, bool allowDynamicVsync)
{
    Preferences& kept = Preferences::Current();
    // Nothing changes on the screen here; the next ApplyFramerateCap reads the two rates.
    kept.SetInt(FPS_FRONTEND, fpsFrontend);
    kept.SetInt(FPS_GAMEPLAY, fpsGameplay);
    kept.SetInt(VSYNC, allowDynamicVsync);
}

void DeviceSettings::ApplyFramerateCap(bool frontend)
{
    constexpr int FRONTEND = 60, GAMEPLAY = 30;
    const Preferences& kept = Preferences::Current();
    const int fps = frontend ? kept.GetInt(FPS_FRONTEND, FRONTEND) : kept.GetInt(FPS_GAMEPLAY, GAMEPLAY);
    const int refreshRate = Device::Instance().GetScreenRefreshRateRounded();
    // A cap is set when it lies below what the screen shows: 30 on a 60 Hz screen stays 30, while
    // 60 on a 59.94 Hz screen, rounded to 60, becomes -1.
    ChangeQuality([&](Quality& quality) { quality.m_targetFrameRate = fps < refreshRate ? fps : -1; });
}

bool KIBDeviceSettings::IsReady() const { return QualityParams::Instance() && QualityParams::Instance()->IsReady(); }

std::shared_ptr<const DeviceProfile> KIBDeviceSettings::GetProfile(eDevicePerformance perf) const
{
    // ApplySettings accepts null, so it may be called before the table is ready.
    return IsReady() ? QualityParams::Instance()->GetProfile(perf) : nullptr;
}

const bool DeviceSettings::g_described = engine::Describe<DeviceSettings>("DeviceSettings");
const bool KIBDeviceSettings::g_described = engine::Describe<KIBDeviceSettings>("KIBDeviceSettings");
