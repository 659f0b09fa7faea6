#include "player/OwnRequests.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "report/Analytics.h"

bool CompleteTutorialLessonLogic::HandleResponse(const std::string&)
{
    const auto& chain = PlayerTutorial::COMPULSORY_LESSONS;
    const auto place = std::ranges::find(chain, m_lesson);
    const int number = place == chain.end() ? int(m_lesson) : int(place - chain.begin());
    Analytics::Log(fmt::format("Ftue_{}_{}", number + 1, engine::EnumText(m_lesson)), engine::Value::NewObject());
    return true;
}

void PlayerLevelUpLogic::SubmitWhenDue()
{
    static const engine::WorldLocal<std::weak_ptr<PlayerLevelUpLogic>> g_last; // also while it waits in the queue
    if (PlayerData::GetLevel() < 0 || PlayerData::GetXpNeededForLevelUp() > 0) return;
    if (const auto last = g_last->lock(); last && !last->IsFinished()) return;
    const auto request = std::make_shared<PlayerLevelUpLogic>();
    *g_last = request;
    request->Submit();
}

PlayerLevelUpLogic::PlayerLevelUpLogic()
{
    m_data.Serialise("level", PlayerData::GetLevel());
    m_data.Serialise("xp", PlayerData::GetResources()->GetResource(eResourceType::xp));
}

bool PlayerLevelUpLogic::HandleResponse(const std::string&)
{
    PlayerData::Instance()->SendProgressionStats("level_up", {}, {}, {}, true);
    return true;
}

FinishBuildingUpgradeLogic::FinishBuildingUpgradeLogic(BaseData::Builders builders) : m_builders(std::move(builders))
{
    for (const auto& builder : m_builders)
        if (std::ranges::find(m_buildingTypes, builder->BuildingType()) == m_buildingTypes.end())
            m_buildingTypes.push_back(builder->BuildingType());
    m_data.Serialise("building_types", m_buildingTypes);
    for (const auto& builder : m_builders) PlayerData::GetBase()->_FinishUpgrade(*builder);
}

bool FinishBuildingUpgradeLogic::HandleResponse(const std::string&)
{
    for (const auto& builder : m_builders)
        if (const auto building = PlayerData::GetBase()->GetBuilding(builder->BuildingType(), builder->BuildingIndex()))
            building->LogUpgrade(0, 0, false);
    if (std::ranges::find(m_buildingTypes, eBuildingType::stronghold) != m_buildingTypes.end())
        PlayerData::Instance()->SendProgressionStats("stronghold_upgrade", {}, {}, {}, true);
    PlayerData::Instance()->SendProgressionStats();
    return true;
}
