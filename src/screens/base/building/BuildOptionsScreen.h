#pragma once
// What could stand on an empty plot. Say which plot, then send "ON_ENTER_BUILD".
#include "engine/core/Component.h"
#include "gamedata/GameEnums.h"
#include "gamedata/ResourceCollection.h"
#include "ui/lists/IGridPopulatorItem.h"

class BuildingDefinition;

class BuildOptionsItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    const BuildingDefinition* Definition = nullptr;
    ResourceCollection Cost;
    bool IsUnlocked = false;
    void OnInitItem(const engine::Value& data) override; // the type of building

private:
    static const bool g_described;
};

class BuildOptionsScreen : public engine::Component {
public:
    static void InitScreen(int plotIndex);
    // Chosen by a lesson, until the screen closes: what is built for nothing, and what is pointed at. NUM for none.
    static eBuildingType FreeBuildingType();
    static void SetFreeBuildingType(eBuildingType type);
    static eBuildingType TutorialBuildingType();
    static void SetTutorialBuildingType(eBuildingType type);

    void OnBuyClicked(engine::Ref<BuildOptionsItem> item);
    void GoToHq();

private:
    void OnTransitionInStarted();
    void OnTransitionOutStarted();
    static const bool g_described;
};
