#include "screens/crew/summons/SummonSelectScreen.h"
#include "battle/board/Cell.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/RectTransform.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/SummonParams.h"
#include "gamedata/shop/OfferParams.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "screens/crew/heroes/FullyGrown.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/summons/SummonScreen.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIBasePopulator.h"

using engine::EnumText, engine::Value;

static constexpr std::string_view DAILY = "summon_daily", ELEMENTAL = "summon_elemental", EPIC_CAR = "summon_epic_car";

void SummonSelectScreen::OnTransitionInStarted()
{
    const PlayerOffers& offers = *PlayerData::GetOffers();
    const auto* heroOfTheMonth = offers.GetHeroOfTheMonth();
    const bool hasHotm = heroOfTheMonth && heroOfTheMonth->IsActive();
    const auto* event = offers.GetActiveSummonEvent();
    m_summonEvent = event ? std::optional(*event) : std::nullopt;
    m_summonEventDef = event ? OfferParams::Instance()->GetSummonEventDefinition(event->m_defId) : nullptr;
    if (!m_summonEventDef) m_summonEvent.reset(); // one that this version doesn't know

    const float margin = hasHotm || m_summonEvent ? m_viewportMarginHotm : m_viewportMarginNoHotm;
    const engine::RectPlace& viewport = m_viewportRect->Place();
    m_viewportRect->SetOffsets(viewport.OffsetMin(), {viewport.OffsetMax().x, -margin});

    const Value summons = Value::NewList();
    Elements elements(Cell::ALL_COLOURS.begin(), Cell::ALL_COLOURS.end());
    if (m_summonEvent)
        AddEvent(summons, elements);
    else
        AddElemental(summons, elements);
    m_dd->SetVariable("header_state", m_summonEvent ? "event" : hasHotm ? "hotm" : "none");
    AddSummon(summons, {.m_summonId = "summon_epic_hero", .m_type = "NONE"}, elements);
    AddSummon(summons, {.m_summonId = std::string(EPIC_CAR), .m_type = "NONE"}, elements);
    float wait = 0;
    const int free = PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::daily_summon, wait);
    AddSummon(summons,
              {.m_summonId = std::string(DAILY), .m_type = free > 0 ? "NONE" : "DAILY", .m_freeSummons = free, .m_dailyWaitTime = wait},
              elements);
    m_summonPopulator->Populate(summons);
}

void SummonSelectScreen::AddEvent(const Value& summons, Elements& elements)
{
    const SummonEventDefinition& event = *m_summonEventDef;
    AddSummon(summons, {.m_summonId = event.m_summonId, .m_type = "LIMITED", .m_summonTimeAvailable = m_summonEvent->m_finishTime},
              elements);
    m_leftBannerHero = event.m_leftBannerHero;
    m_rightBannerHero = event.m_rightBannerHero;
    m_dd->SetVariable("header_title", NeedRow(SummonParams::Instance()->GetSummonDef(event.m_summonId), event.m_summonId).m_name);
    m_dd->SetVariable("header_bg_image", event.m_bannerBgImage);
    m_dd->SetVariable("header_hero_left", event.m_leftBannerHero);
    m_dd->SetVariable("header_hero_right", event.m_rightBannerHero);
    m_dd->SetVariable("header_hero_left_pos", event.m_leftBannerHeroPos);
    m_dd->SetVariable("header_hero_right_pos", event.m_rightBannerHeroPos);
    m_dd->SetVariable("header_time", m_summonEvent->m_finishTime);
}

void SummonSelectScreen::AddElemental(const Value& summons, Elements& elements)
{
    float timeRemaining = 0;
    const eElement element = SummonParams::Instance()->GetElementalSummon(PlayerData::Instance()->GetTimeSinceInstall(), timeRemaining);
    Elements own = {element};
    AddSummon(summons,
              {.m_summonId = std::string(ELEMENTAL),
               .m_type = "LIMITED",
               .m_summonTimeAvailable = ServerTime::GetCurrentTimeInSeconds() + double(timeRemaining)},
              own);
    std::erase(elements, element);
}

void SummonSelectScreen::AddSummon(const Value& summons, const Offer& offer, Elements& elements) const
{
    const std::string& id = offer.m_summonId;
    const auto summon = SummonParams::Instance()->GetSummonDef(id);
    if (!summon) return;
    std::string name, description;
    SummonParams::Instance()->GetSummonText(*summon, name, description);
    const bool paysWithTokens = !summon->m_altCost.m_items.empty() && PlayerData::GetResources()->CanAfford(summon->m_altCost);
    const bool isSpecial = offer.m_summonTimeAvailable > 0 && id != DAILY && id != ELEMENTAL;
    const Value entry = Value::NewObject({{"id", id},
                                          {"special_summon_type", isSpecial ? id : ""},
                                          {"name", name},
                                          {"description", description},
                                          {"has_free_summon", offer.m_freeSummons > 0 || paysWithTokens},
                                          {"pays_with_tokens", offer.m_freeSummons <= 0 && paysWithTokens},
                                          {"free_summon_in", ServerTime::GetCurrentTimeInSeconds() + offer.m_dailyWaitTime},
                                          {"summon_type", offer.m_type},
                                          {"scroll_focus", ScrollFocus == id},
                                          {"summon_time_available", offer.m_summonTimeAvailable}});
    ChooseShowcase(entry, id, elements);
    summons.Add(entry);
}

// Somebody special if there is one, and of a colour that nobody above has.
void SummonSelectScreen::ChooseShowcase(const Value& entry, const std::string& summonId, Elements& elements)
{
    const auto hasColour = [&elements](const auto& definition) { return std::ranges::count(elements, definition->m_element) > 0; };
    const auto take = [&](eElement element) {
        entry.Set("color", EnumText(element));
        std::erase(elements, element);
    };
    Rows<HeroDefinition> heroes;
    std::ranges::copy_if(HeroParams::Instance()->m_heroes, std::back_inserter(heroes), [&](const auto& hero) {
        return hasColour(hero) && !hero->IsTrainer() && !(summonId == DAILY && hero->m_rarity == eRarity::Rare);
    });
    heroes = SummonParams::Instance()->GetAvailableHeroes(summonId, heroes);
    const auto isStandard = [](const auto& hero) { return hero->m_summonTypes == "std"; };
    if (!std::ranges::all_of(heroes, isStandard)) std::erase_if(heroes, isStandard);
    entry.Set("show_hero", !heroes.empty());
    const auto summon = SummonParams::Instance()->GetSummonDef(summonId);
    entry.Set("brings_cars", !heroes.empty() && summon && !summon->m_carScores.empty()); // shown beside the hero
    if (const auto hero = ZT::ListExtensions::PopRandomElement(heroes)) {
        entry.Set("image", hero->m_id);
        const auto car = CarParams::Instance()->GetIdealCarMatch(*hero);
        entry.Set("car_image", car ? car->m_vehicleTemplate : "");
        return take(hero->m_element);
    }
    Rows<CarDefinition> cars;
    std::ranges::copy_if(CarParams::Instance()->m_cars, std::back_inserter(cars), hasColour);
    cars = SummonParams::Instance()->GetAvailableCars(std::string(EPIC_CAR), cars);
    entry.Set("image", Value());
    const auto car = ZT::ListExtensions::PopRandomElement(cars);
    entry.Set("car_image", car ? car->m_vehicleTemplate : "");
    if (car) take(car->m_element);
}

// What is pressed

bool SummonSelectScreen::ShowIfSummonEventExpired() const { return m_summonEvent && SummonScreen::ShowIfExpired(*m_summonEvent); }

void SummonSelectScreen::OnSummonSelect(engine::Ref<ZT::Variables> item)
{
    const std::string id = item->GetString("id");
    const bool isOfEvent = m_summonEvent && m_summonEventDef->m_summonId == id;
    if (isOfEvent && ShowIfSummonEventExpired()) return;
    SummonScreen::Open(id, item->GetString("name"), item->GetString("description"), isOfEvent ? &*m_summonEvent : nullptr);
}

void SummonSelectScreen::OnSummonEventBannerClicked()
{
    if (!m_summonEvent || ShowIfSummonEventExpired()) return;
    SummonScreen::Open(*m_summonEvent);
}

void SummonSelectScreen::ShowHeroCard(const std::string& defId)
{
    if (const auto hero = FullyGrownHero(defId)) HeroCardScreen::Open(hero);
}

void SummonSelectScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK"); }

const bool SummonSelectScreen::g_described = engine::Describe<SummonSelectScreen>("SummonSelectScreen")
                                                 .Set<&SummonSelectScreen::m_summonPopulator>("list")
                                                 .Set<&SummonSelectScreen::m_viewportRect>("viewport")
                                                 .Set<&SummonSelectScreen::m_viewportMarginHotm>("margin_with_header")
                                                 .Set<&SummonSelectScreen::m_viewportMarginNoHotm>("margin")
                                                 .On<&SummonSelectScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                 .On<&SummonSelectScreen::OnSummonSelect>("OnSummonSelect")
                                                 .On<&SummonSelectScreen::OnSummonEventBannerClicked>("OnSummonEventBannerClicked")
                                                 .On<&SummonSelectScreen::OnLeftBannerHeroClicked>("OnLeftBannerHeroClicked")
                                                 .On<&SummonSelectScreen::OnRightBannerHeroClicked>("OnRightBannerHeroClicked")
                                                 .On<&SummonSelectScreen::OnExitScreen>("OnExitScreen")
                                                 .On<&SummonSelectScreen::OnExitScreen>("OnBackButton")
                                                 .Requires<ZT::Variables>();
