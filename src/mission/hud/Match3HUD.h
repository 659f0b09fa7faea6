#pragma once
// The screen over a running battle: portraits, plates over the enemies, numbers, the combo, the clock, battle items. It shows what the rules
// tell it, and hands on what the player does: a tap on an enemy aims at it, a long press tells about it.
//
// It stands on "Match3GridScreen", which comes with the level of the missions: before that there is none.
#include "battle/around/BattleHud.h"
#include "battle/around/BattleVisuals.h"
#include "foundation/pools/SimpleSceneObjectPool.h"
#include "gamedata/effects/ActorSpecial.h"
#include "mission/hud/EnemyPlinths.h"
#include "mission/hud/GridShake.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {
class Graph;
}
namespace ZT {
class FEScreen;
}
class BattleItemTarget;
class BattleItemWidget;
class HPWidget;
class IngameColumnHighlight;
class MissionController;
class PlayerHeroDescriptionWidget;
class PlayerHeroWidget;

class Match3HUD : public ZT::SingletonFEScreen<Match3HUD>, public BattleHud {
public:
    using GridShakeParams = GridShake::Params;
    using eShakeType = GridShake::eShakeType;
    using FloatingPlinth = EnemyPlinths::FloatingPlinth;
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;

    // What the battle tells it
    bool IsHudReady() const override { return m_isHudReady; }
    bool ClickHeroPortrait() override;
    bool IsAsking() const override;
    void TellOverrun(const engine::Action<bool>& onClosed) override;
    void OnStageReady(int stageIndex) override;
    void SetCombo(int combo, float comboStrength) override;
    void AbortComboAnim() override;
    void AddTileShake(int /*combo*/) override { AddTileShake(); }
    void AddTileShake() { m_shake.AddTile(); }
    void AddBombShake() override { m_shake.AddBomb(); }
    void AddGemShake() override { m_shake.AddGem(); }
    void ShowColumns(int first, int last) override;
    void HideColumns() override;
    void OnEnemyDamaged(Actor& enemy, int hp, eAttackStrength strength, Vector3 hitPoint, bool willCounter) override;
    void OnHeroDamaged(BattleActor& hero, int hp, eAttackStrength strength, bool willCounter) override;
    void OnManaBuff(BattleActor& hero) override;
    void OnSpecialAttackFired(BattleActor& hero) override;
    void TellNoMoveIsLeft() override;
    void ShowSpecialName(const std::string& name) override;
    void OnWarBuffChange(float progress) override;
    void PreWarmScreenEffect(const std::string& effect, int poolSize) override;
    void FireScreenEffect(const std::string& effect) override;
    engine::Ref<ZT::Variables> AddPlinth(ZT::Variables* original, engine::Transform* anchor, EnemyActor& enemy) override;
    void SetPlinthEnabled(EnemyActor& enemy, bool enabled) override { m_plinths.SetEnabled(enemy, enabled); }

    // What attacks do to it while they are shown
    void SkipNextSpecialName() { m_skipSpecialName = true; }                              // the next banner stays blank
    engine::Ref<engine::Transform> GetCardWidgetTransform(const BattleActor& hero) const; // without a portrait, that of all effects
    void SetShake(Vector2 offset, bool hero);                                             // of the portraits, else of everything
    void DarkenHeroes(const BattleActors& targets);                                       // all portraits but those between them
    void FireSpecialProjectile(const BattleActor& from, BattleActor& to, const std::string& projectileName, float duration);
    void FireSpecialProjectile(Vector3 fromPos, BattleActor& to, const std::string& projectileName, float duration);
    Vector3 GetViewportPos(const BattleActor& actor) const; // from 0 to 1; zero for heroes without a portrait

    // Battle items
    void BattleItemClicked(BattleItemWidget& widget);
    void CancelBattleItem();
    void BattleItemTargetClicked(BattleActor& actor);
    bool IsItemSelected() const { return bool(m_selectedItem); }
    int GetBattleItemTargetIndex(const BattleActor& actor) const; // -1: not marked
    Vector2 LastItemViewportPos;                                  // where the last one was used, from 0 to 1

    static inline const engine::WorldLocal<bool> g_showWinLevelButton; // for developers

    // The tutorial
    void TutorialHighlight(EnemyActor& enemy);
    void SelectTutorialEnemy();

    // Its buttons and graphs
    void OnMissionFinished(eMissionState state);
    void ToggleAutoplay();
    void WinStage();
    void ShowBusy();
    void ShowColourGuide(bool show);
    bool HandleBackButton(); // whether it closed the colour guide
    void UpdateUiEnabled();  // after a change of what developers hide

    void Awake() override;
    void Start() override;
    void OnDestroy() override;
    void Update() override;
    void LateUpdate() override;

private:
    void OnTransitionInStarted();
    void OnTransitionInFinished() { m_isHudReady = true; }
    void OnTransitionOutStarted() { m_isHudReady = false; }
    void OnTransitionOutFinished();

    void ShowMission(const MissionController& mission);
    void ShowWarBuff(const MissionController& mission);
    void ShowStage();
    void UpdateGridState(const MissionController* mission);
    void UpdateCriteria();
    void UpdateRacePosition();
    void UpdateEnemyTouches();
    void WarnOfCounterAttacks();
    void UpdateTargetReticule(EnemyActor* enemy);
    engine::Ref<BattleActor> FindTouchedEnemy(Vector2 point) const;
    engine::Ref<PlayerHeroWidget> FindPortrait(const BattleActor& hero) const;
    engine::Task ShowPositionLater(int position);
    engine::Task PressPortrait(engine::Ref<PlayerHeroWidget> portrait);
    engine::Task FlyProjectile(Vector3 from, engine::Ref<BattleActor> to, float duration);
    BattleItemTarget& TargetWidget(size_t index);
    BattleActors FindItemTargets(const ActorSpecial::Effect& effect, BattleActor& tapped) const;

    // Of its template
    engine::Ref<engine::RectTransform> m_targetReticle; // beside all that floats over the enemies
    engine::Ref<engine::RectTransform> m_tutorialEnemyHighlight;
    engine::Ref<engine::Transform> m_grid; // moved by shakes
    engine::Ref<engine::RectTransform> m_specialProjectile;
    engine::Ref<engine::Graph> m_specialNameFsm, m_comboFsm;
    GridShake m_shake;
    engine::Ref<BattleItemTarget> m_itemTargetTemplate;
    engine::Ref<engine::RectTransform> m_darkenLeft, m_darkenRight;
    engine::Ref<engine::RectTransform> m_rootShakePivot, m_heroShakePivot;
    engine::Ref<engine::SceneObject> m_colourGuideClose;
    engine::Ref<engine::RectTransform> m_board; // what it covers of the street isn't drawn

    std::vector<engine::Ref<PlayerHeroWidget>> m_playerHeroWidgets;
    engine::Ref<PlayerHeroDescriptionWidget> m_descriptionWidget;
    engine::Ref<HPWidget> m_hpWidget;
    engine::Ref<IngameColumnHighlight> m_columnHighlight;
    engine::Ref<engine::Graph> m_fsm;
    engine::Ref<ZT::FEScreen> m_screen;
    EnemyPlinths m_plinths;
    bool m_preventBarsOverlappingY = false;
    std::unordered_map<std::string, ZT::SimpleSceneObjectPool> m_screenEffectPools;
    std::vector<engine::Ref<engine::RectTransform>> m_projectilePool;
    std::vector<engine::Ref<BattleItemTarget>> m_targetWidgets; // in use from the first on
    engine::Ref<BattleItemWidget> m_selectedItem;
    engine::Ref<EnemyActor> m_tutorialEnemy, m_aimedEnemy;
    double m_holdTouchTime = 0; // real time; 0: nobody touches an enemy
    engine::Ref<BattleActor> m_holdTouchActor;
    bool m_isHudReady = false, m_skipSpecialName = false;

    // What was shown last
    bool m_countsEnemies = false; // also when the last one has fallen: he may come back
    int m_lastTimeSeconds = -1, m_enemiesRemaining = 0, m_resourceTotal = 0, m_lastPosition = -1;
    bool m_gridActive = false;
    static const bool g_described;
};
