#pragma once
// Who raided whom: all of it, or only the visits that the player hasn't seen yet. Those are seen once their list has come in.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "player/versus/PlayerRaidData.h"
#include "ui/lists/IGridPopulatorItem.h"

class RaidHistoryWidget : public engine::Component {
public:
    enum class eFilter { ALL, UNSEEN };
    void OnEnable() override;

private:
    void OnTransitionInFinished();
    eFilter m_filter = eFilter::ALL;
    static const bool g_described;
};
ENUM_NAMES(RaidHistoryWidget::eFilter, ALL, UNSEEN)

class RaidHistoryItem : public engine::Component, public ZT::IGridPopulatorItem { // of a PlayerRaidData::RaidHistory
public:
    void OnInitItem(const engine::Value& data) override;
    void OnRevengeClicked();

private:
    std::shared_ptr<const PlayerRaidData::RaidHistory> m_history;
    static const bool g_described;
};
