#pragma once
// Shows what a summon can bring: an endless row of heroes and cars, three of which are seen. It can be dragged and flung, and else goes on by
// itself. Its three places are the data dictionaries below it; the one in the middle is told of in full to a dictionary elsewhere.
#include "engine/ui/pointer/Handlers.h"
#include "player/roster/RosterData.h"
#include "ui/dd/Variables.h"
#include <string>
#include <vector>

struct CarDefinition;
struct HeroDefinition;

class HeroCarousel : public engine::Component,
                     public engine::IBeginDragHandler,
                     public engine::IDragHandler,
                     public engine::IEndDragHandler {
public:
    struct Item { // one of the two
        std::shared_ptr<const HeroDefinition> m_hero;
        std::shared_ptr<const CarDefinition> m_car;
    };
    void Init(const std::string& summonId);
    void GetCentreItem(RosterData::HeroPtr& hero, RosterData::CarPtr& car) const; // fully grown; none when there is nothing to win

    void OnBeginDrag(engine::PointerEventData& data) override;
    void OnDrag(engine::PointerEventData& data) override;
    void OnEndDrag(engine::PointerEventData& data) override;
    void Awake() override;
    void OnEnable() override;
    void Update() override;

private:
    static constexpr float TIME_BETWEEN_AUTO_SCROLLS = 4, AUTO_SCROLL_TIME = 0.5f; // seconds
    using Dictionary = engine::Ref<ZT::Variables>;

    const Item* ItemAt(int index) const; // counts on from the end; none when there are none
    void ShowSlot(int slot);
    void ShowCentre();
    void Turn(int direction);
    void Scroll(float delta);
    static float PlaceOf(const Dictionary& slot);
    static void MoveSlot(const Dictionary& slot, float delta);

    Dictionary m_heroDictionary;
    std::vector<Dictionary> m_carousel; // from left to right
    int m_carouselIndex = 0;            // of the item in the middle
    std::vector<Item> m_items;
    float m_xOffset = 1, m_outerScale = 1; // between two places; of the outer ones
    bool m_isDragging = false;
    float m_speed = 0, m_initialSpeed = 0; // units a second; when it was let go
    float m_idleTimeRemaining = TIME_BETWEEN_AUTO_SCROLLS;
    float m_autoScrollAmount = 0; // that is still to go
    static const bool g_described;
};
