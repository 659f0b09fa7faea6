/*
 * Fills a panel with the values of one hero or enemy of the battle and keeps it open until the
 * selection changes. Show takes the actor's data, looks for a matching enemy on the field, and
 * writes everything into the variables fetched by Awake, which therefore has to run first. For an
 * enemy it also has the battle's HUD mark the columns where he can be reached. Update compares the
 * current selection with the one remembered by Show, and OnDisable takes the column marks away
 * again.
 */
#include "mission/hud/PlayerHeroDescriptionWidget.h"
#include "battle/actors/EnemyActor.h"
#include "battle/around/BattleHud.h"
#include "battle/board/Cell.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/RectTransform.h"
#include "gamedata/settings/GameSettings.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/UiUtils.h"

using engine::Ref;

// Without a manager this is null in Show and in Update alike, which counts as no change.
static Ref<engine::SceneObject> Selection()
{
    const Ref<ZT::FEScreenManager> manager = ZT::FEScreenManager::Instance();
    return manager ? manager->currentSelectedSceneObject() : nullptr;
}

// Compares addresses, not contents: a copy of an enemy's data finds nobody, and neither does a
// hero's.
static Ref<EnemyActor> FindEnemy(const BattleActorData& data)
{
    for (const Ref<EnemyActor>& enemy : M3Game::Instance()->GetEnemies())
        if (enemy && enemy->GetBattleActor()->Data().get() == &data) return enemy;
    return {};
}

void PlayerHeroDescriptionWidget::Awake() { m_dd = Get<ZT::Variables>(); }

void PlayerHeroDescriptionWidget::Show(BattleActorData& hero)
{
    m_selection = Selection();
    Owner().SetActive(true);
    const Ref<EnemyActor> enemy = FindEnemy(hero);
    // Two separate questions: the type of the data decides picture and move style, while being
    // found on the field decides place, columns and turns.
    const auto* enemyData = dynamic_cast<const BattleEnemyData*>(&hero);
    if (enemy) ShowColumns(*enemy);

    m_dd->SetVariable("move_style", enemyData ? enemyData->EnemyDef->m_moveStyle : eMoveCounterStyle::Standard);
    engine::RectTransform& rect = engine::RectTransform::Of(*this);
    const engine::Vector2 edge(0.5f, enemy ? 1.f : 0.f); // it hangs from the top, or stands on the portraits
    rect.SetPivot(edge);
    rect.SetAnchors(edge, edge);

    const eElement colour = hero.Color();
    m_dd->SetVariable("avatar", "Textures/HerosCropped/" + (enemyData ? enemyData->EnemyDef->m_image : hero.GetDefId()));
    m_dd->SetVariable("name", hero.Name);
    m_dd->SetVariable("attack", hero.VisualAttackStat());
    m_dd->SetVariable("defence", hero.VisualDefenceStat());
    // Drops the fraction and stops at zero: 41.9 shows as 41, and -3 as 0.
    m_dd->SetVariable("health", std::max(0, int(hero.Health)));
    m_dd->SetVariable("health_max", hero.HealthStat());
    m_dd->SetVariable("element", hero.Element());
    if (const Ref<GameSettings> settings = GameSettings::Instance()) m_dd->SetVariable("color", settings->GetColor(colour));
    m_dd->SetVariable("color_strength", Cell::GetStrongToDefend(colour));
    m_dd->SetVariable("color_weakness", Cell::GetWeakToDefend(colour));
    m_dd->SetVariable("special_description", hero.SpecialExplanation());
    m_dd->SetVariable("special_name", hero.SpecialName.empty() ? "TEXT_None" : hero.SpecialName);
    m_dd->SetVariable("is_enemy", bool(enemy));
    m_dd->SetVariable("is_special_ready", hero.Mana == 1);
    m_dd->SetVariable("has_special", !hero.SpecialName.empty());
    // For heroes the variable keeps its former value; is_enemy tells the two apart.
    if (enemy) m_dd->SetVariable("turns_until_attack", enemy->MovesUntilAttack());
    m_dd->SetVariable("effects", hero.Buffs.GetBuffDescriptions());
    // Has to follow the variables, as the new texts can change the size of the panel.
    ZT::UiUtils::ForceRebuildLayoutImmediate(rect);
}

// Those of its columns that nobody in front of it covers.
void PlayerHeroDescriptionWidget::ShowColumns(const EnemyActor& enemy) const
{
    const M3EnemyPosition& own = enemy.M3Position();
    int first = own.m_minColumn, last = own.m_maxColumn;
    for (const Ref<EnemyActor>& other : M3Game::Instance()->GetEnemies()) {
        if (!other || other.Get() == &enemy || other->Health().IsDead() || other->M3Position().m_zDepth >= own.m_zDepth) continue;
        const M3EnemyPosition& front = other->M3Position();
        // The result is one unbroken range. For columns 0 to 6, somebody in front on 0 to 2 leaves
        // 3 to 6, and one on 3 to 6 leaves 0 to 2. One in the middle, on 2 to 4, leaves the right
        // part, 5 to 6, as first has moved before the next check. One across the whole width
        // changes nothing.
        if (front.m_maxColumn < last) first = std::max(first, front.m_maxColumn + 1);
        if (front.m_minColumn > first) last = std::min(last, front.m_minColumn - 1);
    }
    BattleHud::Current().ShowColumns(first, last);
}

void PlayerHeroDescriptionWidget::Update()
{
    if (const auto selection = Selection(); selection != m_selection && m_selection.Get() != &Owner()) Hide();
}

void PlayerHeroDescriptionWidget::OnDisable() { BattleHud::Current().HideColumns(); }

const bool PlayerHeroDescriptionWidget::g_described = engine::Describe<PlayerHeroDescriptionWidget>("PlayerHeroDescriptionWidget");
