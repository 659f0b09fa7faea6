#pragma once
// An item of a list of rewards or contents: a resource, a thing, a hero, a car, or VIP. It gets an object of values with a "type", or an
// offer's item, and opens the card that explains it.
#include "engine/core/Component.h"
#include "gamedata/GameEnums.h"
#include "ui/lists/IGridPopulatorItem.h"
#include <memory>
#include <string>

class PopupDescriptionWidget;
struct CarDefinition;
struct HeroDefinition;
struct OfferItem;

namespace ZT {

class Variables;

class ResourceListItem : public engine::Component, public IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void OnShowInfo(engine::Ref<PopupDescriptionWidget> popup); // shown for what has no card

private:
    static constexpr int FULLY_GROWN = -1;   // of a level
    bool ParseType(const std::string& type); // true when nothing is left to tell
    void ShowOfferItem(const OfferItem& item);
    void ShowContents();
    void Show(bool isItem, int stars, const std::string& info, const char* generalType, eElement color = eElement::Empty);
    void ShowHeroOrCar() const;
    engine::Ref<Variables> m_dd;
    eResourceType m_type = eResourceType::NUM;
    std::shared_ptr<const HeroDefinition> m_hero;
    std::shared_ptr<const CarDefinition> m_car;
    int m_level = FULLY_GROWN, m_ascension = 0, m_special = 0;
    bool m_hasInfo = false;
    static const bool g_described;
};

}
