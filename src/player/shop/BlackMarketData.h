#pragma once
// What the black market and its event sell now. The server rolls both anew from time to time.
#include "engine/core/Enum.h"
#include "player/PlayerModel.h"
#include <memory>
#include <string>
#include <vector>

class BlackMarketData : public PlayerModel {
public:
    enum class eStoreType { BLACKMARKET, EVENT };
    static constexpr double REFRESH_DELAY = 5; // seconds after a roll has expired in which the server makes the next one

    class StoreData {
    public:
        struct Item {                   // a purchase lowers it, and so does the server
            std::string SlotId, ItemId; // both in BlackMarketItemParams
            int Stock = 0;
            void _BuyItem() { --Stock; }
        };
        using Items = std::vector<std::shared_ptr<Item>>;

        const eStoreType StoreType;
        explicit StoreData(eStoreType type) : StoreType(type) {}
        const Items& GetItems() const { return m_items; } // the most prominent slots first
        int64_t ExpireTs() const { return m_expireTS; }   // server time; 0 before there was a roll
        bool IsNew() const { return m_expireTS > 0 && int(m_expireTS) != m_lastSeenTS; }
        void RecordSeen();
        void Serialise(ZT::DictReader& reader, std::string_view storeField, std::string_view expireField);

    private:
        std::string PreferenceKey() const;
        Items m_items;
        int64_t m_expireTS = 0;
        int m_lastSeenTS = -1; // the expiry of the roll that the player saw last
    };

    BlackMarketData();

    StoreData BlackMarketStore{eStoreType::BLACKMARKET}, EventStore{eStoreType::EVENT};
    const std::string& EventId() const { return m_eventId; }
    bool HasUnseenItems() const; // also when a new roll is due
    bool IsEventActive() const;

private:
    void SetBlackMarket(ZT::DictReader& reader);
    std::string m_eventId;
};
ENUM_NAMES(BlackMarketData::eStoreType, BLACKMARKET, EVENT)

namespace PlayerData {
BlackMarketData* GetBlackMarket();
}
