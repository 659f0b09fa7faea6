/*
 * Reads and writes a locale and names or requests the scenes it is made of. A lighting scene that
 * the data leaves out is derived from the environment's name as the locale is serialised, so the
 * later calls can use it without a check.
 */
#include "gamedata/missions/LocaleDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/TableHooks.h"

// "Docks_Alt2" is lit like "Docks".
static std::string LightingSceneOf(const std::string& environment)
{
    // "Docks_Alt2" is cut at 5 and gives "Docks_Lighting". Without "_Alt" the search gives npos
    // and the whole name stays; a name that starts with "_Alt" is also kept whole, as cutting at 0
    // would leave nothing of it.
    const size_t variant = environment.find("_Alt");
    return environment.substr(0, variant ? variant : std::string::npos) + "_Lighting";
}

void LocaleDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("environment", m_environmentScene);
    serialiser.Serialise("logic", m_logicScene);
    serialiser.Serialise("is_onfoot", m_isOnFoot);
    serialiser.Serialise("is_vehicle", m_isVehicle);
    serialiser.Serialise("lighting", m_lightingScene);
    // Has to follow the reading of both environment and lighting: earlier, the name would be built
    // from an old environment or overwritten.
    if (m_lightingScene.empty()) m_lightingScene = LightingSceneOf(m_environmentScene);
}

void LocaleDefinition::GetRequiredAssetBundles(AssetKeys& scenes) const
{
    scenes.insert({m_environmentScene, m_lightingScene});
    // The logic scene is optional, and an empty name must not end up among the scenes to request.
    if (!m_logicScene.empty()) scenes.insert(m_logicScene);
}

void LocaleDefinition::LoadRequiredAssetBundles() const
{
    AssetKeys scenes;
    GetRequiredAssetBundles(scenes);
    for (const std::string& scene : scenes) TableHooks::Current().m_requestScene(scene);
}
