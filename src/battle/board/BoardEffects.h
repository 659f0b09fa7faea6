#pragma once
// What is seen of the board's attacks: tiles that break and fly to the enemy, mana on its way to the heroes, bombs and bolts. The rules don't
// wait for any of it; they know how long each takes.
#include "battle/board/Cell.h"
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"
#include "foundation/maths/NormalisedAnimationCurve.h"
#include "foundation/pools/SimpleSceneObjectPool.h"
#include <vector>

namespace engine {
class RectTransform;
}
class MatchItem;

// Where mana flies to: a hero's portrait.
class IManaTarget {
public:
    virtual eElement TileColor() const = 0;
    virtual bool IsDead() const = 0;
    virtual const engine::RectTransform& GetRect() const = 0;

protected:
    ~IManaTarget() = default;
};

class BoardEffects : public engine::Component {
public:
    using SceneObject = engine::SceneObject;

    void Register(engine::Ref<IManaTarget> widget) { m_heroWidgets.push_back(widget); }

    // Bounds and heights are those of the screen, from 0 to 1.
    engine::Ref<SceneObject> BreakTile(engine::Rect bounds, eElement colour, Cell::eTileBuff buff); // gives what will fly
    void Shoot(engine::Ref<SceneObject> projectile, engine::Rect from, float hitHeight, float seconds, bool hits);
    void SendMana(engine::Rect from, float hitHeight, float delay, eElement colour, Cell::eTileBuff buff);
    void Blast(engine::Rect bounds, eElement colour, float seconds);
    void Bolt(const MatchItem& from, const MatchItem& to, float seconds);

    void Start() override;

private:
    struct Flight;
    engine::Ref<SceneObject> Place(ZT::SimpleSceneObjectPool& pool, engine::Vector2 viewportPoint); // none when it has no template
    engine::Vector3 OnCanvas(engine::Vector2 viewportPoint) const;                                  // in the effect area
    engine::Task TweenEffect(engine::Ref<SceneObject> effect, engine::Vector3 start, engine::Vector3 rampEnd, engine::Vector3 end,
                             float time, float fadeDelta, float postTweenFadeTime);
    engine::Task DoManaFillEffect(float delay, engine::Vector3 start, engine::Vector3 rampEnd, engine::Vector3 end, eElement colour,
                                  Cell::eTileBuff buff);
    engine::Task SwitchOff(engine::Ref<SceneObject> effect, float seconds);

    ZT::SimpleSceneObjectPool m_explosionPool, m_manaEffectPool, m_match4EffectPool, m_match5EffectPool, m_tileAttackPool;
    engine::Ref<SceneObject> m_effectArea;
    ZT::NormalisedAnimationCurve m_tileAttackRamp, m_manaRamp;
    float m_tileAttackRampTime = 0.2f, m_tileAttackRampDist = 0.1f;
    float m_manaRampTime = 0.3f, m_manaRampDist = 0.15f;
    std::vector<engine::Ref<IManaTarget>> m_heroWidgets;
    static const bool g_described;
};
