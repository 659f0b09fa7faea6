#include "battle/rules/M3Autoplay.h"
#include "battle/around/BattleHud.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "gamedata/settings/ClientTweakParams.h"

void M3Autoplay::Start()
{
    const auto tweaks = ClientTweakParams::Instance();
    if (!tweaks) return;
    m_updateInterval = tweaks->m_autoplayUpdateInterval;
    m_specialFiredInterval = tweaks->m_autoplaySpecialInterval;
}

void M3Autoplay::OnEnable() { StartTask(m_driver, Play()); }

engine::Task M3Autoplay::Play()
{
    float interval = m_updateInterval;
    for (;;) {
        co_await engine::Until([this] { return IsReadyForMove(); });
        co_await engine::Seconds(double(interval));
        if (IsReadyForMove()) interval = PlayNextMove();
    }
}

bool M3Autoplay::IsReadyForMove() const { return m_active && CanMove(); }

bool M3Autoplay::CanMove()
{
    const M3Game& game = *M3Game::Instance();
    return !game.IsStageFinished() && !game.ShouldBlockPlayerActions() && BattleHud::Current().IsHudReady() &&
           !game.AreVisualsEffectsPlaying();
}

float M3Autoplay::PlayNextMove()
{
    if (!m_active) return m_updateInterval;
    if (BattleHud::Current().ClickHeroPortrait()) return m_specialFiredInterval;
    Match3Controller& board = *Match3Controller::Instance();
    if (const auto special = board.FindSpecialTile()) {
        board.OnClickSpecial(*special);
        return m_updateInterval;
    }
    TilePoint a, b;
    if (FindBestHint(a, b) != eHintState::NoMatch) {
        ++m_numAutoMovesMade;
        board.OnClickSwap(*board.FindTile(a), *board.FindTile(b), false);
    }
    return m_updateInterval;
}

M3Autoplay::eHintState M3Autoplay::FindBestHint(TilePoint& a, TilePoint& b) const
{
    const Match3Controller& board = *Match3Controller::Instance();
    const engine::Scratch<TilePoint> hints = board.FindHint();
    const auto hits = [](const MatchSet::Tile& tile) { return !M3Game::Instance()->GetEnemiesHit(tile.m_point).empty(); };
    for (size_t i = 0; i < hints.size(); i += 2) {
        a = hints[i], b = hints[i + 1];
        if (std::ranges::any_of(board.FindPotentialMatch(a, b), hits)) return eHintState::Hit;
    }
    a = hints.empty() ? TilePoint() : hints[0];
    b = hints.empty() ? TilePoint() : hints[1];
    return hints.empty() ? eHintState::NoMatch : eHintState::Miss;
}

const bool M3Autoplay::g_described = engine::Describe<M3Autoplay>("M3Autoplay");
