#include "requests/MissionRequests.h"
#include "device/Device.h"
#include "device/DeviceSettings.h"
#include "device/FramerateTracker.h"
#include "foundation/Debug.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/ServerGameParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerEvents.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerProgress.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "report/AeoEvents.h"
#include "report/Analytics.h"
#include "requests/BattleReport.h"

using engine::EnumText, engine::Value, ZT::DictWriter;

StartLevelLogic::StartLevelLogic(const std::string& missionName)
{
    m_data.Serialise("mission_name", missionName);
    ServerGameParams::Instance()->SerialiseDataVersions("data_versions", m_data);
}

StartQuestMissionLogic::StartQuestMissionLogic(int questId, int missionIndex)
{
    m_data.Serialise("quest_id", questId);
    m_data.Serialise("mission_index", missionIndex);
    ServerGameParams::Instance()->SerialiseDataVersions("data_versions", m_data);
}

// What the requests and the analytics of a mission's end have in common

namespace {

void SetResult(const Value& dict, const BattleReport& report)
{
    dict.Set("resource_total", report.m_resourceTotal);
    dict.Set("enemies_killed", report.m_enemiesKilled);
    dict.Set("team_id", report.m_teamId);
    dict.Set("wave", report.m_waveIndex);
    dict.Set("num_waves", report.m_numWaves);
    dict.Set("won", report.IsWon());
}

void WriteColours(DictWriter& writer, const BattleReport& report)
{
    const Value colours = Value::NewObject();
    for (size_t colour = 0; colour < report.m_enemiesKilledByColour.size(); ++colour)
        colours.Set(EnumText(eElement(colour)), report.m_enemiesKilledByColour[colour]);
    writer.GetHashtable().Set("colors_killed", colours);
}

std::vector<std::string> NamesOf(const RosterData::Heroes& heroes)
{
    std::vector<std::string> names;
    for (const auto& hero : heroes)
        if (hero) names.push_back(hero->m_defId);
    return names;
}

void WriteCrew(DictWriter& writer, const BattleReport& report)
{
    writer.Serialise("health_percent", report.m_health);
    writer.Serialise("heroes_alive", report.m_heroesAlive);
    writer.Serialise("heroes_used", NamesOf(report.m_heroes));
}

void WriteClan(DictWriter& writer)
{
    const PlayerClanData& clan = *PlayerData::GetClanData();
    writer.Serialise("has_hero_xp_buff", clan.IsBuffEffectActive(eClanBuffCategory::hq, eClanBuffType::ingame_hero_xp));
    writer.Serialise("clan_id", clan.GetClanId());
}

void WriteDevice(DictWriter& writer)
{
    const auto framerate = FramerateTracker::Instance();
    if (!framerate) return;
    writer.Serialise("fps_bracket", EnumText(framerate->m_currentBracket));
    writer.Serialise("current_perf", EnumText(DeviceSettings::CurrentPerformance()));
    writer.Serialise("device_model", Device::Instance().GetDeviceModel());
}

void LogHeroes(const Value& log, const RosterData::Heroes& heroes)
{
    const std::vector<std::string> names = NamesOf(heroes);
    for (size_t place = 0; place < names.size(); ++place) log.Set(fmt::format("hero_used_{}", place + 1), names[place]);
}

void LogCrew(const Value& log, const BattleReport& report)
{
    report.LogColours(log);
    log.Set("health_percent", report.m_health);
    log.Set("heroes_alive", report.m_heroesAlive);
    LogHeroes(log, report.m_heroes);
    report.SetMoves(log);
}

void CountMission(const std::string& name, const BattleReport& report)
{
    Analytics::UpdateMissionBuckets(true);
    if (const auto events = AeoEvents::Instance()) events->OnFinishLevel(report.m_match5, report.IsWon(), name);
}

std::shared_ptr<const CampaignMissionDefinition> FindCampaignMission(const std::string& name)
{
    const MissionParams& missions = *MissionParams::Instance();
    if (const auto mission = FindRow(missions.m_missions, &CampaignMissionDefinition::m_id, name)) return mission;
    return FindRow(missions.m_sideMissions, &SideMissionDefinition::m_id, name);
}

std::shared_ptr<const QuestMissionDefinition> FindQuestMission(const std::string& questDefinition, int missionIndex)
{
    const auto quest = QuestParams::Instance()->GetQuestDef(questDefinition);
    if (!quest || size_t(missionIndex) >= quest->m_missions.size()) return nullptr;
    return FindRow(MissionParams::Instance()->m_questMissions, &QuestMissionDefinition::m_id,
                   quest->m_missions[size_t(missionIndex)].m_missionId);
}

}

CompleteLevelLogic::CompleteLevelLogic(const std::string& missionName, int missionIndex, const BattleReport& report)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const bool isRosterTeam = roster.IsRosterTeam(report.m_teamId);
    const int power = isRosterTeam ? roster.GetTeamPower(report.m_teamId) : RosterData::GetTeamPower(report.m_heroes, report.m_cars);

    m_data.Serialise("mission_name", missionName);
    SetResult(m_data.GetHashtable(), report);
    report.SetItems(m_data.GetHashtable());
    WriteColours(m_data, report);
    m_data.Serialise("team_power", power);
    WriteCrew(m_data, report);
    WriteClan(m_data);
    report.SetMoves(m_data.GetHashtable());
    WriteDevice(m_data);
    report.SetTurns(m_data.GetHashtable());
    if (report.IsWon()) PlayerData::GetStats()->OnCampaignMissionCompleted(missionIndex, 1);
    report.SetAttackStats(m_data.GetHashtable());

    m_logData.Set("mission_name", missionName);
    SetResult(m_logData, report);
    m_logData.Set("team_power", power);
    LogCrew(m_logData, report);
    report.SetTurns(m_logData);
    report.LogGems(m_logData);
    m_logData.Set("attempt_number", Analytics::GetMissionAttempts(missionIndex, report.IsWon()));
    m_logData.Set("win_count", Analytics::GetMissionWinCount(missionIndex, report.IsWon()));
    m_logData.Set("loot_ticket", false);
    if (isRosterTeam)
        roster.AddTeamAnalytics(m_logData, report.m_teamId, "attack_team");
    else
        RosterData::AddTeamAnalytics(m_logData, report.m_heroes, report.m_cars, "attack_team");
    report.LogFramerate(m_logData);
    if (const auto mission = FindCampaignMission(missionName)) m_logData.Set("district", mission->m_districtIndex);
    m_logData.Set("mission_load_time", report.m_loadTime);
    report.LogAttackStats(m_logData);
    CountMission(missionName, report);
}

bool CompleteLevelLogic::HandleResponse(const std::string& json)
{
    Analytics::Log("finish_level", m_logData);
    return BattleResultLogic::HandleResponse(json);
}

FinishQuestMissionLogic::FinishQuestMissionLogic(int questId, int missionIndex, const BattleReport& report)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const auto quest = PlayerData::GetEvents()->GetQuest(questId);
    if (!quest) Debug::LogErrorCat("The player has finished a mission of a quest that is gone: ", questId);
    const std::string definition = quest ? quest->m_defId : "";
    const int power = roster.GetTeamPower(report.m_teamId);

    m_data.Serialise("quest_id", questId);
    m_data.Serialise("mission_index", missionIndex);
    SetResult(m_data.GetHashtable(), report);
    report.SetItems(m_data.GetHashtable());
    m_data.Serialise("team_power", power);
    WriteColours(m_data, report);
    WriteCrew(m_data, report);
    report.SetMoves(m_data.GetHashtable());
    WriteDevice(m_data);
    PlayerData::GetStats()->OnHeistMissionComplete(report.IsWon());
    report.SetAttackStats(m_data.GetHashtable());

    m_logData.Set("quest_def_id", definition);
    m_logData.Set("quest_level", missionIndex);
    m_logData.Set("quest_id", questId);
    m_logData.Set("mission_index", missionIndex);
    SetResult(m_logData, report);
    m_logData.Set("team_power", power);
    if (const auto mission = FindQuestMission(definition, missionIndex)) m_logData.Set("target_delta", power - mission->m_targetTeamPower);
    LogCrew(m_logData, report);
    report.LogGems(m_logData);
    roster.AddTeamAnalytics(m_logData, report.m_teamId, "attack_team");
    report.LogFramerate(m_logData);
    m_logData.Set("mission_load_time", report.m_loadTime);
    report.LogAttackStats(m_logData);
    CountMission(definition, report);
}

bool FinishQuestMissionLogic::HandleResponse(const std::string& json)
{
    Analytics::Log("finish_quest_mission", m_logData);
    return BattleResultLogic::HandleResponse(json);
}

AutoWinLevelLogic::AutoWinLevelLogic(const MissionDefinition& missionDef, const std::string& teamId, int count)
{
    m_data.Serialise("mission_name", missionDef.m_id);
    m_data.Serialise("team_id", teamId);
    m_data.Serialise("count", count);
    WriteClan(m_data);

    const auto* campaignMission = dynamic_cast<const CampaignMissionDefinition*>(&missionDef);
    const int missionIndex = campaignMission ? campaignMission->m_campaignIndex : 0;
    if (campaignMission) PlayerData::GetStats()->OnCampaignMissionCompleted(missionIndex, count);

    const RosterData& roster = *PlayerData::GetRoster();
    const Value log = Value::NewObject(
        {{"mission_name", missionDef.m_id}, {"team_id", teamId}, {"won", true}, {"team_power", roster.GetTeamPower(teamId)}});
    RosterData::Heroes heroes;
    for (const std::string& uid : roster.GetTeamHeroes(teamId)) heroes.push_back(roster.GetHero(uid));
    LogHeroes(log, heroes);
    log.Set("loot_ticket", true);
    if (campaignMission) log.Set("district", campaignMission->m_districtIndex);
    for (int win = 0; win < count; ++win) {
        Analytics::Log("start_level", Value::NewObject({{"mission_name", missionDef.m_id}, {"loot_ticket", true}}));
        log.Set("attempt_number", Analytics::GetMissionAttempts(missionIndex, true));
        log.Set("win_count", Analytics::GetMissionWinCount(missionIndex, true));
        log.Set("mission_load_time", 0);
        Analytics::Log("finish_level", log);
    }
}

QuitMissionLogic::QuitMissionLogic(const std::string& missionName, const BattleReport& report)
{
    m_data.Serialise("mission_name", missionName);
    report.SetItems(m_data.GetHashtable());
}

QuitMissionLogic::QuitMissionLogic(int questId, int missionIndex, const BattleReport& report)
{
    m_data.Serialise("quest_id", questId);
    m_data.Serialise("mission_index", missionIndex);
    report.SetItems(m_data.GetHashtable());
}

CollectStarChest::CollectStarChest(int districtIndex)
{
    m_data.Serialise("district_index", districtIndex);
    PlayerData::GetProgress()->_CollectStarChest(districtIndex);
}

UseFuelFlaskLogic::UseFuelFlaskLogic(eResourceType flaskType)
{
    m_data.Serialise("flask_type", flaskType);
    PlayerData::GetResources()->_SpendResource(flaskType, 1);
    PlayerData::GetResources()->_FillFuel(PlayerResources::GetFuelTypeForFlask(flaskType));
}
