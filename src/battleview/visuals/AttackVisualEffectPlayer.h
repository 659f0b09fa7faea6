#pragma once
// The root of an attack effect: plays its behaviours, tells when it has reached its targets, and switches itself off afterwards.
//
//     <object name="flame_hit"> <AttackVisuals.AttackVisualEffectPlayer duration="0.3" disable_after="0.6"/> ... </object>
#include "battle/around/BattleVisuals.h"
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include <array>

namespace AttackVisuals {

class IAttackVisualBehaviour;

class AttackVisualEffectPlayer : public engine::Component {
public:
    enum class eVisualDirection { front, rear, left, right, NUM }; // also the names of the children that show only from there
    using Contact = BattleVisuals::Contact;

    float m_duration = 2;                    // seconds until contact; at 0 or below a timeline tells of it
    float m_autoDisableTimeOnceFinished = 2; // seconds after contact; at 0 or below it is never switched off by time
    bool m_perTarget = true;                 // else one effect lands on all targets at once
    float m_staggerTime = 0.05f;             // seconds between two targets
    bool m_randomise = true;                 // their order

    void Fire(BattleActor* owner, const BattleActors& targets, Contact targetContactCallback);
    void Land(BattleActor* owner, BattleActor& target, Contact targetContactCallback);
    void Land(BattleActor* owner, const BattleActors& targets, Contact targetContactCallback);
    void Stop();                                                            // back to the pool
    const engine::Ref<BattleActor>& Attacker() const { return m_attacker; } // may be missing
    void ReportContact(const BattleActors& targets) { m_targetContact(targets); }
    int Plays() const { return m_plays; } // how often it was played: whoever wants to stop one play leaves the next alone

    void Awake() override;
    void Update() override;
    void OnDisable() override;

private:
    using Behaviours = std::vector<engine::Ref<IAttackVisualBehaviour>>;
    struct Direction {
        engine::Ref<engine::SceneObject> m_root;
        Behaviours m_behaviours;
    };

    void Begin(BattleActor* owner, Contact&& targetContactCallback);
    void StartTimers();
    void SetupDirection(const engine::Transform& owner);

    Behaviours m_rootBehaviours;
    std::array<Direction, size_t(eVisualDirection::NUM)> m_directions;
    const Behaviours* m_currentDirectionBehaviours = nullptr; // of the last shot
    static constexpr double NEVER = -1;
    engine::Ref<BattleActor> m_attacker;
    Contact m_targetContact;
    BattleActors m_targets;
    double m_contactTime = NEVER, m_endTime = NEVER; // game time
    int m_plays = 0;
    bool m_needsStop = false; // was played, and not stopped since
    static const bool g_described;
};
ENUM_NAMES(AttackVisualEffectPlayer::eVisualDirection, front, rear, left, right)

}
