#pragma once
// The stage's attack effects, a pool for each. They are made before they are needed, and live as long as the stage.
#include "foundation/pools/SimpleSceneObjectPool.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>
#include <unordered_map>

namespace AttackVisuals {

class AttackVisualEffectPlayer;

class AttackVisualsEffectPool : public ZT::SceneSingleton<AttackVisualsEffectPool> {
public:
    // A free one of "AttackEffects/<id>"; none when there is no such effect.
    engine::Ref<AttackVisualEffectPlayer> FindOrCreate(const std::string& id);
    void PreWarm(const std::string& id);
    void StopAll(); // also what has not landed yet: the next stage begins

private:
    ZT::SimpleSceneObjectPool* FindPool(const std::string& id);
    std::unordered_map<std::string, ZT::SimpleSceneObjectPool> m_effectPools;
    static const bool g_described;
};

}
