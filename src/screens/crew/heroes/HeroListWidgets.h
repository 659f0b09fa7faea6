#pragma once
// Heroes, cars and equipment in lists of any owner: the player's, a rival's, a clan mate's. A press shows their card, and its way back leads
// to the stack of the list's own screen.
#include "engine/core/Component.h"
#include "player/roster/RosterData.h"
#include "ui/lists/IGridPopulatorItem.h"

struct HeroDefinition;
namespace ZT {
class Variables;
}

// Takes a hero's record, one as the server writes it, or just a definition.
class HeroCardWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void Init(RosterData::HeroPtr heroData, std::shared_ptr<const HeroDefinition> heroDef);
    int GetPower() const { return m_heroData ? m_heroData->GetPower() : 0; }
    void ShowHeroCard();

private:
    void ShowRecord(const engine::Value& tile);
    RosterData::HeroPtr m_heroData;
    RosterData::CarPtr m_carData; // that the hero drives
    static const bool g_described;
};

// Takes a car's record, or one as the server writes it.
class CarCardWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void Init(RosterData::CarPtr car);
    void ShowHeroCard();

private:
    RosterData::HeroPtr m_heroData; // who drives it
    RosterData::CarPtr m_carData;
    static const bool g_described;
};

// Takes an object with the uid of a piece of the player as its "id".
class HeroEquipmentWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;

private:
    static const bool g_described;
};

// What a hero has learned in a battle from the clan's buff. Its experience runs in when StartXpTween is called.
class HeroXpBuffWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void UpdateUI(int xp);
    void StartXpTween(float duration);

private:
    engine::Task FeedXp(float duration);
    RosterData::HeroPtr m_hero;
    int m_startXp = 0, m_endXp = 0, m_totalXpForAscension = 0;
    static const bool g_described;
};
