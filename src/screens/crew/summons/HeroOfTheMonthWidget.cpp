// The banner of the hero who is easier to meet this month. The server may change whatever it says.
#include "engine/core/Component.h"
#include "engine/core/Describe.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/shop/OfferParams.h"
#include "player/PlayerData.h"
#include "player/shop/PlayerOffers.h"
#include "screens/crew/heroes/FullyGrown.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/summons/SummonScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

class HeroOfTheMonthWidget : public engine::Component {
    static const PlayerOffers::HeroOfTheMonth* Find()
    {
        const auto* found = PlayerData::Instance() ? PlayerData::GetOffers()->GetHeroOfTheMonth() : nullptr;
        return found && found->IsActive() && HeroParams::Instance()->GetHeroDef(found->m_heroId) ? found : nullptr;
    }
    void OnEnable() override
    {
        ZT::Variables& dd = *Get<ZT::Variables>();
        const auto* month = Find();
        dd.SetVariable("is_active", bool(month));
        if (!month) return;
        HeroOfTheMonthDefinition usual;
        usual.m_position = {0, -285};
        const auto found = OfferParams::Instance()->GetHOTMDefinition(month->m_offerId);
        const HeroOfTheMonthDefinition& definition = found ? *found : usual;
        dd.SetVariable("hero_id", month->m_heroId);
        dd.SetVariable("hero_color", HeroParams::Instance()->GetHeroDef(month->m_heroId)->m_element);
        dd.SetVariable("finish_time", month->m_finishTime);
        dd.SetVariable("title", definition.m_title.empty() ? "TEXT_IntroducingThe" : definition.m_title);
        dd.SetVariable("banner_title", definition.m_bannerTitle.empty() ? "TEXT_FeaturedThisMonth" : definition.m_bannerTitle);
        dd.SetVariable("position", definition.m_position);
        dd.SetVariable("banner_position", definition.m_bannerPosition);
        dd.SetVariable("has_theme", !definition.m_theme.empty());
        if (found) dd.SetVariable("theme", definition.m_theme);
        for (const auto [key, value] : month->m_screenData.Entries()) dd.SetVariable(key, value);
    }
    void OpenSummon()
    {
        SummonScreen::Instance()->InitEpicHero();
        ZT::SendFlowEvent("ON_SUMMON");
    }
    void OpenHeroCard()
    {
        if (const auto* month = Find()) HeroCardScreen::Open(FullyGrownHero(month->m_heroId));
    }
    static const bool g_described;
};
const bool HeroOfTheMonthWidget::g_described = engine::Describe<HeroOfTheMonthWidget>("HeroOfTheMonthWidget")
                                                   .On<&HeroOfTheMonthWidget::OpenSummon>("OpenSummon")
                                                   .On<&HeroOfTheMonthWidget::OpenHeroCard>("OpenHeroCard")
                                                   .Requires<ZT::Variables>();
