/*
 * Finds the world's ScriptTemplate or makes one, and on waking sets its tile size from its level.
 */
#include "foundation/spare/ScriptTemplate.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"

engine::Ref<ScriptTemplate> ScriptTemplate::Get()
{
    engine::World& world = engine::World::Current();
    // One that already stands in the world comes first, so repeated calls don't add more.
    if (const engine::Ref<ScriptTemplate> there = world.Find<ScriptTemplate>()) return there;
    engine::SceneObject& object = world.Create("ScriptTemplate");
    world.KeepThroughLoads(object);
    return &object.Add<ScriptTemplate>();
}

// Replaces whatever size was there: a level of 3 gives 3.0.
void ScriptTemplate::Awake() { m_fTileSizeX = float(m_nCurrentLevel); }

const bool ScriptTemplate::g_described = engine::Describe<ScriptTemplate>("ScriptTemplate")
                                             .Set<&ScriptTemplate::m_nCurrentLevel>("current_level")
                                             .Set<&ScriptTemplate::m_fTileSizeX>("tile_size_x");
