#include "gamedata/base/ScrapyardDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void ScrapyardDefinition::ScrapyardLevel::Serialise(ZT::DictSerialiser& serialiser)
{
    Level::Serialise(serialiser);
    serialiser.Serialise("storage", m_storage);
    serialiser.Serialise("max_car_level", m_maxCarLevel);
}

std::shared_ptr<const FarmDefinition::Level> ScrapyardDefinition::GetLevel(int level) const
{
    return level < 0 ? nullptr : m_levels.at(size_t(level));
}

void ScrapyardDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    FarmDefinition::Serialise(serialiser);
    serialiser.Serialise("levels", m_levels);
    serialiser.Serialise("car_buff_unlock_level", m_carBuffUnlockLevel);
}
