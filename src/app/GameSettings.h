#pragma once
// The colours of the five elements, as the scene sets them.
#include "engine/core/Vectors.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/GameEnums.h"

class GameSettings : public ZT::SceneSingleton<GameSettings> {
public:
    engine::Color GetColor(eElement element) const; // white for what is no colour

private:
    engine::Color m_red, m_green, m_blue, m_yellow, m_purple;
    static const bool g_described;
};
