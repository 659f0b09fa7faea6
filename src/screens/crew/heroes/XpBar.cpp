#include "screens/crew/heroes/XpBar.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/roster/RosterHero.h"

XpBar::XpBar(const RosterHero& hero, int xp) : m_level(hero.GetLevelAtXp(xp)), m_xp(hero.GetXpSinceLevelUpAtXp(xp))
{
    Fill(hero.GetRarity(), hero.m_ascension);
}

XpBar::XpBar(const EquipmentData::Item& item, int xp) : m_level(item.GetLevelAtXp(xp)), m_xp(item.GetXpSinceLevelUpAtXp(xp))
{
    if (item.GetDefinition()) Fill(item.GetDefinition()->m_rarity, item.m_ascension);
}

void XpBar::Fill(eRarity rarity, int ascension)
{
    const RarityDefinition& growth = *LevelingParams::Instance()->GetRarityDef(rarity);
    m_max = int(growth.GetXpLevelGraph(std::min(ascension, growth.GetMaxAscension())).Evaluate(float(m_level)));
    m_fill = m_max > 0 ? std::clamp(float(m_xp) / float(m_max), 0.0f, 1.0f) : 1;
}
