#include "screens/shop/OffersScreen.h"
#include "engine/core/WorldLocal.h"
#include "gamedata/shop/OfferParams.h"

struct ShownOffer {
    PlayerOffers::OfferPtr m_offer;
    OffersScreen::Definition m_definition;
    std::string m_source;
};
static const engine::WorldLocal<ShownOffer> g_shown;

void OffersScreen::InitScreen(PlayerOffers::OfferPtr offer, Definition definition, const std::string& source)
{
    *g_shown = {std::move(offer), std::move(definition), source};
}

std::string OffersScreen::GetDesiredScreenName() { return g_shown->m_definition ? g_shown->m_definition->m_screenName : ""; }
