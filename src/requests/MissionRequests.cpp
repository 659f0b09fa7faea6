#include "requests/MissionRequests.h"
#include "app/GameManager.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Autoplay.h"
#include "device/Device.h"
#include "device/DeviceSettings.h"
#include "foundation/Debug.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/ServerGameParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerEvents.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "player/PlayerProgress.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "report/AeoEvents.h"
#include "report/Analytics.h"
#include "report/FramerateTracker.h"
#include "requests/BattleNumbers.h"
#include "requests/UnsentResult.h"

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

constexpr const char* COLOURS[] = {"red", "green", "blue", "purple", "yellow"};

void SetResult(const Value& dict, const MissionResult& result)
{
    dict.Set("resource_total", result.m_resourceTotal);
    dict.Set("enemies_killed", result.m_enemiesKilled);
    dict.Set("team_id", result.m_teamId);
    dict.Set("wave", result.m_waveIndex);
    dict.Set("num_waves", result.m_numWaves);
    dict.Set("won", result.m_won);
}

void WriteColours(DictWriter& writer, const MissionResult& result)
{
    const Value colours = Value::NewObject();
    for (size_t colour = 0; colour < std::size(COLOURS); ++colour)
        colours.Set(EnumText(eElement(colour)), result.m_enemiesKilledByColour[colour]);
    writer.GetHashtable().Set("colors_killed", colours);
}

void WriteCrew(DictWriter& writer, const BattleCrew& crew)
{
    writer.Serialise("health_percent", crew.m_health);
    writer.Serialise("heroes_alive", crew.m_alive);
    writer.Serialise("heroes_used", crew.m_heroes);
}

void WriteClan(DictWriter& writer)
{
    const PlayerClanData& clan = *PlayerData::GetClanData();
    writer.Serialise("has_hero_xp_buff", clan.IsBuffEffectActive(eClanBuffCategory::hq, eClanBuffType::ingame_hero_xp));
    writer.Serialise("clan_id", clan.GetClanId());
}

void SetMoves(const Value& dict)
{
    dict.Set("moves_made", Match3Controller::Instance()->NumTileSwaps());
    dict.Set("auto_moves_made", M3Autoplay::Instance()->NumAutoMovesMade());
}

void WriteDevice(DictWriter& writer)
{
    const auto framerate = FramerateTracker::Instance();
    if (!framerate) return;
    writer.Serialise("fps_bracket", EnumText(framerate->m_currentBracket));
    writer.Serialise("current_perf", EnumText(DeviceSettings::CurrentPerformance()));
    writer.Serialise("device_model", Device::Instance().GetDeviceModel());
}

void LogHeroes(const Value& log, const std::vector<std::string>& heroes)
{
    for (size_t place = 0; place < heroes.size(); ++place) log.Set(fmt::format("hero_used_{}", place + 1), heroes[place]);
}

void LogCrew(const Value& log, const MissionResult& result, const BattleCrew& crew)
{
    for (size_t colour = 0; colour < std::size(COLOURS); ++colour)
        log.Set(std::string("colors_killed_") + COLOURS[colour], result.m_enemiesKilledByColour[colour]);
    log.Set("health_percent", crew.m_health);
    log.Set("heroes_alive", crew.m_alive);
    LogHeroes(log, crew.m_heroes);
    SetMoves(log);
}

void LogGems(const Value& log)
{
    log.Set("total_gems", GameplayTracker::Instance()->GemsTriggered());
    log.Set("max_combo", GameplayTracker::Instance()->MaxCombo());
}

void LogFramerate(const Value& log)
{
    const auto framerate = FramerateTracker::Instance();
    if (!framerate) return;
    log.Set("average_fps", framerate->GetAverageFPS());
    log.Set("min_fps", framerate->GetMinFPS());
    log.Set("time_elapsed", framerate->m_totalTime);
}

void CountMission(const std::string& name, bool won)
{
    Analytics::UpdateMissionBuckets(true);
    if (const auto events = AeoEvents::Instance()) events->OnFinishLevel(GameplayTracker::Instance()->NumMatch5(), won, name);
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

CompleteLevelLogic::CompleteLevelLogic(const std::string& missionName, int missionIndex, const MissionResult& result)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const bool isRosterTeam = roster.IsRosterTeam(result.m_teamId);
    const BattleCrew crew;
    const int power = isRosterTeam ? roster.GetTeamPower(result.m_teamId) : RosterData::GetTeamPower(crew.m_records, crew.m_cars);

    m_data.Serialise("mission_name", missionName);
    SetResult(m_data.GetHashtable(), result);
    BattleNumbers::SetItems(m_data.GetHashtable());
    WriteColours(m_data, result);
    m_data.Serialise("team_power", power);
    WriteCrew(m_data, crew);
    WriteClan(m_data);
    SetMoves(m_data.GetHashtable());
    WriteDevice(m_data);
    BattleNumbers::SetTurns(m_data.GetHashtable());
    if (result.m_won) PlayerData::GetStats()->OnCampaignMissionCompleted(missionIndex, 1);
    GameplayTracker::Instance()->SerialisLogicAttackStats(m_data);

    m_logData.Set("mission_name", missionName);
    SetResult(m_logData, result);
    m_logData.Set("team_power", power);
    LogCrew(m_logData, result, crew);
    BattleNumbers::SetTurns(m_logData);
    LogGems(m_logData);
    m_logData.Set("attempt_number", Analytics::GetMissionAttempts(missionIndex, result.m_won));
    m_logData.Set("win_count", Analytics::GetMissionWinCount(missionIndex, result.m_won));
    m_logData.Set("loot_ticket", false);
    if (isRosterTeam)
        roster.AddTeamAnalytics(m_logData, result.m_teamId, "attack_team");
    else
        RosterData::AddTeamAnalytics(m_logData, crew.m_records, crew.m_cars, "attack_team");
    LogFramerate(m_logData);
    if (const auto mission = FindCampaignMission(missionName)) m_logData.Set("district", mission->m_districtIndex);
    m_logData.Set("mission_load_time", GameManager::GetLastLoadTime());
    GameplayTracker::Instance()->AddAnalyticsAttackStats(m_logData);
    CountMission(missionName, result.m_won);
}

void CompleteLevelLogic::GetData(ZT::DictWriter& writer) { UnsentResult::Keep(GetHandlerID(), writer.GetHashtable()); }

bool CompleteLevelLogic::HandleResponse(const std::string&)
{
    UnsentResult::Forget();
    Analytics::Log("finish_level", m_logData);
    return true;
}

FinishQuestMissionLogic::FinishQuestMissionLogic(int questId, int missionIndex, const MissionResult& result)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const auto quest = PlayerData::GetEvents()->GetQuest(questId);
    if (!quest) Debug::LogErrorCat("The player has finished a mission of a quest that is gone: ", questId);
    const std::string definition = quest ? quest->m_defId : "";
    const BattleCrew crew;
    const int power = roster.GetTeamPower(result.m_teamId);

    m_data.Serialise("quest_id", questId);
    m_data.Serialise("mission_index", missionIndex);
    SetResult(m_data.GetHashtable(), result);
    BattleNumbers::SetItems(m_data.GetHashtable());
    m_data.Serialise("team_power", power);
    WriteColours(m_data, result);
    WriteCrew(m_data, crew);
    SetMoves(m_data.GetHashtable());
    WriteDevice(m_data);
    PlayerData::GetStats()->OnHeistMissionComplete(result.m_won);
    GameplayTracker::Instance()->SerialisLogicAttackStats(m_data);

    m_logData.Set("quest_def_id", definition);
    m_logData.Set("quest_level", missionIndex);
    m_logData.Set("quest_id", questId);
    m_logData.Set("mission_index", missionIndex);
    SetResult(m_logData, result);
    m_logData.Set("team_power", power);
    if (const auto mission = FindQuestMission(definition, missionIndex)) m_logData.Set("target_delta", power - mission->m_targetTeamPower);
    LogCrew(m_logData, result, crew);
    LogGems(m_logData);
    roster.AddTeamAnalytics(m_logData, result.m_teamId, "attack_team");
    LogFramerate(m_logData);
    m_logData.Set("mission_load_time", GameManager::GetLastLoadTime());
    GameplayTracker::Instance()->AddAnalyticsAttackStats(m_logData);
    CountMission(definition, result.m_won);
}

void FinishQuestMissionLogic::GetData(ZT::DictWriter& writer) { UnsentResult::Keep(GetHandlerID(), writer.GetHashtable()); }

bool FinishQuestMissionLogic::HandleResponse(const std::string&)
{
    UnsentResult::Forget();
    Analytics::Log("finish_quest_mission", m_logData);
    return true;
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
    std::vector<std::string> heroes;
    for (const std::string& uid : roster.GetTeamHeroes(teamId))
        if (const auto hero = roster.GetHero(uid)) heroes.push_back(hero->m_defId);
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

QuitMissionLogic::QuitMissionLogic(const std::string& missionName)
{
    m_data.Serialise("mission_name", missionName);
    BattleNumbers::SetItems(m_data.GetHashtable());
}

QuitMissionLogic::QuitMissionLogic(int questId, int missionIndex)
{
    m_data.Serialise("quest_id", questId);
    m_data.Serialise("mission_index", missionIndex);
    BattleNumbers::SetItems(m_data.GetHashtable());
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
