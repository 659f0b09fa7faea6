#include "screens/account/SettingsScreen.h"
#include "app/ads/AdvertManager.h"
#include "app/boot/SocialManager.h"
#include "app/GameManager.h"
#include "app/NotificationsManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/Notice.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Toggle.h"
#include "foundation/text/Locale.h"
#include "foundation/text/Localization.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/settings/LocalisationParams.h"
#include "platform/privacy/AppTrackingAuthorization.h"
#include "platform/support/OrvaneSupport.h"
#include "player/PlayerPreferences.h"
#include "server/http/HttpUtils.h"
#include "server/ServerController.h"
#include "server/ServerSettings.h"
#include "sound/AudioMixerManager.h"
#include "ui/dd/Variables.h"
#include "ui/shared/ConfirmationDialog.h"

using ZT::Localization;

void SettingsScreen::Awake()
{
    m_dd = Get<ZT::Variables>();
    m_musicSlider->m_onChanged.Add(this, &SettingsScreen::OnMusicVolume);
    m_sfxSlider->m_onChanged.Add(this, &SettingsScreen::OnSfxVolume);
    m_notifications->m_onChanged.Add([this](bool) { OnNotificationsToggled(); });
    m_targetedAds->m_onChanged.Add([this](bool) { OnTargetedAdsToggled(); });
}

void SettingsScreen::OnTransitionInStarted()
{
    ShowSwitches();
    m_dd->SetVariable("can_notify", NotificationsManager::CanNotify());
    m_dd->SetVariable("show_targeted_ads_toggle", !OrvanePlatform::AppTrackingAuthorization::IsAppTrackingPermissionRequired());
    m_dd->SetVariable("has_other_player", ServerController::Instance()->HasFormerSecretKey());
    m_dd->SetVariable("account_info", Localization::Format("TEXT_AccountInfo", ServerController::Instance()->GetPlayerIdSecure()));
    m_dd->SetVariable("build_version", Localization::Format("TEXT_BuildVersion", engine::World::Current().Options().version,
                                                            ServerSettings::ServerAPIVersion()));
    m_languages = LocalisationParams::Instance()->m_supportedLanguages;
    const auto current = std::ranges::find(m_languages, ZT::Locale::GetLanguage());
    m_langIndex = current == m_languages.end() ? 0 : int(current - m_languages.begin());
    m_dd->SetVariable("has_languages", m_languages.size() > 1);
    MoveLanguage(0);
    m_musicSlider->SetValue(PlayerData::GetPreferences()->MusicVolume());
    m_sfxSlider->SetValue(PlayerData::GetPreferences()->SfxVolume());
    ShowSocial();
}

void SettingsScreen::ShowSwitches()
{
    const bool notifies = NotificationsManager::Instance()->AreNotificationsEnabled(),
               targets = AdvertManager::Instance()->IsTargetedAdsEnabled();
    m_dd->SetVariable("notifications_enabled", notifies);
    m_dd->SetVariable("targeted_ads_enabled", targets);
    m_notifications->SetOnSilently(notifies);
    m_targetedAds->SetOnSilently(targets);
}

void SettingsScreen::OnMusicVolume(float volume)
{
    PlayerData::GetPreferences()->SetMusicVolume(volume);
    AudioMixerManager::Instance()->SetMusicVolume(volume);
}

void SettingsScreen::OnSfxVolume(float volume)
{
    PlayerData::GetPreferences()->SetSfxVolume(volume);
    AudioMixerManager::Instance()->SetSFXVolume(volume);
}

void SettingsScreen::OnNotificationsToggled()
{
    NotificationsManager& notifications = *NotificationsManager::Instance();
    notifications.SetNotificationsEnabled(!notifications.AreNotificationsEnabled());
    ShowSwitches();
}

void SettingsScreen::OnTargetedAdsToggled()
{
    AdvertManager& adverts = *AdvertManager::Instance();
    adverts.SetTargetAdsEnabled(!adverts.IsTargetedAdsEnabled());
    ShowSwitches();
}

void SettingsScreen::OnOpenSupport() { OrvaneSupport::Create()->ShowFAQ(); }
void SettingsScreen::OnOpenCredits() { HttpUtils::OpenWebPage(ClientTweakParams::Instance()->m_creditsUrl); }
void SettingsScreen::OnOpenTermOfService() { ConfirmationDialog::Instance()->ShowTermsOfService(); }
void SettingsScreen::OnOpenPrivacyPolicy() { ConfirmationDialog::Instance()->ShowPrivacyPolicy(); }

// The player who was here before

void SettingsScreen::OnOtherPlayer()
{
    ConfirmationDialog::Instance()->Ask("TEXT_OtherPlayer", "TEXT_OtherPlayerAsk", "TEXT_Continue", "TEXT_Cancel", "overlay", [](bool yes) {
        if (!yes) return;
        ServerController::Instance()->ReturnToFormerPlayer();
        GameManager::Instance()->RebootPlayer();
    });
}

// The language

void SettingsScreen::MoveLanguage(int step)
{
    if (m_languages.empty()) return;
    const int count = int(m_languages.size());
    m_langIndex = (m_langIndex + step + count) % count;
    m_dd->SetVariable("language", m_languages[size_t(m_langIndex)]);
}

void SettingsScreen::ApplyLanguage()
{
    if (m_languages.empty()) return;
    ZT::Locale::SetLanguage(m_languages[size_t(m_langIndex)]);
    LocalisationParams::Instance()->ReadFromCache(0, std::numeric_limits<int>::min()); // which holds the texts of all of them
    GameManager::Instance()->RebootPlayer();
}

// The games service

void SettingsScreen::ShowSocial()
{
    const SocialManager& social = *SocialManager::Instance();
    m_dd->SetVariable("social_state", ClientTweakParams::Instance()->m_enableSocialButton ? "GooglePlay" : "None");
    m_dd->SetVariable("social_title", social.IsLoggedIn() ? Localization::Format("TEXT_SocialSignedInAs", social.GetSocialName())
                                                          : "TEXT_SocialSignInPrompt");
    m_dd->SetVariable("social_button_type", "Button");
    m_dd->SetVariable("social_action", social.IsLoggedIn() ? "TEXT_SignOut" : "TEXT_SignIn");
}

void SettingsScreen::OnSocialButton()
{
    SocialManager& social = *SocialManager::Instance();
    if (!social.IsLoggedIn()) return social.LogIn(SocialManager::eSignInMode::Manual, {this, &SettingsScreen::OnSignedIn});
    social.LogOut();
    ShowSocial();
}

void SettingsScreen::OnSignedIn(bool signedIn)
{
    if (!signedIn) return engine::Notice::Show(Localization::Get("TEXT_SocialSignInFailed"));
    ShowSocial();
    SocialManager::Instance()->LinkAccount(false, {this, &SettingsScreen::OnLinked});
}

void SettingsScreen::OnLinked(bool conflict)
{
    if (conflict) SocialManager::Instance()->ResolveAccountConflicts();
}

const bool SettingsScreen::g_described = engine::Describe<SettingsScreen>("SettingsScreen")
                                             .Set<&SettingsScreen::m_musicSlider>("music")
                                             .Set<&SettingsScreen::m_sfxSlider>("sounds")
                                             .Set<&SettingsScreen::m_notifications>("notifications")
                                             .Set<&SettingsScreen::m_targetedAds>("adverts")
                                             .On<&SettingsScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                             .On<&SettingsScreen::OnMusicVolume>("OnMusicVolume")
                                             .On<&SettingsScreen::OnSfxVolume>("OnSfxVolume")
                                             .On<&SettingsScreen::OnNotificationsToggled>("OnNotificationsToggled")
                                             .On<&SettingsScreen::OnTargetedAdsToggled>("OnTargetedAdsToggled")
                                             .On<&SettingsScreen::OnOpenSupport>("OnOpenSupport")
                                             .On<&SettingsScreen::OnOpenCredits>("OnOpenCredits")
                                             .On<&SettingsScreen::OnOpenTermOfService>("OnOpenTermOfService")
                                             .On<&SettingsScreen::OnOpenPrivacyPolicy>("OnOpenPrivacyPolicy")
                                             .On<&SettingsScreen::OnNextLanguage>("OnNextLanguage")
                                             .On<&SettingsScreen::OnPreviousLanguage>("OnPreviousLanguage")
                                             .On<&SettingsScreen::ApplyLanguage>("ApplyLanguage")
                                             .On<&SettingsScreen::OnSocialButton>("OnSocialButton")
                                             .On<&SettingsScreen::OnOtherPlayer>("OnOtherPlayer")
                                             .Requires<ZT::Variables>();
