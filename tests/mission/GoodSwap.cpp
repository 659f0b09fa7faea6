#include "GoodSwap.h"
#include "battle/actors/EnemyActor.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"

// In hits that are neither strong nor weak.
static float ValueOf(const MatchSet::Tile& tile)
{
    constexpr float MANA = 0.3f;
    const M3Game& game = *M3Game::Instance();
    float value = MANA;
    for (const auto& enemy : game.GetEnemiesHit(tile.m_point)) {
        const float haste = 1 + 1 / float(1 + enemy->MovesUntilAttack());
        value += haste * M3Game::GetDamageMultiplier(game.GetAttackStrength(tile.m_colour, enemy->Color()));
    }
    return value;
}

std::optional<std::pair<TilePoint, TilePoint>> FindGoodSwap()
{
    constexpr float SPECIAL_TILE = 4; // which four in a line leave behind
    const Match3Controller& board = *Match3Controller::Instance();
    const engine::Scratch<TilePoint> swaps = board.FindHint();
    std::optional<std::pair<TilePoint, TilePoint>> best;
    float most = 0;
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
