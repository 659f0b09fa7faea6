#pragma once
// A building that makes heroes or items, one after the other, each kind once it has been researched: training camp and forge.
#include "gamedata/base/ResearchCraftingBuildingDefinition.h"
#include "player/base/BuildingData.h"

class ResearchCraftingBuildingData : public BuildingData {
public:
    using BuildingData::BuildingData;
    virtual eResearchType ResearchType() const = 0;

    const ResearchCraftingBuildingDefinition& GetCampDefinition() const;
    std::shared_ptr<const ResearchableProductionLevel> GetLevelDefinition(int level) const; // none when the table has no such
    std::shared_ptr<const ResearchableProductionLevel> GetLevelDefinition() const { return GetLevelDefinition(Level()); }

    // The queue: all units in it are of one kind.
    int TrainLevel() const { return m_trainLevel; } // their kind, -1 when it is empty
    int NumTrainingSinceStart() const { return m_numTraining; }
    int NumTraining() const { return m_numTraining - GetNumberReadyToCollect(); }
    double TrainingStartTime() const { return m_trainStartTime; } // of the first one in it, -1 when it is empty
    int GetNumberReadyToCollect() const;
    bool IsReadyToCollect() const;
    bool IsTraining() const { return NumTraining() > 0; }
    double GetTrainingFinishTime() const; // of the last one, 0 when it is empty
    double GetNextCollectTime() const;
    void _StartTraining(int level, int number, double startTime);
    void _DecreaseTraining(int level, int number);
    void _CollectTraining();

    // Research
    bool IsResearching() const { return m_researchLevel > 0; }
    bool IsResearching(int level) const { return IsResearching() && m_researchLevel == level; }
    int ResearchLevel() const { return m_researchLevel; }
    double ResearchFinishTime() const { return m_researchTime; }
    void _StartResearch(int level, double finishTime) { m_researchLevel = level, m_researchTime = finishTime; }
    void _CompleteResearch();

    void Serialise(ZT::DictSerialiser& serialiser) override;
    void _FinishUpgrade(double upgradeTS) override;
    bool CanUpgrade() const override { return !m_numTraining && !IsResearching(); }

private:
    int TimeForOne() const; // seconds; 0 when the queue is empty
    int CountMade() const;  // since the start of the queue, also more than are in it
    void ForgetUnknownWork();
    void EmptyQueue() { m_trainStartTime = m_trainLevel = -1, m_numTraining = 0; }
    double m_researchTime = 0;
    int m_researchLevel = -1;
    int m_trainLevel = -1, m_numTraining = 0;
    double m_trainStartTime = -1;
};

class TrainingCampData : public ResearchCraftingBuildingData {
public:
    using ResearchCraftingBuildingData::ResearchCraftingBuildingData;
    eResearchType ResearchType() const override { return eResearchType::Training; }
};

class ForgeData : public ResearchCraftingBuildingData {
public:
    using ResearchCraftingBuildingData::ResearchCraftingBuildingData;
    eResearchType ResearchType() const override { return eResearchType::Crafting; }
};
