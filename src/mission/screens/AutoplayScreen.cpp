#include "mission/screens/AutoplayScreen.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/debug/UiDebugConfig.h"
#include "foundation/text/Localization.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "mission/hud/Match3HUD.h"
#include "mission/kinds/MissionKind.h"
#include "mission/MissionController.h"
#include "player/PlayerTutorial.h"
#include "player/WhoPlays.h"
#include "ui/dd/Variables.h"
#include "ui/shared/ConfirmationDialog.h"

void AutoplayScreen::OnDisable() { m_closeQuitDialogWhenMissionFinished = {}; }

void AutoplayScreen::UpdateUiEnabled()
{
    const MissionScreens screens = MissionController::Instance()->GetScreens();
    const bool canAutoplay =
        screens.m_autoplay && PlayerData::GetNextCampaignLevel() >= ClientTweakParams::Instance()->m_autoplayUnlockCampaignLevel;
    m_showQuit = screens.m_alwaysQuit || (screens.m_autoplay && PlayerData::GetTutorial()->IsLessonDone(PlayerTutorial::eLesson::Epilogue));
    const bool isHidden = UiDebugConfig::Instance().DisableTopButtons;
    m_dd->SetVariable("show_autoplay_button", canAutoplay && !isHidden);
    m_dd->SetVariable("autoplay_active", M3Autoplay::Instance()->IsActive());
    m_dd->SetVariable("show_quit_button", m_showQuit && !isHidden);
}

void AutoplayScreen::ToggleAutoplay()
{
    M3Autoplay::Instance()->Toggle();
    m_dd->SetVariable("autoplay_active", M3Autoplay::Instance()->IsActive());
    if (M3Autoplay::Instance()->IsActive()) engine::Notice::Show(ZT::Localization::Get("TEXT_DrivesItself"));
}

void AutoplayScreen::OnBackButton()
{
    if (!Match3HUD::Instance()->HandleBackButton() && m_showQuit) QuitMission();
}

static bool IsMissionActive() { return MissionController::Instance()->GetState() == eMissionState::Active; }

void AutoplayScreen::QuitMission()
{
    ConfirmationDialog::Instance()->Ask("TEXT_Quit", "TEXT_QuitMissionConfirmation", "TEXT_Yes", "TEXT_No", "overlay",
                                        {this, &AutoplayScreen::OnQuitAnswered});
    ConfirmationDialog::Instance()->PreferNo();
    Stop(m_closeQuitDialogWhenMissionFinished); // the next wave may have taken an earlier question away
    StartTask(m_closeQuitDialogWhenMissionFinished, CloseQuitDialogWhenMissionFinished());
}

engine::Task AutoplayScreen::CloseQuitDialogWhenMissionFinished()
{
    while (IsMissionActive()) co_await engine::NextFrame();
    ConfirmationDialog::Instance()->Close();
}

void AutoplayScreen::OnQuitAnswered(bool yes)
{
    if (yes && IsMissionActive()) M3Game::Instance()->QuitMission(true);
    Stop(m_closeQuitDialogWhenMissionFinished);
}

const bool AutoplayScreen::g_described = engine::Describe<AutoplayScreen>("AutoplayScreen")
                                             .On<&AutoplayScreen::ToggleAutoplay>("ToggleAutoplay")
                                             .On<&AutoplayScreen::QuitMission>("QuitMission")
                                             .On<&AutoplayScreen::OnBackButton>("OnBackButton")
                                             .On<&AutoplayScreen::OnTransitionInStarted>("OnTransitionInStarted");
