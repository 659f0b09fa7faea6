#include "screens/shop/market/BlackMarketItem.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/WhoPlays.h"
#include "screens/shop/market/BlackMarketConfirmationDialog.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"

using engine::Value;
using Item = BlackMarketData::StoreData::Item;

static const engine::WorldLocal<BlackMarketItem::eStoreType> g_store;

void BlackMarketItem::InitScreen(eStoreType store) { *g_store = store; }

BlackMarketData::StoreData& BlackMarketItem::FindStore(eStoreType type)
{
    BlackMarketData& market = *PlayerData::GetBlackMarket();
    return type == eStoreType::EVENT ? market.EventStore : market.BlackMarketStore;
}

static bool IsVip() { return PlayerData::GetSubscriptions()->HasActiveSub("vip"); }

static const char* GetState(const Item& item, const BlackMarketItemParams::SlotDefinition& slot)
{
    if (PlayerData::GetLevel() < slot.m_playerLevel) return "LEVEL_LOCKED";
    if (slot.m_isVIP && !IsVip()) return "VIP_LOCKED";
    return item.Stock > 0 ? "AVAILABLE" : "SOLD_OUT";
}

static Value RecordOf(const ResourceCollection::Item& item) { return std::make_shared<const ResourceCollection::Item>(item); }

bool BlackMarketItem::SetDataDictionary(ZT::Variables& dd, const Item& item)
{
    const auto definition = BlackMarketItemParams::Instance()->GetItemDefinition(item.ItemId);
    const auto slot = BlackMarketItemParams::Instance()->GetSlotDefinition(item.SlotId);
    if (!definition || !slot || definition->m_item.m_items.empty()) return false;
    const PlayerResources& resources = *PlayerData::GetResources();
    const bool isFree = definition->m_cost.m_items.empty();
    const bool canAfford = isFree || resources.CanAfford(definition->m_cost);
    dd.SetVariable("is_free", isFree);
    if (!isFree) {
        const ResourceCollection::Item& cost = definition->m_cost.m_items.front();
        dd.SetVariable("cost", RecordOf(cost));
        dd.SetVariable("cost_owned", resources.GetResource(cost.m_resourceType));
        dd.SetVariable("cost_name", "TEXT_ResourceName_" + engine::EnumText(cost.m_resourceType));
    }
    const ResourceCollection::Item& sold = definition->m_item.m_items.front();
    dd.SetVariable("item", RecordOf(sold));
    dd.SetVariable("stock", item.Stock);
    dd.SetVariable("has_category", !definition->m_category.empty());
    dd.SetVariable("category", definition->m_category);
    dd.SetVariable("player_level", slot->m_playerLevel);
    const std::string state = GetState(item, *slot);
    dd.SetVariable("state", state);
    const int room = PlayerData::GetBase()->GetMaxStorage(sold.m_resourceType) - resources.GetResource(sold.m_resourceType);
    const bool hasNoRoom = sold.m_amount > room;
    dd.SetVariable("at_capacity", hasNoRoom);
    dd.SetVariable("sale", state != "AVAILABLE" ? "CLOSED" : hasNoRoom ? "NO_ROOM" : isFree ? "FREE" : "PRICE");
    dd.SetVariable("remaining_capacity", room);
    dd.SetVariable("can_afford", canAfford);
    return canAfford;
}

double BlackMarketItem::GetVipEnd(const Item& item)
{
    const auto slot = BlackMarketItemParams::Instance()->GetSlotDefinition(item.SlotId);
    return slot && slot->m_isVIP && IsVip() ? PlayerData::GetSubscriptions()->GetSubscription("vip")->GetFinishTime() : 0;
}

void BlackMarketItem::OnInitItem(const engine::Value& data)
{
    m_item = data.AsRecord<Item>();
    Get<ZT::Variables>()->SetVariable("collect", false);
    Refresh();
}

void BlackMarketItem::Refresh()
{
    if (!m_item) return;
    SetDataDictionary(*Get<ZT::Variables>(), *m_item);
    Stop(m_refreshTask);
    const double end = GetVipEnd(*m_item);
    if (end > 0 && IsRunning()) StartTask(m_refreshTask, WaitForVipEnd(end));
}

engine::Task BlackMarketItem::WaitForVipEnd(double end)
{
    co_await ServerTimeAfter(end);
    Refresh();
}

void BlackMarketItem::Buy() { BlackMarketConfirmationDialog::Open(*g_store, m_item); }

const bool BlackMarketItem::g_described =
    engine::Describe<BlackMarketItem>("BlackMarketItem").On<&BlackMarketItem::Buy>("Buy").Requires<ZT::Variables>();
