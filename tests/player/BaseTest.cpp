#include "gamedata/base/BaseParams.h"
#include "Player.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include <gtest/gtest.h>

class Base : public testing::Test {
protected:
    Player m_player;
    BaseData& m_base = *PlayerData::GetBase();
    PlayerResources& m_resources = *PlayerData::GetResources();
    void Build(const std::string& more = "")
    {
        m_player.Push("setPlayerBase",
                      fmt::format(R"({{"stronghold":[{{"plot":0,"level":0}}],"cash_farm":[{{"plot":1,"level":0,"farm_ts":{0}}}],
            "training_camp":[{{"plot":3,"level":0,"train_ts":{0},"train_level":0,"train_num":5}}],"training_research":[128]{1}}})",
                                  Player::START, more));
    }
};

TEST_F(Base, FarmsFillAndGiveWhatCanBeStored)
{
    Build();
    const auto farm = m_base.GetBuilding<FarmBuildingData>(eBuildingType::cash_farm, 0);
    const auto level = farm->GetLevelDefinition();
    m_player.Wait(1800);
    EXPECT_NEAR(farm->GetFarmedAmount(), std::min<double>(double(level->m_farmRate) / 2, level->m_capacity), 1);
    m_player.Wait(1e6);
    EXPECT_EQ(farm->GetFarmedAmount(), level->m_capacity);
    EXPECT_LT(farm->GetTimeUntilFull(), 0);

    const int room = level->m_capacity / 4;
    m_resources._SetResource(eResourceType::cash, m_base.GetMaxStorage(eResourceType::cash) - room);
    double newTime = 0;
    EXPECT_EQ(farm->GetCollectAmount(newTime), room);
    farm->_Collect(newTime);
    EXPECT_NEAR(farm->GetFarmedAmount(), level->m_capacity - room, 1) << "the rest stays in it";
    m_resources._RewardResource(eResourceType::cash, 1'000'000'000);
    EXPECT_EQ(m_resources.GetResource(eResourceType::cash), m_base.GetMaxStorage(eResourceType::cash));
    m_resources._SetResource(eResourceType::cash, m_base.GetMaxStorage(eResourceType::cash) + 7);
    m_resources._RewardResource(eResourceType::cash, 100);
    EXPECT_EQ(m_resources.GetResource(eResourceType::cash), m_base.GetMaxStorage(eResourceType::cash) + 7) << "a gift takes nothing away";
    m_resources._RewardResource(eResourceType::gems, 1'000'000'000);
    EXPECT_EQ(m_resources.GetResource(eResourceType::gems), 1'000'000'000);
}

TEST_F(Base, QueuesGoOnUnitByUnit)
{
    Build();
    const auto camp = m_base.GetBuilding<TrainingCampData>(eBuildingType::training_camp, 0);
    const int time = camp->GetLevelDefinition(0)->m_trainingTime;
    m_player.Wait(time * 2.5);
    EXPECT_EQ(camp->GetNumberReadyToCollect(), 2);
    EXPECT_EQ(camp->NumTraining(), 3);
    EXPECT_FALSE(camp->CanUpgrade());
    camp->_CollectTraining();
    EXPECT_EQ(camp->GetTrainingFinishTime(), Player::START + time * 5);
    camp->_DecreaseTraining(0, 3);
    EXPECT_EQ(camp->TrainingStartTime(), -1);
    EXPECT_TRUE(camp->CanUpgrade());
}

TEST_F(Base, BuildersWorkUntilTheirTime)
{
    Build(fmt::format(R"(,"builders":[{{"ts":{},"type":"cash_farm","index":0}}])", Player::START + 100));
    EXPECT_FALSE(m_base.HasFreeBuilder());
    m_player.Wait(101);
    EXPECT_TRUE(m_base.HasFreeBuilder());
    EXPECT_TRUE(m_base.IsBuilding());
    m_base._FinishUpgrade(*m_base.GetBuilders().front());
    EXPECT_EQ(m_base.GetBuilding(eBuildingType::cash_farm, 0)->Level(), 1);
    m_base._CreateBuilding(BaseParams::Instance()->m_metalFarm, 2, Player::START + 500);
    EXPECT_EQ(m_base.GetNumBuildingsOfType(eBuildingType::metal_farm, false), 0);
    EXPECT_EQ(m_base.GetNumBuildingsOfType(eBuildingType::metal_farm, true), 1);
    EXPECT_EQ(m_base.GetBuildingInPlot(2)->Level(), -1);

    const int room = m_base.GetMaxStorage(eResourceType::cash);
    m_base._CreateBuilding(BaseParams::Instance()->m_cashStore, 4, Player::START + 600);
    EXPECT_EQ(m_base.GetMaxStorage(eResourceType::cash), room);
    m_player.Wait(600);
    const int more = m_base.GetMaxStorage(eResourceType::cash);
    EXPECT_GT(more, room) << "it holds more from then on, wherever the player is";
    m_base._FinishUpgrade(*m_base.GetBuildingInPlot(4));
    EXPECT_EQ(m_base.GetMaxStorage(eResourceType::cash), more);
}

TEST_F(Base, FuelComesBackUnitByUnit)
{
    float wait = 0;
    m_player.Wait(1500);
    EXPECT_EQ(PlayerResources::GetFuel(Player::START, 5, 600, wait), 2);
    EXPECT_NEAR(wait, 300, 0.1f);
    EXPECT_EQ(PlayerResources::GetFuel(0, 5, 600, wait), 5);
    EXPECT_EQ(wait, 0);
    EXPECT_EQ(PlayerResources::GetFuel(Player::START, 5, 0, wait), 5) << "without a time it is full";
    EXPECT_EQ(PlayerResources::GetFuel(Player::START + 1560, 5, 600, wait), 0) << "the server's clock is ahead";
    EXPECT_NEAR(wait, 660, 0.1f);
    m_player.Push("setPlayerResources", R"({"gems":50})");
    m_player.Push("updatePlayerResources", R"({"cash":7})");
    EXPECT_EQ(m_resources.GetResource(eResourceType::gems), 50);
    EXPECT_EQ(m_resources.GetResource(eResourceType::cash), 7);
}
