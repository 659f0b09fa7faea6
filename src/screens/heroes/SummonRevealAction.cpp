#include "screens/heroes/SummonRevealAction.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"
#include "screens/heroes/HeroCardScreen.h"
#include "ui/flow/FEFlowController.h"

namespace Match3 {

static const engine::WorldLocal<RosterData::Heroes> g_heroesToReveal;

void SummonRevealAction::AddHeroes(RosterData::Heroes heroes) { *g_heroesToReveal = std::move(heroes); }

void SummonRevealAction::OnEnter()
{
    if (g_heroesToReveal->empty()) return SendEvent("ON_BACK");
    const auto hero = g_heroesToReveal->front();
    g_heroesToReveal->erase(g_heroesToReveal->begin());
    HeroCardScreen::Instance()->Init(hero, nullptr, HeroCardScreen::eMode::VIEW_ONLY, false);
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_HERO_CARD");
}

const bool SummonRevealAction::g_described = engine::Describe<SummonRevealAction>("Match3.SummonRevealAction");

}
