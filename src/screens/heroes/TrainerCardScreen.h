#pragma once
// The card of a trainer, who is there to be fed to others. So far it only knows whom it is about and how it is left.
#include "engine/core/Event.h"
#include "ui/screens/SingletonFEScreen.h"
#include <memory>

class RosterHero;

class TrainerCardScreen : public ZT::SingletonFEScreen<TrainerCardScreen> {
public:
    engine::Action<> m_exitOverrideCallback; // once, in place of the way back
    std::shared_ptr<RosterHero> m_heroData;

    void Init(std::shared_ptr<RosterHero> trainer) { m_heroData = std::move(trainer); }
    void OnExitScreen();

private:
    static const bool g_described;
};
