/*
 * Works out level, stat, price and feeding value of a piece from its stored xp and ascension. The
 * definition is looked up by m_defId and cached; it leads to the rarity, whose tables the
 * calculations use. No level or stat is stored, so changed xp shows at the next call. Without a
 * rarity the stat, the cash cost and the feeder xp are 0.
 */
#include "foundation/maths/MathUtils.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/items/EquipmentData.h"
#include "player/SoundNumbers.h"
#include "rules/EquipmentPrice.h"
#include "rules/Feeding.h"
#include "rules/XpClimb.h"
#include <numeric>

using Item = EquipmentData::Item;

void Item::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("d", m_defId);
    SerialiseWithin(serialiser, "x", m_xp, 0, LARGEST_AMOUNT);
    SerialiseWithin(serialiser, "a", m_ascension, 0, MOST_LEVELS);
    // m_defId may be another one now, so the definition has to be looked up again.
    m_itemDef = nullptr;
}

const std::shared_ptr<const EquipmentParams::ItemDefinition>& Item::GetDefinition() const
{
    if (!m_itemDef) m_itemDef = EquipmentParams::Instance()->GetItemDef(m_defId);
    return m_itemDef;
}

std::shared_ptr<const RarityDefinition> Item::Rarity() const
{
    // GetDefinition fills m_itemDef, which is why it can be read directly after that call.
    return GetDefinition() ? LevelingParams::Instance()->GetRarityDef(m_itemDef->m_rarity) : nullptr;
}

int Item::GetLevelAtXp(int xp) const { return XpClimb(Rarity().get(), m_ascension, xp).EquipmentLevel(); }

bool Item::GetIsMaxLevelAtXp(int xp) const { return XpClimb(Rarity().get(), m_ascension, xp).IsEquipmentAtTop(); }

int Item::GetXpSinceLevelUpAtXp(int xp) const
{
    const XpClimb climb(Rarity().get(), m_ascension, xp);
    return climb.m_passedAll ? climb.m_last : climb.m_rest;
}

std::string Item::GetLevelString() const { return IsMaxLevel() ? ZT::Localization::Get("TEXT_LevelMax") : std::to_string(GetLevel()); }

bool Item::IsMaxAscension() const
{
    const auto rarity = Rarity();
    // Without a rarity the answer is yes, so an unknown piece counts as fully ascended.
    return !rarity || m_ascension >= rarity->GetMaxAscension();
}

int Item::GetLevelOfAllAscensions(const RarityDefinition& rarity) const
{
    return GetLevel() + XpClimb::GetLevelsBefore(rarity, m_ascension);
}

float Item::GetEffectStat() const
{
    const auto rarity = Rarity();
    if (!rarity) return 0;
    const std::vector<int>& levels = rarity->m_maxLevelPerAscension;
    // The sum starts at the number of ascensions, which adds one level for each. Entries of 4 and
    // 9 give 4 + 9 + 2 = 15; level 8 over all ascensions is then (8 - 1) / (15 - 1) = 0.5, halfway
    // from m_statMin to m_statMax.
    const int highest = std::accumulate(levels.begin(), levels.end(), int(levels.size()));
    const float progress = ZT::MathUtils::InverseLerp(1, float(highest), float(GetLevelOfAllAscensions(*rarity)));
    return engine::Lerp(float(m_itemDef->m_statMin), float(m_itemDef->m_statMax), progress);
}

MultiCollection Item::GetAscensionCost(eElement element) const
{
    return GetDefinition() ? GetAscensionPrice(m_itemDef->m_rarity, element, m_ascension) : MultiCollection();
}

int Item::GetCashCostPerFeeder() const
{
    const auto rarity = Rarity();
    return rarity ? Feeding::GetEquipmentCost({*rarity, m_ascension, m_xp}) : 0;
}

int Item::GetFeederXpPower(eElement element) const
{
    const auto rarity = Rarity();
    return rarity ? Feeding::GetEquipmentXp({*rarity, m_ascension, m_xp}, m_itemDef->m_element == element) : 0;
}
