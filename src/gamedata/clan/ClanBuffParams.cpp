#include "gamedata/clan/ClanBuffParams.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include <algorithm>

void ClanBuffParams::CategoryDefinition::Level::Serialise(ZT::DictSerialiser& serialiser)
{
    if (serialiser.IsWriting() && m_tokens) m_secondsPerDonation = m_activeTime / float(m_tokens);
    serialiser.Serialise("type", m_buffType);
    serialiser.Serialise("tokens", m_tokens);
    serialiser.Serialise("active_time", m_activeTime);
    serialiser.Serialise("seconds_per_donation", m_secondsPerDonation);
}

void ClanBuffParams::CategoryDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("levels", m_levels);
    float start = 0;
    for (Level& level : m_levels) {
        level.StartTime = start;
        start += level.m_activeTime;
    }
}

int ClanBuffParams::CategoryDefinition::GetLevelSegment(double secondsToExpire) const
{
    const auto isWithin = [&secondsToExpire](const Level& level) { return (secondsToExpire -= level.m_activeTime) < 0; };
    return int(std::ranges::find_if(m_levels, isWithin) - m_levels.begin());
}

float ClanBuffParams::CategoryDefinition::GetSecondsPerDontation(double secondsToExpire) const
{
    if (m_levels.empty()) return 0;
    return m_levels[std::min(size_t(GetLevelSegment(secondsToExpire)), m_levels.size() - 1)].m_secondsPerDonation;
}

std::optional<ClanBuffParams::CategoryDefinition::Level> ClanBuffParams::CategoryDefinition::GetLevel(eClanBuffType buffType) const
{
    const auto level = std::ranges::find(m_levels, buffType, &Level::m_buffType);
    return level == m_levels.end() ? std::nullopt : std::optional(*level);
}

// Whoever holds the old definition keeps it.
static void SerialiseCategory(ZT::DictSerialiser& serialiser, std::string_view id, ClanBuffParams::Category& category)
{
    const auto definition = std::make_shared<ClanBuffParams::CategoryDefinition>(*category);
    serialiser.Serialise(id, *definition);
    category = definition;
}

void ClanBuffParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("categories", [this](ZT::DictSerialiser& categories) {
        SerialiseCategory(categories, "titan", m_titanDefinition);
        SerialiseCategory(categories, "hq", m_hqDefinition);
        SerialiseCategory(categories, "war", m_warDefinition);
    });
    serialiser.Serialise("clan_join_no_buff_time", m_clanJoinNoBuffTime);
    serialiser.Serialise("large_token_value", m_largeTokenValue);
    serialiser.Serialise("build_time", [this](ZT::DictSerialiser& buildTime) {
        buildTime.Serialise("cooldown", m_buildTimeCooldown);
        buildTime.Serialise("seconds_per_level", m_buildTimeSecondsPerLevel);
    });
    serialiser.Serialise("cash_van", [this](ZT::DictSerialiser& cashVan) {
        cashVan.Serialise("cooldown", m_cashVanCooldown);
        cashVan.Serialise("cash_per_hq", m_cashPerHQ);
    });
    serialiser.Serialise("training", [this](ZT::DictSerialiser& training) {
        training.Serialise("xp", m_trainingXp);
        training.Serialise("special_chance", m_trainingSpecialChance);
    });
    serialiser.Serialise("titan_attack_stat", m_titanAttackStatMultiplier);
    serialiser.Serialise("extra_damage", m_extraDamageMultiplier);
    serialiser.Serialise("extra_mana", m_extraManaMultiplier);
    serialiser.Serialise("titan_damage_tile_freq", m_titanDamageTileFrequency);
    serialiser.Serialise("titan_mana_tile_freq", m_titanManaTileFrequency);
    serialiser.Serialise("extra_titan_time", m_extraTitanTime);
    serialiser.Serialise("titan_fuel_cooldown", m_titanFuelCooldown);
    serialiser.Serialise("xp_per_fuel", m_xpPerFuel);
}

ClanBuffParams::Category ClanBuffParams::GetCategoryDefinition(eClanBuffCategory category) const
{
    switch (category) {
    case eClanBuffCategory::titan: return m_titanDefinition;
    case eClanBuffCategory::hq: return m_hqDefinition;
    case eClanBuffCategory::war: return m_warDefinition;
    default: Debug::LogErrorFormat("Can't find definition for buff {}", engine::EnumText(category)); return nullptr;
    }
}

template <class T> static T AtLevel(const std::vector<T>& amounts, int level)
{
    return amounts.empty() ? T() : amounts[std::min(size_t(std::max(level, 0)), amounts.size() - 1)];
}

int ClanBuffParams::GetCashVanReward(int hqLevel) const { return AtLevel(m_cashPerHQ, hqLevel); }
float ClanBuffParams::GetBuildTimeSaved(int level) const { return AtLevel(m_buildTimeSecondsPerLevel, level + 1); }

std::string ClanBuffParams::GetBuffDescription(eClanBuffType buffType) const
{
    const std::string name = engine::EnumText(buffType);
    const auto with = [&name](const auto& value) { return ZT::Localization::Format("TEXT_BuffTypeDescX_" + name, value); };
    const auto withTime = [&with](float seconds) { return with(ZT::TimeString::FormatSecondsAsTimeLong(int(seconds))); };
    switch (buffType) {
        using enum eClanBuffType;
    case titan_extra_damage_tiles: return with(m_titanDamageTileFrequency);
    case titan_extra_mana_tiles: return with(m_titanManaTileFrequency);
    case titan_fuel_bonus: return withTime(m_titanFuelCooldown);
    case titan_time: return withTime(m_extraTitanTime);
    case titan_attack_bonus: return with(int(m_titanAttackStatMultiplier * 100));
    case build_time: return withTime(m_buildTimeCooldown);
    case cash_van: return withTime(m_cashVanCooldown);
    case training_xp: return with(int((m_trainingXp - 1) * 100));
    default: return "TEXT_BuffTypeDesc_" + name;
    }
}

const bool ClanBuffParams::g_described = engine::Describe<ClanBuffParams>("ClanBuffParams");
