#pragma once
// What is seen and heard of the board's attacks: tiles that break and fly to the enemy, mana on its way to the heroes, bombs and bolts. The
// rules don't wait for any of it; they know how long each takes.
//
//     <BoardEffects area="Effects" looks="Looks"/>    "Looks" holds an object for each colour, with its Shot, Break, Orb and Blast, and a Bolt
#include "battle/board/Cell.h"
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"
#include "foundation/maths/NormalisedAnimationCurve.h"
#include "foundation/pools/SimpleSceneObjectPool.h"
#include <array>
#include <string_view>
#include <vector>

namespace engine {
class RectTransform;
}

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
    using Object = engine::Ref<engine::SceneObject>;
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;

    void Register(engine::Ref<IManaTarget> widget) { m_heroWidgets.push_back(widget); }

    // Places are those of the screen, from 0 to 1.
    void PlaySound(std::string_view id) const;
    void PlayMatch(int combo) const;                                        // higher with each match of a chain
    Object BreakTile(Vector2 place, eElement colour, Cell::eTileBuff buff); // gives what will fly
    void Shoot(Object projectile, Vector2 from, Vector2 target, float seconds, bool hits);
    void SendMana(Vector2 from, float delay, eElement colour, Cell::eTileBuff buff);
    void Blast(Vector2 place, eElement colour, float seconds);
    void Bolt(Vector2 from, Vector2 to, float seconds);

    void Start() override;

private:
    struct Look { // of one colour
        ZT::SimpleSceneObjectPool m_shot, m_break, m_orb, m_blast;
    };
    Object Show(ZT::SimpleSceneObjectPool& pool, Vector2 place); // none when there is nothing to show
    Vector3 OnCanvas(Vector2 place) const;                       // in the effect area
    engine::Task Fly(Object projectile, Vector2 from, Vector2 target, float seconds, bool hits);
    engine::Task FlyToHero(Vector2 from, engine::Ref<IManaTarget> hero, float delay, eElement colour, Cell::eTileBuff buff);
    engine::Task SwitchOff(Object effect, float seconds);

    Object m_area, m_looksRoot;
    ZT::NormalisedAnimationCurve m_tileAttackRamp, m_manaRamp; // of the first leg, over its time and way
    ZT::NormalisedAnimationCurve m_drop, m_bend;               // what flies leaves its way: down in units, aside in shares of the way
    float m_tileAttackRampTime = 0.2f, m_tileAttackRampDist = 0.1f;
    float m_manaRampTime = 0.3f, m_manaRampDist = 0.15f;
    std::array<Look, 5> m_looks;
    ZT::SimpleSceneObjectPool m_bolt;
    std::vector<engine::Ref<IManaTarget>> m_heroWidgets;
    static const bool g_described;
};
