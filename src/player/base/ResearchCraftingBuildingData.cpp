#include "player/base/ResearchCraftingBuildingData.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "player/base/BaseData.h"
#include "player/SoundNumbers.h"
#include "rules/BaseWork.h"
#include "server/ServerTime.h"

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

const ResearchCraftingBuildingDefinition& ResearchCraftingBuildingData::GetCampDefinition() const
{
    return dynamic_cast<const ResearchCraftingBuildingDefinition&>(GetDefinition());
}

std::shared_ptr<const ResearchableProductionLevel> ResearchCraftingBuildingData::GetLevelDefinition(int level) const
{
    try {
        return level < 0 ? nullptr : GetCampDefinition().GetLevel(level);
    } catch (const std::out_of_range&) {
        return nullptr;
    }
}

int ResearchCraftingBuildingData::TimeForOne() const
{
    const auto level = m_numTraining > 0 ? GetLevelDefinition(m_trainLevel) : nullptr;
    return level ? level->m_trainingTime : 0;
}

int ResearchCraftingBuildingData::CountMade() const
{
    if (m_numTraining <= 0) return 0;
    const int time = TimeForOne();
    if (time <= 0) return m_numTraining;
    return BaseWork::GetMade(time, Now() - m_trainStartTime);
}

int ResearchCraftingBuildingData::GetNumberReadyToCollect() const { return std::min(CountMade(), m_numTraining); }
bool ResearchCraftingBuildingData::IsReadyToCollect() const { return m_numTraining > 0 && Now() >= m_trainStartTime + TimeForOne(); }

double ResearchCraftingBuildingData::GetTrainingFinishTime() const
{
    return m_numTraining > 0 ? m_trainStartTime + double(TimeForOne()) * m_numTraining : 0;
}

double ResearchCraftingBuildingData::GetNextCollectTime() const
{
    ZT::Assert::Test(IsTraining(), "Camp not training");
    return m_trainStartTime + TimeForOne();
}

void ResearchCraftingBuildingData::_StartTraining(int level, int number, double startTime)
{
    if (m_numTraining == 0) m_trainStartTime = startTime, m_trainLevel = level;
    ZT::Assert::Test(level == m_trainLevel, "Training levels don't match");
    m_numTraining += number;
}

void ResearchCraftingBuildingData::_DecreaseTraining(int level, int number)
{
    ZT::Assert::Test(level == m_trainLevel, "Training levels don't match");
    m_numTraining -= number;
    if (m_numTraining <= 0) EmptyQueue();
}

void ResearchCraftingBuildingData::_CollectTraining()
{
    const int made = CountMade();
    m_trainStartTime += double(made) * TimeForOne();
    m_numTraining -= made;
    if (m_numTraining <= 0) EmptyQueue();
}

void ResearchCraftingBuildingData::_CompleteResearch()
{
    PlayerData::GetBase()->_CompleteResearch(m_researchLevel, ResearchType());
    m_researchLevel = -1, m_researchTime = 0;
}

void ResearchCraftingBuildingData::_FinishUpgrade(double upgradeTS)
{
    BuildingData::_FinishUpgrade(upgradeTS);
    EmptyQueue();
}

void ResearchCraftingBuildingData::ForgetUnknownWork()
{
    const auto isUnknown = [this](const char* work, int level) {
        if (GetLevelDefinition(level)) return false;
        Debug::LogError(fmt::format("The tables don't know level {} that a building {}", level, work));
        return true;
    };
    if (IsResearching() && isUnknown("researches", m_researchLevel)) m_researchLevel = -1, m_researchTime = 0;
    if (m_numTraining > 0 && isUnknown("makes", m_trainLevel)) EmptyQueue();
}

void ResearchCraftingBuildingData::Serialise(ZT::DictSerialiser& serialiser)
{
    BuildingData::Serialise(serialiser);
    if (serialiser.IsReading()) { // what is missing is idle
        m_researchLevel = -1, m_researchTime = 0;
        EmptyQueue();
    }
    int researchLevel = m_researchLevel, trainLevel = m_trainLevel; // taken once all could be read, else it stays idle
    serialiser.Serialise("research_ts", m_researchTime);
    serialiser.Serialise("research_level", researchLevel);
    serialiser.Serialise("train_ts", m_trainStartTime);
    serialiser.Serialise("train_level", trainLevel);
    SerialiseWithin(serialiser, "train_num", m_numTraining, 0, LARGEST_AMOUNT);
    m_researchLevel = researchLevel, m_trainLevel = trainLevel;
    if (serialiser.IsReading()) ForgetUnknownWork();
}
