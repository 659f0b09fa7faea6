/*
 * Reads and writes missions as they are played, and gathers or requests the scenes and actor
 * templates they need. A mission asks its stages, and each stage looks up its locale and enemies
 * in the tables of MissionParams and EnemyParams, so both must be loaded first. Gathering only
 * fills the caller's sets; requests go out through the hooks of TableHooks.
 */
#include "gamedata/missions/Mission.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/TableHooks.h"

void MissionEnemy::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("a", m_attack);
    serialiser.Serialise("d", m_defence);
    // The current health is left out on purpose of the data: it belongs to a running battle, and a
    // freshly read enemy keeps -1.
    serialiser.Serialise("h", m_health);
}

void MissionProp::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_actorId);
    serialiser.Serialise("prefab", m_template);
    serialiser.Serialise("spawn", m_spawnPoint);
}

void MissionStage::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("locale", m_locale);
    serialiser.Serialise("layout", m_layout);
    serialiser.Serialise("enemies", m_enemies);
}

void MissionStage::GetRequiredAssetBundles(AssetKeys& scenes, AssetKeys& templates) const
{
    const auto locale = MissionParams::Instance()->GetLocaleDefinition(m_locale);
    // Without its locale a stage adds nothing, not even its enemies, because the locale decides
    // which of their models are needed.
    if (!locale) return;
    locale->GetRequiredAssetBundles(scenes);
    for (const MissionEnemy& enemy : m_enemies) {
        const auto definition = EnemyParams::Instance()->FindEnemyDefinition(enemy.m_id);
        // An id that the enemy table does not know is passed over, and the other enemies are still
        // gathered.
        if (!definition) continue;
        if (locale->m_isOnFoot) templates.insert(ActorKey(definition->m_characterTemplate));
        if (locale->m_isVehicle) templates.insert(ActorKey(definition->m_vehicleTemplate));
    }
}

void Mission::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("presentation", m_presentationType);
    serialiser.Serialise("stages", m_stages);
    serialiser.SerialiseIf(!m_props.empty(), "props", m_props);
}

void Mission::GetRequiredAssetBundles(AssetKeys& scenes, AssetKeys& templates) const
{
    for (const MissionStage& stage : m_stages) stage.GetRequiredAssetBundles(scenes, templates);
}

void Mission::LoadRequiredAssetBundles(int stageIndex) const
{
    AssetKeys scenes, templates;
    // at() throws std::out_of_range for an index past the last stage, and for a negative one too,
    // as the cast makes it huge. The loop below can then start without a check of its own.
    const std::string& locale = m_stages.at(size_t(stageIndex)).m_locale;
    // Stops at the first stage with another locale: for stages in A, A, B, A, starting at 0 takes
    // the first two, and the last A waits until it is asked for.
    for (size_t i = size_t(stageIndex); i < m_stages.size() && m_stages[i].m_locale == locale; ++i)
        m_stages[i].GetRequiredAssetBundles(scenes, templates);
    // Props belong to the mission rather than to a stage, so they are added here whichever stage
    // it starts from.
    for (const MissionProp& prop : m_props) templates.insert(ActorKey(prop.m_template));

    const TableHooks& hooks = TableHooks::Current();
    for (const std::string& scene : scenes) hooks.m_requestScene(scene);
    for (const std::string& name : templates) hooks.m_requestTemplate(name);
}

void TutorialMissionDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    // Serialise is not virtual, so the base part is called by name, and calling it through a
    // Mission reference would leave out the enemy moves.
    Mission::Serialise(serialiser);
    serialiser.Serialise("enemy_moves", m_enemyMoves);
}
