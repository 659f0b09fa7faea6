// Which tiles fall in a mission.
#include "battle/actors/M3PlayerTeam.h"
#include "battle/board/Cell.h"
#include "engine/core/World.h"
#include "foundation/lists/ListExtensions.h"
#include "mission/MissionController.h"

using engine::World;
using ZT::ListExtensions::GetRandomElement;

static constexpr int NEVER = std::numeric_limits<int>::max(); // draws until the scores are drawn anew

void MissionController::SetTileScore(eElement colour, int score)
{
    m_tileScores.at(size_t(colour)) = score;
    m_tilesToRefreshScores = NEVER;
}

void MissionController::ClearTileScores()
{
    m_tilesToRefreshScores = MissionParams::Instance()->m_tilesToRefreshScores;
    ResetTileScores(true);
}

void MissionController::DealOnlyTeamColours()
{
    m_tileScores = {};
    for (const auto& hero : M3PlayerTeam::Instance()->Heroes)
        if (hero) m_tileScores.at(size_t(hero->Element())) = 1;
    m_minTileScore = m_maxTileScore = 1;
}

void MissionController::ReadTileScores()
{
    const MissionParams& params = *MissionParams::Instance();
    m_minTileScore = params.m_minTileScore;
    m_maxTileScore = params.m_maxTileScoreV2;
    if (m_tilesToRefreshScores != NEVER) ClearTileScores();
}

void MissionController::ResetTileScores(bool forceAll)
{
    for (int& score : m_tileScores)
        if (forceAll || score > 0) score = World::Current().GetRandom().Range(m_minTileScore, m_maxTileScore);
    m_scoredTileCount = 0;
}

eElement MissionController::GetRandomTileColour()
{
    static const std::vector<eElement> COLOURS_IN_ORDER(Cell::ALL_COLOURS.begin(), Cell::ALL_COLOURS.end());
    if (++m_scoredTileCount > m_tilesToRefreshScores) ResetTileScores(false);
    const float luck = std::min(ZT::ListExtensions::DrawRandom(), std::nextafter(1.f, 0.f)); // 1 would give the last one, even if it is off
    return GetRandomElement(COLOURS_IN_ORDER, m_tileScores, luck);
}

void MissionController::OverrideGemPattern(const std::vector<std::string>& rows)
{
    m_overrideGems = rows;
    m_nextOverrideGemRow = {};
}

eElement MissionController::GetNextGem(int column)
{
    size_t& row = m_nextOverrideGemRow.at(size_t(column));
    if (row < m_overrideGems.size()) {
        const std::string& letters = m_overrideGems[row++];
        const char letter = size_t(column) < letters.size() ? letters[size_t(column)] : 'x';
        if (const size_t colour = std::string_view("RGBPY").find(letter); colour != std::string_view::npos) return eElement(colour);
    }
    return GetRandomTileColour();
}
