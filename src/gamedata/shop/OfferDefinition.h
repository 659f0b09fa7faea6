#pragma once
// An offer of the shop: what it contains, the product that it sells, and the screen that presents it.
#include "engine/core/Enum.h"
#include "foundation/serialiser/SerialisableStringDictionary.h"
#include "gamedata/shop/ShownDefinition.h"

// Dealt to one player, or run for everyone.
NAMED_ENUM(eOfferType, PLAYER, SCHEDULED)

struct OfferItem {
    std::string m_text;
    std::string m_type; // a resource, a hero, a car
    int m_amount = 0;
    std::string m_image; // a texture

    // Of a hero or a car; negative ones don't apply.
    int m_level = -1;
    int m_ascension = -1;
    int m_specialSkillLevel = -1;

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct OfferDefinition : ShownDefinition {
    using eType = eOfferType;

    std::string m_productId; // in the store
    int m_minAPI = 0;        // of the server
    eType m_type = eType::PLAYER;
    int m_stock = 0;          // how many times it can be taken
    std::string m_screenName; // without this screen the offer isn't active
    std::string m_buttonType; // its template in the list of offers
    std::vector<OfferItem> m_items;
    std::vector<std::string> m_additionalTextures;
    ZT::SerialisableStringDictionary m_screenData;
    bool m_autoEquip = false; // for the server

    std::vector<std::string> GetTextures() const override;
    void Serialise(ZT::DictSerialiser& serialiser);
};
