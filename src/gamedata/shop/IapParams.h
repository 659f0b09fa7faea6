#pragma once
// The table of products and subscriptions, and the switches of the store.
#include "gamedata/GameTable.h"
#include "gamedata/Rows.h"
#include "gamedata/shop/IapDefinition.h"
#include "gamedata/shop/SubscriptionDefinition.h"
#include <map>

class IapParams : public GameTable<IapParams> {
public:
    using ePurchaseType = ::ePurchaseType;

    Rows<SubscriptionDefinition> m_subscriptions;
    Rows<IapDefinition> m_iaps;       // none while nothing is for sale
    bool m_enableVIP = false;         // the shop offers it
    bool m_enableVIPStacking = false; // also while it runs
    bool m_enableIAPs = true;         // anything is for sale

    std::shared_ptr<const IapDefinition> GetIap(const std::string& id) const;
    std::shared_ptr<const SubscriptionDefinition> GetSubscriptionByID(const std::string& id) const;
    std::shared_ptr<const SubscriptionDefinition> GetSubscriptionByType(const std::string& type) const;

    // What the store says about a product. It also holds for later copies of the table.
    void SetListing(const std::string& id, const StoreListing& listing);

    std::string_view GetGameDataId() const override { return "iap"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;
    void ReadGameData(const engine::Value& data) override;

private:
    void AskTheStore();
    void ApplyListings();

    std::map<std::string, StoreListing> m_listings;
    static const bool g_described;
};
