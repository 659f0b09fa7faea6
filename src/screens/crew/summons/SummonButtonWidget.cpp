// Counts on the way to the summons how many are free now, and tells when the next one of the day will be.
#include "engine/core/Describe.h"
#include "engine/core/Task.h"
#include "gamedata/heroes/SummonParams.h"
#include "gamedata/shop/OfferParams.h"
#include "player/PlayerResources.h"
#include "player/shop/PlayerOffers.h"
#include "player/WhoPlays.h"
#include "screens/base/resources/ResourceBars.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"

class SummonButtonWidget : public ResourceView {
    void Refresh() override
    {
        const PlayerResources& resources = *PlayerData::GetResources();
        float wait = 0;
        const int daily = resources.GetFuel(PlayerResources::eFuelType::daily_summon, wait);
        std::string event;
        const int ofEvent = CountOfEvent(event);
        const int epic = resources.GetResource(eResourceType::epic_hero_tokens) + resources.GetResource(eResourceType::epic_car_tokens);
        const int all = daily + resources.GetResource(eResourceType::summon_tokens) + epic + ofEvent;
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("summon_event", event);
        dd.SetVariable("has_free_summon", all > 0);
        dd.SetVariable("num_free_summons", all);
        dd.SetVariable("has_free_epic_summon", epic + ofEvent > 0);
        const double freeAgain = ServerTime::GetCurrentTimeInSeconds() + double(wait);
        dd.SetVariable("free_wait_time", freeAgain);
        Stop(m_timer);
        if (wait > 0) StartTask(m_timer, UpdateFreeSummonTimer(freeAgain));
    }
    // Those that the player's tokens pay for.
    static int CountOfEvent(std::string& summonId)
    {
        const auto* event = PlayerData::GetOffers()->GetActiveSummonEvent();
        const auto definition = event ? OfferParams::Instance()->GetSummonEventDefinition(event->m_defId) : nullptr;
        if (!definition) return 0;
        summonId = definition->m_summonId;
        const auto summon = SummonParams::Instance()->GetSummonDef(summonId);
        if (!summon || summon->m_altCost.m_items.empty()) return 0;
        const ResourceCollection::Item& price = summon->m_altCost.m_items.front();
        return price.m_amount > 0 ? PlayerData::GetResources()->GetResource(price.m_resourceType) / price.m_amount : 0;
    }
    engine::Task UpdateFreeSummonTimer(double freeAgain)
    {
        co_await ServerTimeAfter(freeAgain);
        if (PlayerData::Instance()) Refresh();
    }
    engine::TaskHandle m_timer;
    static const bool g_described;
};
const bool SummonButtonWidget::g_described = engine::Describe<SummonButtonWidget>("SummonButtonWidget");
