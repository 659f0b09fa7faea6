#include "player/shop/BlackMarketData.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "server/ServerTime.h"

using StoreData = BlackMarketData::StoreData;

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

BlackMarketData::BlackMarketData() { Handle("setBlackMarket", &BlackMarketData::SetBlackMarket); }

void BlackMarketData::SetBlackMarket(ZT::DictReader& reader)
{
    BlackMarketStore.Serialise(reader, "blackmarket_store", "blackmarket_ts");
    EventStore.Serialise(reader, "event_store", "event_ts");
    reader.Serialise("event_id", m_eventId);
}

bool BlackMarketData::HasUnseenItems() const
{
    return BlackMarketStore.IsNew() || Now() > double(BlackMarketStore.ExpireTs()) + REFRESH_DELAY || EventStore.IsNew();
}

bool BlackMarketData::IsEventActive() const { return Now() < EventStore.ExpireTs(); }

// A store

std::string StoreData::PreferenceKey() const { return "blackmarket:seen:" + engine::EnumText(StoreType); }

void StoreData::RecordSeen()
{
    m_lastSeenTS = int(m_expireTS);
    ZT::PerPlayerPrefs::SetInt(PreferenceKey(), m_lastSeenTS);
}

// Each item's key is its slot, a colon and its id. Items that are still for sale keep their records, which screens hold.
void StoreData::Serialise(ZT::DictReader& reader, std::string_view storeField, std::string_view expireField)
{
    const BlackMarketItemParams& table = *BlackMarketItemParams::Instance();
    Items items;
    bool foundAll = true;
    reader.IterateHashtable<std::string, int>(storeField, [&](const std::string& key, int stock) {
        const size_t colon = std::min(key.find(':'), key.size());
        const std::string slotId = key.substr(0, colon), itemId = key.substr(std::min(colon + 1, key.size()));
        if (!table.HasDefinitions(itemId, slotId)) {
            foundAll = false;
            return;
        }
        const auto known = std::ranges::find_if(m_items, [&](auto& item) { return item->SlotId == slotId && item->ItemId == itemId; });
        items.push_back(known != m_items.end() ? *known : std::make_shared<Item>(slotId, itemId));
        items.back()->Stock = stock;
    });
    ZT::Assert::Test(foundAll, "Failed to find black market items");
    std::ranges::stable_sort(items, std::greater(), [&](const auto& item) { return table.GetSlotSortingScore(item->SlotId); });
    m_items = std::move(items);
    reader.Serialise(expireField, m_expireTS);
    m_lastSeenTS = ZT::PerPlayerPrefs::GetInt(PreferenceKey(), -1);
}
