#include "GoodSwap.h"
#include "battle/actors/EnemyActor.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"

float Softness(const ActorBuffs& enemy)
{
    constexpr float EXPONENT = 1.35f; // of the rules of damage
    return (1 - enemy.GetBuffFactor(eActorBuffType::ReduceDamageToOne)) /
           std::pow(1 + enemy.GetBuffFactor(eActorBuffType::Defence), EXPONENT);
}

// In hits that are neither strong nor weak.
static float ValueOf(const MatchSet::Tile& tile)
{
    constexpr float MANA = 0.3f, FEAR = 1.5f; // of what is struck back
    const M3Game& game = *M3Game::Instance();
    float value = MANA;
    for (const auto& enemy : game.GetEnemiesHit(tile.m_point)) {
        const float haste = 1 + 1 / float(1 + enemy->MovesUntilAttack());
        const ActorBuffs& buffs = enemy->GetBattleActor()->Buffs();
        value += (haste * Softness(buffs) - FEAR * buffs.GetBuffFactor(eActorBuffType::CounterAttack)) *
                 M3Game::GetDamageMultiplier(game.GetAttackStrength(tile.m_colour, enemy->Color()));
    }
    return value;
}

std::optional<std::pair<TilePoint, TilePoint>> FindGoodSwap()
{
    constexpr float SPECIAL_TILE = 4; // which four in a line leave behind
    const Match3Controller& board = *Match3Controller::Instance();
    const engine::Scratch<TilePoint> swaps = board.FindHint();
    std::optional<std::pair<TilePoint, TilePoint>> best;
    float most = std::numeric_limits<float>::lowest();
    for (size_t i = 0; i + 1 < swaps.size(); i += 2) {
        const MatchSet tiles = board.FindPotentialMatch(swaps[i], swaps[i + 1]);
        float value = tiles.Size() > 3 * size_t(tiles.CountMatches()) ? SPECIAL_TILE : 0;
        for (const MatchSet::Tile& tile : tiles) value += ValueOf(tile);
        if (value <= most) continue;
        most = value;
        best = {swaps[i], swaps[i + 1]};
    }
    return best;
}
