#pragma once
// The table of everything that can be played: the missions of the campaign, beside it and of quests, the titans, the tutorial; the places
// and layouts that their stages are made from; and the map of the campaign.
#include "gamedata/GameTable.h"
#include "gamedata/missions/CampaignMap.h"
#include "gamedata/missions/LocaleDefinition.h"
#include "gamedata/missions/MissionDefinition.h"
#include "gamedata/missions/MissionStructure.h"
#include "gamedata/missions/TitanDefinition.h"
#include "gamedata/settings/LocalisationParams.h"

class MissionParams : public GameTable<MissionParams>, public LocalisationParams::ICheckLocalisation {
public:
    using ePresentationType = ::ePresentationType;
    using MissionDefinition = ::MissionDefinition;
    using CampaignMissionDefinition = ::CampaignMissionDefinition;
    using SideMissionDefinition = ::SideMissionDefinition;
    using QuestMissionDefinition = ::QuestMissionDefinition;
    using Mission = ::Mission;
    using TutorialMissionDefinition = ::TutorialMissionDefinition;
    using TitanDefinition = ::TitanDefinition;
    using Stage = MissionStage;
    using Enemy = MissionEnemy;
    using EnemyStats = ::EnemyStats;
    using Prop = MissionProp;
    using MissionStructure = ::MissionStructure;
    using StageStructure = ::StageStructure;
    using LocaleDefinition = ::LocaleDefinition;
    using Chapter = ::Chapter;
    using District = ::District;
    using DistrictPanel = ::DistrictPanel;
    using DistrictDecoration = ::DistrictDecoration;
    using DistrictStarChests = ::DistrictStarChests;
    using StarChest = ::StarChest;

    // Where a raid may take place, and from when on.
    struct RaidLocations {
        std::string m_scene; // a locale
        std::string m_layout;
        int m_minCampaignProgress = 0; // a district
        int m_minPlayerLevel = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct RewardQuantity {
        std::string m_type; // a resource
        int m_quantity = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct OverrideMissionRewards {
        int m_mission = 0;
        int m_lesson = 0;
        std::vector<RewardQuantity> m_rewards;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    Rows<LocaleDefinition> m_locales;
    Rows<CampaignMissionDefinition> m_missions; // the campaign in order: a mission's index is its place here
    Rows<QuestMissionDefinition> m_questMissions;
    Rows<SideMissionDefinition> m_sideMissions;
    Rows<TitanDefinition> m_titanDefinitions;
    Rows<TutorialMissionDefinition> m_tutorialMissions;
    Rows<RaidLocations> m_raidLocations;
    Rows<MissionStructure> m_structures;
    Rows<DistrictStarChests> m_districtStarChests; // one for each district
    Rows<Chapter> m_chapters;
    std::vector<std::string> m_tutorialHeros, m_tutorialCars; // by place in the team
    std::vector<OverrideMissionRewards> m_overrideMissionRewards;
    int m_balanceVersion = 0;

    // How often each colour falls: a colour's weight is drawn between these, the upper one left out, again after so many tiles.
    int m_minTileScore = 1;
    int m_maxTileScoreV2 = 2;
    int m_maxTileScore = 3; // in the tutorial
    int m_tilesToRefreshScores = 30;

    // The chances that a stage has five or three enemies; the others have four.
    float m_fiveEnemiesOdds = 0.05f;
    float m_threeEnemiesOdds = 0.3f;

    void CheckLocalisation(const std::string&, const ZT::Localization::Texts&) override {} // has nothing to ask for

    std::string_view GetGameDataId() const override { return "mission"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

    std::shared_ptr<const LocaleDefinition> GetLocaleDefinition(const std::string& id) const; // a missing one is reported
    std::shared_ptr<const MissionStructure> FindStructure(const std::string& id) const;
    static int GetNumEnemiesFromLayoutPrefix(std::string_view layoutPrefix); // "front_4" has places for 4, a name without a number for none

    // Districts are counted through all chapters.
    int GetNumDistricts() const { return int(m_missionsPerDistrict.size()); }
    int GetNumMissionsInDistrict(int district) const { return m_missionsPerDistrict.at(size_t(district)); }
    int GetDistrictFirstMissionIndex(int district) const { return m_districtFirstMissionIndex.at(size_t(district)); }
    int GetDistrict(int missionIndex) const; // the last one for those behind the end
    int GetChapterFirstDistrict(int chapter) const;
    int GetDistrictMinAPI(int district) const; // the lowest version of the server that can play it
    std::shared_ptr<const District> GetDistrictDefinition(int district) const;

    // The scenes and templates of all that the player may play next.
    void GetRequiredPrecacheAssetBundles(AssetKeys& keys) const;

private:
    void CountMissionsOfDistricts();
    void SerialiseMissiontats(ZT::DictSerialiser& serialiser, const CampaignMissionDefinition& mission) const;

    std::vector<int> m_districtMinAPI; // the last one also counts for the districts behind it
    std::vector<int> m_missionsPerDistrict, m_districtFirstMissionIndex;
    static const bool g_described;
};
