#pragma once
// Runs one mission of any kind, from the screen that chooses it to the request that ends it. A screen names the mission and the team, then
// loads the mission's level:
//
//     MissionController::Instance()->InitMission("Docks_1", 0);
//     MissionController::Instance()->InitMissionTeam("1", heroes, cars, items);
//     ZT::SendFlowEvent("ON_START_MISSION");
//
// It outlives the battle: what it knows of a mission stays until the next one is named, so that the screens after it can tell how it went.
// What differs from one kind of mission to another stands in kinds/.
#include "app/levels/LevelMission.h"
#include "battle/around/BattleMission.h"
#include "battle/BattleEnums.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/clan/WarParams.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/PlayedMission.h"
#include "player/roster/RosterData.h"
#include "player/versus/WarPlayer.h"
#include <array>
#include <memory>
#include <string>
#include <vector>

class MissionKind;
struct BattleReport;
struct MissionScreens;
struct TeamRules;

class MissionController : public ZT::SceneSingleton<MissionController>, public BattleMission, public LevelMission {
public:
    using eMissionType = ::eMissionType;
    using eState = eMissionState;
    using WarPlayerPtr = std::shared_ptr<WarPlayer>;
    using Uids = std::vector<std::string>;
    using Heroes = RosterData::Heroes; // by place, with none for an empty one
    using WarHeroes = std::vector<std::shared_ptr<WarTeamHero>>;
    using Cars = RosterData::Cars;
    using Items = std::vector<eResourceType>;

    MissionController();

    // Names what is played next. Each forgets the mission before.
    void InitMission(const std::string& missionId, int initialStage); // of the campaign or beside it
    void InitQuest(int questIndex, int missionIndex, const std::string& missionId);
    void InitRaid(const std::string& overrideScene); // after its teams; usually empty: a place that the player has reached is drawn
    void InitWar(WarPlayerPtr opponent, int buffLevel);
    void InitTitan(const std::string& titanId, int stageIndex, double finishTime);
    void InitRace();
    void InitTutorial(int index);      // after its team, whose colours alone will fall
    void InitTrial(eMissionType type); // for developers: whoever provides MissionTrial says who fights whom
    bool UpdateTitanHealth();          // takes over what others have done to it; false when there is nobody left to fight

    // Who fights. The team's id is told to the server.
    void InitMissionTeam(const std::string& teamId, const Uids& heroes, const Uids& cars, const Items& items);
    void InitRaidTeams(const std::string& teamId, const Heroes& heroes, const Cars& cars, const Heroes& defenders, const Cars& defenderCars,
                       const Items& items);
    void InitWarTeams(const std::string& teamId, const Heroes& heroes, const Cars& cars, const WarHeroes& defenders,
                      const Cars& defenderCars);
    const std::string& GetTeamId() const { return m_currentTeamId; }
    MissionScreens GetScreens() const;
    TeamRules GetTeamRules() const;                                             // what the team's screen allows
    void BeginMission(const RosterData::Team& team, engine::Action<> hasBegun); // tells the server. Who can't begin any more is told why.

    // The mission. GetMissionType, GetState and others stand in BattleMission.
    std::shared_ptr<const MissionDefinition> CurrentMission; // of the campaign, beside it or of a quest; none for the other kinds
    std::shared_ptr<const CampaignMissionDefinition> CurrentCampaignMission() const; // none when it is another kind
    bool IsSideMission() const;                                                      // beside the campaign
    int MissionIndex() const { return m_played.m_missionIndex; }                     // in its list
    ePresentationType MissionPresentationType = ePresentationType::Standard;
    int DistrictIndex = -1; // of the campaign, or the quest's id; screens set it, and put it back to -1 when the player leaves
    int FuelCost = 0;
    int ResourceTotal = 0; // earned by kills
    int EnemiesKilled() const { return m_played.m_enemiesKilled; }
    float EnemyHealthMultiplier() const { return m_played.m_enemyHealthMultiplier; }
    double MaxBattleTimestamp = -1;           // server time by which the battle must have ended; -1 for none
    std::string IntroCutscene, OutroCutscene; // scripts; empty for none
    bool ShowFailedMissionTips = false;       // set when a mission was lost; whoever shows them takes it back
    bool WasMissionAlreadyCompleted = false;
    bool HasUnlockedNewDistrict() const; // by being the last of its district, won for the first time
    WarPlayerPtr WarOpponent, LastAttackedWarOpponent;
    int WarBuffLevel = 0;
    int WarPointsScored = -1; // by the last attack
    int OldWarPoints = 0;     // the player's before it

    // Its stages
    void SetStageIndex(int index) { m_played.m_stageIndex = index; }
    bool IsStageReady() const { return m_isStageReady; } // everybody stands in place
    const MissionStage& CurrentStage() const;
    const std::string& GetStageLayout() const { return CurrentStage().m_layout; }
    std::string GetNextLayoutInSameScene() const; // empty when the stage before was elsewhere
    void
    PrepareForNextStage(engine::Action<> callback) override; // loads its scenes; not called back when the scenes change within a mission
    void SetupNextStage(engine::Action<> callback);          // puts everybody in place, and the battle begins

    // Scripted tiles: a row for each text, a letter for each column, "x" for any colour. Each column takes its own from the first row on.
    void OverrideGemPattern(const std::vector<std::string>& rows);
    void SetTileScore(eElement colour, int score); // how often it comes, for developers: in all missions until they clear it
    int GetTileScore(eElement colour) const { return m_tileScores.at(size_t(colour)); }
    void ClearTileScores();
    void DealOnlyTeamColours(); // each as often
    void AllowSpecialGems(bool allow) { m_canCreateSpecialGems = allow; }

    // The end
    BattleReport TakeReport() const;                   // how the battle went: while it still stands
    void AutoWin() { m_played.m_state = eState::Won; } // its request is sent by whoever offers it
    void WinLevel(int missionIndex, bool isSideMission, bool forceCampaign);
    void SendCompleteLevelLogic(int missionIndex, bool isSideMission, float fractionCompleted, bool forceCampaign);
    void OnMissionFinished(); // counts what was used, and tells how smoothly it ran

    // BattleMission
    eMissionType GetMissionType() const override;
    eState GetState() const override { return m_played.m_state; }
    std::string GetMissionId() const override { return CurrentMission ? CurrentMission->m_id : "(none)"; }
    std::string GetScene() const override { return CurrentStage().m_locale; }
    std::string GetTitanId() const override { return m_played.m_titanId; }
    bool AreBattleItemsEnabled() const override;
    bool CanCreateSpecialGems() const override { return m_canCreateSpecialGems; }
    float GetPlayerDamageMultiplier() const override { return m_playerDamageMultiplier; }
    float GetEnemyDamageMultiplier() const override { return m_played.m_enemyDamageMultiplier; }
    int GetCurrentStageIndex() const override { return m_played.m_stageIndex; }
    int GetStageCount() const override { return int(m_played.m_mission.m_stages.size()); }
    int GetNumEnemiesInStage(int index) const override { return int(m_played.m_mission.m_stages.at(size_t(index)).m_enemies.size()); }
    bool IsFinalStage() const override { return !IsSequentialMission(true) || GetCurrentStageIndex() + 1 == GetStageCount(); }
    bool IsBoss(const std::string& enemyId) const override;
    bool IsSequentialMission(bool includeTutorial) const override; // its stages are played one after the other
    eElement GetNextGem(int column) override;
    eElement GetRandomTileColour() override;
    WarParams::eBuff GetWarBuff() const override { return m_played.m_warBuff; }
    int GetWarBuffTurns() const override { return m_played.m_warBuffTurns; }
    int GetWarBuffStrength() const override { return m_played.m_warBuffStrength; }
    void EnemyDied(eElement element) override;
    void StageFinished(eState state, int enemiesKilled) override;
    void QuitMission(bool submitResults) override;

    // LevelMission
    int ShownDistrict() const override { return DistrictIndex; }
    void LeaveStage() override;
    void StopLoading() override { StopTasks(); }

    void Awake() override;

private:
    friend class MissionKind; // shares what is known of the mission
    using Locale = std::shared_ptr<const LocaleDefinition>;

    template <class T, class... Args> void Play(Args&&... args); // a mission of that kind
    void ForgetMission();

    // Its stages
    engine::Task LoadStage(engine::Action<> callback);
    engine::Task UnloadLocale(Locale locale);
    engine::Task LoadLocale(Locale locale);
    engine::Task SetupStage(engine::Action<> callback);

    // Tiles
    void ReadTileScores();
    void ResetTileScores(bool forceAll);

    PlayedMission m_played;
    std::shared_ptr<MissionKind> m_kind;
    bool m_isStageReady = false;
    std::string m_currentTeamId = "1";
    float m_playerDamageMultiplier = 1;

    // How likely each colour is; 0 switches one off. Drawn anew now and then.
    std::array<int, 5> m_tileScores{1, 1, 1, 1, 1}; // from Red to Yellow
    int m_scoredTileCount = 0, m_minTileScore = 1, m_maxTileScore = 1, m_tilesToRefreshScores = 30;
    std::vector<std::string> m_overrideGems;
    std::array<size_t, 7> m_nextOverrideGemRow{}; // by column
    bool m_canCreateSpecialGems = true;
    static const bool g_described;
};
