#pragma once
// The card of a hero, a car, or both. So far it only knows whom it is about and how it is left.
#include "engine/core/Event.h"
#include "ui/screens/SingletonFEScreen.h"
#include <memory>

class RosterCar;
class RosterHero;

class HeroCardScreen : public ZT::SingletonFEScreen<HeroCardScreen> {
public:
    enum class eMode { NORMAL, VIEW_ONLY };
    engine::Action<> m_exitOverrideCallback; // once, in place of the way back
    std::shared_ptr<RosterHero> m_heroData;
    std::shared_ptr<RosterCar> m_carData;

    void Init(std::shared_ptr<RosterHero> heroData, std::shared_ptr<RosterCar> carData, eMode mode, bool carFirst);
    void OnExitScreen();

private:
    eMode m_mode = eMode::NORMAL;
    bool m_carFirst = false;
    static const bool g_described;
};
