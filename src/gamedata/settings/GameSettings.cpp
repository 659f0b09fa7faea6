#include "gamedata/settings/GameSettings.h"
#include "engine/core/Describe.h"

using engine::Color, engine::Describe;

static Color Find(const std::vector<GameSettings::ElementColors>& colors, eElement element, Color GameSettings::ElementColors::* which)
{
    const auto found = std::ranges::find(colors, element, &GameSettings::ElementColors::m_element);
    return found == colors.end() ? Color::White() : *found.*which;
}

Color GameSettings::GetColor(eElement element) const { return Find(m_colors, element, &ElementColors::m_color); }
Color GameSettings::GetShade(eElement element) const { return Find(m_colors, element, &ElementColors::m_shade); }

const bool GameSettings::ElementColors::g_described = Describe<ElementColors>("GameSettings.ElementColors")
                                                          .Set<&ElementColors::m_element>("of")
                                                          .Set<&ElementColors::m_color>("color")
                                                          .Set<&ElementColors::m_shade>("shade");
const bool GameSettings::g_described = Describe<GameSettings>("GameSettings").Set<&GameSettings::m_colors>("element");
