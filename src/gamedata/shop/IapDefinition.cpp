/*
 * Maps a product's own fields to their keys. The StoreListing part isn't among them; IapParams
 * fills it in.
 */
#include "gamedata/shop/IapDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void IapDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("purchase_type", m_purchaseType);
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("gems", m_gems);
    serialiser.Serialise("ref_price", m_referencePrice);
}
