// What comes up in the middle of a battle: where specials go, what a plaster is for, and whose colour is missing.
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3EnemyPosition.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"
#include "mission/hud/Match3HUD.h"
#include "tutorial/TutorialManager.h"

using engine::Ref, engine::Task, engine::Until;

// False as soon as there is no game or no enemy remains. The waits below test it first, so they
// end with the battle instead of asking a game that is gone.
static bool IsFought() { return M3Game::Instance() && M3Game::Instance()->AreEnemiesRemaining(); }

// Nobody who still drives stands before him.
static bool IsExposed(const EnemyActor& enemy, const M3Game::Enemies& all)
{
    const M3EnemyPosition& place = enemy.M3Position();
    // Someone covers him if he is alive, has a smaller depth and shares at least one column, both
    // ends included. For columns 2 to 4, a nearer enemy on 4 to 6 covers him, one on 5 to 6 does
    // not. He never covers himself, because his own depth is not smaller.
    return std::ranges::none_of(all, [&](const Ref<EnemyActor>& other) {
        const M3EnemyPosition& his = other->M3Position();
        return other->Health().IsAlive() && his.m_zDepth < place.m_zDepth && his.m_minColumn <= place.m_maxColumn &&
               his.m_maxColumn >= place.m_minColumn;
    });
}

static Ref<EnemyActor> FindWeakest()
{
    Ref<EnemyActor> weakest;
    const M3Game::Enemies& enemies = M3Game::Instance()->GetEnemies();
    // Compares plain health, not the share of it. On equal health the first found stays, and the
    // result is empty when nobody is alive.
    for (const Ref<EnemyActor>& enemy : enemies)
        if (enemy->Health().IsAlive() && IsExposed(*enemy, enemies) &&
            (!weakest || enemy->Health().CurrentHealth() < weakest->Health().CurrentHealth()))
            weakest = enemy;
    return weakest;
}

Task TutorialManager::AimSpecial()
{
    co_await Arrival("Match3GridScreen");
    co_await Until([] { return !IsFought() || IsWaveThere(); });
    // The wait may have ended because the battle did, so that is asked again before FindWeakest
    // uses the game.
    const Ref<EnemyActor> enemy = IsFought() ? FindWeakest() : nullptr;
    if (!enemy) co_return;
    Match3HUD::Instance()->TutorialHighlight(*enemy);
    Highlight("Match3GridLayer", "enemy_highlight", "AimSpecialAbility");
    co_await Until([=] { return !IsFought() || M3Game::Instance()->GetSelectedEnemy() == enemy; });
    const auto& heroes = M3Game::Instance()->PlayerActors();
    // Empty seats are skipped but still counted, so the distance from the beginning is the place
    // WaitForSpecial puts into the name of its highlight.
    const auto hero = std::ranges::find_if(heroes, [](const auto& one) { return one && one->GetBattleActor()->IsReadyToAim(); });
    if (hero != heroes.end() && IsFought()) co_await WaitForSpecial(size_t(hero - heroes.begin()), "");
}

Task TutorialManager::UseBattleItem()
{
    const auto& items = M3PlayerTeam::Instance()->BattleItems;
    const auto plaster = std::ranges::find_if(items, [](const auto& item) { return item.m_id == eResourceType::b1_1 && item.IsLeft(); });
    const auto& heroes = M3Game::Instance()->PlayerActors();
    // A missing or dead hero counts as 1, like one in full health. With 0.8, dead and 0.35 the
    // third is chosen; if the least is 1, nobody needs a plaster and the lesson ends.
    const auto health = [](const auto& hero) { return hero && hero->Health().IsAlive() ? hero->Health().NormalisedHealth() : 1; };
    const auto patient = std::ranges::min_element(heroes, {}, health); // who needs it most
    if (plaster == items.end() || patient == heroes.end() || health(*patient) >= 1) co_return;
    const Ref<BattleActor> hero = (*patient)->GetBattleActor();
    const float before = hero->Health().CurrentHealth();
    Highlight("Match3GridLayer", fmt::format("item_slot_{}", plaster - items.begin()), "UseBattleItem");
    co_await Until([] { return !IsFought() || Match3HUD::Instance()->IsItemSelected(); });
    if (!IsFought()) co_return;
    Highlight("Match3GridLayer", fmt::format("item_target_{}", Match3HUD::Instance()->GetBattleItemTargetIndex(*hero)));
    // A hero who is gone ends the wait before his health is read. Otherwise a change either way
    // from the value kept above does.
    co_await Until([=] { return !IsFought() || !hero || hero->Health().CurrentHealth() != before; });
    ClearOverlay();
    co_await Dismissal();
    if (IsFought()) co_await ShowMessage("BattleItemEpilogue");
}

Task TutorialManager::ExplainMissingHeroColour() { co_await PauseTimeForMessage("ExplainMissingHeroColour"); }
