#pragma once
// The table of what the black market can sell, and of its slots and events. The server rolls which item lies in which slot.
#include "gamedata/GameTable.h"
#include "gamedata/ResourceCollection.h"
#include "gamedata/Rows.h"

class BlackMarketItemParams : public GameTable<BlackMarketItemParams> {
public:
    // One offer has a variant for each of some player levels; together they are a group.
    struct ItemDefinition {
        std::string ID; // "group:level"
        std::string m_group;
        int m_minPlayerLevel = 0;
        std::string m_category; // a label, may be empty
        int m_stock = 0;
        ResourceCollection m_item; // the first one is shown
        ResourceCollection m_cost; // empty: free

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct SlotDefinition {
        std::string m_slotId;
        int m_sortingScore = 0; // high ones come first
        int m_playerLevel = 0;  // locked below it
        bool m_isVIP = false;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct EventDefinition {
        std::string m_id;
        std::string m_theme; // may be empty
        std::string m_name, m_message;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    int m_refreshGems = 100; // the price of new items at once
    Rows<SlotDefinition> m_slotDefinitions;
    Rows<EventDefinition> m_eventDefinitions;
    Rows<ItemDefinition> m_itemDefinitions;

    std::shared_ptr<const ItemDefinition> GetItemDefinition(const std::string& id) const;
    std::shared_ptr<const SlotDefinition> GetSlotDefinition(const std::string& slotId) const;
    std::shared_ptr<const EventDefinition> GetEventDefinition(const std::string& id) const;
    bool HasDefinitions(const std::string& itemId, const std::string& slotId) const;
    int GetSlotSortingScore(const std::string& slotId) const; // an unknown slot is reported

    std::string_view GetGameDataId() const override { return "black_market"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    void ReadItems(ZT::DictSerialiser& groups);
    void WriteItems(ZT::DictSerialiser& groups) const;
    static const bool g_described;
};
