#pragma once
// Shows an achievement through the dictionary on its object, in a list or on its own, and collects it once it is reached.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "ui/lists/IGridPopulatorItem.h"
#include <memory>

class Achievement;

class AchievementItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    engine::Event<> m_collectedEvents;

    void OnInitItem(const engine::Value& achievement) override; // anything else: none
    void Refresh();
    void Collect(); // does nothing unless it is reached

private:
    void Take();
    std::shared_ptr<Achievement> m_achievement;
    static const bool g_described;
};
