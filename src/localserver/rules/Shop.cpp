// What gems and lane keys buy, subscriptions, and gifts for those who come back.
#include "gamedata/base/EconomyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/shop/DailyRewardParams.h"
#include "gamedata/shop/IapParams.h"
#include "gamedata/shop/OfferParams.h"
#include "localserver/rules/Rules.h"

using engine::Value;

static void BuyResource(Call& call)
{
    const std::string resource = call.Text("resource_type");
    const auto type = engine::ParseEnum<eResourceType>(resource);
    const int gems = call.Number("gems");
    const int amount = type ? EconomyParams::Instance()->GetResourceAmountForGems(*type, gems) : 0;
    if (amount <= 0) throw Refusal("gems don't buy that");
    call.Player().Take("gems", gems);
    call.Give(Value::NewObject({{resource, amount}}));
}

// Gifts. Who asks for one that isn't there hears what he has instead: a refusal would end his session.

static void CollectDailyReward(Call& call)
{
    const Value& ladder = call.State()["daily_reward"];
    const int index = ladder["daily_reward"].ToInt32();
    const auto reward = DailyRewardParams::Instance()->GetDefinition(index);
    if (!reward || index != call.Number("reward_index") || !call.IsOver(ladder["daily_reward_ts"].ToDouble())) {
        call.Push("setDailyReward", ladder);
        return call.PushResources();
    }
    const auto next = DailyRewardParams::Instance()->GetDefinition(index + 1);
    ladder.Set("daily_reward", index + 1);
    ladder.Set("daily_reward_ts", next ? call.m_now + next->m_days * DAY : -1.); // the ladder ends there
    call.Push("setDailyReward", ladder);
    call.Give(ToValue(reward->m_rewards));
}

static void CollectDailyDrop(Call& call)
{
    const FuelTank drop = FuelTank::Of(eFuelType::daily_drop, call.Player().Level());
    if (!call.IsOver(drop.Spend(call.State()["resources"]["daily_drop"].ToDouble(), call.m_now, 1))) return call.PushResources();
    SpendFuel(call, eFuelType::daily_drop, 1);
    call.Give(Value::NewObject({{"gems", EconomyParams::Instance()->m_dailyDropGems}}));
}

// Subscriptions

void ExtendSubscription(Call& call, std::string_view type, int days)
{
    Value* known = call.Player().FindSubscription(type);
    const Value subscription =
        known ? *known
              : call.State()["subscriptions"].Add(Value::NewObject({{"type", type}, {"collect_time", 0}, {"finish_time", 0}, {"days", 0}}));
    subscription.Set("finish_time", std::max(subscription["finish_time"].ToDouble(), call.m_now) + days * DAY);
    subscription.Set("days", subscription["days"].ToInt32() + days);
    call.Push("setSubscription", subscription);
}

static void CollectSubscription(Call& call)
{
    const std::string type = call.Text("type");
    const Value* subscription = call.Player().FindSubscription(type);
    const auto terms = IapParams::Instance()->GetSubscriptionByType(type);
    if (!subscription || !terms || (*subscription)["days"].ToInt32() <= 0 || !call.IsOver((*subscription)["collect_time"].ToDouble())) {
        call.Push("setAllSubscriptions", Value::NewObject({{"subscriptions", call.State()["subscriptions"]}}));
        return call.PushResources();
    }
    subscription->Set("days", (*subscription)["days"].ToInt32() - 1);
    subscription->Set("collect_time", call.m_now + DAY);
    call.Push("setSubscription", *subscription);
    call.Give(
        Value::NewObject({{"gems", terms->m_gems}, {"loot_tickets", terms->m_lootTickets}, {"summon_tokens", terms->m_summonTokens}}));
}

// Products, which cost lane keys

static int PriceOf(const IapDefinition& product) { return int(std::ceil(product.m_referencePrice)); }

// The offer of a side mission shows in its district; the others show everywhere.
static int DistrictOf(const OfferDefinition& offer)
{
    for (const auto& mission : MissionParams::Instance()->m_sideMissions)
        if (mission->m_offer == offer.m_defId) return mission->m_districtIndex;
    return -1;
}

static int StockOf(const Call& call, const OfferDefinition& offer)
{
    return offer.m_stock - call.State()["offers_taken"][offer.m_defId].ToInt32();
}

// An offer comes when the player can first pay for it. Then it stays for its time, to be saved up for. Side roads wait on the map from the start.
static bool IsKnown(const Call& call, const OfferDefinition& offer)
{
    if (DistrictOf(offer) >= 0) return true;
    const Value& taken = call.State()["offers_taken"];
    const auto product = IapParams::Instance()->GetIap(offer.m_productId);
    if (!taken.Contains(offer.m_defId) && product && call.Player().Held("keys") >= PriceOf(*product)) taken.Set(offer.m_defId, 0);
    return taken.Contains(offer.m_defId);
}

// Those for everyone take turns by the week.
void DealOffers(Call& call)
{
    const double week = std::floor(call.m_now / WEEK);
    const Value offers = Value::NewList();
    const auto& all = OfferParams::Instance()->m_offers;
    const auto isScheduled = [](const auto& offer) { return offer->m_type == eOfferType::SCHEDULED; };
    const int numScheduled = int(std::ranges::count_if(all, isScheduled));
    int id = 0, turn = 0;
    for (const auto& offer : all) {
        ++id;
        if (isScheduled(offer) && turn++ != int(week) % numScheduled) continue;
        if (!IsKnown(call, *offer) || StockOf(call, *offer) <= 0) continue;
        offers.Add(Value::NewObject({{"id", id},
                                     {"def_id", offer->m_defId},
                                     {"start_time", call.State()["created"]},
                                     {"finish_time", (week + 1) * WEEK},
                                     {"stock", StockOf(call, *offer)},
                                     {"district", DistrictOf(*offer)}}));
    }
    call.Push("setOffers", Value::NewObject({{"offers", offers}}));
}

static void BuyProduct(Call& call)
{
    const std::string id = call.Text("product_id");
    const auto product = IapParams::Instance()->GetIap(id);
    if (!product) throw Refusal("there is no such product");
    const auto subscription = IapParams::Instance()->GetSubscriptionByID(id);
    if (subscription && !IapParams::Instance()->m_enableVIPStacking && call.Player().HasSubscription(subscription->m_type, call.m_now))
        throw Refusal("it still runs");
    call.Player().Take("keys", PriceOf(*product));
    const Value contents = Value::NewObject();
    if (product->m_gems > 0) contents.Set("gems", product->m_gems);
    if (subscription) ExtendSubscription(call, subscription->m_type, subscription->m_days);
    const auto& offers = OfferParams::Instance()->m_offers;
    const auto offer = std::ranges::find(offers, id, [](const auto& one) { return one->m_productId; });
    if (offer != offers.end()) {
        if (StockOf(call, **offer) <= 0) throw Refusal("the offer is sold out");
        call.State()["offers_taken"].Set((*offer)->m_defId, call.State()["offers_taken"][(*offer)->m_defId].ToInt32() + 1);
        for (const OfferItem& item : (*offer)->m_items) contents.Set(item.m_type, item.m_amount);
        DealOffers(call);
    }
    call.Give(contents);
}

const Rules& ShopRules()
{
    static const Rules RULES = {{"buyResource", BuyResource},
                                {"collectDailyReward", CollectDailyReward},
                                {"collectDailyDrop", CollectDailyDrop},
                                {"collectSubscription", CollectSubscription},
                                {"buyProduct", BuyProduct}};
    return RULES;
}
