#include "mission/screens/MissionPlace.h"
#include "mission/MissionController.h"

MissionPlace::MissionPlace(const MissionController& mission)
{
    if (!mission.CurrentMission) return;
    if (const auto structure = MissionParams::Instance()->FindStructure(mission.CurrentMission->m_structure))
        m_banner = structure->m_banner;
    if (mission.CurrentCampaignMission()) return;
    m_quest = PlayerData::GetEvents()->GetQuest(mission.DistrictIndex);
    const auto definition = m_quest ? QuestParams::Instance()->GetQuestDef(m_quest->m_defId) : nullptr;
    if (definition && size_t(mission.MissionIndex()) < definition->m_missions.size())
        m_questMission = &definition->m_missions[size_t(mission.MissionIndex())];
}
