/*
 * Maps an offer and its items to their keys, and gathers the textures that ShownDefinition checks
 * and fetches.
 */
#include "gamedata/shop/OfferDefinition.h"

void OfferItem::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("text", m_text);
    serialiser.Serialise("type", m_type);
    serialiser.Serialise("amount", m_amount);
    serialiser.Serialise("image", m_image);
    // The default of -1 fails the condition, while 0 is a real level and passes.
    serialiser.SerialiseIf(m_level >= 0, "level", m_level);
    serialiser.SerialiseIf(m_ascension >= 0, "ascension", m_ascension);
    serialiser.SerialiseIf(m_specialSkillLevel >= 0, "special", m_specialSkillLevel);
}

void OfferDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("def_id", m_defId);
    serialiser.Serialise("product_id", m_productId);
    serialiser.Serialise("min_api", m_minAPI);
    serialiser.Serialise("type", m_type);
    serialiser.Serialise("stock", m_stock);
    serialiser.Serialise("screen_name", m_screenName);
    serialiser.Serialise("button_type", m_buttonType);
    serialiser.Serialise("items", m_items);
    serialiser.Serialise("textures", m_additionalTextures);
    serialiser.Serialise("screen_data", m_screenData);
    serialiser.SerialiseIf(m_autoEquip, "auto_equip", m_autoEquip);
}

std::vector<std::string> OfferDefinition::GetTextures() const
{
    // Item images come first, in the order of the items, then the additional ones. Duplicates
    // aren't removed, and an item without an image adds an empty name.
    std::vector<std::string> textures;
    for (const OfferItem& item : m_items) textures.push_back(item.m_image);
    textures.insert(textures.end(), m_additionalTextures.begin(), m_additionalTextures.end());
    return textures;
}
