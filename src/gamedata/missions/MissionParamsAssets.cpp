// What of the missions has to be on the device, and the statistics that tools write beside them.
#include "foundation/Debug.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/TableHooks.h"

static constexpr int MISSIONS_AHEAD = 10;
static constexpr int TITAN_DIFFICULTIES_AROUND = 1;

void MissionParams::GetRequiredPrecacheAssetBundles(AssetKeys& keys) const
{
    if (const auto quests = QuestParams::Instance()) quests->GetRequiredAssetBundles(keys);

    const TableHooks& hooks = TableHooks::Current();
    const int next = hooks.m_nextCampaignLevel(), last = int(m_missions.size()) - 1;
    for (int i = std::max(0, next); i <= std::min(next + MISSIONS_AHEAD, last); ++i)
        m_missions[size_t(i)]->GetRequiredAssetBundles(keys, keys);
    for (int i = 0; i < std::min(next, last); ++i) m_missions[size_t(i)]->GetRequiredAssetBundles(keys, keys);

    const auto current = FindRow(m_titanDefinitions, &TitanDefinition::m_id, hooks.m_currentTitan());
    if (!current) return;
    for (const auto& titan : m_titanDefinitions)
        if (std::abs(titan->m_difficulty - current->m_difficulty) <= TITAN_DIFFICULTIES_AROUND) titan->GetRequiredAssetBundles(keys, keys);
}

void MissionParams::SerialiseMissiontats(ZT::DictSerialiser& serialiser, const CampaignMissionDefinition& mission) const
{
    const auto structure = FindStructure(mission.m_structure);
    if (!structure) Debug::LogErrorFormat("Failed to find structure {}", mission.m_structure);
    auto [fewest, most] = structure ? structure->CountEnemies() : std::pair(0, 0);

    std::vector<std::string> enemies = mission.m_enemies;
    enemies.insert(enemies.end(), mission.m_bossMobEnemies.begin(), mission.m_bossMobEnemies.end());
    for (const Enemy& boss : mission.m_bosses) enemies.push_back(boss.m_id);
    std::vector<int> colours;
    for (const std::string& id : enemies)
        if (const auto enemy = EnemyParams::Instance()->FindEnemyDefinition(id))
            if (std::ranges::find(colours, int(enemy->m_element)) == colours.end()) colours.push_back(int(enemy->m_element));

    serialiser.Push(mission.m_id);
    serialiser.Serialise("min_enemies", fewest);
    serialiser.Serialise("max_enemies", most);
    serialiser.Serialise("colors", colours);
    serialiser.Pop();
}
