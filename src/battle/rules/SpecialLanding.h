#pragma once
// Shows a special, and lets its effects happen as they reach their targets. Whoever waits for it stops at its deadline: pictures can get lost.
#include "battle/rules/DelayedEffects.h"
#include <memory>
#include <vector>

class SpecialLanding : public std::enable_shared_from_this<SpecialLanding> {
public:
    static constexpr float TIMEOUT = 5; // seconds

    static std::shared_ptr<SpecialLanding> Play(std::shared_ptr<DelayedEffects> effects, BattleActor* owner, bool isHeld = false);
    void Release(); // held effects stop in front of their targets until now
    bool IsOver() const;
    bool IsLate() const { return !m_pending.empty(); }
    void Finish() { m_effects->Resolve(); } // also what nobody has seen

private:
    void Arrive(const EffectWithTargets& visual, const BattleActors& reached);
    void Land(const BattleActors& resolveTargets, const BattleActors& landed);

    std::shared_ptr<DelayedEffects> m_effects;
    engine::Ref<BattleActor> m_owner;
    BattleActors m_pending;
    double m_deadline = 0;
    bool m_isHeld = false;
    engine::Scratch<std::pair<const EffectWithTargets*, BattleActors>> m_held; // by visual
};
