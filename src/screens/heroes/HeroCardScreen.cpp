#include "screens/heroes/HeroCardScreen.h"
#include "engine/core/Describe.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"

void HeroCardScreen::Init(std::shared_ptr<RosterHero> heroData, std::shared_ptr<RosterCar> carData, eMode mode, bool carFirst)
{
    m_heroData = std::move(heroData);
    m_carData = std::move(carData);
    m_mode = mode;
    m_carFirst = carFirst;
}

void HeroCardScreen::OnExitScreen()
{
    if (m_exitOverrideCallback) return std::exchange(m_exitOverrideCallback, {})();
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK", ZT::FlowStackOf(Owner()));
}

const bool HeroCardScreen::g_described =
    engine::Describe<HeroCardScreen>("HeroCardScreen").On<&HeroCardScreen::OnExitScreen>("OnExitScreen");
