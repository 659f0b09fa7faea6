// Tiles that broke fly to the enemies over their columns.
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/around/BattleHud.h"
#include "battle/board/BoardEffects.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"
#include "engine/picture/Camera.h"

using engine::Seconds;

static constexpr float HIGHEST_HIT = 0.9f; // on the screen

engine::Task Match3Controller::DoTileAttack(TileAttack attack)
{
    co_await EffectsToEnd();
    if (const auto& view = FindTile(attack.m_point)->View()) view->HideSprite();
    if (m_effects) attack.m_projectile = m_effects->BreakTile(attack.m_from, attack.m_colour, attack.m_buff);
    co_await Seconds(double(m_tileBreakTime * (m_pauseTileEffects ? 1 : m_tileAnimPortionToWait)));
    if (m_pauseTileEffects)
        m_delayedTileEffects.emplace_back(this, [this, attack] { Fire(attack); });
    else
        Fire(attack);
}

void Match3Controller::Fire(TileAttack attack)
{
    if (HighlightMatchColumns) BattleHud::Current().HideColumns();
    M3Game& game = *M3Game::Instance();
    const M3Game::Enemies enemiesHit = game.GetEnemiesHit(attack.m_point);
    const engine::Vector2 from = attack.m_from;
    engine::Vector2 target{from.x, HIGHEST_HIT};
    if (const auto camera = engine::Camera::Main())
        for (const auto& enemy : enemiesHit) {
            const engine::Vector3 middle = enemy->GetActor()->GetViewportBounds(*camera).m_centre;
            if (middle.y < target.y) target = {middle.x, middle.y};
        }
    const float time = m_tileAttackRampTime + (target.y - from.y - m_tileAttackRampDist) / m_tileAttackSpeed;
    game.DoGridAttack(target, attack.m_colour, m_currentCombo, time, enemiesHit, attack.m_point, attack.m_buff);
    if (m_effects) {
        m_effects->Shoot(attack.m_projectile, from, target, time, !enemiesHit.empty());
        m_effects->SendMana({from.x, target.y}, time, attack.m_colour, attack.m_buff);
    }
    const auto callback = std::ranges::find(m_tileHitCallbacks, attack.m_point, &std::pair<TilePoint, engine::Action<>>::first);
    if (callback == m_tileHitCallbacks.end()) return;
    StartTask(FireCallback(time, std::move(callback->second)));
    m_tileHitCallbacks.erase(callback);
}

engine::Task Match3Controller::FireCallback(float delay, engine::Action<> callback)
{
    co_await Seconds(double(delay));
    callback();
}

void Match3Controller::DebugHit(EnemyActor& enemy, eElement color) { StartTask(HitAlone(&enemy, color)); }

engine::Task Match3Controller::HitAlone(engine::Ref<EnemyActor> enemy, eElement colour)
{
    m_isBusy = m_isChainRunning = true;
    M3Game::Instance()->DoGridAttack({}, colour, 1, 0, {enemy}, {}, Cell::eTileBuff::None);
    co_await Seconds(0.1);
    FinishChain(m_gridActionCausedMatch);
}
