#pragma once
// A row of the training camp or the forge: one kind of hero or item, and what can be done about it now.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "gamedata/base/ResearchCraftingBuildingDefinition.h"
#include "ui/lists/IGridPopulatorItem.h"
#include <memory>

class ResearchCraftingBuildingData;
namespace ZT {
class Variables;
}

class TrainingCampItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    enum class eState {
        READY_TRAINING,
        READY_RESEARCH,
        IS_TRAINING,
        IS_RESEARCHING,
        LOCKED,
        BUSY_TRAINING, // the building makes or learns something else
        BUSY_RESEARCH, // likewise, and this isn't learnt yet
        FINISHED_TRAINING
    };
    std::shared_ptr<const ResearchableProductionLevel> LevelDefinition;
    int NumAvailable = 0; // that the player could still add
    bool CanAfford() const { return NumAvailable > 0; }
    bool IsMainItem() const
    {
        return m_state == eState::IS_TRAINING || m_state == eState::IS_RESEARCHING || m_state == eState::FINISHED_TRAINING;
    }

    void OnInitItem(const engine::Value& data) override;
    void Refresh();
    void OnSkip();
    void ConfirmSkipTraining(); // ends the waiting without another question
    void OnCollect();

    void Update() override;

private:
    eState FindState() const;
    void ShowTimer(const char* timeVariable, const char* costVariable, double finishTime, int timerType);
    std::shared_ptr<ResearchCraftingBuildingData> FindResearcher() const; // any building that learns this
    void SkipWaiting(int gems);
    eState m_state = eState::LOCKED;
    float m_refreshTimer = 0; // seconds until the price falls
    int m_gemsToSkip = 0;
    static const bool g_described;
};
ENUM_NAMES(TrainingCampItem::eState, READY_TRAINING, READY_RESEARCH, IS_TRAINING, IS_RESEARCHING, LOCKED, BUSY_TRAINING, BUSY_RESEARCH,
           FINISHED_TRAINING)
