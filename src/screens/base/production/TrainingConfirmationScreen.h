#pragma once
// Asks before the first unit of a queue is made, or before something is learnt: what it takes, and whether the player has it. Whoever
// opens it says which.
#include "engine/core/Event.h"
#include "gamedata/base/ResearchCraftingBuildingDefinition.h"
#include "ui/screens/SingletonFEScreen.h"
#include <memory>

class TrainingConfirmationScreen : public ZT::SingletonFEScreen<TrainingConfirmationScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_CONFIRM_TRAINING";
    using OnConfirmCallback = engine::Action<>; // the player can pay and wants to

    static void InitScreen(std::shared_ptr<const ResearchableProductionLevel> trainingLevel, OnConfirmCallback callback);
    void OnBuyClicked();

private:
    void OnTransitionInStarted();
    void OnCanAfford(bool canAfford);
    std::shared_ptr<const ResearchableProductionLevel> m_level;
    OnConfirmCallback m_callback;
    ResourceCollection m_cost;
    static const bool g_described;
};
