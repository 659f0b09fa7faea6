#pragma once
// A screen with an offer; the offer names the one that shows it. So far this only keeps what is to be shown next.
#include "engine/core/Component.h"
#include "player/shop/PlayerOffers.h"
#include <memory>
#include <string>

struct OfferDefinition;

class OffersScreen : public engine::Component {
public:
    using Definition = std::shared_ptr<const OfferDefinition>;

    static void InitScreen(PlayerOffers::OfferPtr offer, Definition definition, const std::string& source); // "AUTO_POPUP" or "BUTTON"
    static std::string GetDesiredScreenName();
};
