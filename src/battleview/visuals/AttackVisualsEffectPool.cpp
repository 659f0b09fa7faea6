#include "battleview/visuals/AttackVisualsEffectPool.h"
#include "battleview/visuals/AttackVisualEffectPlayer.h"
#include "battleview/visuals/AttackVisualsController.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"

namespace AttackVisuals {

static constexpr int COPIES_PER_TARGET = 5;

ZT::SimpleSceneObjectPool* AttackVisualsEffectPool::FindPool(const std::string& id)
{
    const auto known = m_effectPools.find(id);
    if (known != m_effectPools.end()) return &known->second;
    engine::SceneObject* original = engine::World::Current().FindTemplate("AttackEffects/" + id);
    if (!original) {
        Debug::LogErrorFormat("There is no attack effect {}", id);
        return nullptr;
    }
    const auto player = original->Get<AttackVisualEffectPlayer>();
    if (!player) return nullptr;
    ZT::SimpleSceneObjectPool& pool = m_effectPools.emplace(id, original).first->second;
    pool.Init(&Owner(), player->m_perTarget ? COPIES_PER_TARGET : 1);
    return &pool;
}

engine::Ref<AttackVisualEffectPlayer> AttackVisualsEffectPool::FindOrCreate(const std::string& id)
{
    ZT::SimpleSceneObjectPool* pool = FindPool(id);
    return pool ? pool->GetFreeGO()->Get<AttackVisualEffectPlayer>() : engine::Ref<AttackVisualEffectPlayer>();
}

void AttackVisualsEffectPool::PreWarm(const std::string& id)
{
    if (!id.empty()) FindPool(id);
}

void AttackVisualsEffectPool::StopAll()
{
    if (const auto controller = AttackVisualsController::Instance()) controller->CancelLandings();
    for (auto& [id, pool] : m_effectPools) pool.ReturnAll();
}

const bool AttackVisualsEffectPool::g_described = engine::Describe<AttackVisualsEffectPool>("AttackVisuals.AttackVisualsEffectPool");

}
