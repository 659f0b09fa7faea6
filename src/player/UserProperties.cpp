// What the analytics services know about a player.
#include "device/DeviceSettings.h"
#include "device/FramerateTracker.h"
#include "foundation/text/Locale.h"
#include "gamedata/missions/MissionParams.h"
#include "platform/core/OrvaneCore.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/roster/RosterData.h"
#include "report/Analytics.h"
#include "report/DayRing.h"
#include "server/ServerSettings.h"

using engine::EnumText, engine::Value;
using namespace PlayerData;

// The powers of the five strongest heroes, of the next five, and so on
static void AddTeamPowers(const Value& properties)
{
    constexpr size_t TEAMS = 6;
    std::vector<int> powers;
    for (const auto& hero : PlayerData::GetRoster()->GetHeroes()) powers.push_back(hero->GetPower());
    std::ranges::sort(powers, std::greater<>());
    powers.resize(TEAMS * RosterTeam::MAX_TEAM_SIZE);
    for (size_t team = 0; team < TEAMS; ++team) {
        int sum = 0;
        for (size_t i = 0; i < RosterTeam::MAX_TEAM_SIZE; ++i) sum += powers[team * RosterTeam::MAX_TEAM_SIZE + i];
        properties.Set(fmt::format("Team_{}", team), sum);
    }
}

int PlayerDataRoot::VipDaysRemaining() const { return m_subscriptions->GetSubscriptionDays("vip"); }

void PlayerDataRoot::AddUserProperties(const Value& properties) const
{
    constexpr int WEEK = 7, MONTH = 30;
    const PlayerStats& stats = *GetStats();
    const PlayerResources& resources = *GetResources();
    const BaseData& base = *GetBase();
    const int clan = GetClanData()->GetClanId(), next = GetNextCampaignLevel();

    properties.Set("DaysSinceInstall", std::to_string(Analytics::DaysSinceInstall()));
    properties.Set("DaysSinceLastSession", std::to_string(Analytics::DaysSinceLastSession()));
    properties.Set("UserID", GetPlayerId());
    properties.Set("PlayerSocialName", GetPlayerName());
    properties.Set("DeviceID", OrvaneCore::DeviceIdentifier());
    properties.Set("Device", *OrvaneCore::g_sModel);
    properties.Set("Language", OrvaneCore::GetSystemLanguageString());
    properties.Set("ConnectionType", EnumText(OrvaneCore::GetConnectionType()));
    properties.Set("AdvertisingId", OrvaneCore::AdvertisingIdentifierWithFallback());
    properties.Set("PlayerLevel", GetLevel());
    properties.Set("ClanId", clan);
    properties.Set("InClan", clan > 0);
    properties.Set("GameVersion", ServerSettings::ServerAPIVersion());
    properties.Set("DevicePerformance", EnumText(DeviceSettings::CurrentPerformance()));
    properties.Set("GemsBalance", resources.GetResource(eResourceType::gems));
    properties.Set("CashBalance", resources.GetResource(eResourceType::cash));
    properties.Set("MetalBalance", resources.GetResource(eResourceType::metal));
    properties.Set("RecruitsBalance", resources.GetResource(eResourceType::recruits));
    properties.Set("KeysBalance", resources.GetResource(eResourceType::keys));
    properties.Set("CubesBalance", resources.GetResource(eResourceType::cubes));
    const auto missions = MissionParams::Instance();
    if (missions && !missions->m_missions.empty()) {
        const int last = int(missions->m_missions.size()) - 1;
        const CampaignMissionDefinition& mission = *missions->m_missions[size_t(std::clamp(next, 0, last))];
        properties.Set("CampaignBossesDefeated", mission.m_campaignIndex);
        properties.Set("CampaignCompleted", next > last);
        properties.Set("MaxCampaignIndex", mission.m_campaignIndex);
        properties.Set("MaxCampaignDistrict", mission.m_districtIndex);
    }
    properties.Set("TitanRuns", stats.TitansCompleted());
    properties.Set("TitanRunsCompleted", stats.TitansDefeated());
    properties.Set("OwnedCharacters", GetRoster()->GetHeroCount());
    properties.Set("Sessions7Days", CountSessions(WEEK));
    properties.Set("Sessions30Days", CountSessions(MONTH));
    properties.Set("SessionsLifetime", stats.SessionsLifetime());
    properties.Set("MissionsCompleted7Days", CountMissions(WEEK));
    properties.Set("MissionsCompleted30Days", CountMissions(MONTH));
    properties.Set("MissionsCompletedLifetime", stats.MissionsLifetime());
    properties.Set("HQLevel", base.StrongholdLevel());
    properties.Set("CashCapacity", base.GetMaxStorage(eResourceType::cash));
    properties.Set("MetalCapacity", base.GetMaxStorage(eResourceType::metal));
    properties.Set("RecruitsCapacity", base.GetMaxStorage(eResourceType::recruits));
    AddIapStatData(properties);
    if (const auto framerate = FramerateTracker::Instance()) properties.Set("fps_bracket", EnumText(framerate->m_currentBracket));
    AddTeamPowers(properties);
    properties.Set("HasTutorialGoals", bool(stats.GetNextGoal()));
}
