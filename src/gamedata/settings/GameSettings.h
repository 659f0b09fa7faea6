#pragma once
// The colours of the five elements, as the scene sets them.
#include "engine/core/Vectors.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/GameEnums.h"

class GameSettings : public ZT::SceneSingleton<GameSettings> {
public:
    struct ElementColors {
        eElement m_element = eElement::Red;
        engine::Color m_color, m_shade;
        static const bool g_described;
    };
    engine::Color GetColor(eElement element) const; // white for what is no colour
    engine::Color GetShade(eElement element) const; // the darker one, for the lower end of a box

private:
    std::vector<ElementColors> m_colors;
    static const bool g_described;
};
