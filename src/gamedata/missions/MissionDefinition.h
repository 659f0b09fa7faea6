#pragma once
// The missions that players choose: those of the campaign, beside it and of quests. Their stages are made when one is played.
#include "engine/core/Vectors.h"
#include "gamedata/missions/Mission.h"

// What the stats of an enemy lie between.
struct EnemyStats {
    int m_healthMin = 0, m_healthMax = 0;
    int m_attackMin = 0, m_attackMax = 0;
    int m_defenceMin = 0, m_defenceMax = 0;

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct MissionDefinition {
    std::string m_id;
    float m_enemyDamageMultiplier = 1;
    float m_enemyHealthMultiplier = 1;
    std::string m_structure; // the stages are made from it
    ePresentationType m_presentationType = ePresentationType::Standard;
    std::vector<std::string> m_enemies; // any of them may turn up
    EnemyStats m_enemyStats;
    std::vector<std::string> m_bossMobEnemies; // who stands beside the bosses
    std::vector<MissionEnemy> m_bosses;        // of the last stage
    Mission m_missionOverride;                 // played as it is when it has stages
    std::vector<MissionProp> m_props;
    int m_resourcesPerEnemy = 100;
    int m_fuelCost = 3;
    int m_targetTeamPower = 0;
    bool IsTooHardFor(int teamPower) const { return float(teamPower) < 0.95f * float(m_targetTeamPower); } // it would mostly lose
    int m_xp = 0;
    float m_recruits = 0;
    float m_cash = 0;
    float m_metal = 0;

    virtual ~MissionDefinition() = default;
    void Serialise(ZT::DictSerialiser& serialiser);
    void GetRequiredAssetBundles(AssetKeys& scenes, AssetKeys& templates) const; // whatever the stages may need
    static void GetAssetBundlesToPreload(const std::vector<std::string>& enemyIds, AssetKeys& keys, bool isOnFoot, bool isVehicle);
};

struct CampaignMissionDefinition : MissionDefinition {
    static constexpr const char* TABLE = "mission/missions";
    int m_campaignIndex = 0;
    int m_seasonIndex = 0;
    int m_districtIndex = 0;
    int m_missionIndex = 0;   // the number on its button
    std::string m_3dTemplate; // shows a model on its button; empty for none
    bool m_isSpecial = false;
    engine::Vector2 m_mapPosition{};
    eElement m_threeStarColour = eElement::Red; // three heroes of this colour earn the third star
    std::string m_completionRewardType;         // a resource, a hero, a car or "vip"; empty for none
    int m_completionRewardNum = 0;
    bool m_completionRewardsVisible = false; // on the map

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct SideMissionDefinition : CampaignMissionDefinition {
    static constexpr const char* TABLE = "mission/side_missions";
    std::string m_offer;           // that it introduces
    std::string m_heroRestriction; // who may take part; empty for everybody

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct QuestMissionDefinition : MissionDefinition {
    static constexpr const char* TABLE = "mission/quest_missions";
};
