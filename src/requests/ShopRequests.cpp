/*
 * Carries out purchases and daily collections: each request tells the server what was bought or
 * collected and changes the local resources to match. Some do this in the constructor, so building
 * them already spends or grants. The black market requests and the daily reward wait for Apply,
 * and building those changes nothing. Two of the answers serve only to log an analytics event.
 */
#include "requests/ShopRequests.h"
#include "engine/core/Utf8.h"
#include "foundation/Debug.h"
#include "foundation/maths/MathUtils.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "gamedata/shop/IapParams.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/shop/PlayerOffers.h"
#include "report/Analytics.h"
#include "server/ServerTime.h"
#include <cmath>

using engine::Value;

// Below the largest 32-bit int, about 2.147e9, so the capped number of days can be cast to int.
static constexpr float MOST_DAYS = 1e9f;

RefreshBlackMarketLogic::RefreshBlackMarketLogic(bool isForced, ResourceCollection cost) : m_isForced(isForced), m_cost(std::move(cost))
{
    m_data.Serialise("forced", m_isForced);
}

void RefreshBlackMarketLogic::Apply()
{
    // An unforced refresh costs nothing, even if a cost was passed in.
    if (m_isForced) PlayerData::GetResources()->_SpendResources(m_cost);
}

BuyBlackMarketItemLogic::BuyBlackMarketItemLogic(std::shared_ptr<BlackMarketData::StoreData::Item> item,
                                                 const BlackMarketData::StoreData& store)
    : m_item(std::move(item)), m_storeType(store.StoreType), m_expireTS(store.ExpireTs())
{
}

void BuyBlackMarketItemLogic::GetData(ZT::DictWriter& writer)
{
    writer.Serialise("item_id", m_item->ItemId);
    writer.Serialise("slot_id", m_item->SlotId);
    writer.Serialise("store_type", engine::LowerCase(engine::EnumText(m_storeType)));
    writer.Serialise("expire_ts", m_expireTS);
}

void BuyBlackMarketItemLogic::Apply()
{
    const auto definition = BlackMarketItemParams::Instance()->GetItemDefinition(m_item->ItemId);
    // Leaves before anything changes: without a definition there is no price and no reward, so the
    // item is not marked as bought either.
    if (!definition) return Debug::LogErrorFormat("The black market sells {}, which nobody knows", m_item->ItemId);
    PlayerData::GetResources()->_SpendResources(definition->m_cost);
    PlayerData::GetResources()->_RewardResource(definition->m_item);
    m_item->_BuyItem();
}

BuyResourceLogic::BuyResourceLogic(eResourceType resource, int gems)
{
    m_data.Serialise("resource_type", resource);
    m_data.Serialise("gems", gems);
    PlayerData::GetResources()->_SpendResource(eResourceType::gems, gems);
    // The amount is worked out from the same gems that were spent, by the economy tables.
    PlayerData::GetResources()->_RewardResource(resource, EconomyParams::Instance()->GetResourceAmountForGems(resource, gems));
}

CollectSubscriptionLogic::CollectSubscriptionLogic(const std::string& subscriptionType) : m_subscriptionType(subscriptionType)
{
    m_data.Serialise("type", subscriptionType);
    const auto definition = IapParams::Instance()->GetSubscriptionByType(subscriptionType);
    // The type is already in the payload, so an unknown one can still be sent; it just grants
    // nothing locally.
    if (!definition) return;
    PlayerResources& resources = *PlayerData::GetResources();
    resources._RewardResource(eResourceType::gems, definition->m_gems);
    resources._RewardResource(eResourceType::loot_tickets, definition->m_lootTickets);
    resources._RewardResource(eResourceType::summon_tokens, definition->m_summonTokens);
}

bool CollectSubscriptionLogic::HandleResponse(const std::string&)
{
    const auto vip = PlayerData::GetSubscriptions()->GetSubscription("vip");
    // Rounds up, so a started day counts in full: 1.04 days left are reported as 2. An inactive
    // subscription reports 0 instead.
    const float days = std::ceil(float(vip->GetFinishTime() - ServerTime::GetCurrentTimeInSeconds()) / ZT::MathUtils::DAYS_TO_SECONDS);
    Analytics::Log("subscription", Value::NewObject({{"action", "collect"},
                                                     {"subscription_type", m_subscriptionType},
                                                     {"days_remaining", vip->IsActive() ? int(std::min(days, MOST_DAYS)) : 0}}));
    return true;
}

CollectDailyDropLogic::CollectDailyDropLogic() { PlayerData::GetResources()->_EmptyFuel(PlayerResources::eFuelType::daily_drop, false); }

CollectDailyRewardLogic::CollectDailyRewardLogic(int rewardIndex, std::shared_ptr<const DailyRewardParams::DailyReward> rewardDef)
    : m_rewardIndex(rewardIndex), m_rewardDef(std::move(rewardDef))
{
}

// Hands out the rewards of the definition kept since construction, then marks the day's reward as
// collected in the offers.
void CollectDailyRewardLogic::Apply()
{
    PlayerData::GetResources()->_RewardResource(m_rewardDef->m_rewards);
    PlayerData::GetOffers()->_CollectDailyReward();
}

bool CollectDailyRewardLogic::HandleResponse(const std::string&)
{
    Analytics::Log("collect_daily_reward", Value::NewObject({{"reward_index", m_rewardIndex}}));
    return true;
}
