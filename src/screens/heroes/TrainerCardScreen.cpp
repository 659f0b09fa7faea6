#include "screens/heroes/TrainerCardScreen.h"
#include "engine/core/Describe.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"

void TrainerCardScreen::OnExitScreen()
{
    if (m_exitOverrideCallback) return std::exchange(m_exitOverrideCallback, {})();
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK", ZT::FlowStackOf(Owner()));
}

const bool TrainerCardScreen::g_described =
    engine::Describe<TrainerCardScreen>("TrainerCardScreen").On<&TrainerCardScreen::OnExitScreen>("OnExitScreen");
