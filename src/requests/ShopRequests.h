#pragma once
// Requests that buy something or collect what is given daily: from the black market, subscriptions, the ladder of daily rewards.
#include "gamedata/shop/DailyRewardParams.h"
#include "player/shop/BlackMarketData.h"
#include "server/TransactionLogic.h"

class RefreshBlackMarketLogic : public Request<"refreshBlackMarket"> { // new items: when the old ones have expired, or at once for gems
public:
    RefreshBlackMarketLogic(bool isForced, ResourceCollection cost);

protected:
    void Apply() override;

private:
    const bool m_isForced;
    const ResourceCollection m_cost;
};

class BuyBlackMarketItemLogic : public Request<"buyBlackMarketItem"> {
public:
    BuyBlackMarketItemLogic(std::shared_ptr<BlackMarketData::StoreData::Item> item, const BlackMarketData::StoreData& store);

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;

private:
    const std::shared_ptr<BlackMarketData::StoreData::Item> m_item;
    const BlackMarketData::eStoreType m_storeType;
    const int64_t m_expireTS; // names the roll, so that the server can refuse an old one
};

class BuyResourceLogic : public Request<"buyResource"> { // cash or metal for gems
public:
    BuyResourceLogic(eResourceType resource, int gems);
};

class CollectSubscriptionLogic : public Request<"collectSubscription"> { // one day of it
public:
    explicit CollectSubscriptionLogic(const std::string& subscriptionType);

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const std::string m_subscriptionType;
};

class CollectDailyDropLogic : public Request<"collectDailyDrop"> { // which a subscription grants
public:
    CollectDailyDropLogic();
};

class CollectDailyRewardLogic : public Request<"collectDailyReward"> {
public:
    CollectDailyRewardLogic(int rewardIndex, std::shared_ptr<const DailyRewardParams::DailyReward> rewardDef);

protected:
    void GetData(ZT::DictWriter& writer) override { writer.Serialise("reward_index", m_rewardIndex); }
    void Apply() override;
    bool HandleResponse(const std::string& json) override;

private:
    const int m_rewardIndex;
    const std::shared_ptr<const DailyRewardParams::DailyReward> m_rewardDef;
};
