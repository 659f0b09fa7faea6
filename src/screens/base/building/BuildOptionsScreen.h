#pragma once
// What could stand on an empty plot. Whoever opens it says which plot.
#include "engine/ui/canvas/RectTransform.h"
#include "gamedata/GameEnums.h"
#include "gamedata/ResourceCollection.h"
#include "ui/lists/IGridPopulatorItem.h"
#include "ui/screens/SingletonFEScreen.h"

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

class BuildOptionsScreen : public ZT::SingletonFEScreen<BuildOptionsScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_ENTER_BUILD";
    static void InitScreen(int plotIndex) { Instance()->m_plotIndex = plotIndex; }
    // Chosen by a lesson, until the screen closes: what is built for nothing, and what is pointed at. NUM for none.
    static eBuildingType FreeBuildingType() { return Instance()->m_free; }
    static void SetFreeBuildingType(eBuildingType type) { Instance()->m_free = type; }
    static eBuildingType TutorialBuildingType() { return Instance()->m_tutorial; }
    static void SetTutorialBuildingType(eBuildingType type) { Instance()->m_tutorial = type; }

    void OnBuyClicked(engine::Ref<BuildOptionsItem> item);
    void GoToHq();

private:
    void OnTransitionInStarted();
    void OnTransitionOutStarted() { m_free = m_tutorial = eBuildingType::NUM; }
    engine::Ref<engine::RectTransform> m_sheet; // with the list
    int m_plotIndex = 0;
    eBuildingType m_free = eBuildingType::NUM, m_tutorial = eBuildingType::NUM;
    static const bool g_described;
};
