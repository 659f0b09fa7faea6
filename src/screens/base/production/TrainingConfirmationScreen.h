#pragma once
// Asks before the first unit of a queue is made, or before something is learnt: what it takes, and whether the player has it. Say which, then
// send "ON_CONFIRM_TRAINING".
#include "engine/core/Event.h"
#include "gamedata/base/ResearchCraftingBuildingDefinition.h"
#include <memory>

class TrainingConfirmationScreen : public engine::Component {
public:
    using OnConfirmCallback = engine::Action<>; // the player can pay and wants to

    static void InitScreen(std::shared_ptr<const ResearchableProductionLevel> trainingLevel, OnConfirmCallback callback);
    void OnBuyClicked();

private:
    void OnTransitionInStarted();
    void OnCanAfford(bool canAfford);
    ResourceCollection m_cost;
    static const bool g_described;
};
