#pragma once
// A hero who has learned something from the clan's bonus: the bar fills up to what it is now.
#include "engine/core/Component.h"
#include "ui/lists/IGridPopulatorItem.h"
#include <memory>

namespace ZT {
class UIDataDictionary;
}
class RosterHero;

class HeroXpBuffWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override; // {"id", "xp", "xp_delta"}
    void UpdateUI(int xp);
    void StartXpTween(float duration) { StartTask(FeedXp(duration)); }

    void Awake() override;

private:
    engine::Task FeedXp(float duration);
    engine::Ref<ZT::UIDataDictionary> m_dd;
    std::shared_ptr<RosterHero> m_hero;
    int m_startXp = 0, m_endXp = 0;
    static const bool g_described;
};
