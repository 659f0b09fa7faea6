#include "gamedata/shop/IapParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void IapParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("subscriptions", m_subscriptions);
    serialiser.Serialise("iaps", m_iaps);
    serialiser.Serialise("enable_vip", m_enableVIP);
    serialiser.Serialise("enable_vip_stacking", m_enableVIPStacking);
    serialiser.Serialise("enable_iaps", m_enableIAPs);
}

void IapParams::ReadGameData(const engine::Value& data)
{
    GameTable::ReadGameData(data);
    if (!m_enableIAPs) m_iaps.clear();
    ApplyListings();
}

void IapParams::SetListing(const std::string& id, const StoreListing& listing)
{
    m_listings[id] = listing;
    ApplyListings();
}

void IapParams::ApplyListings()
{
    for (auto& product : m_iaps) {
        const auto listing = m_listings.find(product->m_id);
        if (listing == m_listings.end()) continue;
        auto listed = std::make_shared<IapDefinition>(*product);
        static_cast<StoreListing&>(*listed) = listing->second;
        product = listed;
    }
}

std::shared_ptr<const IapDefinition> IapParams::GetIap(const std::string& id) const { return FindRow(m_iaps, &IapDefinition::m_id, id); }

std::shared_ptr<const SubscriptionDefinition> IapParams::GetSubscriptionByID(const std::string& id) const
{
    return FindRow(m_subscriptions, &SubscriptionDefinition::m_id, id);
}

std::shared_ptr<const SubscriptionDefinition> IapParams::GetSubscriptionByType(const std::string& type) const
{
    return FindRow(m_subscriptions, &SubscriptionDefinition::m_type, type);
}

const bool IapParams::g_described = engine::Describe<IapParams>("IapParams");
