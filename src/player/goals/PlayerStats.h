#pragma once
// What the player has done so far, as the server counts it: lifetime numbers, mission chests, achievements, daily and weekly tasks. The rest
// of the game tells it what happens by the operations that begin with "On".
#include "player/goals/Achievement.h"
#include "player/goals/PeriodicTasks.h"
#include "player/PlayerModel.h"
#include "rules/WhatCounts.h"

class FarmBuildingData;
class RosterHero;

class PlayerStats : public PlayerModel {
public:
    using TaskList = PeriodicTasks::TaskList;
    using Task = PeriodicTasks::Task;

    // Fills with what is beaten in missions.
    struct MissionChest {
        enum class eType { hero_chest, enemy_chest };
        enum class eState { COOLDOWN, ACTIVE, COMPLETE };
        const eType Type;
        eState State = eState::ACTIVE;
        eElement m_color = eElement::NUM; // only this one counts; NUM is any
        double m_cooldownTS = -1;         // by the server's clock
        int m_count = 0, m_target = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    PlayerStats();

    engine::Event<> m_playerStatsUpdatedEvent; // after each of those below too
    engine::Event<const FarmBuildingData&, int> m_farmCollectedEvent;
    engine::Event<int, int> m_campaignMissionCompleteEvent; // which, and how often
    engine::Event<const RosterHero&, int> m_levelupCrewMemberEvent;
    engine::Event<int> m_startBuildingUpgradeEvent;
    engine::Event<> m_kingpinAttackedEvent;
    engine::Event<bool> m_raidCompleteEvent, m_heistMissionCompleteEvent; // whether it was won
    engine::Event<int> m_battleItemsUsed;
    engine::Event<const TaskList&, const Task&> m_periodicTaskCompleted;

    // Lifetime numbers
    int Count(ePlayerCounter counter) const { return m_counters.at(size_t(counter)); }
    int HeroesSummoned() const { return Count(ePlayerCounter::heroes_summoned); }
    int HeroesTrained() const { return Count(ePlayerCounter::heroes_trained); }
    int RecruitsFound() const { return Count(ePlayerCounter::recruits_found); }
    int CashFarmed() const { return Count(ePlayerCounter::cash_farmed); }
    int MetalFarmed() const { return Count(ePlayerCounter::metal_farmed); }
    int RaidsWon() const { return Count(ePlayerCounter::raids_won); }
    int ClanHelps() const { return Count(ePlayerCounter::clan_helps); }
    int BuffsDonated() const { return Count(ePlayerCounter::buffs_donated); }
    int TitansCompleted() const { return Count(ePlayerCounter::titans_completed); }
    int TitansDefeated() const { return Count(ePlayerCounter::titans_defeated); }
    int SessionsLifetime() const { return Count(ePlayerCounter::sessions_lifetime); }
    int MissionsLifetime() const { return Count(ePlayerCounter::missions_lifetime); }
    int EnemiesKilled() const { return Count(ePlayerCounter::enemies_killed); }
    int HeroesKilled() const { return Count(ePlayerCounter::heroes_killed); }

    MissionChest m_enemyChest{MissionChest::eType::enemy_chest}, m_heroChest{MissionChest::eType::hero_chest};

    // Achievements
    const std::vector<std::shared_ptr<Achievement>>& GetAchievements() const { return m_achievements; }
    std::shared_ptr<Achievement> GetAchievement(AchievementParams::eAchievementId id) const; // none for NUM
    int GetNumAchievementsToCollect() const;
    int GetNumToCollect() const;                      // tasks too
    std::shared_ptr<Achievement> GetNextGoal() const; // to which a new player is led; none when all are reached
    void _CompleteAchievement(AchievementParams::eAchievementId id);

    // Tasks
    TaskList m_dailyTasks{"daily_tasks"}, m_weeklyTasks{"weekly_tasks"};
    bool AreDailyTasksActive() const; // else nothing shows them
    bool HasUnseenTasks() const { return m_hasUnseenTasks; }
    void RecordSeenNewTasks();
    void UpdateTaskProgress(bool force); // sends what was counted here; unless forced, at most every few seconds

    // What happens in the game
    void OnFarmCollected(const FarmBuildingData& farm, int amount);
    void OnCampaignMissionCompleted(int missionIndex, int count);
    void OnLevelupCrewMember(const RosterHero& hero, int levels);
    void OnStartBuildingUpgrade(int plotIndex);
    void OnKingpinAttacked();
    void OnRaidComplete(bool won);
    void OnHeistMissionComplete(bool won); // of a quest
    void OnBattleItemsUsed(int numUsed);
    void OnTaskCompleted(const TaskList& list, const Task& task); // and collected

private:
    void SetPlayerStats(ZT::DictReader& reader);

    std::array<int, size_t(ePlayerCounter::NUM)> m_counters{};
    std::vector<std::shared_ptr<Achievement>> m_achievements;
    bool m_hasUnseenTasks = false;
    double m_lastTaskUpdateTS = 0; // real time since the start
};
ENUM_NAMES(PlayerStats::MissionChest::eType, hero_chest, enemy_chest)
ENUM_NAMES(PlayerStats::MissionChest::eState, COOLDOWN, ACTIVE, COMPLETE)

namespace PlayerData {
PlayerStats* GetStats();
}
