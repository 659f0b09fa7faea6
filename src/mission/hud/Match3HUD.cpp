#include "mission/hud/Match3HUD.h"
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleCamera.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include "engine/core/WorldLocal.h"
#include "engine/graph/Graph.h"
#include "engine/input/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/picture/Camera.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/pointer/Handlers.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/Debug.h"
#include "foundation/debug/DebugPanel.h"
#include "foundation/debug/UiDebugConfig.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "mission/hud/BattleItemTarget.h"
#include "mission/hud/HPWidget.h"
#include "mission/hud/IngameColumnHighlight.h"
#include "mission/hud/PlayerHeroDescriptionWidget.h"
#include "mission/hud/PlayerHeroWidget.h"
#include "mission/kinds/MissionKind.h"
#include "mission/MissionController.h"
#include "player/PlayerTutorial.h"
#include "player/WhoPlays.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/Variables.h"
#include "ui/pointer/ForwardEvents.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Camera;
using engine::Input;
using engine::RectTransform;
using engine::Ref;
using engine::SceneObject;
using engine::World;
using ZT::Localization;

static constexpr double HOLD_TIME = 0.5;      // seconds until a press tells about an enemy
static constexpr float ENEMIES_ABOVE = 0.65f; // of the screen's height
static constexpr int COLUMNS = BattleCamera::COLUMNS;

static std::string EnemiesRemainingText(int count) { return Localization::Format("TEXT_XEnemiesRemaining", count); }

void Match3HUD::Awake()
{
    SingletonFEScreen::Awake();
    Provide(this);
    m_descriptionWidget = GetBelow<PlayerHeroDescriptionWidget>(true);
    m_columnHighlight = GetBelow<IngameColumnHighlight>(true);
    m_playerHeroWidgets = Owner().GetAllBelow<PlayerHeroWidget>(true);
    m_hpWidget = GetBelow<HPWidget>(true);
    m_fsm = Get<engine::Graph>();
    m_screen = Get<ZT::FEScreen>();
    if (m_specialProjectile) {
        m_projectilePool = {m_specialProjectile};
        m_specialProjectile->Owner().SetActive(false);
    }
    if (m_tutorialEnemyHighlight) m_tutorialEnemyHighlight->Owner().SetActive(false);
    const Ref<BoardEffects> effects = GetBelow<BoardEffects>(true);
    for (const Ref<PlayerHeroWidget>& portrait : m_playerHeroWidgets) {
        portrait->SetDescriptionWidget(m_descriptionWidget);
        if (effects) effects->Register(portrait.Get()); // for its mana
    }
    UpdateUiEnabled();
}

void Match3HUD::Start() { DebugPanel::RegisterSection("Hud", 10, {}); }
void Match3HUD::OnDestroy() { DebugPanel::UnregisterSection("Hud"); }

// Being shown

void Match3HUD::OnTransitionInStarted()
{
    M3Game& game = *M3Game::Instance();
    const M3Game::Heroes& heroes = game.PlayerActors();
    const size_t first = m_playerHeroWidgets.size() > heroes.size() ? (m_playerHeroWidgets.size() - heroes.size()) / 2 : 0;
    for (size_t i = 0; i < m_playerHeroWidgets.size(); ++i) {
        const bool isUsed = i >= first && i - first < heroes.size();
        m_playerHeroWidgets[i]->Owner().SetActive(isUsed);
        if (isUsed) m_playerHeroWidgets[i]->Init(*heroes[i - first]);
    }
    m_dd->SetVariable("num_heroes", int(heroes.size()));
    if (const Ref<MissionController> mission = MissionController::Instance()) ShowMission(*mission);
    m_dd->SetVariable("autoplay_active", M3Autoplay::Instance() && M3Autoplay::Instance()->IsActive());
    m_dd->SetVariable("show_busy", false);
    ShowColourGuide(false);
    CancelBattleItem();
    m_dd->SetVariable("battle_item_selected", false);
    m_dd->SetVariable("combo_ui_duration", game.ComboUiDuration());
    ShowStage();
    m_gridActive = true;
    m_dd->SetVariable("grid_active", true);
    game.ShowEnemyPlinths();
    for (const Ref<RectTransform>& panel : {m_darkenLeft, m_darkenRight})
        if (panel) panel->Owner().SetActive(false);
}

void Match3HUD::ShowMission(const MissionController& mission)
{
    const MissionScreens screens = mission.GetScreens();
    const bool isAutoplayUnlocked =
        PlayerData::Instance() && PlayerData::GetNextCampaignLevel() >= ClientTweakParams::Instance()->m_autoplayUnlockCampaignLevel;
    const bool showAutoplay = isAutoplayUnlocked && screens.m_hudAutoplay;
    const bool isTutorialOver = PlayerData::Instance() && PlayerData::GetTutorial()->IsLessonDone(PlayerTutorial::eLesson::Epilogue);
    m_dd->SetVariable("show_resource_total", screens.m_countsResources);
    m_dd->SetVariable("show_win_button", *g_showWinLevelButton);
    m_dd->SetVariable("show_autoplay_button", showAutoplay);
    m_dd->SetVariable("show_quit_button", (showAutoplay && isTutorialOver) || screens.m_hudAlwaysQuit);
    m_dd->SetVariable("presentation_type", mission.MissionPresentationType);
    m_dd->SetVariable("battle_items_enabled", mission.AreBattleItemsEnabled());
    if (mission.MissionPresentationType == ePresentationType::War) ShowWarBuff(mission);
    if (mission.MissionPresentationType != ePresentationType::Race) m_dd->SetVariable("position", "");
    m_resourceTotal = mission.ResourceTotal;
    m_dd->SetVariable("resource_total", m_resourceTotal);
    OnStageReady(mission.GetCurrentStageIndex());
}

void Match3HUD::ShowWarBuff(const MissionController& mission)
{
    const WarParams::eBuff buff = mission.GetWarBuff();
    m_dd->SetVariable("war_buff", buff);
    m_dd->SetVariable("war_buff_level", mission.WarBuffLevel);
    m_dd->SetVariable("war_buff_progress", M3Game::Instance()->VisualWarBuffProgress());
    const auto stats = FindRow(WarParams::Instance()->m_buffStats, &WarParams::Buff::m_buff, buff);
    if (!stats) return;
    const int turns = stats->m_levels.at(size_t(mission.WarBuffLevel)).m_numTurns;
    m_dd->SetVariable("war_buff_description",
                      Localization::Format(fmt::format("TEXT_WarBuffDescription_{}", engine::EnumText(buff)), turns));
}

void Match3HUD::ShowStage()
{
    const M3Game& game = *M3Game::Instance();
    m_lastTimeSeconds = m_lastPosition = -1; // of the mission before
    m_enemiesRemaining = game.EnemiesRemaining();
    m_countsEnemies = m_enemiesRemaining > 0;
    m_dd->SetVariable("enemies_remaining", m_enemiesRemaining ? EnemiesRemainingText(m_enemiesRemaining) : "");
    float comboScale = 1;
    for (const Ref<EnemyActor>& enemy : game.GetEnemies())
        if (enemy) comboScale = std::min(comboScale, enemy->m_maxComboUiScale);
    m_dd->SetVariable("combo_ui_scale", comboScale);
    if (game.TimeRemaining() >= 0) return;
    m_dd->SetVariable("time_remaining", -1);
    m_dd->SetVariable("base_time_remaining", -1);
    m_dd->SetVariable("has_buff_time", false);
}

void Match3HUD::OnTransitionOutFinished() { m_dd->SetVariable("combo", 0); }

bool Match3HUD::IsAsking() const
{
    const auto screens = ZT::FEScreenManager::Instance();
    return screens && screens->IsScreenOnStack("ConfirmationScreen", true);
}

void Match3HUD::TellOverrun(const engine::Action<bool>& onClosed)
{
    ConfirmationDialog::Instance()->Tell("TEXT_TurfWarBattleOverrun_Title", "TEXT_TurfWarBattleOverrun_Body", "game", onClosed);
}

void Match3HUD::OnStageReady(int stageIndex)
{
    m_dd->SetVariable("stage_index", stageIndex);
    if (MissionController::Instance()) m_dd->SetVariable("stage_count", MissionController::Instance()->GetStageCount());
}

// Each frame

void Match3HUD::Update()
{
    if (ZT::FEScreenManager::Instance() && ZT::FEScreenManager::Instance()->IsScreenOnStack(m_screen)) {
        const Ref<MissionController> mission = MissionController::Instance();
        if (!mission) Debug::LogError("Null MissionControlller", this);
        if (!M3Game::Instance()) Debug::LogError("Null M3Game", this);
        if (M3Game::Instance()) {
            UpdateGridState(mission);
            UpdateCriteria();
            if (mission && mission->MissionPresentationType == ePresentationType::Race) UpdateRacePosition();
            UpdateEnemyTouches();
            WarnOfCounterAttacks();
        }
    }
    if (m_grid && m_shake.IsRunning()) m_grid->SetLocalPosition(m_shake.Step(World::Current().DeltaTime()));
}

// After the cars and the camera have moved.
void Match3HUD::LateUpdate()
{
    const bool hidesStreet = m_isHudReady && m_board && m_board->Owner().IsActive(); // not while it fades
    if (const Ref<Camera> camera = Camera::Main()) camera->SetHiddenBelow(hidesStreet ? m_board->ViewportBounds().YMax() : 0);
    m_plinths.Place(m_preventBarsOverlappingY);
    if (!M3Game::Instance() || !ZT::FEScreenManager::Instance() || !ZT::FEScreenManager::Instance()->IsScreenOnStack(m_screen)) return;
    // A finger on an enemy aims at once; the battle hears of it when it goes up.
    const Ref<BattleActor> touched = m_holdTouchTime != 0 ? m_holdTouchActor : nullptr;
    UpdateTargetReticule(touched ? touched->GetBelow<EnemyActor>() : M3Game::Instance()->GetSelectedEnemy());
}

void Match3HUD::UpdateGridState(const MissionController* mission)
{
    const M3Game& game = *M3Game::Instance();
    const Ref<Match3Controller> board = Match3Controller::Instance();
    const bool isActive = !game.IsEnemyAttacking() && (game.AreEnemiesRemaining() || (board && board->IsBusy()));
    if (std::exchange(m_gridActive, isActive) != isActive) m_dd->SetVariable("grid_active", isActive);
    if (mission && std::exchange(m_resourceTotal, mission->ResourceTotal) != mission->ResourceTotal)
        m_dd->SetVariable("resource_total", m_resourceTotal);
}

void Match3HUD::UpdateCriteria()
{
    const M3Game& game = *M3Game::Instance();
    if (game.TimeRemaining() >= 0) {
        const int seconds = int(game.TimeRemaining()), buffTime = game.BuffTime();
        if (std::exchange(m_lastTimeSeconds, seconds) != seconds) {
            m_dd->SetVariable("time_remaining", seconds);
            m_dd->SetVariable("base_time_remaining", std::max(0, seconds - buffTime));
            m_dd->SetVariable("buff_time_remaining", std::min(seconds, buffTime));
            m_dd->SetVariable("has_buff_time", buffTime != 0);
        }
    }
    const int enemies = game.EnemiesRemaining();
    if (m_countsEnemies && std::exchange(m_enemiesRemaining, enemies) != enemies)
        m_dd->SetVariable("enemies_remaining", EnemiesRemainingText(enemies));
}

static std::string PositionText(int position) { return fmt::format("{}{}", position, ZT::StringUtils::GetSuffixForNumber(position)); }

void Match3HUD::UpdateRacePosition()
{
    const int position = M3Game::Instance()->EnemiesRemaining() + 1;
    const int before = std::exchange(m_lastPosition, position);
    if (before == -1) {
        m_dd->SetVariable("position", PositionText(position));
        engine::Notice::Show(Localization::Get("TEXT_RaceBegins"));
    } else if (before != position)
        StartTask(ShowPositionLater(position));
}

engine::Task Match3HUD::ShowPositionLater(int position)
{
    co_await engine::Seconds(1); // until the car has fallen behind
    m_dd->SetVariable("position", PositionText(position));
}

// Who hits such an enemy without a thought can fall by his own blow. It is told once in each game.
void Match3HUD::WarnOfCounterAttacks()
{
    static const engine::WorldLocal<bool> g_hasWarned;
    if (*g_hasWarned || (M3Autoplay::Instance() && M3Autoplay::Instance()->IsActive())) return;
    for (const Ref<EnemyActor>& enemy : M3Game::Instance()->GetEnemies()) {
        if (!enemy || enemy->Health().IsDead()) continue;
        const BattleActor& actor = *enemy->GetBattleActor();
        const int share = actor.Buffs().GetBuffPower(eActorBuffType::CounterAttack);
        if (share <= 0) continue;
        *g_hasWarned = true;
        return engine::Notice::Show(ZT::Localization::Format("TEXT_BewareOfCounterAttacks", actor.Data()->Name, share));
    }
}

// Fingers on enemies

void Match3HUD::UpdateEnemyTouches()
{
    M3Game& game = *M3Game::Instance();
    const Input& input = Input::Instance();
    const double now = World::Current().GetClock().RealTime();
    const Vector2 point = input.MousePosition();
    if (input.WentDown(engine::eMouse::Left) && game.AreEnemiesRemaining() && game.TimeRemaining() != 0 && !IsItemSelected() &&
        point.y > ENEMIES_ABOVE * engine::Picture::Instance().Size().y && engine::EventSystem::Raycast(point).empty()) {
        m_holdTouchTime = now + HOLD_TIME;
        m_holdTouchActor = FindTouchedEnemy(point);
    }
    if (m_holdTouchTime != 0 && m_holdTouchActor && now > m_holdTouchTime) {
        m_holdTouchTime = 0;
        if (m_descriptionWidget) m_descriptionWidget->Show(*m_holdTouchActor->Data());
    }
    if (!input.WentUp(engine::eMouse::Left)) return;
    if (std::exchange(m_holdTouchTime, 0) != 0)
        game.SetSelectedEnemy(m_holdTouchActor ? m_holdTouchActor->GetActor().Get() : nullptr);
    else if (m_descriptionWidget && std::exchange(m_holdTouchActor, nullptr))
        m_descriptionWidget->Hide();
}

Ref<BattleActor> Match3HUD::FindTouchedEnemy(Vector2 point) const
{
    if (const Ref<EnemyActor> enemy = m_plinths.FindAt(point)) return enemy->GetBattleActor();
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return {};
    const float width = M3Game::Instance()->ActiveCamera().BoardWidth();
    const float across = point.x / engine::Picture::Instance().Size().x - (1 - width) / 2;
    const int column = std::clamp(int(std::floor(across / (width / COLUMNS))), 0, COLUMNS - 1);
    for (const auto& hit : engine::BoxCollider::RaycastAll(camera->ScreenToRay(point), engine::Layers::Mask({"Enemy"}))) {
        const Ref<Actor> actor = hit.m_collider->GetAbove<Actor>();
        const Ref<EnemyActor> enemy = actor ? actor->GetBelow<EnemyActor>() : nullptr;
        if (enemy && enemy->M3Position().Covers(column)) return enemy->GetBattleActor();
    }
    return {};
}

void Match3HUD::UpdateTargetReticule(EnemyActor* enemy)
{
    if (!m_targetReticle) return;
    const Ref<Camera> camera = Camera::Main();
    const bool isShown = enemy && camera && enemy->Health().IsAlive();
    if (std::exchange(m_aimedEnemy, enemy).Get() != enemy) m_targetReticle->Owner().SetActive(false); // it closes in anew
    m_targetReticle->Owner().SetActive(isShown);
    if (!isShown) return;
    const Vector2 centre(enemy->GetActor()->GetViewportBounds(*camera).m_centre);
    m_targetReticle->SetAnchors(centre, centre);
    m_targetReticle->SetAnchoredPosition({});
}

void Match3HUD::TutorialHighlight(EnemyActor& enemy)
{
    m_tutorialEnemy = &enemy;
    const engine::Bounds bounds = enemy.GetActor()->GetViewportBounds(*Camera::Main());
    m_tutorialEnemyHighlight->Owner().SetActive(true);
    m_tutorialEnemyHighlight->SetAnchors(Vector2(bounds.Min()), Vector2(bounds.Max()));
}

void Match3HUD::SelectTutorialEnemy()
{
    m_tutorialEnemyHighlight->Owner().SetActive(false);
    M3Game::Instance()->SetSelectedEnemy(m_tutorialEnemy->GetActor());
    UpdateTargetReticule(m_tutorialEnemy);
}

// What the battle tells

void Match3HUD::SetCombo(int combo, float comboStrength)
{
    m_dd->SetVariable("combo_strength", std::nearbyint((comboStrength - 1) * 100));
    m_dd->SetVariable("combo", combo);
    if (combo < 2 || !SoundManager2D::Instance()) return;
    if (const auto chime = SoundManager2D::Instance()->PlaySound("combo_chime"))
        chime->SetPitch(0.8f + std::fmod(float(combo) * 0.05f, 20.f));
}

void Match3HUD::AbortComboAnim()
{
    if (m_comboFsm) m_comboFsm->SendEvent("ON_ABORT_ANIM");
}

void Match3HUD::ShowColumns(int first, int last)
{
    if (m_columnHighlight) m_columnHighlight->Show(first, last);
}

void Match3HUD::HideColumns()
{
    if (m_columnHighlight) m_columnHighlight->Hide();
}

void Match3HUD::OnEnemyDamaged(Actor& enemy, int hp, eAttackStrength strength, Vector3 hitPoint, bool willCounter)
{
    if (m_hpWidget && m_hpWidget->Owner().IsActive()) m_hpWidget->AddHit(enemy, hp, strength, hitPoint, willCounter);
}

void Match3HUD::OnHeroDamaged(BattleActor& hero, int hp, eAttackStrength strength, bool willCounter)
{
    for (const Ref<PlayerHeroWidget>& portrait : m_playerHeroWidgets) portrait->OnDamaged(hero, hp, strength, willCounter);
}

void Match3HUD::OnManaBuff(BattleActor& hero)
{
    if (const Ref<PlayerHeroWidget> portrait = FindPortrait(hero)) portrait->OnManaBuff();
}

void Match3HUD::OnSpecialAttackFired(BattleActor& hero)
{
    const std::string &key = hero.Data()->SpecialName, *name = Localization::Find(key);
    m_dd->SetVariable("special_name", name ? *name : key);
    for (const Ref<PlayerHeroWidget>& portrait : m_playerHeroWidgets) portrait->OnSpecialAttackFired(hero);
}

void Match3HUD::TellNoMoveIsLeft() { engine::Notice::Show(ZT::Localization::Get("TEXT_NoMoveIsLeft")); }

void Match3HUD::ShowSpecialName(const std::string& name)
{
    if (std::exchange(m_skipSpecialName, false))
        m_dd->SetVariable("special_name", " ");
    else if (const std::string* text = Localization::Find(name))
        m_dd->SetVariable("special_name", *text);
    else
        return;
    if (m_specialNameFsm) m_specialNameFsm->SendEvent("ON_TRIGGER");
}

void Match3HUD::OnWarBuffChange(float progress) { m_dd->SetVariable("war_buff_progress", progress); }

Ref<ZT::Variables> Match3HUD::AddPlinth(ZT::Variables* original, engine::Transform* anchor, EnemyActor& enemy)
{
    if (!original || !m_targetReticle) return {};
    return m_plinths.Add(*original, anchor, enemy, m_targetReticle->Owner());
}

// Portraits

Ref<PlayerHeroWidget> Match3HUD::FindPortrait(const BattleActor& hero) const
{
    const auto shows = [&hero](const Ref<PlayerHeroWidget>& portrait) { return portrait->BattleActor().Get() == &hero; };
    const auto found = std::ranges::find_if(m_playerHeroWidgets, shows);
    return found == m_playerHeroWidgets.end() ? nullptr : *found;
}

bool Match3HUD::ClickHeroPortrait()
{
    for (const Ref<PlayerHeroWidget>& portrait : m_playerHeroWidgets) {
        const Ref<BattleActor> hero = portrait->BattleActor();
        if (!hero || !hero->IsManaReady() || hero->Buffs().HasBuff(eActorBuffType::Silence)) continue;
        StartTask(PressPortrait(portrait));
        return true;
    }
    return false;
}

engine::Task Match3HUD::PressPortrait(Ref<PlayerHeroWidget> portrait)
{
    const Ref<ZT::UIForwardPressEvents> forwarder = portrait->GetBelow<ZT::UIForwardPressEvents>();
    const Ref<SceneObject> face = forwarder ? &forwarder->Owner() : &portrait->Owner();
    engine::PointerEventData press;
    engine::Events::Send(face, &engine::IPointerDownHandler::OnPointerDown, press);
    co_await engine::Seconds(0.2);
    engine::Events::Send(face, &engine::IPointerUpHandler::OnPointerUp, press);
    portrait->OnSpecialClicked(true);
}

// Its buttons and graphs

void Match3HUD::OnMissionFinished(eMissionState state)
{
    if (!m_fsm || state == eMissionState::Active) return;
    m_fsm->SendEvent(state == eMissionState::Won ? "ON_WON" : state == eMissionState::Lost ? "ON_LOST" : "ON_TIME_UP");
}

void Match3HUD::ToggleAutoplay()
{
    M3Autoplay::Instance()->Toggle();
    m_dd->SetVariable("autoplay_active", M3Autoplay::Instance()->IsActive());
}

void Match3HUD::WinStage() { M3Game::Instance()->DebugWinStage(); }
void Match3HUD::ShowBusy() { m_dd->SetVariable("show_busy", true); }

void Match3HUD::ShowColourGuide(bool show) { m_dd->SetVariable("show_colour_guide", show); }

bool Match3HUD::HandleBackButton()
{
    if (!m_colourGuideClose || !m_colourGuideClose->IsActive()) return false;
    engine::PointerEventData click;
    engine::Events::Send(m_colourGuideClose, &engine::IPointerClickHandler::OnPointerClick, click);
    return true;
}

void Match3HUD::UpdateUiEnabled()
{
    const UiDebugConfig& hidden = UiDebugConfig::Instance();
    m_dd->SetVariable("portrait_alpha", hidden.DisableHudPortraits ? 0 : 1);
    m_dd->SetVariable("grid_alpha", hidden.DisableGrid ? 0 : 1);
    m_dd->SetVariable("top_button_alpha", hidden.DisableTopButtons ? 0 : 1);
    m_dd->SetVariable("floating_alpha", hidden.DisableFloatingUi ? 0 : 1);
}

const bool Match3HUD::g_described = engine::Describe<Match3HUD>("Match3HUD")
                                        .Set<&Match3HUD::m_targetReticle>("reticle")
                                        .Set<&Match3HUD::m_tutorialEnemyHighlight>("tutorial_highlight")
                                        .Set<&Match3HUD::m_grid>("grid")
                                        .Set<&Match3HUD::m_specialProjectile>("projectile")
                                        .Set<&Match3HUD::m_specialNameFsm>("special_name_graph")
                                        .Set<&Match3HUD::m_comboFsm>("combo_graph")
                                        .Set<&Match3HUD::m_shake>("shake")
                                        .Set<&Match3HUD::m_itemTargetTemplate>("item_target")
                                        .Set<&Match3HUD::m_darkenLeft>("darken_left")
                                        .Set<&Match3HUD::m_darkenRight>("darken_right")
                                        .Set<&Match3HUD::m_rootShakePivot>("root_pivot")
                                        .Set<&Match3HUD::m_heroShakePivot>("hero_pivot")
                                        .Set<&Match3HUD::m_colourGuideClose>("colour_guide_close")
                                        .Set<&Match3HUD::m_board>("board")
                                        .Set<&Match3HUD::m_preventBarsOverlappingY>("lifts_plates")
                                        .On<&Match3HUD::OnTransitionInStarted>("OnTransitionInStarted")
                                        .On<&Match3HUD::OnTransitionInFinished>("OnTransitionInFinished")
                                        .On<&Match3HUD::OnTransitionOutStarted>("OnTransitionOutStarted")
                                        .On<&Match3HUD::OnTransitionOutFinished>("OnTransitionOutFinished")
                                        .On<&Match3HUD::CancelBattleItem>("CancelBattleItem")
                                        .On<&Match3HUD::ToggleAutoplay>("ToggleAutoplay")
                                        .On<&Match3HUD::WinStage>("WinStage")
                                        .On<&Match3HUD::ShowBusy>("ShowBusy")
                                        .On<&Match3HUD::ShowColourGuide>("ShowColourGuide")
                                        .On<&Match3HUD::SelectTutorialEnemy>("SelectTutorialEnemy")
                                        .On<&Match3HUD::OnMissionFinished>("OnMissionFinished");
