#pragma once
// A screen with an offer; the offer names the one that shows it. What is shown next stays until somebody says otherwise:
//
//     OffersScreen::InitScreen(offer, definition, "BUTTON");
//     ZT::SendFlowEvent("ON_SHOW_OFFER");
#include "engine/core/Component.h"
#include "player/roster/RosterData.h"
#include "player/shop/PlayerOffers.h"
#include <memory>
#include <string>

struct OfferDefinition;
struct OfferItem;
namespace ZT {
class Variables;
}

class OffersScreen : public engine::Component {
public:
    using Definition = std::shared_ptr<const OfferDefinition>;

    static void InitScreen(PlayerOffers::OfferPtr offer, Definition definition, const std::string& source); // "AUTO_POPUP" or "BUTTON"
    static std::string GetDesiredScreenName();
    static engine::Value ItemsOf(const Definition& definition); // a record for each

    void ShowHeroCard(); // of whom the offer brings

private:
    void OnTransitionInStarted();
    void OnBought();
    void FindPreviews(const OfferDefinition& definition);
    void ShowHero();
    void ShowCar();
    void ShowBoth();
    engine::Ref<ZT::Variables> m_dd;
    RosterData::HeroPtr m_hero; // the first one that it holds, or none
    RosterData::CarPtr m_car;
    static const bool g_described;
};
