/*
 * Measures the frame times of a battle and reports them. Begin clears the figures, Update adds a
 * frame at a time until the battle is over, and SendAnalytics turns the sum, the count and the
 * extremes into rates for one event. The figures outlast the end of the battle, so they can be
 * read until the next Begin. The bracket of the average lives longer: it is carried over battles
 * and, through the preferences, over runs.
 */
#include "device/FramerateTracker.h"
#include "device/Device.h"
#include "device/DeviceSettings.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/device/Machine.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Preferences.h"
#include "report/Analytics.h"
#include "report/AnalyticsTracker.h"
#include <limits>

using engine::EnumText, engine::Machine, engine::Preferences, engine::Value, engine::World;

static constexpr const char* BRACKET = "LastFpsBracket";

// Starting from the remembered bracket lets GetAverageFPS notice a change against the last run.
void FramerateTracker::Start() { m_currentBracket = eFramerateBracket(Preferences::Current().GetInt(BRACKET)); }

void FramerateTracker::Begin()
{
    m_started = true;
    m_totalTime = 0;
    m_samples = 0;
    // Starts at the largest float so that the first frame replaces it whatever its length.
    m_minDt = std::numeric_limits<float>::max();
    m_maxDt = 0;
}

void FramerateTracker::Update()
{
    constexpr float STALL = 1; // seconds, of which nobody could be blamed
    if (!m_started) return;
    const MeasuredBattle& battle = MeasuredBattle::Current();
    // The plain MeasuredBattle says that it is over, so under it measuring stops at the first
    // update.
    if (battle.IsOver()) return End();
    if (battle.IsStageFinished()) return;
    // Unscaled time is real time, so slow motion in the game doesn't distort the rates.
    const float seconds = World::Current().GetClock().UnscaledDeltaTime();
    // A stalled frame is left out of sum, count and extremes alike; otherwise one of them would
    // set the minimum rate.
    if (seconds >= STALL) return;
    m_totalTime += seconds;
    ++m_samples;
    m_minDt = std::min(m_minDt, seconds);
    m_maxDt = std::max(m_maxDt, seconds);
}

// Not a mere getter: it also moves m_currentBracket and, when that changes, triggers a user
// update. With nothing measured it returns 0 and leaves the bracket alone.
float FramerateTracker::GetAverageFPS()
{
    if (!m_samples || m_totalTime <= 0) return 0;
    const float fps = float(m_samples) / m_totalTime;
    using enum eFramerateBracket;
    // Lower bounds belong to the higher bracket: 900 frames in 30 seconds are 30 and give _30_60,
    // which also takes everything above 60.
    const eFramerateBracket bracket = fps < 10   ? _0_10
                                      : fps < 15 ? _10_15
                                      : fps < 20 ? _15_20
                                      : fps < 25 ? _20_25
                                      : fps < 30 ? _25_30
                                                 : _30_60;
    if (std::exchange(m_currentBracket, bracket) != bracket) Analytics::DoUserUpdate();
    return fps;
}

void FramerateTracker::SendAnalytics()
{
    constexpr int ENOUGH = 30;
    const auto tracker = AnalyticsTracker::Instance();
    // A battle of fewer than 30 counted frames is not reported, and its bracket isn't stored
    // either.
    if (m_samples < ENOUGH || !tracker) return;
    const Machine& machine = Machine::Current();
    const engine::GraphicsFacts& graphics = machine.Graphics();
    DeviceBase& device = Device::Instance();
    const Value facts = tracker->GetParamsDictionary();
    facts.Set("fps_min", GetMinFPS());
    facts.Set("fps_max", GetMaxFPS());
    facts.Set("fps_mean", GetAverageFPS());
    // Must come after fps_mean, because GetAverageFPS brings the bracket up to date.
    facts.Set("fps_bracket", EnumText(m_currentBracket));
    if (const auto profile = DeviceSettings::GetCurrentProfile()) facts.Set("main_shader_lod", EnumText(profile->m_mainShaderLOD));
    facts.Set("current_perf", EnumText(DeviceSettings::CurrentPerformance()));
    facts.Set("aa", DeviceSettings::AntiAliasing());
    facts.Set("screen_height", engine::Picture::Instance().Height());
    facts.Set("screen_width", engine::Picture::Instance().Width());
    facts.Set("screen_width_orig", DeviceSettings::GetOriginalScreenWidth());
    facts.Set("screen_dpi", DeviceSettings::GetOriginalScreenDPI());
    facts.Set("refresh_rate", device.GetScreenRefreshRate());
    facts.Set("is_low_mem", device.IsLowMemoryDevice());
    facts.Set("os_version", device.GetOSVersion());
    facts.Set("device", device.GetDeviceModel());
    facts.Set("gfx_device", engine::LowerCase(graphics.name));
    facts.Set("gfx_vendor", engine::LowerCase(graphics.vendor));
    facts.Set("gfx_memory", graphics.memory);
    facts.Set("processor_count", machine.ProcessorCount());
    facts.Set("system_memory", device.GetSystemMemorySize());
    MeasuredBattle::Current().AddFacts(facts);
    tracker->LogEvent("mission_profiler", facts);
    // Stored after the event, so the next run starts from the bracket of the last reported battle.
    Preferences::Current().SetInt(BRACKET, int(m_currentBracket));
}

const bool FramerateTracker::g_described = engine::Describe<FramerateTracker>("FramerateTracker");
