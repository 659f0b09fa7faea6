#include "mission/MissionController.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "mission/kinds/Campaign.h"
#include "mission/kinds/Lesson.h"
#include "mission/kinds/Quest.h"
#include "mission/kinds/Race.h"
#include "mission/kinds/Raid.h"
#include "mission/kinds/Titan.h"
#include "mission/kinds/Trial.h"
#include "mission/kinds/War.h"
#include "mission/MissionTools.h"
#include "player/WhoPlays.h"

MissionController::MissionController() : m_kind(std::make_shared<Kinds::Campaign>(*this)) {}

void MissionController::Awake()
{
    SceneSingleton::Awake();
    BattleMission::Provide(this);
    LevelMission::Provide(this);
}

void MissionController::LeaveStage()
{
    if (const auto stage = M3StageControl::Instance()) stage->MissionLeft();
    if (const auto board = Match3Controller::Instance()) board->StopTasks(); // the enemies end first, whoever's turn it is
    if (const auto game = M3Game::Instance()) game->StopTasks();
}

// What is played

void MissionController::ForgetMission()
{
    m_played = {};
    CurrentMission = nullptr;
    MissionPresentationType = ePresentationType::Standard;
    FuelCost = ResourceTotal = 0;
    MaxBattleTimestamp = -1;
    IntroCutscene.clear();
    OutroCutscene.clear();
    ShowFailedMissionTips = false;
    m_canCreateSpecialGems = true;
    OverrideGemPattern({});
    ReadTileScores();
}

template <class T, class... Args> void MissionController::Play(Args&&... args)
{
    ForgetMission();
    m_kind = std::make_shared<T>(*this, std::forward<Args>(args)...);
}

void MissionController::InitMission(const std::string& missionId, int initialStage) { Play<Kinds::Campaign>(missionId, initialStage); }
void MissionController::InitQuest(int, int missionIndex, const std::string& missionId) { Play<Kinds::Quest>(missionIndex, missionId); }
void MissionController::InitRaid(const std::string& overrideScene) { Play<Kinds::Raid>(overrideScene); }
void MissionController::InitWar(WarPlayerPtr opponent, int buffLevel)
{
    WarOpponent = std::move(opponent);
    Play<Kinds::War>(buffLevel);
}
void MissionController::InitTitan(const std::string& titanId, int stageIndex, double finishTime)
{
    Play<Kinds::Titan>(titanId, stageIndex, finishTime);
}
void MissionController::InitRace() { Play<Kinds::Race>(); }
void MissionController::InitTutorial(int index) { Play<Kinds::Lesson>(index); }
void MissionController::InitTrial(eMissionType type)
{
    Play<Kinds::Trial>(type);
    MissionTrial::Current().SetupMission(m_played.m_mission);
}

bool MissionController::UpdateTitanHealth()
{
    const auto titan = dynamic_cast<Kinds::Titan*>(m_kind.get());
    return titan && titan->UpdateHealth();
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

MissionScreens MissionController::GetScreens() const { return m_kind->GetScreens(); }
TeamRules MissionController::GetTeamRules() const { return m_kind->GetTeamRules(); }
void MissionController::BeginMission(const RosterData::Team& team, engine::Action<> hasBegun) { m_kind->Begin(team, std::move(hasBegun)); }

// The mission

eMissionType MissionController::GetMissionType() const { return m_kind->Type(); }

std::shared_ptr<const CampaignMissionDefinition> MissionController::CurrentCampaignMission() const
{
    return std::dynamic_pointer_cast<const CampaignMissionDefinition>(CurrentMission);
}

bool MissionController::IsSideMission() const { return dynamic_cast<const SideMissionDefinition*>(CurrentMission.get()); }

bool MissionController::HasUnlockedNewDistrict() const
{
    const auto current = CurrentCampaignMission();
    const int index = m_played.m_missionIndex;
    if (WasMissionAlreadyCompleted || !current || IsSideMission() || index >= PlayerData::GetNextCampaignLevel()) return false;
    const MissionParams& params = *MissionParams::Instance();
    const int district = current->m_districtIndex;
    return index + 1 == params.GetDistrictFirstMissionIndex(district) + params.GetNumMissionsInDistrict(district);
}

bool MissionController::AreBattleItemsEnabled() const { return m_kind->AllowsItems(); }

// Its stages

bool MissionController::IsSequentialMission(bool includeTutorial) const { return m_kind->IsSequential(includeTutorial); }
const MissionStage& MissionController::CurrentStage() const { return m_kind->Stage(); }

std::string MissionController::GetNextLayoutInSameScene() const
{
    const int index = m_played.m_stageIndex;
    if (index < 1) return "";
    const MissionStage& stage = CurrentStage();
    return m_played.m_mission.m_stages.at(size_t(index) - 1).m_locale == stage.m_locale ? stage.m_layout : "";
}

bool MissionController::IsBoss(const std::string& enemyId) const
{
    if (GetMissionType() == eMissionType::Titan) return GetCurrentStageIndex() == 0;
    return CurrentMission && IsFinalStage() && std::ranges::count(CurrentMission->m_bosses, enemyId, &MissionEnemy::m_id) > 0;
}

void MissionController::EnemyDied(eElement element)
{
    if (IsSequentialMission(false)) ResourceTotal += m_played.m_resourcesPerEnemy;
    if (auto& killed = m_played.m_enemiesKilledByColour; size_t(element) < killed.size()) ++killed[size_t(element)];
}

const bool MissionController::g_described = engine::Describe<MissionController>("MissionController");
