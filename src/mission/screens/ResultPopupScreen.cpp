#include "mission/screens/ResultPopupScreen.h"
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
    m_dd->SetVariable("state", MissionController::Instance()->GetState());
    m_dd->SetVariable("show_busy", false);
}

void ResultPopupScreen::ShowBusy() { m_dd->SetVariable("show_busy", true); }

const bool ResultPopupScreen::g_described =
    engine::Describe<ResultPopupScreen>("ResultPopupScreen").On<&ResultPopupScreen::OnTransitionInStarted>("OnTransitionInStarted");
