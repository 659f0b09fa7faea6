#include "mission/screens/ResultPopupScreen.h"
#include "app/sound/MusicManager.h"
#include "app/sound/SoundManager2D.h"
#include "engine/core/Describe.h"
#include "mission/MissionController.h"
#include "ui/dd/UIDataDictionary.h"

void ResultPopupScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_dd = Get<ZT::UIDataDictionary>();
}

void ResultPopupScreen::OnTransitionInStarted()
{
    const eMissionState state = MissionController::Instance()->GetState();
    m_dd->SetVariable("state", state);
    m_dd->SetVariable("show_busy", false);
    if (const auto music = MusicManager::Instance()) music->StopMusic("at_once");
    if (const auto sounds = SoundManager2D::Instance()) sounds->PlaySound(state == eMissionState::Won ? "win" : "lose");
}

void ResultPopupScreen::ShowBusy() { m_dd->SetVariable("show_busy", true); }

const bool ResultPopupScreen::g_described =
    engine::Describe<ResultPopupScreen>("ResultPopupScreen").On<&ResultPopupScreen::OnTransitionInStarted>("OnTransitionInStarted");
