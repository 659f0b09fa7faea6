/*
 * Maps the enemies and their attack timings to and from keyed data, and finds an enemy by its id.
 */
#include "gamedata/missions/EnemyParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void EnemyParams::AnimationTiming::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("clip_name", m_clipName);
    serialiser.Serialise("vfx_delay", m_vfxDelay);
    serialiser.Serialise("contact_delay", m_contactDelay);
}

void EnemyParams::Serialise(ZT::DictSerialiser& serialiser)
{
    // Passed as a dictionary keyed by the field "id", so ids have to be unique; the timings below
    // are a plain list.
    serialiser.SerialiseAsDict("enemies", "id", m_enemies);
    serialiser.Serialise("anim_timings", m_animationTimings);
}

std::shared_ptr<const EnemyDefinition> EnemyParams::FindEnemyDefinition(const std::string& id) const
{
    return FindRow(m_enemies, &EnemyDefinition::m_id, id);
}

const bool EnemyParams::g_described = engine::Describe<EnemyParams>("EnemyParams");
