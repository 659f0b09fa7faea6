#pragma once
// All attacks of a clan war, the newest first.
#include "engine/core/Component.h"
#include "player/versus/WarData.h"
#include "ui/lists/IGridPopulatorItem.h"

class ClanWarHistoryWidget : public engine::Component {
public:
    void Refresh();

private:
    static const bool g_described;
};

// One of them. Who has left the war since has no name any more, and no card.
class ClanWarHistoryItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void OnOpenAttackerGamerCard() { OpenGamerCard(m_attacker); }
    void OnOpenDefenderGamerCard() { OpenGamerCard(m_defender); }

private:
    void ShowPlayer(const std::string& who, const WarData::WarPlayerPtr& player);
    static void OpenGamerCard(const WarData::WarPlayerPtr& player);
    WarData::WarPlayerPtr m_attacker, m_defender;
    static const bool g_described;
};
