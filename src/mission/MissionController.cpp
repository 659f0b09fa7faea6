#include "mission/MissionController.h"
#include "battle/actors/M3PlayerTeam.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/missions/CutSceneParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "player/PlayerProgress.h"
#include "server/ServerTime.h"

using eType = eMissionType;

static constexpr const char* OVERRIDE_LAYOUT = "rear_5"; // of a raid in a place of its own
static constexpr size_t MOST_TITANS_AT_ONCE = 5;         // more come one after the other

void MissionController::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
}

// What is played

void MissionController::BeginInit(eType type)
{
    m_missionType = type;
    m_mission = {};
    m_state = eState::Active;
    m_canCreateSpecialGems = true;
    ResourceTotal = m_enemiesKilled = 0;
    m_enemiesKilledByColour = {};
    OverrideGemPattern({});
    ReadTileScores();
    IntroCutscene.clear();
    OutroCutscene.clear();
    m_warBuff = WarParams::eBuff::None;
    m_enemyDamageMultiplier = 1;
    MaxBattleTimestamp = -1;
    MissionPresentationType = ePresentationType::Standard;
    m_currentMissionIndex = m_currentStageIndex = 0;
}

void MissionController::TakeDefinition(std::shared_ptr<const MissionDefinition> definition)
{
    NeedRow(definition);
    CurrentMission = std::move(definition);
    FuelCost = CurrentMission->m_fuelCost;
    m_resourcesPerEnemy = CurrentMission->m_resourcesPerEnemy;
    m_enemyDamageMultiplier = CurrentMission->m_enemyDamageMultiplier;
    MissionPresentationType = CurrentMission->m_presentationType;
}

void MissionController::FindCutscenes()
{
    const auto find = [&](const char* when) {
        const std::string name = engine::LowerCase(CurrentMission->m_id) + when;
        return CutSceneParams::Instance()->HasCutScene(name) ? name : "";
    };
    IntroCutscene = find("_intro");
    OutroCutscene = find("_outro");
}

void MissionController::InitMission(const std::string& missionId, int initialStage)
{
    BeginInit(eType::Campaign);
    const MissionParams& params = *MissionParams::Instance();
    const auto indexIn = [&](const auto& missions) {
        return int(std::ranges::find(missions, missionId, [](const auto& mission) { return mission->m_id; }) - missions.begin());
    };
    const int index = indexIn(params.m_missions);
    const int nextLevel = PlayerData::GetNextCampaignLevel();
    if (index < int(params.m_missions.size())) {
        m_currentMissionIndex = index;
        TakeDefinition(params.m_missions[size_t(index)]);
        WasMissionAlreadyCompleted = nextLevel > index;
    } else {
        m_currentMissionIndex = indexIn(params.m_sideMissions);
        TakeDefinition(params.m_sideMissions.at(size_t(m_currentMissionIndex)));
        WasMissionAlreadyCompleted = PlayerData::GetProgress()->GetSideMissionStars(m_currentMissionIndex) > 0;
    }
    if (CurrentMission->m_missionOverride.m_stages.empty())
        InitStructure(*CurrentMission);
    else
        m_mission = {.m_stages = CurrentMission->m_missionOverride.m_stages};
    m_currentStageIndex = initialStage;
    if (m_currentMissionIndex >= nextLevel) FindCutscenes();
}

void MissionController::InitQuest(int, int missionIndex, const std::string& missionId)
{
    BeginInit(eType::Quest);
    m_currentMissionIndex = missionIndex;
    TakeDefinition(FindRow(MissionParams::Instance()->m_questMissions, &QuestMissionDefinition::m_id, missionId));
    InitStructure(*CurrentMission);
    FindCutscenes();
}

void MissionController::InitRaid(const std::string& overrideScene)
{
    BeginInit(eType::Raid);
    SetupRaidLocation(overrideScene);
}

void MissionController::SetupRaidLocation(const std::string& overrideScene)
{
    const MissionParams& params = *MissionParams::Instance();
    if (!overrideScene.empty()) {
        const auto isMeant = [&](const auto& locale) { return engine::LowerCase(locale->m_id) == engine::LowerCase(overrideScene); };
        const auto locale = std::ranges::find_if(params.m_locales, isMeant);
        m_raidStage = {.m_locale = locale != params.m_locales.end() ? (*locale)->m_id : overrideScene, .m_layout = OVERRIDE_LAYOUT};
        return;
    }
    const int level = std::max(0, PlayerData::GetLevel()), district = params.GetDistrict(PlayerData::GetNextCampaignLevel());
    auto locations = params.m_raidLocations;
    std::erase_if(locations, [&](const auto& one) { return one->m_minPlayerLevel > level || one->m_minCampaignProgress > district; });
    const auto location = ZT::ListExtensions::GetRandomElement(locations);
    m_raidStage = {.m_locale = location->m_scene, .m_layout = location->m_layout};
}

void MissionController::InitWar(WarPlayerPtr opponent, int buffLevel)
{
    BeginInit(eType::War);
    WarOpponent = std::move(opponent);
    const WarParams& params = *WarParams::Instance();
    const WarData& war = PlayerData::GetClanData()->GetWarData();
    const WarParams::Buff& buff = *params.m_buffStats.at(size_t(war.m_buffIndex));
    const WarParams::BuffLevel& level = buff.m_levels.at(size_t(buffLevel));
    m_warBuff = buff.m_buff;
    WarBuffLevel = buffLevel;
    m_warBuffStrength = level.m_strength;
    m_warBuffTurns = level.m_numTurns;
    MissionPresentationType = ePresentationType::War;
    MaxBattleTimestamp = war.PlayerWarClan.m_startTs + double(params.m_warHours * 60 * 60);
    SetupRaidLocation("");
}

// What is left of a titan's enemies is known by the clan, for all its members.
static void TakeTitanHealth(MissionStage& stage, int stageIndex)
{
    const auto& titan = PlayerData::GetClanData()->GetTitanData().m_modeData;
    if (!titan || size_t(stageIndex) >= titan->m_stages.size()) return;
    const auto& known = titan->m_stages[size_t(stageIndex)].m_enemies;
    for (size_t i = 0; i < std::min(stage.m_enemies.size(), known.size()); ++i) {
        stage.m_enemies[i].m_health = known[i].m_maxHealth;
        stage.m_enemies[i].m_currentHealth = known[i].m_health;
    }
}

void MissionController::InitTitan(const std::string& titanId, int stageIndex, double finishTime)
{
    BeginInit(eType::Titan);
    m_titan = FindRow(MissionParams::Instance()->m_titanDefinitions, &TitanDefinition::m_id, titanId);
    m_battleStartTime = std::trunc(ServerTime::GetCurrentTimeInSeconds());
    m_titanFinishTime = finishTime;
    m_mission = {.m_stages = NeedRow(m_titan).m_stages};
    m_currentStageIndex = stageIndex;
    MissionStage& stage = m_mission.m_stages.at(size_t(stageIndex));
    TakeTitanHealth(stage, stageIndex);
    if (stage.m_enemies.size() > MOST_TITANS_AT_ONCE) MissionPresentationType = ePresentationType::EnemyCountdown;
}

bool MissionController::UpdateTitanHealth()
{
    const auto& titan = PlayerData::GetClanData()->GetTitanData().m_modeData;
    if (!titan || titan->m_stages.at(size_t(m_currentStageIndex)).IsDefeated()) return false;
    TakeTitanHealth(m_mission.m_stages.at(size_t(m_currentStageIndex)), m_currentStageIndex);
    return true;
}

void MissionController::InitRace()
{
    BeginInit(eType::Race);
    MissionPresentationType = ePresentationType::Race;
    SetupRaidLocation("");
}

void MissionController::InitTutorial(int index)
{
    BeginInit(eType::Tutorial);
    m_tutorialMission = MissionParams::Instance()->m_tutorialMissions.at(size_t(index));
    m_currentMissionIndex = index;
    MissionPresentationType = m_tutorialMission->m_presentationType;
    m_mission = {.m_stages = m_tutorialMission->m_stages};
    m_tileScores = {};
    for (const auto& hero : M3PlayerTeam::Instance()->Heroes)
        if (hero) m_tileScores.at(size_t(hero->Element())) = 1;
    m_minTileScore = m_maxTileScore = 1;
}

// Who fights

void MissionController::InitMissionTeam(const std::string& teamId, const Uids& heroes, const Uids& cars, const Items& items)
{
    m_currentTeamId = teamId;
    M3PlayerTeam::Instance()->Init(heroes, cars, items);
}

void MissionController::InitRaidTeams(const std::string& teamId, const Heroes& heroes, const Cars& cars, const Heroes& defenders,
                                      const Cars& defenderCars, const Items& items)
{
    m_currentTeamId = teamId;
    M3PlayerTeam::Instance()->Init(heroes, cars, items);
    M3PlayerTeam::Instance()->InitEnemies(defenders, defenderCars);
}

void MissionController::InitWarTeams(const std::string& teamId, const Heroes& heroes, const Cars& cars, const WarHeroes& defenders,
                                     const Cars& defenderCars)
{
    m_currentTeamId = teamId;
    M3PlayerTeam::Instance()->Init(heroes, cars);
    M3PlayerTeam::Instance()->InitEnemies(defenders, defenderCars);
}

// The mission

std::shared_ptr<const CampaignMissionDefinition> MissionController::CurrentCampaignMission() const
{
    return std::dynamic_pointer_cast<const CampaignMissionDefinition>(CurrentMission);
}

bool MissionController::IsSideMission() const { return dynamic_cast<const SideMissionDefinition*>(CurrentMission.get()); }

bool MissionController::HasUnlockedNewDistrict() const
{
    const auto current = CurrentCampaignMission();
    if (WasMissionAlreadyCompleted || !current || IsSideMission()) return false;
    if (m_currentMissionIndex >= PlayerData::GetNextCampaignLevel()) return false;
    const MissionParams& params = *MissionParams::Instance();
    const int district = current->m_districtIndex;
    return m_currentMissionIndex + 1 == params.GetDistrictFirstMissionIndex(district) + params.GetNumMissionsInDistrict(district);
}

bool MissionController::AreBattleItemsEnabled() const
{
    if (m_missionType == eType::Campaign) return DistrictIndex > 0;
    return m_missionType == eType::Titan || m_missionType == eType::Quest;
}

// Its stages

bool MissionController::IsSequentialMission(bool includeTutorial) const
{
    if (m_missionType == eType::Tutorial) return includeTutorial;
    return m_missionType == eType::Campaign || m_missionType == eType::Quest || m_missionType == eType::MissionTest;
}

bool MissionController::IsFinalStage() const { return !IsSequentialMission(true) || m_currentStageIndex + 1 == GetStageCount(); }

bool MissionController::IsAtRaidLocation() const
{
    return m_missionType == eType::Raid || m_missionType == eType::Race || m_missionType == eType::War || m_missionType == eType::TitanTest;
}

const MissionStage& MissionController::CurrentStage() const
{
    return IsAtRaidLocation() ? m_raidStage : m_mission.m_stages.at(size_t(m_currentStageIndex));
}

std::string MissionController::GetNextLayoutInSameScene() const
{
    if (m_currentStageIndex < 1) return "";
    const MissionStage& stage = CurrentStage();
    return m_mission.m_stages.at(size_t(m_currentStageIndex) - 1).m_locale == stage.m_locale ? stage.m_layout : "";
}

void MissionController::EnemyDied(eElement element)
{
    if (IsSequentialMission(false)) ResourceTotal += m_resourcesPerEnemy;
    if (size_t(element) < COLOURS) ++m_enemiesKilledByColour[size_t(element)];
}

const bool MissionController::g_described = engine::Describe<MissionController>("MissionController");
