// The black market lays out new goods every night, and an event sells others at the weekend.
#include "gamedata/shop/BlackMarketItemParams.h"
#include "localserver/rules/Rules.h"

using engine::Value;
using Item = BlackMarketItemParams::ItemDefinition;

// The tables name one item of a group. On the stall lies the best of the group that the player's level reaches.
static std::shared_ptr<const Item> BestOfGroup(const Call& call, const std::string& itemId)
{
    const BlackMarketItemParams& market = *BlackMarketItemParams::Instance();
    auto best = market.GetItemDefinition(itemId);
    for (const auto& item : market.m_itemDefinitions)
        if (best && item->m_group == best->m_group && item->m_minPlayerLevel <= call.Player().Level() &&
            item->m_minPlayerLevel > best->m_minPlayerLevel)
            best = item;
    return best;
}

static void LayOut(const Call& call, const Value& store, std::string_view slot, const Value& itemId)
{
    if (const auto item = BestOfGroup(call, itemId.ToText())) store.Set(fmt::format("{}:{}", slot, item->ID), item->m_stock);
}

static Value DrawItem(Call& call, const std::vector<Value>& items)
{
    float all = 0;
    for (const Value& item : items) all += item["odds"].ToFloat();
    float left = call.Dice().Value01() * all;
    for (const Value& item : items)
        if ((left -= item["odds"].ToFloat()) <= 0) return item["id"];
    return {};
}

// Where there is a choice, it isn't what lay there before.
static void RollStalls(Call& call, const Value& before)
{
    const Value store = Value::NewObject();
    for (const auto [slot, definition] : call.m_host.GetTable("black_market_slots")["standard_slots"].Entries()) {
        const auto all = definition["items"].Items();
        std::vector<Value> others;
        std::ranges::copy_if(all, std::back_inserter(others), [&, &slot = slot](const Value& item) {
            const auto best = BestOfGroup(call, item["id"].ToText());
            return best && !before.Contains(fmt::format("{}:{}", slot, best->ID));
        });
        LayOut(call, store, slot, DrawItem(call, others.empty() ? std::vector<Value>(all.begin(), all.end()) : others));
    }
    call.State()["market"].Set("blackmarket_store", store);
    call.State()["market"].Set("blackmarket_ts", int64_t((std::floor((call.m_now + Call::CLOCKS_DIFFER) / DAY) + 1) * DAY));
}

// From Saturday to Monday, the events by turns.
static void OpenEvent(Call& call)
{
    const auto events = call.m_host.GetTable("black_market_slots")["events"].Entries();
    const int day = int(call.m_now / DAY), weekday = (day + 3) % 7; // 0 is Monday
    const Value& market = call.State()["market"];
    if (weekday < 5 || events.size() == 0 || !call.IsOver(market["event_ts"].ToDouble())) return;
    const auto event = events[size_t(day / 7) % events.size()];
    const Value store = Value::NewObject();
    for (const Value& slot : event.m_value["slots"].Items()) LayOut(call, store, slot["id"].AsText(), slot["item_id"]);
    market.Set("event_store", store);
    market.Set("event_ts", int64_t(DAY * (day + 7 - weekday)));
    market.Set("event_id", event.m_key);
}

void DealMarket(Call& call)
{
    if (call.IsOver(call.State()["market"]["blackmarket_ts"].ToDouble())) RollStalls(call, Value::NewObject());
    OpenEvent(call);
    call.Push("setBlackMarket", call.State()["market"]);
}

static void RefreshBlackMarket(Call& call)
{
    if (call.m_body["forced"].ToBool()) {
        call.Player().Take("gems", BlackMarketItemParams::Instance()->m_refreshGems);
        RollStalls(call, call.State()["market"]["blackmarket_store"]); // who pays sees other things
        call.PushResources();
    }
    DealMarket(call);
}

// Goods that have changed meanwhile are not sold; the game then sees the new ones.
static void BuyBlackMarketItem(Call& call)
{
    const Value& market = call.State()["market"];
    const std::string store = call.Text("store_type"), key = call.Text("slot_id") + ":" + call.Text("item_id");
    const Value& goods = market[store + "_store"];
    const auto item = BlackMarketItemParams::Instance()->GetItemDefinition(call.Text("item_id"));
    const auto slot = BlackMarketItemParams::Instance()->GetSlotDefinition(call.Text("slot_id"));
    const bool isThere =
        goods[key].ToInt32() > 0 && market[(store == "event" ? "event" : "blackmarket") + std::string("_ts")] == call.m_body["expire_ts"];
    if (item && slot && isThere) {
        if (slot->m_playerLevel > call.Player().Level() || (slot->m_isVIP && !call.Player().HasSubscription("vip", call.m_now)))
            throw Refusal("the stall is closed");
        call.Player().Take(item->m_cost);
        goods.Set(key, goods[key].ToInt32() - 1);
        call.Give(ToValue(item->m_item));
    } else
        call.PushResources();
    DealMarket(call);
}

const Rules& MarketRules()
{
    static const Rules RULES = {{"refreshBlackMarket", RefreshBlackMarket}, {"buyBlackMarketItem", BuyBlackMarketItem}};
    return RULES;
}
