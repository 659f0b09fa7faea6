#include "app/GameSettings.h"
#include "engine/core/Describe.h"

engine::Color GameSettings::GetColor(eElement element) const
{
    switch (element) {
    case eElement::Red: return m_red;
    case eElement::Green: return m_green;
    case eElement::Blue: return m_blue;
    case eElement::Purple: return m_purple;
    case eElement::Yellow: return m_yellow;
    default: return engine::Color::White();
    }
}

const bool GameSettings::g_described = engine::Describe<GameSettings>("GameSettings")
                                           .Set<&GameSettings::m_red>("red")
                                           .Set<&GameSettings::m_green>("green")
                                           .Set<&GameSettings::m_blue>("blue")
                                           .Set<&GameSettings::m_yellow>("yellow")
                                           .Set<&GameSettings::m_purple>("purple");
