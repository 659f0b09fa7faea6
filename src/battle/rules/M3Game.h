#pragma once
// The rules of a battle's stage: who fights, what each hit does, specials, the enemies' turn and the end. The board hands it the tiles that
// break; the mission sets up each stage and is told how it ended.
//
// A hit is decided before it is seen: it moves an actor's predicted health at once, and the real one when it lands.
#include "battle/BattleEnums.h"
#include "battle/board/Cell.h"
#include "battle/board/TilePoint.h"
#include "battle/rules/DelayedEffects.h"
#include "device/FramerateTracker.h"
#include "engine/core/Event.h"
#include "engine/core/Vectors.h"
#include "foundation/scene/SceneSingleton.h"
#include <array>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <vector>

class Actor;
class ActorSpawnPoint;
class BattleActor;
class BattleActorData;
class BattleCamera;
class EnemyActor;
class M3EnemyPosition;
struct EnemyAttackEffect;
class PlayerHeroActor;
class SpecialLanding;

class M3Game : public ZT::SceneSingleton<M3Game>, public MeasuredBattle {
public:
    using eAttackStrength = ::eAttackStrength;
    using DelayedEffects = ::DelayedEffects;
    using ActorData = std::shared_ptr<BattleActorData>;
    using Enemies = engine::Scratch<engine::Ref<EnemyActor>>;
    using Heroes = engine::Scratch<engine::Ref<PlayerHeroActor>>;

    struct BoundsWithRotation {
        engine::Bounds m_bounds;
        engine::Quaternion m_rotation;
    };

    static constexpr float PORTION_OF_ENEMY_LOOKAT_BEFORE_ATTACK = 0.8f;

    // A mission sets up each stage with one of these. An empty entry among the enemies is an empty place of the layout, whose spawn points are
    // "<layoutPrefix>_<place>". False when there is nobody to fight: the log then says so.
    bool Init(int stageIndex, const std::vector<ActorData>& enemies, const std::string& layoutPrefix);
    bool InitTutorial(int stageIndex, const std::vector<ActorData>& enemies, const std::string& layoutPrefix,
                      const std::vector<int>& enemyMoves);
    bool InitRaid(const std::vector<ActorData>& enemies, const std::string& layoutPrefix); // and attacks of wars
    bool InitTitan(int stageIndex, const std::vector<ActorData>& enemies, const std::string& layoutPrefix);
    bool InitRace(const std::vector<ActorData>& enemies, const std::string& layoutPrefix);
    void InitTimeLimit(float baseTimeLimit, int buffExtraTime, double maxEndTimestamp); // server time, -1 for none
    engine::Event<std::string> m_initStageEvents;                                       // the layout of each stage that is set up
    void AddPostSpawnAction(engine::Action<> action) { m_postSpawnActions.push_back(std::move(action)); } // after the next enemies, once

    // Who fights
    const Heroes& PlayerActors() const { return m_playerActors; } // by place in the team
    const Enemies& GetEnemies() const { return m_enemyActors; }   // dead ones too
    engine::Ref<EnemyActor> GetEnemy(int index) const { return m_enemyActors.at(size_t(index)); }
    BattleActors HeroActors() const; // the same as battle actors
    BattleActors EnemyActors() const;
    BattleActors GetActiveEnemies() const; // whom specials can reach, from left to right
    bool AreEnemiesRemaining() const;
    bool IsAnybodyWaiting() const { return !m_unspawnedEnemies.empty(); } // for a place to become free
    int EnemiesRemaining() const { return m_enemiesRemaining; }           // in this stage and those that follow

    // The player's turn: tiles that break attack, heroes fire specials, items are thrown.
    bool ShouldBlockPlayerActions() const { return IsGameplayBusy() || m_timeRemaining == 0; }
    Enemies GetEnemiesHit(TilePoint tilePoint) const; // who stands in front over that column
    void DoGridAttack(engine::Vector3 hitPoint, eElement tileType, int combo, float hitTime, Enemies enemiesHit, TilePoint tilePoint,
                      Cell::eTileBuff tileBuff); // lands after that many seconds
    engine::Ref<EnemyActor> GetSelectedEnemy() const { return m_selectedEnemy ? m_selectedEnemy : m_focusEnemy; }
    void SetSelectedEnemy(Actor* actor);          // at whom specials aim; none selects nobody
    void TriggerSpecialAttack(BattleActor& hero); // unless the battle is busy or its time is up
    // Whom one effect reaches
    BattleActors GetSpecialTargets(BattleActor& attacker, const ActorSpecial::Effect& effect, const BattleActors& allies,
                                   const BattleActors& enemies, BattleActor* focusEnemy) const;
    // Of a battle item or a war's buff: nobody casts it.
    engine::Task DoStandaloneSpecialEffect(eHitType hitType, SpecialTargets targets, SpecialEffects specialEffects, std::string visualId,
                                           bool isPlayerTurn);

    // The enemies' turn, and the end
    void CheckForEnemyAttack(engine::Action<> callback); // called back when it is over
    void CheckForWin();
    void CheckForLoss();
    void QuitMission(bool submitResults);

    // How it stands
    bool IsReady() const { return m_isReady; }
    bool IsGameplayBusy() const;
    bool IsAttackInProgress() const { return m_attackCount > 0; } // tiles that have fired
    bool IsEnemyAttacking() const { return m_isEnemyAttacking; }
    bool AreVisualsEffectsPlaying() const;
    bool IsStageFinished() const override { return m_stageFinished; }
    float TimeRemaining() const { return m_timeRemaining; } // seconds; below 0 there is no clock
    int BuffTime() const { return m_buffTime; }             // of them, what a clan's buff added
    float ComboUiDuration() const { return m_comboUiDuration; }
    float VisualWarBuffProgress() const; // 0 to 1

    // What has happened
    int TotalTurns() const { return m_totalTurns; }
    int TotalTileHits() const { return m_totalTileHits; }
    int TotalDamageBuffTileHits() const { return m_totalDamageBuffTileHits; }
    int TotalManaBuffTileHits() const { return m_totalManaBuffTileHits; }
    int TotalEnemyAttacks() const { return m_totalEnemyAttacks; }
    int TotalEnemySpecials() const { return m_totalEnemySpecials; }
    std::vector<int> GetEnemyDamage() const; // for each place of the layout, then for those who waited
    int GetTitanStartHealth() const;
    int GetTitanEndHealth() const;
    int GetTitanDamage() const;

    // For those who take part in it: pictures, enemies who change places, lessons
    void WaitForVisuals(bool enable) { m_waitForVisualCount += enable ? 1 : -1; } // in pairs: the battle goes on after the last
    void AddEndOfTurnAction(engine::Action<> action) { m_endOfTurnActions.push_back(std::move(action)); }
    engine::Ref<EnemyActor> SpawnNextEnemy(M3EnemyPosition& position); // none when nobody waits
    void CalcEnemiesRemaining();
    bool ShouldReallocateEnemyMoves = false; // with the next frame
    void ShowEnemyPlinths();
    bool CanEarnMana = true;                                                            // heroes, from tiles
    void QueueTileDamage(const std::string& actorName, const std::vector<int>& damage); // what the next hits on it do
    void QueueStandardDamage(const std::string& actorName, const std::vector<int>& damage);

    // What the stage's camera frames
    BattleCamera& ActiveCamera() const;
    const std::vector<BoundsWithRotation>& CachedEnemyBounds() const { return m_cachedEnemyBounds; }
    float EnemyColumnScale() const { return (m_maxEnemyColumn - m_minEnemyColumn + 1) / 7; }
    float AvgEnemyViewportXOffset() const { return (3 - (m_minEnemyColumn + m_maxEnemyColumn) / 2) / 7; }
    void UpdateCachedEnemyBounds();
    void RecacheBounds();

    // For tools
    void DebugWinStage() {}
    void OnRenderDebugGUI() {}
    void DebugSetEnemies(const Enemies& enemies);
    bool m_allowDamage = true;                            // else hits change no health
    bool m_spendMana = true;                              // else specials cost none
    bool m_highDamage = false, m_highEnemyDamage = false; // on heroes, on enemies

    // A battle's user needs nothing below: these are the steps that the operations above are made of.

    // Setting up
    void SpawnPlayerTeam();
    void SpawnEnemies(const std::vector<ActorData>& enemyData, const std::string& layoutPrefix);
    engine::Ref<Actor> SpawnEnemyActor(eActorType actorType, int index, ActorSpawnPoint* spawnPoint, const std::string& actorTemplate);
    void CacheEnemyData();
    void AssignStartingMoves();

    // How strong a hit is
    eAttackStrength GetAttackStrength(eElement attacker, eElement victim) const;
    static float GetDamageMultiplier(eAttackStrength strength);
    static float Theta(); // the luck of a hit: 0 is none, from -0.5 to 0.5
    int TileToEnemyDamage(eElement tileColour, EnemyActor& enemy, float comboStrength);
    int StandardDamage(BattleActor& attacker, BattleActor& defender, float specialPower, bool useBaseDefence);

    // Every hit, heal and status: positive points hurt, negative ones heal.
    int TriggerPreDamage(BattleActor& target, int hp, bool checkBuffs); // its final size, which predicted health takes at once
    void TriggerDamage(BattleActor& target, BattleActor* attacker, int hp, eHitType hitType, eAttackStrength attackStrength,
                       bool willCounter);
    // For later, also beyond a revival that is on its way.
    engine::Action<> DamageToCome(BattleActor& target, BattleActor* attacker, int hp, eHitType hitType, eAttackStrength attackStrength,
                                  bool willCounter);
    void InstantDamage(BattleActor& target, BattleActor* attacker, int hp, eHitType hitType, eAttackStrength attackStrength,
                       bool willCounter);
    void ShowActorStatus(BattleActor& target, eAttackStrength attackStrength);
    void GetDamageReceivers(BattleActor& target, BattleActors& output) const;
    // With effects they land when these do, without at once.
    int GenerateCounterDamage(BattleActor& target, int incomingDamage, DelayedEffects* effects);
    void ProcessCounterAttack(BattleActor* attacker, int counterHp, eHitType hitType, DelayedEffects* effects);
    void ApplyBuffHeal(eHitType hitType, BattleActor& target, float rawHp, bool useHealScale);
    void ApplyHealEffect(eHitType hitType, DelayedEffects& effects, BattleActor* source, BattleActor& target, BattleActor* resolveTarget,
                         float rawHp);
    void TriggerHeroMana(eElement tileType, bool ghostTile, bool extraMana); // ghost: it has hit nobody

    // Specials: whom all effects of one reach, and what they do there
    SpecialTargets GetSpecialTargets(BattleActor& attacker, const BattleActors& allies, const BattleActors& enemies, BattleActor* selection,
                                     engine::Ref<BattleActor>& focusEnemy) const;
    BattleActors GetRandomTargets(const ActorSpecial::Effect& effect, BattleActors sourceTargets) const;
    std::shared_ptr<DelayedEffects> ApplySpecial(BattleActor& attacker, SpecialTargets targets, bool isPlayerTurn);
    void ApplySpecialEffects(eHitType hitType, DelayedEffects& effects, BattleActor* attacker, const SpecialEffects& specialEffects,
                             const SpecialTargets& targets, bool isPlayerTurn);

    // The end
    bool ShouldWin() const;
    bool ShouldLose() const;
    void LogGameplayError(const std::string& error);

    // MeasuredBattle
    bool IsOver() const override { return false; }
    void AddFacts(const engine::Value& facts) const override;

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    using Damage = std::map<std::string, std::vector<int>>; // by actor, the next first

    // Setting up
    bool InitLevel(int stageIndex, const std::string& layoutPrefix, const std::vector<int>* enemyMoves);
    engine::Ref<EnemyActor> SpawnEnemy(int index, ActorSpawnPoint& point, const ActorData& data, bool isInCar);
    void DropSelectionOfTaunted();
    bool StepClock(); // false when time is up while the battle still goes on

    // Tiles
    engine::Task DamageEnemySimple(Enemies enemies, eElement colour, float comboStrength, float hitTime, TilePoint tilePoint,
                                   Cell::eTileBuff tileBuff);
    engine::Task WaitForMissedAttack(eElement colour, float hitTime, Cell::eTileBuff tileBuff);
    int HitEnemy(EnemyActor& enemy, eElement colour, float comboStrength, TilePoint tilePoint, Cell::eTileBuff tileBuff, int& counter);
    // Of a tile or an enemy, on all who share it. Gives what the target strikes back with.
    int LandBlow(BattleActor& target, BattleActor* attacker, int damage, eAttackStrength strength, eAttackStrength othersStrength);
    void ExplainMissingHero(eElement colour);

    // Specials
    engine::Task ActivateSpecialAbility(engine::Ref<BattleActor> hero);
    engine::Task WaitForLanding(std::shared_ptr<SpecialLanding> landing, std::string whose);

    // The enemies' turn
    engine::Task ProcessEnemyUpdate(engine::Action<> callback);
    engine::Task CheckForEndOfTurnAction();
    engine::Task EnemiesAct();
    engine::Task CountWarBuff();
    engine::Task FireWarBuff();
    engine::Task EnemyTurn(engine::Ref<EnemyActor> enemy);
    engine::Task EnemySpecial(engine::Ref<EnemyActor> enemy);
    engine::Task EnemyAttack(engine::Ref<EnemyActor> enemy);
    float MoveToAttackPosition(EnemyActor& enemy); // gives the seconds until it is there
    bool Strike(BattleActor& attacker, BattleActor& hero);
    engine::Task Shake(EnemyAttackEffect effect);
    void BuffTitanTiles();
    void ApplyEndOfTurnBuffs(BattleActor& actor);
    void DecrementBuffs(bool isEndOfPlayerTurn);
    void DecrementBuffs(BattleActor& actor, bool isEndOfPlayerTurn);

    // The end
    engine::Task EndStageAfterSpecials();
    void CheckTargetHealth(const char* label);
    bool HasClock() const { return m_timeRemaining >= 0; } // it would run out while a lesson is read
    void OfferLessons();
    void CheckForAimSpecialTutorial();
    void CheckForUseBattleItemTutorial();

    Heroes m_playerActors;                     // by place in the team
    Enemies m_enemyActors;                     // as they were spawned
    std::vector<ActorData> m_unspawnedEnemies; // wait for a place
    engine::Ref<EnemyActor> m_selectedEnemy;   // by the player
    engine::Ref<EnemyActor> m_focusEnemy;      // by the latest special
    int m_focusSpecialActivations = 0;
    int m_attackCount = 0;
    bool m_isReady = false, m_isEnemyAttacking = false;
    bool m_stageFinished = false, m_waitingForHudReady = false;
    int m_enemiesRemaining = 0;

    int m_totalTurns = 0, m_totalTileHits = 0, m_totalDamageBuffTileHits = 0, m_totalManaBuffTileHits = 0;
    int m_totalEnemyAttacks = 0, m_totalEnemySpecials = 0;
    int m_lastTileTurn = -1;
    std::array<int, 5> m_lastTurnTilesMade{}; // by colour
    std::vector<int> m_actorStartHealth;      // -1 for an empty place

    int m_warBuffTurns = 0, m_maxWarBuffTurns = 0, m_warBuffActivations = 0;
    bool m_bonusDamageTilesEnabled = false, m_bonusManaTilesEnabled = false; // of a clan against its titan

    // Real time since the start; -1 until it is known
    double m_battleEndTime = -1, m_maxBattleEndTime = -1;
    float m_timeRemaining = -1;
    int m_buffTime = 0;

    Damage m_queuedTileDamage, m_queuedStandardDamage;
    std::vector<engine::Action<>> m_postSpawnActions, m_endOfTurnActions;
    bool m_showNoHeroTutorial = true;
    bool m_showPlinths = false;
    float m_comboUiDuration = 3;
    double m_minEnemyAttackTime = 0;   // game time, for those who wait until a combo was seen
    float m_restTimeFromKnockback = 0; // of the camera
    int m_waitForVisualCount = 0, m_activeSpecialCount = 0;
    bool m_checkTargetHealth = true, m_warnVfxTimeout = true; // each is reported once
    std::vector<BoundsWithRotation> m_cachedEnemyBounds;
    float m_minEnemyColumn = 0, m_maxEnemyColumn = 0;
    static const bool g_described;
};
