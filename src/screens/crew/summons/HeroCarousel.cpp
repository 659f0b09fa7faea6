#include "screens/crew/summons/HeroCarousel.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/pointer/PointerEventData.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/maths/MathUtils.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/SummonParams.h"
#include "player/WhoPlays.h"
#include "screens/crew/heroes/FullyGrown.h"
#include "ui/screens/FEScreenManager.h"
#include <cmath>

using engine::EnumText;

static constexpr int LEFT = 0, CENTRE = 1, RIGHT = 2, SLOTS = 3;
static constexpr float SLOWEST_FLING = 200; // units a second

static float FrameTime() { return engine::World::Current().DeltaTime(); }

void HeroCarousel::Awake()
{
    m_carousel = Owner().GetAllBelow<ZT::Variables>(true);
    ZT::ListExtensions::SortAscending(m_carousel, &HeroCarousel::PlaceOf);
    m_xOffset = PlaceOf(m_carousel.at(CENTRE)) - PlaceOf(m_carousel.at(LEFT));
    m_outerScale = m_carousel.at(LEFT)->GetTransform().LocalScale().x;
}

void HeroCarousel::OnEnable()
{
    m_idleTimeRemaining = TIME_BETWEEN_AUTO_SCROLLS;
    m_autoScrollAmount = 0;
}

// What it shows

void HeroCarousel::Init(const std::string& summonId)
{
    const SummonParams& summons = *SummonParams::Instance();
    const auto summon = summons.GetSummonDef(summonId);
    std::vector<Item> first, special, standard;
    const auto available = summons.GetAvailableHeroes(summonId, HeroParams::Instance()->m_heroes);
    for (const auto& hero : available) {
        if (!SummonParams::AnswersYet(*hero, available, PlayerData::GetNextCampaignLevel())) continue;
        const bool isFirst = std::ranges::count(summon->m_carouselPriority, hero->m_id) > 0;
        (isFirst ? first : hero->m_summonTypes == "std" ? standard : special).push_back({.m_hero = hero, .m_car = {}});
    }
    for (const auto& car : summons.GetAvailableCars(summonId, CarParams::Instance()->m_cars))
        standard.push_back({.m_hero = {}, .m_car = car});
    m_items.clear();
    for (std::vector<Item>* group : {&first, &special, &standard}) {
        ZT::ListExtensions::Reshuffle(*group);
        m_items.insert(m_items.end(), group->begin(), group->end());
    }
    m_carouselIndex = 0;
    for (int slot = 0; slot < SLOTS; ++slot) ShowSlot(slot);
    ShowCentre();
}

const HeroCarousel::Item* HeroCarousel::ItemAt(int index) const
{
    const int count = int(m_items.size());
    return count ? &m_items[size_t((index % count + count) % count)] : nullptr;
}

void HeroCarousel::ShowSlot(int slot)
{
    ZT::Variables& dd = *m_carousel.at(size_t(slot));
    const Item* item = ItemAt(m_carouselIndex + slot - CENTRE);
    dd.Owner().SetActive(item);
    if (!item) return;
    dd.SetVariable("is_hero", bool(item->m_hero));
    dd.SetVariable("stars", int(item->m_hero ? item->m_hero->m_rarity : item->m_car->m_rarity) + 1);
    dd.SetVariable("color", item->m_hero ? item->m_hero->m_element : item->m_car->m_element);
    if (item->m_hero)
        dd.SetVariable("hero_id", item->m_hero->m_id);
    else
        dd.SetVariable("car_id", item->m_car->m_vehicleTemplate);
}

void HeroCarousel::ShowCentre()
{
    const Item* item = ItemAt(m_carouselIndex);
    if (!item) return;
    ZT::Variables& dd = *m_heroDictionary;
    const auto show = [&dd](const auto& definition, const std::string& id) {
        int attack = 0, defence = 0, health = 0;
        definition.GetMaxStats(attack, defence, health);
        dd.SetVariable("id", id);
        dd.SetVariable("color", definition.m_element);
        dd.SetVariable("name", definition.GetName());
        dd.SetVariable("stars", int(definition.m_rarity) + 1);
        dd.SetVariable("max_attack", attack);
        dd.SetVariable("max_defence", defence);
        dd.SetVariable("max_health", health);
    };
    dd.SetVariable("is_hero", bool(item->m_hero));
    dd.SetVariable("is_trainer", item->m_hero && item->m_hero->IsTrainer());
    if (item->m_hero) return show(*item->m_hero, item->m_hero->m_id);
    show(*item->m_car, item->m_car->m_vehicleTemplate);
    dd.SetVariable("power", item->m_car->m_powerMax);
    dd.SetVariable("manufacturer", item->m_car->m_manufacturer);
    dd.SetVariable("car_class", item->m_car->m_category);
}

void HeroCarousel::GetCentreItem(RosterData::HeroPtr& hero, RosterData::CarPtr& car) const
{
    const Item* item = ItemAt(m_carouselIndex);
    hero = item && item->m_hero ? FullyGrownHero(item->m_hero->m_id) : nullptr;
    car = item && item->m_car ? FullyGrownCar(item->m_car->m_id) : nullptr;
}

// How it moves

float HeroCarousel::PlaceOf(const Dictionary& slot) { return slot->GetTransform().LocalPosition().x; }

void HeroCarousel::MoveSlot(const Dictionary& slot, float delta)
{
    engine::Transform& transform = slot->GetTransform();
    const engine::Vector3 place = transform.LocalPosition();
    transform.SetLocalPosition({place.x + delta, place.y, place.z});
}

// The place that has left on one side comes in again on the other.
void HeroCarousel::Turn(int direction)
{
    const int leaving = direction > 0 ? LEFT : RIGHT, coming = direction > 0 ? RIGHT : LEFT;
    MoveSlot(m_carousel[size_t(leaving)], float(direction * SLOTS) * m_xOffset);
    if (direction > 0)
        std::ranges::rotate(m_carousel, m_carousel.begin() + 1);
    else
        std::ranges::rotate(m_carousel, m_carousel.end() - 1);
    m_carousel[CENTRE]->Owner().SetSiblingIndex(RIGHT); // in front of its neighbours
    const int count = std::max(1, int(m_items.size()));
    m_carouselIndex = (m_carouselIndex + direction + count) % count;
    ShowSlot(coming);
    ShowCentre();
}

void HeroCarousel::Scroll(float delta)
{
    for (const Dictionary& slot : m_carousel) MoveSlot(slot, delta);
    if (PlaceOf(m_carousel[LEFT]) < -1.5f * m_xOffset)
        Turn(1);
    else if (PlaceOf(m_carousel[RIGHT]) > 1.5f * m_xOffset)
        Turn(-1);
    for (const Dictionary& slot : m_carousel) {
        const float scale = 1 - (1 - m_outerScale) * std::abs(PlaceOf(slot) / m_xOffset);
        slot->GetTransform().SetLocalScale({scale, scale, scale});
    }
}

void HeroCarousel::OnBeginDrag(engine::PointerEventData&) { m_isDragging = true; }

void HeroCarousel::OnDrag(engine::PointerEventData& data)
{
    const float delta = data.m_delta.x / GetAbove<engine::Canvas>()->ScaleFactor();
    m_speed = FrameTime() > 0 ? delta / FrameTime() : 0;
    Scroll(delta);
}

void HeroCarousel::OnEndDrag(engine::PointerEventData&)
{
    m_isDragging = false;
    m_initialSpeed = m_speed;
}

void HeroCarousel::Update()
{
    if (m_isDragging) {
        m_idleTimeRemaining = TIME_BETWEEN_AUTO_SCROLLS;
        m_autoScrollAmount = 0;
        return;
    }
    const float centre = PlaceOf(m_carousel[CENTRE]);
    m_speed = ZT::MathUtils::MoveTowards(m_speed, 0, std::abs(m_initialSpeed) * FrameTime());
    if (std::abs(m_speed) > SLOWEST_FLING) return Scroll(m_speed * FrameTime());
    if (!ZT::FEScreenManager::Instance()->IsScreenOnDirtyStack("HeroCardScreen")) m_idleTimeRemaining -= FrameTime();
    if (m_idleTimeRemaining <= 0) {
        m_idleTimeRemaining = TIME_BETWEEN_AUTO_SCROLLS;
        m_autoScrollAmount = -m_xOffset;
    }
    if (m_autoScrollAmount == 0) {
        constexpr float LEFT_AFTER_A_FRAME = 0.9f, FRAMES_A_SECOND = 60;
        return Scroll(centre * (std::pow(LEFT_AFTER_A_FRAME, FrameTime() * FRAMES_A_SECOND) - 1));
    }
    const float before = m_autoScrollAmount;
    m_autoScrollAmount = ZT::MathUtils::MoveTowards(before, 0, m_xOffset * FrameTime() / AUTO_SCROLL_TIME);
    Scroll(before - m_autoScrollAmount);
}

const bool HeroCarousel::g_described = engine::Describe<HeroCarousel>("HeroCarousel").Set<&HeroCarousel::m_heroDictionary>("details");
