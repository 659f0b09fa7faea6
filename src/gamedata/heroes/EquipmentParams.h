/*
 * Holds the items that heroes can wear, each with a colour, a rarity, and a stat range of one
 * category. Serialise fills the rows, and the two GetItemDef overloads search them by id or by
 * colour and rarity.
 */
#pragma once
// The table of what heroes can wear.
#include "gamedata/GameEnums.h"
#include "gamedata/GameTable.h"
#include "gamedata/Rows.h"

class EquipmentParams : public GameTable<EquipmentParams> {
public:
    // The values are listed once more in ENUM_NAMES at the end, so a new one belongs in both
    // places.
    enum class eCategory { Attack, Defence, Health, ManaBoost, HealBoost, Any };

    struct ItemDefinition {
        static constexpr const char* TABLE = "equipment/items";
        std::string m_id;
        eElement m_element = eElement::Red;
        eRarity m_rarity = eRarity::Common;
        eCategory m_category = eCategory::Attack; // what its stat is
        int m_statMin = 0, m_statMax = 0;

        std::string GetLocationDesc() const { return {}; } // every kind of item is asked for one
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    Rows<ItemDefinition> m_items;

    std::shared_ptr<const ItemDefinition> GetItemDef(const std::string& id) const;
    std::shared_ptr<const ItemDefinition> GetItemDef(eElement element, eRarity rarity) const;

    std::string_view GetGameDataId() const override { return "equipment"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};

ENUM_NAMES(EquipmentParams::eCategory, Attack, Defence, Health, ManaBoost, HealBoost, Any)
