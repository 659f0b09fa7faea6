/*
 * Fills a list with buttons for the player's active offers and shows what each offer holds. When
 * the transition in starts, and again on focus, OfferButtonList fetches the offers, cuts them to
 * its limit and passes them to the grid populator along with a function that picks a button type
 * from each offer's definition. OfferButton and OfferItemWidget receive their record in OnInitItem
 * and copy it into the Variables beside them. A press then travels from ShowOffer to OffersScreen
 * and on as a flow event.
 */
#include "screens/shop/offers/OfferButtonList.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/shop/OfferParams.h"
#include "player/shop/PlayerOffers.h"
#include "screens/shop/OffersScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"
#include "ui/lists/IGridPopulatorItem.h"
#include "ui/lists/UIMultiGridTypePopulator.h"

using engine::Describe, engine::Value;

void OfferButtonList::OnTransitionInStarted()
{
    PlayerOffers::Offers offers = PlayerData::GetOffers()->GetActiveOffers(true, -1);
    // Only ever shortens the list: with a limit of 99, 120 offers become 99 and 5 stay 5. The flag
    // below is set after the cut, so it tells whether the list shows something.
    offers.resize(std::min(offers.size(), size_t(m_most)));
    GetAbove<ZT::Variables>()->SetVariable("has_offers", !offers.empty());
    Get<ZT::UIMultiGridTypePopulator>()->Populate(Value::NewList(offers), [](const Value& offer) {
        return OfferParams::Instance()->GetDefinition(offer.AsRecord<PlayerOffers::Offer>()->m_defId)->m_buttonType;
    });
}

// Focus runs the same handler as the transition, so the list is fetched and filled anew each time.
const bool OfferButtonList::g_described = Describe<OfferButtonList>("OfferButtonList")
                                              .Set<&OfferButtonList::m_most>("most")
                                              .On<&OfferButtonList::OnTransitionInStarted>("OnTransitionInStarted")
                                              .On<&OfferButtonList::OnTransitionInStarted>("OnFocus")
                                              .Requires<ZT::UIMultiGridTypePopulator>();

class OfferButton : public engine::Component, public ZT::IGridPopulatorItem {
    void OnInitItem(const Value& data) override
    {
        m_offer = data.AsRecord<PlayerOffers::Offer>();
        m_definition = OfferParams::Instance()->GetDefinition(m_offer->m_defId);
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("finish_time", m_offer->m_finishTime);
        dd.SetVariable("stock", m_offer->m_stock);
        dd.SetVariable("items", OffersScreen::ItemsOf(m_definition));
        // Comes last, so a text of the definition whose key equals one of the names above replaces
        // that value.
        for (const auto& [key, text] : m_definition->m_screenData.m_dictionary) dd.SetVariable(key, text);
    }
    void ShowOffer()
    {
        // The screen must have its offer before the flow event asks for it to be shown.
        OffersScreen::InitScreen(m_offer, m_definition, "BUTTON");
        ZT::SendFlowEvent("ON_SHOW_OFFER", ZT::FlowStackOf(Owner()));
    }
    PlayerOffers::OfferPtr m_offer;
    OffersScreen::Definition m_definition;
    static const bool g_described;
};
const bool OfferButton::g_described =
    Describe<OfferButton>("OfferButton").On<&OfferButton::ShowOffer>("ShowOffer").Requires<ZT::Variables>();

// One of the things that an offer holds
class OfferItemWidget : public engine::Component, public ZT::IGridPopulatorItem {
    void OnInitItem(const Value& data) override
    {
        const auto item = data.AsRecord<const OfferItem>();
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("type", item->m_type);
        dd.SetVariable("amount", item->m_amount);
        dd.SetVariable("text", ZT::Localization::Format(item->m_text, ZT::StringUtils::GetNiceNumber(item->m_amount)));
        dd.SetVariable("image", item->m_image);
        // Level, ascension and special skill level count from 0 in the record and from 1 on the
        // widget: a stored 0 is shown as 1.
        dd.SetVariable("level", item->m_level + 1);
        dd.SetVariable("ascension", item->m_ascension + 1);
        dd.SetVariable("special", item->m_specialSkillLevel + 1);
    }
    static const bool g_described;
};
const bool OfferItemWidget::g_described = Describe<OfferItemWidget>("OfferItemWidget").Requires<ZT::Variables>();
