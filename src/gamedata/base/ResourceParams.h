#pragma once
// The table of the items that the player collects: how rare each is, where it is found, and what it is good for.
#include "gamedata/GameEnums.h"
#include "gamedata/GameTable.h"
#include "gamedata/Rows.h"

class ResourceParams : public GameTable<ResourceParams> {
public:
    struct ItemDefinition {
        eResourceType m_id = eResourceType::NUM;
        int m_stars = 1;
        bool m_rare = false;
        std::string m_lootStartProvince;                // from where on it is found: "2-3" is the third district of the second chapter
        std::vector<std::string> m_lootCommonProvinces; // where it is found more often
        eElement m_element = eElement::NUM;             // of the heroes that need it

        // In the player's language
        std::string GetLocationDesc() const;
        std::string GetUsageDesc() const;
        void Serialise(ZT::DictSerialiser& serialiser);

    private:
        std::string AscensionDesc() const;
        std::string CraftingDesc() const;
    };
    struct GeneralItemDefinition {
        eResourceType m_id = eResourceType::NUM;
        int m_stars = 1;
        std::string m_locationDesc; // text key

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    Rows<ItemDefinition> m_ascItems;      // asked for when heroes ascend
    Rows<ItemDefinition> m_craftingItems; // used up in the forge
    Rows<GeneralItemDefinition> m_generalItems;

    std::shared_ptr<const ItemDefinition> GetItemDef(eResourceType item) const; // of the first two lists
    const Rows<ItemDefinition>& GetAscensionItems() const { return m_ascItems; }
    const Rows<ItemDefinition>& GetCraftingItems() const { return m_craftingItems; }

    std::string_view GetGameDataId() const override { return "resource"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
