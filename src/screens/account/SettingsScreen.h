#pragma once
// The player's settings. Each of them belongs to somebody else, who remembers it; only a chosen language waits until it is applied.
#include "engine/core/Component.h"
#include <string>
#include <vector>

class TransactionLogic;
namespace engine {
class Slider;
class Toggle;
}
namespace ZT {
class Variables;
}

class SettingsScreen : public engine::Component {
public:
    void OnMusicVolume(float volume); // 0 to 1
    void OnSfxVolume(float volume);
    void OnNotificationsToggled();
    void OnTargetedAdsToggled();
    void OnOpenSupport();
    void OnOpenCredits();
    void OnOpenTermOfService();
    void OnOpenPrivacyPolicy();
    void OnNextLanguage() { MoveLanguage(1); }
    void OnPreviousLanguage() { MoveLanguage(-1); }
    void ApplyLanguage();
    void OnSocialButton();
    void OnOtherPlayer(); // who was here before

    void Awake() override;

private:
    void OnTransitionInStarted();
    void ShowSwitches();
    void MoveLanguage(int step);
    void ShowSocial();
    void OnSignedIn(bool signedIn);
    void OnLinked(bool conflict);

    engine::Ref<ZT::Variables> m_dd;
    engine::Ref<engine::Slider> m_musicSlider, m_sfxSlider;
    engine::Ref<engine::Toggle> m_notifications, m_targetedAds;
    std::vector<std::string> m_languages; // codes
    int m_langIndex = 0;                  // of the one that shows
    static const bool g_described;
};
