#pragma once
// The missions of a quest, one after the other. Which quest it is stands in MissionController::DistrictIndex.
#include "player/goals/PlayerEvents.h"
#include "ui/lists/IGridPopulatorItem.h"
#include "ui/lists/UIBasePopulator.h"
#include "ui/screens/SingletonFEScreen.h"

struct QuestMissionDefinition;

class QuestMissionButton : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void Init(const PlayerEvents::Quest& quest, int missionIndex, int listIndex);
    void OnSelect();
    void Hide();

private:
    void ShowAffordability();
    bool m_available = false;
    int m_questIndex = 0, m_missionIndex = 0;
    std::shared_ptr<const QuestMissionDefinition> m_mission;
    static const bool g_described;
};

class QuestMissionSelectScreen : public ZT::SingletonFEScreen<QuestMissionSelectScreen> {
public:
    void ShowContent(); // after the cut-scene

private:
    void OnTransitionInStarted();
    void OnTransitionInFinished();
    void ChooseCutscene(const PlayerEvents::Quest& quest, int missions);
    engine::Ref<ZT::UIBasePopulator> m_missionPopulator;
    std::string m_cutscene; // to be played first; empty for none
    static const bool g_described;
};
