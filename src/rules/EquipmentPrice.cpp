/*
 * Prices one further ascension, and leaves the price empty when the rarity has no leveling data or
 * the ascension is at its maximum.
 */
#include "rules/EquipmentPrice.h"
#include "gamedata/heroes/EquipmentParams.h"
#include "gamedata/heroes/LevelingParams.h"

MultiCollection GetAscensionPrice(eRarity rarity, eElement colour, int ascension)
{
    MultiCollection price;
    const auto growth = LevelingParams::Instance()->GetRarityDef(rarity);
    if (!growth || ascension >= growth->GetMaxAscension()) return price;
    price.AddResource(eResourceType::cash, growth->GetAscensionCost(colour, ascension).GetResourceCost(eResourceType::cash));
    // Rarity 2 asks for one piece each of rarities 0, 1 and 2; one without a definition is left
    // out.
    for (int needed = 0; needed <= int(rarity); ++needed)
        if (const auto definition = EquipmentParams::Instance()->GetItemDef(colour, eRarity(needed)))
            price.AddEquipment(definition->m_id, 1);
    return price;
}
