#include "screens/heroes/XpBar.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/roster/RosterHero.h"

XpBar::XpBar(const RosterHero& hero, int xp) : m_level(hero.GetLevelAtXp(xp)), m_xp(hero.GetXpSinceLevelUpAtXp(xp))
{
    const auto rarity = LevelingParams::Instance()->GetRarityDef(hero.GetRarity());
    m_max = int(rarity->GetXpLevelGraph(hero.m_ascension).Evaluate(float(m_level)));
    m_fill = m_max > 0 ? std::clamp(float(m_xp) / float(m_max), 0.0f, 1.0f) : 1;
}
