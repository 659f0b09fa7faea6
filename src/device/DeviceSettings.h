#pragma once
// How much the picture may cost on this device. The device is rated once, and the rating chooses a profile from the tables; the server may
// overrule rating, resolution and frame rates, which this device then remembers.
#include "engine/core/Component.h"
#include "gamedata/GameEnums.h"
#include "gamedata/settings/DeviceProfile.h"
#include <memory>
#include <string>

class DeviceSettings : public engine::Component {
public:
    static engine::Ref<DeviceSettings> Instance(); // none before it has started; the static operations below work without one

    static std::shared_ptr<const DeviceProfile> GetCurrentProfile(); // none before the tables are there
    static eDevicePerformance CurrentPerformance();
    static int AntiAliasing();     // samples for each pixel
    static float FixedDeltaTime(); // seconds of a physics step at the usual speed
    static bool CarLightVFX();
    static bool ScreenshotUploads();
    static bool DisablePostProcessing();
    static bool IsDisabledSceneObject(const std::string& id);

    // The screen as it was before anything changed its resolution, its long side as width
    static int GetOriginalScreenWidth();
    static int GetOriginalScreenHeight();
    static float GetOriginalScreenDPI();
    static float GetScreenWidthInInches() { return float(GetOriginalScreenWidth()) / GetOriginalScreenDPI(); }
    static float GetScreenHeightInInches() { return float(GetOriginalScreenHeight()) / GetOriginalScreenDPI(); }
    static float GetScreenSizeInInches();

    static void ApplyResolutionCap();                      // the one that this device remembers, else its own
    static void ApplyResolutionCap(int newLandscapeWidth); // of what cameras draw, in pixels; 0 for none
    static void SetFramerateLimits(int fpsFrontend, int fpsGameplay, bool allowDynamicVsync); // from the next level on
    static void ApplyFramerateCap(bool frontend);

    void ApplySettings(eDevicePerformance perf);

    void Start() override;

protected:
    virtual bool IsReady() const { return true; }
    virtual std::shared_ptr<const DeviceProfile> GetProfile(eDevicePerformance perf) const;

private:
    static constexpr float FIXED_STEP = 0.032f; // seconds, until a profile says another
    engine::Task Begin();
    void DefaultSettings(eDevicePerformance perf);
    eDevicePerformance m_currentPerformance = eDevicePerformance::UNKNOWN;
    std::shared_ptr<const DeviceProfile> m_currentProfile;
    float m_fixedDeltaTime = FIXED_STEP;
    static const bool g_described;
};

// Takes its profiles from the table "quality_params".
class KIBDeviceSettings : public DeviceSettings {
protected:
    bool IsReady() const override;
    std::shared_ptr<const DeviceProfile> GetProfile(eDevicePerformance perf) const override;

private:
    static const bool g_described;
};
