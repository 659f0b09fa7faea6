#include "gamedata/goals/QuestParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/TableHooks.h"

void QuestParams::QuestMission::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("mission_id", m_missionId);
    serialiser.Serialise("name", m_name);
    serialiser.Serialise("rewards", m_rewards);
}

void QuestParams::QuestDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("api", m_minAPI);
    if (serialiser.IsReading() && IsTooNew()) return; // it may hold what this version doesn't know
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("rarity", m_rarity);
    if (serialiser.IsWriting()) serialiser.Serialise("sequence_type", m_type);
    serialiser.Serialise("type", m_type);
    serialiser.Serialise("missions", m_missions);
    serialiser.Serialise("show_early", m_showEarly);
    serialiser.Serialise("button_state", m_buttonState);
}

bool QuestParams::QuestDefinition::IsTooNew() const { return m_minAPI > TableHooks::Current().m_serverApiVersion(); }

void QuestParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.SerialiseAsDict("quests", "id", m_quests);
    if (serialiser.IsReading()) std::erase_if(m_quests, [](const auto& quest) { return quest->IsTooNew(); });
}

std::shared_ptr<const QuestParams::QuestDefinition> QuestParams::GetQuestDef(const std::string& id) const
{
    return FindRow(m_quests, &QuestDefinition::m_id, id);
}

void QuestParams::GetRequiredAssetBundles(AssetKeys& keys) const
{
    const auto missions = MissionParams::Instance();
    for (const std::string& id : TableHooks::Current().m_openQuests()) {
        const auto quest = GetQuestDef(id);
        if (!quest) continue;
        for (const QuestMission& mission : quest->m_missions)
            if (const auto definition =
                    FindRow(missions->m_questMissions, &MissionParams::QuestMissionDefinition::m_id, mission.m_missionId))
                definition->GetRequiredAssetBundles(keys, keys);
    }
}

const bool QuestParams::g_described = engine::Describe<QuestParams>("QuestParams");
