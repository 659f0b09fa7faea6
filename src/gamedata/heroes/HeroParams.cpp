/*
 * Reads and writes the heroes and the tutorial's choices among them, and finds a hero by id.
 */
#include "gamedata/heroes/HeroParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void HeroParams::OverrideRewardHeroes::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("mission", m_mission);
    serialiser.Serialise("lesson", m_lesson);
    serialiser.Serialise("heroes", m_heroes);
}

void HeroParams::Serialise(ZT::DictSerialiser& serialiser)
{
    // Heroes are keyed by their id in the data, which is also what GetHeroDef searches by. The
    // tutorial heroes below are plain strings and are not checked against these rows.
    serialiser.SerialiseAsDict("heroes", "id", m_heroes);
    serialiser.Serialise("tutorial_hero", m_tutorialSummonHero);
    serialiser.Serialise("tutorial_epic_hero", m_tutorialSummonEpicHero);
    serialiser.Serialise("tutorial_train_hero", m_tutorialTrainHero);
    serialiser.Serialise("override_reward_heroes", m_overrideRewardHeroes);
}

std::shared_ptr<const HeroDefinition> HeroParams::GetHeroDef(const std::string& id) const
{
    return FindRow(m_heroes, &HeroDefinition::m_id, id);
}

const bool HeroParams::g_described = engine::Describe<HeroParams>("HeroParams");
