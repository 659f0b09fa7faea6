// What a hit on an actor looks and sounds like. Both stand on its model or below it.
#include "battle/actors/ActorHealth.h"
#include "battle/actors/BattleActor.h"
#include "battle/actors/IActorEffects.h"
#include "battleview/effects/LightManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/MeshRenderer.h"
#include "foundation/Debug.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/DD_SetMaterialByState.h"

using engine::World;

// It flashes: at full strength for three frames, then fading. A hit within a flash makes another one after it. What has no colour for hits
// glows instead, and fades from the start.
class ActorVFX : public engine::Component, public IDamageHandler, public IActorEffects {
public:
    void Start() override;
    void OnEnable() override // the last flash may have been cut off
    {
        m_numHits = 0;
        Show(0);
    }
    void OnDamaged(ActorHealth&, float amount, eHitType) override;

private:
    static constexpr uint64_t FRAMES_BETWEEN_HITS = 3;
    static constexpr int FULL_FRAMES = 3, FADING_FRAMES = 4;
    static constexpr float FADE = 0.15f; // of its strength, in a frame
    static constexpr int GLOWING_FRAMES = 10;
    void FindMaterials();
    engine::Task Flash();
    engine::Task Whiten();
    engine::Task Glow();
    void Show(float strength) const;
    engine::Color m_hitColor = engine::Color::White();
    std::vector<std::shared_ptr<engine::Material>> m_hitColorMats, m_emissionMats; // the latter only without the former
    int m_numHits = 0;                                                             // still to be shown
    uint64_t m_lastHitFrame = 0;
    static const bool g_described;
};

void ActorVFX::Start()
{
    if (const auto health = GetAbove<ActorHealth>()) health->RegisterDamagable(*this);
    for (const auto& paint : Owner().GetAllBelow<ZT::DD_SetMaterialByState>(true))
        paint->OnMaterialChanged.Add({this, &ActorVFX::FindMaterials});
    FindMaterials();
}

void ActorVFX::FindMaterials()
{
    const auto renderers = Owner().GetAllBelow<engine::MeshRenderer>(true);
    for (const auto& renderer : renderers)
        if (!renderer->SharedMaterial()) Debug::LogError("No shared material on " + renderer->Name(), renderer);
    const auto materialsWith = [&](const char* property) {
        std::vector<std::shared_ptr<engine::Material>> materials;
        for (const auto& renderer : renderers)
            if (renderer->SharedMaterial() && renderer->SharedMaterial()->Has(property)) materials.push_back(renderer->GetMaterial());
        return materials;
    };
    m_hitColorMats = materialsWith("_HitColor");
    m_emissionMats.clear();
    if (m_hitColorMats.empty()) m_emissionMats = materialsWith("_EmissionColor");
    const bool glows = LightManager::Instance().IsCarLightVfxEnabled();
    for (const auto& material : m_hitColorMats) material->SetKeyword("_EMISSION", glows);
    for (const auto& material : m_emissionMats) material->SetKeyword("_EMISSION", true);
}

void ActorVFX::Show(float strength) const
{
    for (const auto& material : m_hitColorMats) material->SetColor("_HitColor", m_hitColor.WithAlpha(strength));
    const engine::Color glow(m_hitColor.r * strength, m_hitColor.g * strength, m_hitColor.b * strength, m_hitColor.a);
    for (const auto& material : m_emissionMats) material->SetColor("_EmissionColor", glow);
}

void ActorVFX::OnDamaged(ActorHealth&, float amount, eHitType)
{
    const uint64_t frame = World::Current().Frame();
    if (amount <= 0 || !Owner().IsActive() || frame < m_lastHitFrame + FRAMES_BETWEEN_HITS) return;
    if (m_hitColorMats.empty() && m_emissionMats.empty()) return;
    m_lastHitFrame = frame;
    if (m_numHits++ == 0) StartTask(Flash());
}

engine::Task ActorVFX::Flash()
{
    while (m_numHits > 0) {
        co_await (m_hitColorMats.empty() ? Glow() : Whiten());
        Show(0);
        --m_numHits;
    }
}

engine::Task ActorVFX::Whiten()
{
    Show(1);
    co_await engine::Frames(FULL_FRAMES);
    for (int i = 1; i <= FADING_FRAMES; ++i) {
        Show(1 - FADE * float(i));
        co_await engine::NextFrame();
    }
}

engine::Task ActorVFX::Glow()
{
    for (int left = GLOWING_FRAMES; left > 0; --left) {
        Show(float(left) / float(GLOWING_FRAMES + 1));
        co_await engine::NextFrame();
    }
}

const bool ActorVFX::g_described = engine::Describe<ActorVFX>("ActorVFX").Set<&ActorVFX::m_hitColor>("hit_color");

class ActorSound : public engine::Component, public IDamageHandler {
public:
    void Start() override
    {
        if (const auto health = GetAbove<ActorHealth>()) health->RegisterDamagable(*this);
        const auto actor = GetAbove<BattleActor>();
        if (actor && actor->Data() && actor->VisualType() == eActorVisual::HERO_CARD) m_death = "hero_death";
    }
    void OnDamaged(ActorHealth& health, float amount, eHitType) override
    {
        const auto sounds = SoundManager2D::Instance();
        if (!sounds) return;
        if (amount > 0) sounds->PlaySound(m_tileHit);
        if (!m_death.empty() && health.IsDead()) sounds->PlaySound(m_death);
    }

private:
    std::string m_tileHit = "metal_hit", m_death;
    static const bool g_described;
};
const bool ActorSound::g_described =
    engine::Describe<ActorSound>("ActorSound").Set<&ActorSound::m_tileHit>("hit").Set<&ActorSound::m_death>("death");
