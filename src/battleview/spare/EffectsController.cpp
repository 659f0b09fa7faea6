#include "battleview/spare/EffectsController.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/ParticleEffect.h"

using engine::ParticleEffect;
using engine::Ref;
using engine::World;

static const engine::WorldLocal<Ref<EffectsController>> g_instance;
Ref<EffectsController> EffectsController::Instance() { return *g_instance; }

void EffectsController::Awake()
{
    *g_instance = this;
    m_effectsRoot = &World::Current().Create("VFX");
    m_effects[size_t(eEffect::EXPLOSION_SMALL)].m_template = World::Current().FindTemplate(m_explosionSmallTemplate);
    m_effects[size_t(eEffect::SPARKS)].m_template = World::Current().FindTemplate(m_sparksTemplate);
}

void EffectsController::Play(eEffect effect, engine::Vector3 position, engine::Quaternion rotation)
{
    Kind& kind = m_effects.at(size_t(effect));
    const auto isFree = [](const Ref<ParticleEffect>& copy) { return copy && !copy->IsPlaying(); };
    auto free = std::ranges::find_if(kind.m_copies, isFree);
    if (free == kind.m_copies.end()) {
        if (!kind.m_template) return;
        const auto copy = World::Current().InstantiateAsleep(*kind.m_template, m_effectsRoot).Get<ParticleEffect>();
        free = kind.m_copies.insert(free, copy);
    }
    engine::SceneObject& object = (*free)->Owner();
    object.SetActive(false);
    object.GetTransform().SetPosition(position);
    object.GetTransform().SetRotation(rotation);
    object.SetActive(true);
    (*free)->Play();
}

const bool EffectsController::g_described = engine::Describe<EffectsController>("EffectsController")
                                                .Set<&EffectsController::m_explosionSmallTemplate>("explosion_small")
                                                .Set<&EffectsController::m_sparksTemplate>("sparks");
