/*
 * Reads the table of products and joins it with prices from the store. A product without a listing
 * is asked for, and the answer comes back through SetListing, which files it by product id and
 * applies it to the rows. As listings are kept apart from the rows, a newly read table gets the
 * known prices at once.
 */
#include "gamedata/shop/IapParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "platform/clients/IStore.h"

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
    // Must come before AskTheStore, so that the store isn't asked about products that aren't for
    // sale.
    if (!m_enableIAPs) m_iaps.clear();
    AskTheStore();
    ApplyListings();
}

// Once for each product
void IapParams::AskTheStore()
{
    for (const auto& product : m_iaps) {
        if (m_listings.contains(product->m_id)) continue;
        // Copies the id, since the row may be gone when the answer comes. An empty price text
        // makes the product unavailable.
        const auto list = [this, id = product->m_id](const IStore::Price& price) {
            SetListing(id, {.m_localisedPrice = price.m_text,
                            .m_realPrice = price.m_amount,
                            .m_realCurrency = price.m_currency,
                            .m_available = !price.m_text.empty()});
        };
        IStore::Current().FindPrice(product->m_id, product->m_referencePrice, {this, list});
    }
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
        // Changes a copy and puts it in the row's place, so whoever holds the old row sees no
        // change. The cast limits the assignment to the store's part: id, gems and reference price
        // stay.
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
