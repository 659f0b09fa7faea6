#include "screens/crew/heroes/FullyGrown.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"

RosterData::HeroPtr FullyGrownHero(const std::string& id)
{
    const auto definition = HeroParams::Instance()->GetHeroDef(id);
    if (!definition) return {};
    const auto growth = LevelingParams::Instance()->GetRarityDef(definition->m_rarity);
    const auto hero = std::make_shared<RosterHero>();
    hero->m_defId = id;
    hero->m_specialSkillLevel = LevelingParams::Instance()->m_maxSpecialSkill;
    hero->m_ascension = growth->GetMaxAscension();
    hero->m_xp = growth->GetTotalXp(hero->m_ascension);
    return hero;
}

RosterData::HeroPtr HeroAtLevel(const std::string& id, int level, int ascension, int specialSkill)
{
    const auto definition = HeroParams::Instance()->GetHeroDef(id);
    if (!definition) return {};
    const auto growth = LevelingParams::Instance()->GetRarityDef(definition->m_rarity);
    const auto hero = std::make_shared<RosterHero>();
    hero->m_defId = id;
    hero->m_specialSkillLevel = std::max(0, specialSkill);
    hero->m_ascension = std::clamp(ascension, 0, growth->GetMaxAscension());
    const auto& steps = growth->GetXpLevelGraph(hero->m_ascension).m_keyFrames;
    for (size_t i = 0; i < std::min(size_t(std::max(0, level)), steps.size()); ++i) hero->m_xp += int(steps[i].m_value);
    return hero;
}

RosterData::CarPtr FullyGrownCar(const std::string& id)
{
    const auto definition = CarParams::Instance()->GetCarDef(id);
    if (!definition) return {};
    const auto car = std::make_shared<RosterCar>(id);
    car->m_level = CarParams::Instance()->GetCarLevelDef(definition->m_rarity)->GetNumLevels() - 1;
    for (int slot = 0; slot < int(definition->m_buffSlots.size()); ++slot)
        car->_InstallComponent(slot, definition->m_buffSlots[size_t(slot)].m_componentId);
    return car;
}
