#pragma once
// A training camp or a forge at work: what it makes, could make and could learn. Whoever opens it says in which plot it stands.
//
// Taps that add units or take them back are gathered, and sent as one request a moment after the last one. Until then the bars above show
// what will be left.
#include "gamedata/base/ResearchCraftingBuildingDefinition.h"
#include "player/base/ResearchCraftingBuildingData.h"
#include "ui/lists/UIMultiGridTypePopulator.h"
#include "ui/screens/SingletonFEScreen.h"
#include <limits>

class ResourceBarWidget;
class TrainingCampItem;
namespace engine {
class ScrollView;
}

class TrainingCampScreen : public ZT::SingletonFEScreen<TrainingCampScreen> {
public:
    using Level = std::shared_ptr<const ResearchableProductionLevel>;
    static constexpr int NO_LIMIT = std::numeric_limits<int>::max();

    static constexpr const char* OPENED_BY = "ON_ENTER_TRAINING";
    static void InitScreen(int plotIndex) { Instance()->m_plotIndex = plotIndex; }
    void Send(); // the taps so far
    void Refresh();
    bool IsFreeToSkip = false;                        // set by a lesson: the queue can be skipped for nothing
    int MaxTrainCap() const { return m_maxTrainCap; } // the most that may be in the queue

    // As if all taps had been sent
    std::shared_ptr<ResearchCraftingBuildingData>
    CampData() const; // one that is being built when nothing of that kind stands there any more
    int GetNumberTraining() const;
    int GetTrainingLevel() const;
    int GetNumTrainingAffordable(const ResourceCollection& cost) const;
    double GetTrainingFinishTime() const;
    int GetQueuedTrainingCost(eResourceType type) const { return m_trainingCost.GetResourceCost(type); }

    void OnTrainClicked(engine::Ref<TrainingCampItem> item);
    void OnDecreaseTrainingClicked(engine::Ref<TrainingCampItem> item);
    void OnResearchClicked(engine::Ref<TrainingCampItem> item);
    void OnCollectClicked();

    void Awake() override;
    void OnApplicationPause(bool paused) override;

private:
    void OnTransitionInStarted();
    void OnTransitionOutStarted();
    void OnUpdateCurrent();
    void ScrollToMainItem();
    void IncrementTraining(const Level& level);
    void DecrementTraining(const Level& level, bool refund);
    void NoteTap(const Level& level, int change);
    bool CanStoreResources(const ResourceCollection& resources) const;
    void StartResearch(const Level& level);
    void ShowWhatWillBeLeft();

    engine::Ref<ZT::UIMultiGridTypePopulator> m_itemPopulator;
    engine::Ref<engine::ScrollView> m_scroll;
    std::vector<engine::Ref<ResourceBarWidget>> m_bars;
    int m_maxTrainCap = NO_LIMIT;
    int m_numReady = 0; // as it shows
    int m_plotIndex = 0;
    Level m_trainLevel; // of the last tap
    ResourceCollection m_trainingCost;
    int m_numTraining = 0; // below 0 when more were taken back than added
    double m_sendTime = 0, m_trainingStartTime = 0;
    static const bool g_described;
};
