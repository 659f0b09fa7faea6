#include "gamedata/missions/MissionParams.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictSerialiser.h"
#include <charconv>
#include <ranges>

void MissionParams::RaidLocations::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("m_scene", m_scene);
    serialiser.Serialise("m_layout", m_layout);
    serialiser.Serialise("min_campaign", m_minCampaignProgress);
    serialiser.Serialise("min_level", m_minPlayerLevel);
}

void MissionParams::RewardQuantity::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("type", m_type);
    serialiser.Serialise("quantity", m_quantity);
}

void MissionParams::OverrideMissionRewards::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("mission", m_mission);
    serialiser.Serialise("lesson", m_lesson);
    serialiser.Serialise("rewards", m_rewards);
}

void MissionParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("locales", m_locales);
    serialiser.SerialiseAsDict("missions", "id", m_missions);
    serialiser.SerialiseAsDict("quest_missions", "id", m_questMissions);
    serialiser.SerialiseAsDict("side_missions", "id", m_sideMissions);
    serialiser.Serialise("tutorial", m_tutorialMissions);
    serialiser.Serialise("tutorial_heros", m_tutorialHeros);
    serialiser.Serialise("tutorial_cars", m_tutorialCars);
    serialiser.Serialise("raid_locations", m_raidLocations);
    serialiser.Serialise("structures", m_structures);
    serialiser.Serialise("district_star_chests", m_districtStarChests);
    serialiser.Serialise("min_tile_score", m_minTileScore);
    serialiser.Serialise("tiles_refresh", m_tilesToRefreshScores);
    serialiser.Serialise("max_tile_score_v2", m_maxTileScoreV2);
    serialiser.Serialise("max_tile_score", m_maxTileScore);
    serialiser.Serialise("five_enemies_odds", m_fiveEnemiesOdds);
    serialiser.Serialise("three_enemies_odds", m_threeEnemiesOdds);
    serialiser.Serialise("balance_version", m_balanceVersion);
    serialiser.Serialise("override_mission_rewards", m_overrideMissionRewards);
    serialiser.SerialiseAsDict("titans", "id", m_titanDefinitions);
    serialiser.Serialise("district_api", m_districtMinAPI);
    serialiser.Serialise("chapters", m_chapters);
    if (serialiser.IsReading())
        CountMissionsOfDistricts();
    else
        serialiser.Serialise("mission_stats", [this](ZT::DictSerialiser& stats) {
            for (const auto& mission : m_missions) SerialiseMissiontats(stats, *mission);
            for (const auto& mission : m_sideMissions) SerialiseMissiontats(stats, *mission);
        });
}

void MissionParams::CountMissionsOfDistricts()
{
    m_missionsPerDistrict.clear();
    m_districtFirstMissionIndex.clear();
    for (const auto& mission : m_missions) {
        const int district = mission->m_districtIndex;
        if (district >= GetNumDistricts()) {
            m_missionsPerDistrict.resize(size_t(district) + 1);
            m_districtFirstMissionIndex.resize(size_t(district) + 1, std::numeric_limits<int>::max());
        }
        ++m_missionsPerDistrict.at(size_t(district));
        int& first = m_districtFirstMissionIndex.at(size_t(district));
        first = std::min(first, mission->m_campaignIndex);
    }
}

std::shared_ptr<const LocaleDefinition> MissionParams::GetLocaleDefinition(const std::string& id) const
{
    auto locale = FindRow(m_locales, &LocaleDefinition::m_id, id);
    ZT::Assert::TestFormat(bool(locale), "Failed to find locale id={0}", id);
    return locale;
}

std::shared_ptr<const MissionStructure> MissionParams::FindStructure(const std::string& id) const
{
    return FindRow(m_structures, &MissionStructure::m_id, id);
}

// The number behind the last underscore that has one. Only letters, digits and underscores may stand before it.
int MissionParams::GetNumEnemiesFromLayoutPrefix(std::string_view layoutPrefix)
{
    const auto isDigit = [](char one) { return one >= '0' && one <= '9'; };
    const auto isWord = [&](char one) { return isDigit(one) || (one >= 'A' && one <= 'Z') || (one >= 'a' && one <= 'z') || one == '_'; };
    const std::string_view word(layoutPrefix.begin(), std::ranges::find_if_not(layoutPrefix, isWord));
    int count = 0;
    for (size_t digits = word.size(); digits-- > 2;)
        if (word[digits - 1] == '_' && isDigit(word[digits])) {
            std::from_chars(&word[digits], word.data() + word.size(), count);
            break;
        }
    return count;
}

int MissionParams::GetDistrict(int missionIndex) const
{
    int district = 0;
    for (int next = 1; next < GetNumDistricts(); ++next)
        if (GetDistrictFirstMissionIndex(next) <= missionIndex) district = next;
    return district;
}

int MissionParams::GetDistrictMinAPI(int district) const
{
    return m_districtMinAPI.empty() ? 0 : m_districtMinAPI.at(std::min(size_t(district), m_districtMinAPI.size() - 1));
}

int MissionParams::GetChapterFirstDistrict(int chapter) const
{
    int district = 0;
    for (const auto& earlier : m_chapters | std::views::take(chapter)) district += int(earlier->m_districts.size());
    return district;
}

std::shared_ptr<const District> MissionParams::GetDistrictDefinition(int district) const
{
    size_t index = size_t(district);
    for (const auto& chapter : m_chapters) {
        if (index < chapter->m_districts.size()) return chapter->m_districts[index];
        index -= chapter->m_districts.size();
    }
    return nullptr;
}

const bool MissionParams::g_described = engine::Describe<MissionParams>("MissionParams");
