/*
 * Reads and writes the missions that players choose, and gathers the assets their stages may need
 * before those stages exist. The stages come from a structure looked up by name, and the locale of
 * each decides which enemy models count. Each derived type passes the fields of its base first and
 * then its own. The tables of missions and enemies must be loaded before assets are gathered.
 */
#include "gamedata/missions/MissionDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/missions/MissionParams.h"

void EnemyStats::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("h_min", m_healthMin);
    serialiser.Serialise("h_max", m_healthMax);
    serialiser.Serialise("a_min", m_attackMin);
    serialiser.Serialise("a_max", m_attackMax);
    serialiser.Serialise("d_min", m_defenceMin);
    serialiser.Serialise("d_max", m_defenceMax);
}

// The damage and health multipliers are not passed, so they keep whatever value the object already
// has, 1 by default.
void MissionDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("structure", m_structure);
    serialiser.Serialise("presentation", m_presentationType);
    serialiser.Serialise("enemies", m_enemies);
    serialiser.Serialise("enemy_stats", m_enemyStats);
    serialiser.Serialise("boss_mob_enemies", m_bossMobEnemies);
    serialiser.Serialise("bosses", m_bosses);
    // An override counts as present only when it has stages, the same test that decides whether it
    // is played.
    serialiser.SerialiseIf(!m_missionOverride.m_stages.empty(), "override", m_missionOverride);
    serialiser.SerialiseIf(!m_props.empty(), "props", m_props);
    serialiser.Serialise("resources_per_enemy", m_resourcesPerEnemy);
    serialiser.Serialise("fuel", m_fuelCost);
    serialiser.Serialise("target_team_power", m_targetTeamPower);
    serialiser.Serialise("xp", m_xp);
    serialiser.Serialise("recruits", m_recruits);
    serialiser.Serialise("cash", m_cash);
    serialiser.Serialise("metal", m_metal);
}

void MissionDefinition::GetRequiredAssetBundles(AssetKeys& scenes, AssetKeys& templates) const
{
    // The definition's props are needed whatever the structure holds, so they are gathered even if
    // it is not found.
    for (const MissionProp& prop : m_props) templates.insert(ActorKey(prop.m_template));
    if (const auto structure = MissionParams::Instance()->FindStructure(m_structure))
        for (const StageStructure& stage : structure->m_stages) {
            const auto locale = MissionParams::Instance()->GetLocaleDefinition(stage.m_locale);
            if (!locale) continue;
            locale->GetRequiredAssetBundles(scenes);
            // Compares addresses to spot the last stage, which works only while the loop takes
            // stages by reference; a copy would never match. Of three stages, the first two draw
            // on m_enemies and the third on the bosses and their company. A single stage counts as
            // the last.
            if (&stage != &structure->m_stages.back()) {
                GetAssetBundlesToPreload(m_enemies, templates, locale->m_isOnFoot, locale->m_isVehicle);
            } else {
                // A copy, because the boss ids are appended and the definition must stay
                // unchanged.
                std::vector<std::string> last = m_bossMobEnemies;
                for (const MissionEnemy& boss : m_bosses) last.push_back(boss.m_id);
                GetAssetBundlesToPreload(last, templates, locale->m_isOnFoot, locale->m_isVehicle);
            }
        }
    // An override without stages adds nothing here, so no check is needed.
    m_missionOverride.GetRequiredAssetBundles(scenes, templates);
}

// Gathers for every id in the list, since any of them may turn up. Ids without a definition are
// skipped, and keys already in the set are kept.
void MissionDefinition::GetAssetBundlesToPreload(const std::vector<std::string>& enemyIds, AssetKeys& keys, bool isOnFoot, bool isVehicle)
{
    for (const std::string& id : enemyIds)
        if (const auto enemy = EnemyParams::Instance()->FindEnemyDefinition(id)) enemy->GetAssetBundlesToPreload(keys, isOnFoot, isVehicle);
}

void CampaignMissionDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    MissionDefinition::Serialise(serialiser);
    serialiser.Serialise("index", m_campaignIndex);
    serialiser.Serialise("season", m_seasonIndex);
    serialiser.Serialise("district", m_districtIndex);
    serialiser.Serialise("mission", m_missionIndex);
    serialiser.Serialise("3d_prefab", m_3dTemplate);
    serialiser.Serialise("is_special", m_isSpecial);
    serialiser.Serialise("map_pos", m_mapPosition);
    serialiser.Serialise("three_star_colour", m_threeStarColour);
    // A mission without a reward is written without the three reward keys, while reading always
    // asks for them. Fields added after this return would be lost from such missions, so new ones
    // belong above it.
    if (serialiser.IsWriting() && m_completionRewardType.empty()) return;
    serialiser.Serialise("completion_reward_type", m_completionRewardType);
    serialiser.Serialise("completion_reward_num", m_completionRewardNum);
    serialiser.Serialise("visible_rewards", m_completionRewardsVisible);
}

void SideMissionDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    // The early return for a missing reward leaves only the campaign part, so the offer and the
    // restriction are still written.
    CampaignMissionDefinition::Serialise(serialiser);
    serialiser.Serialise("offer", m_offer);
    serialiser.Serialise("hero_restriction", m_heroRestriction);
}
