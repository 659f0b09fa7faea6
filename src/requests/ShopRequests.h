#pragma once
// Requests that buy something or collect what is given daily: from the black market, subscriptions, the ladder of daily rewards.
#include "gamedata/shop/DailyRewardParams.h"
#include "player/shop/BlackMarketData.h"
#include "server/TransactionLogic.h"

class RefreshBlackMarketLogic : public TransactionLogic { // new items: when the old ones have expired, or at once for gems
public:
    RefreshBlackMarketLogic(bool isForced, ResourceCollection cost);
    std::string_view GetHandlerID() const override { return "refreshBlackMarket"; }

protected:
    void Apply() override;
    bool HandleResponse(const std::string&) override { return true; }

private:
    const bool m_isForced;
    const ResourceCollection m_cost;
};

class BuyBlackMarketItemLogic : public TransactionLogic {
public:
    BuyBlackMarketItemLogic(std::shared_ptr<BlackMarketData::StoreData::Item> item, const BlackMarketData::StoreData& store);
    std::string_view GetHandlerID() const override { return "buyBlackMarketItem"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;
    bool HandleResponse(const std::string&) override { return true; }

private:
    const std::shared_ptr<BlackMarketData::StoreData::Item> m_item;
    const BlackMarketData::eStoreType m_storeType;
    const int m_expireTS; // names the roll, so that the server can refuse an old one
};

class BuyResourceLogic : public TransactionLogic { // cash or metal for gems
public:
    BuyResourceLogic(eResourceType resource, int gems);
    std::string_view GetHandlerID() const override { return "buyResource"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class BuyProductLogic : public TransactionLogic { // for lane keys; what it holds is pushed
public:
    explicit BuyProductLogic(const std::string& productId) { m_data.Serialise("product_id", productId); }
    std::string_view GetHandlerID() const override { return "buyProduct"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class CollectSubscriptionLogic : public TransactionLogic { // one day of it
public:
    explicit CollectSubscriptionLogic(const std::string& subscriptionType);
    std::string_view GetHandlerID() const override { return "collectSubscription"; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const std::string m_subscriptionType;
};

class CollectDailyDropLogic : public TransactionLogic { // which a subscription grants
public:
    CollectDailyDropLogic();
    std::string_view GetHandlerID() const override { return "collectDailyDrop"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class CollectDailyRewardLogic : public TransactionLogic {
public:
    CollectDailyRewardLogic(int rewardIndex, std::shared_ptr<const DailyRewardParams::DailyReward> rewardDef);
    std::string_view GetHandlerID() const override { return "collectDailyReward"; }

protected:
    void GetData(ZT::DictWriter& writer) override { writer.Serialise("reward_index", m_rewardIndex); }
    void Apply() override;
    bool HandleResponse(const std::string& json) override;

private:
    const int m_rewardIndex;
    const std::shared_ptr<const DailyRewardParams::DailyReward> m_rewardDef;
};
