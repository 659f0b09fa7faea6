#include "screens/shop/OffersScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/shop/OfferParams.h"
#include "report/Analytics.h"
#include "screens/crew/heroes/FullyGrown.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"

using engine::Value;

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

Value OffersScreen::ItemsOf(const Definition& definition)
{
    const Value items = Value::NewList();
    for (const OfferItem& item : definition->m_items) items.Add(std::shared_ptr<const OfferItem>(definition, &item));
    return items;
}

void OffersScreen::OnTransitionInStarted()
{
    const auto& [offer, definition, source] = *g_shown;
    if (!offer || !definition) return;
    m_dd = Get<ZT::Variables>();
    m_dd->SetVariable("finish_time", offer->m_finishTime);
    m_dd->SetVariable("stock", offer->m_stock);
    m_dd->SetVariable("items", ItemsOf(definition));
    for (const auto& [key, text] : definition->m_screenData.m_dictionary) m_dd->SetVariable(key, text);
    Analytics::Log("offer_show", Value::NewObject({{"offer_id", offer->m_defId}, {"source", source}}));
    FindPreviews(*definition);
    m_dd->SetVariable("is_ride", m_hero && m_car);
    if (m_hero) ShowHero();
    if (m_car) ShowCar();
    if (m_hero && m_car) ShowBoth();
}

static RosterData::CarPtr MakeCar(const OfferItem& item)
{
    if (!CarParams::Instance()->GetCarDef(item.m_type)) return {};
    const auto car = std::make_shared<RosterCar>(item.m_type);
    if (item.m_level >= 0) car->m_level = item.m_level;
    return car;
}

void OffersScreen::FindPreviews(const OfferDefinition& definition)
{
    m_hero = {};
    m_car = {};
    for (const OfferItem& item : definition.m_items) {
        if (!m_hero) m_hero = HeroAtLevel(item.m_type, item.m_level, item.m_ascension, item.m_specialSkillLevel);
        if (!m_car) m_car = MakeCar(item);
    }
}

void OffersScreen::ShowHero()
{
    m_dd->SetVariable("id", m_hero->m_defId);
    m_dd->SetVariable("color", engine::EnumText(m_hero->GetElement()));
    m_dd->SetVariable("hero_name", m_hero->GetName());
    m_dd->SetVariable("hero_attack", m_hero->GetAttackStat());
    m_dd->SetVariable("hero_defense", m_hero->GetDefenceStat());
    m_dd->SetVariable("hero_health", m_hero->GetHealthStat());
    m_dd->SetVariable("hero_power", m_hero->GetPower());
    m_dd->SetVariable("hero_level", m_hero->GetLevel() + 1);
    m_dd->SetVariable("hero_stars", int(m_hero->GetRarity()) + 1);
}

void OffersScreen::ShowCar()
{
    const CarDefinition& definition = NeedRow(m_car->GetDefinition(), m_car->m_defId);
    m_dd->SetVariable("car_id", definition.m_vehicleTemplate);
    m_dd->SetVariable("car_name", m_car->GetName());
    m_dd->SetVariable("car_manufacturer", definition.m_manufacturer);
    m_dd->SetVariable("car_attack", m_car->GetBuffedAttackStat(0, false));
    m_dd->SetVariable("car_defense", m_car->GetBuffedDefenceStat(0, false));
    m_dd->SetVariable("car_health", m_car->GetBuffedHealthStat(0, false));
    m_dd->SetVariable("car_level", m_car->m_level + 1);
    m_dd->SetVariable("car_stars", int(m_car->GetRarity()) + 1);
    m_dd->SetVariable("car_power", m_car->GetPower());
}

void OffersScreen::ShowBoth()
{
    const Value extras = Value::NewList(), items = m_dd->GetVariable("items");
    for (const Value& item : items.Items())
        if (engine::ParseEnum<eResourceType>(item.AsRecord<const OfferItem>()->m_type)) extras.Add(item);
    m_dd->SetVariable("extras", extras);
    const bool isMatch = m_hero->GetDefinition()->m_prefCarCategory == m_car->GetDefinition()->m_category;
    m_dd->SetVariable("combined_attack", m_car->GetBuffedAttackStat(m_hero->GetAttackStat(), isMatch));
    m_dd->SetVariable("combined_defense", m_car->GetBuffedDefenceStat(m_hero->GetDefenceStat(), isMatch));
    m_dd->SetVariable("combined_health", m_car->GetBuffedHealthStat(m_hero->GetHealthStat(), isMatch));
    m_dd->SetVariable("combined_power", m_hero->GetPower() + m_car->GetPower());
}

void OffersScreen::ShowHeroCard()
{
    if (!m_hero && !m_car) return;
    HeroCardScreen::OpenOn("overlay", m_hero, m_car);
}

void OffersScreen::OnBought() { ZT::SendFlowEvent("ON_BACK", ZT::FlowStackOf(Owner())); }

const bool OffersScreen::g_described = engine::Describe<OffersScreen>("OffersScreen")
                                           .On<&OffersScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                           .On<&OffersScreen::OnBought>("OnBought")
                                           .On<&OffersScreen::ShowHeroCard>("ShowHeroCard")
                                           .Requires<ZT::Variables>();
