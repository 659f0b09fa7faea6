#pragma once
// An enemy on its place: counts the moves until it attacks, shows its plate, strikes, is hit and dies. Some attack only through weak points,
// which tiles can close before they fire.
#include "battle/actors/ActorHealth.h"
#include "battle/actors/BattleActor.h"
#include "battle/actors/EnemyAttackEffect.h"
#include "battle/actors/M3EnemyPosition.h"
#include "engine/core/Vectors.h"
#include "gamedata/missions/EnemyDefinition.h"
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Animator;
class AudioClip;
class Clip;
class Graph;
class RectTransform;
class TimelinePlayer;
}
namespace ZT {
class Variables;
}

class EnemyActor : public engine::Component, public IPostSpawnHandler, public IDamageHandler {
public:
    using AttackEffect = EnemyAttackEffect;
    struct Weakpoint {
        engine::Ref<engine::Animator> m_animator;
        engine::Ref<engine::SceneObject> m_attackManager; // shown while it fires
        float m_attackDuration = 1;                       // seconds
        int m_turnsRemaining = 0;
        int m_health = 0; // 0: closed
        bool m_animationsActive = false;
        static const bool g_described;
    };
    static constexpr int WEAKPOINT_HEALTH = 3;

    // Settings of its template
    float m_attackCameraTransitionInTime = 0.5f;
    AttackEffect m_attackEffect, m_specialEffect;
    bool m_delayAttacksAfterCombo = false; // until the player has seen it
    float m_maxComboUiScale = 1;

    const engine::Ref<Actor>& GetActor() const { return m_actor; }
    ActorHealth& Health() const { return m_battleActor->Health(); }
    const std::vector<std::shared_ptr<engine::Clip>>& IdleAnimations() const { return m_idleAnimations; } // one of them is its "Idle"
    const engine::Ref<BattleActor>& GetBattleActor() const { return m_battleActor; }
    M3EnemyPosition& M3Position() const { return *m_position; }
    bool HasPosition() const { return bool(m_position); } // in a battle
    eElement Color() const { return m_battleActor->Color(); }
    eElement Element() const { return m_battleActor->Element(); }
    int MovesUntilAttack() const { return m_movesUntilAttack; }
    int MaxMovesUntilAttack() const { return m_maxMovesUntilAttack; }
    void SetMovesUntilAttack(int moves) { m_movesUntilAttack = moves; }
    void SetMaxMovesUntilAttack(int moves) { m_maxMovesUntilAttack = moves; }
    bool IsReadyToAttack() const { return Health().IsAlive() && m_movesUntilAttack == 0; }
    bool IsWeakpointAttackReady() const;
    bool IsActive() const { return !m_position->m_isBackground; }
    bool IsSpecialAttack() const; // hits heroes
    float SpecialAttackTime() const;
    engine::Vector3 NormalPosition() const { return m_normalPosition; } // where it rests
    engine::Quaternion NormalRotation() const { return m_normalRotation; }
    engine::Bounds GetBoundsAtNormalPosition() const;
    engine::Vector3 GetAttackPosition() const;
    bool HasAttackPositionOffset() const { return m_attackPositionOffset != engine::Vector3(); }
    engine::Ref<engine::RectTransform> AvatarRect() const { return m_avatarRect; }

    // The battle's turns
    void InitMoves(int moves, int maxMoves);
    void OnPlayerRoundFinished();
    float TriggerAttack(); // gives the seconds to wait, or else see below
    float FireSpecialAttack(const BattleActors& targets);
    bool WaitingForAttackContact() const; // until the blow that it plays strikes, or was cut short
    void AttackContact() { m_waitingForAttackContact = false; }
    void ResetMovesUntilAttack();
    void PostEnemyAttackPhase();
    void HitOnColumn(int column);
    void DelayMoves(int delay);

    // Where it stands
    bool MoveToAttackPosition(float duration); // false when it strikes from where it is
    void ReturnToPosition(float duration);
    void UpdateNormalPosition();
    void ChangeSpawn(M3EnemyPosition& position, bool immediate);
    void ChangeSpawn(M3EnemyPosition& position, engine::Vector3 point, bool immediate);
    void SetMoveOnDeadBehaviour(const std::vector<engine::Ref<EnemyActor>>& targets, engine::Vector3 positionOffset);
    void SetIsDoingRoadTransition(bool isDoing);
    bool IsDoingRoadTransition() const { return m_isDoingRoadTransition; }
    void SetRaceMode(int place);

    // What is seen of it
    void EnableWeakpointAnim();
    void ShowPlinth();
    void HidePlinth();
    void DisablePlinth();
    void UpdatePlinthVisibility();
    void SetWeakpointColumn(int column, int weakpointHealth, int turnsUntilWeakpointAttack);

    void OnSpawn(Actor& actor, ActorSpawnPoint* spawnPoint) override;
    void InitData();
    void OnDamaged(ActorHealth& health, float amount, eHitType hitType) override;
    void Awake() override;
    void OnEnable() override;

private:
    struct MoveOnAllyDead {
        std::vector<engine::Ref<EnemyActor>> m_targets;
        engine::Vector3 m_position;
    };

    void CreatePlinth();
    void FindWeakpoints();
    void AddEffects();
    void InitAnimator(engine::Animator& animator);
    void ReadTimings(const engine::Animator& animator);
    void Show(std::string_view name, const engine::Value& value); // on its plate
    void ShowHealth();
    void ShowMana();
    void ShowBuffs();
    void ShowMoves();
    void Play(const engine::Ref<engine::TimelinePlayer>& timeline, std::string_view event); // the event without a timeline
    void Die();
    engine::Task HideAfterDeath();
    engine::Task LerpActorPosition(engine::Vector3 from, engine::Vector3 to, float duration);
    void FollowFallen(const ActorHealth& fallen);
    engine::Task Drift();
    void ActivateNewWeakpoint();
    void UpdateWeakpointUI(bool force);
    float FireWeakpoints();
    float PlayBlow(const engine::Ref<engine::TimelinePlayer>& timeline);
    engine::Task PlayAttackSound();

    float m_attackCameraWaitTime = 0.6f;
    float m_specialCameraWaitTime = -1; // as above
    float m_attackAudioWaitTime = 0.6f;
    std::shared_ptr<engine::AudioClip> m_attackAudioClip;
    engine::Vector3 m_attackPositionOffset;
    engine::Ref<ZT::Variables> m_uiPlinthTemplate, m_2dUiTemplate;
    engine::Ref<engine::Transform> m_uiPlinthRoot;
    bool m_allowMirroring = true;
    float m_idleSpeedRange = 0.05f, m_idleOffsetRange = 1;
    std::vector<std::shared_ptr<engine::Clip>> m_idleAnimations;
    std::vector<Weakpoint> m_weakpoints;

    engine::Ref<Actor> m_actor;
    engine::Ref<BattleActor> m_battleActor;
    engine::Ref<M3EnemyPosition> m_position;
    engine::Ref<ZT::Variables> m_plinthDD, m_rootDd;
    engine::Ref<engine::Graph> m_fsm;
    engine::Ref<engine::RectTransform> m_avatarRect;
    engine::Vector3 m_normalPosition;
    engine::Quaternion m_normalRotation;
    int m_specialTriggers = 0;
    int m_movesUntilAttack = 0, m_maxMovesUntilAttack = 0;
    eMoveCounterStyle m_moveStyle = eMoveCounterStyle::Standard;
    bool m_waitingForAttackContact = false;
    bool m_raceMode = false, m_plinthVisible = false, m_isDoingRoadTransition = false, m_canEarnMana = true;
    std::vector<int> m_lastWeakpointColumns;
    std::vector<engine::Ref<engine::TimelinePlayer>> m_attackTimelines;
    engine::Ref<engine::TimelinePlayer> m_blow; // that was played last
    engine::Ref<engine::TimelinePlayer> m_specialTimeline, m_hitTimeline, m_deathTimeline;
    std::vector<MoveOnAllyDead> m_moveOnAllyDead; // those that need most deaths first
    engine::TaskHandle m_newNormalPosTask;
    static const bool g_described;
};
