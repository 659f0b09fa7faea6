#pragma once
// A product that is for sale.
#include "engine/core/Enum.h"
#include <string>

namespace ZT {
class DictSerialiser;
}

NAMED_ENUM(ePurchaseType, SUBSCRIPTION, RESOURCE_PACK, SPECIAL_OFFER)

// What only the store knows of a product.
struct StoreListing {
    std::string m_name;
    std::string m_localisedPrice = "$5.99"; // as the player reads it
    double m_realPrice = 5.99;
    std::string m_realCurrency = "USD";
    bool m_available = false; // until then it isn't offered
};

struct IapDefinition : StoreListing {
    ePurchaseType m_purchaseType = ePurchaseType::RESOURCE_PACK;
    std::string m_id; // as the store, the offers and the subscriptions name it
    int m_gems = 0;
    float m_referencePrice = 0.99f; // for comparing packs

    void Serialise(ZT::DictSerialiser& serialiser);
};
