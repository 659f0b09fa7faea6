#pragma once
// The odds with which the server fills the slots of the black market. The game only holds this table.
#include "gamedata/Rows.h"
#include "gamedata/ServerGameParamsEntry.h"

class BlackMarketSlotParams : public ServerGameParamsEntry {
public:
    struct SlotItem {
        std::string m_itemId; // "group:level"
        float m_odds = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct SlotDefinition {
        std::string m_id;
        std::vector<SlotItem> m_items; // one of them

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct EventSlot {
        std::string m_slotId;
        std::string m_itemId;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct EventDefinition {
        std::string m_id;
        std::vector<EventSlot> m_slots;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    Rows<SlotDefinition> m_slotDefinitions;
    Rows<EventDefinition> m_eventDefinitions;

    std::string_view GetGameDataId() const override { return "black_market_slots"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
