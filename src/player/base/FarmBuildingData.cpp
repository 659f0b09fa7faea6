#include "player/base/FarmBuildingData.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "rules/BaseWork.h"
#include "server/ServerTime.h"

using ZT::MathUtils::HoursToSeconds;

eResourceType FarmBuildingData::ResourceType() const
{
    switch (BuildingType()) {
    case eBuildingType::cash_farm: return eResourceType::cash;
    case eBuildingType::scrapyard: return eResourceType::cubes;
    default: return eResourceType::metal;
    }
}

const FarmDefinition& FarmBuildingData::GetFarmDefinition() const { return dynamic_cast<const FarmDefinition&>(GetDefinition()); }

std::shared_ptr<const FarmDefinition::Level> FarmBuildingData::GetLevelDefinition() const
{
    return IsBuilt() ? GetFarmDefinition().GetLevel(std::min(Level(), GetDefinition().MaxLevel())) : nullptr;
}

int FarmBuildingData::GetFarmedAmount() const
{
    const auto level = GetLevelDefinition();
    return level ? BaseWork::GetFarmed(*level, ServerTime::GetCurrentTimeInSeconds() - m_farmStartTime) : 0;
}

int FarmBuildingData::GetCollectAmount(double& newFarmTime) const
{
    newFarmTime = 0;
    const auto level = GetLevelDefinition();
    if (!level) return 0;
    newFarmTime = ServerTime::GetCurrentTimeInSeconds();
    const int farmed = GetFarmedAmount();
    const int room =
        std::max(0, PlayerData::GetBase()->GetMaxStorage(ResourceType()) - PlayerData::GetResources()->GetResource(ResourceType()));
    if (room >= farmed) return farmed;
    if (level->m_farmRate > 0) newFarmTime -= double(HoursToSeconds(float(farmed - room) / level->m_farmRate));
    return room;
}

float FarmBuildingData::GetTimeUntilFull() const
{
    const auto level = GetLevelDefinition();
    if (!level || level->m_farmRate <= 0) return 0;
    return float(m_farmStartTime + double(level->FillTimeSeconds()) - ServerTime::GetCurrentTimeInSeconds());
}

void FarmBuildingData::Serialise(ZT::DictSerialiser& serialiser)
{
    BuildingData::Serialise(serialiser);
    serialiser.Serialise("farm_ts", m_farmStartTime);
}
