// Training camps and forges, used by pointer.
#include "engine/ui/graphics/Label.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/BaseParams.h"
#include "Home.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/BuildingPlotWidget.h"
#include "screens/base/production/TrainingCampItem.h"
#include "screens/base/production/TrainingCampScreen.h"
#include "ui/dd/Variables.h"
#include <gtest/gtest.h>

using engine::Pointer, engine::SceneObject;
using eState = TrainingCampItem::eState;

namespace {

struct Workshop : Home {
    explicit Workshop(int plot)
        : Home(R"({"stronghold":[{"plot":0,"level":5}],"training_camp":[{"plot":5,"level":2}],"forge":[{"plot":3,"level":0}],
            "training_research":[192],"crafting_research":[128]})")
    {
        for (const eResourceType type : {eResourceType::c1_1, eResourceType::c1_2}) PlayerData::GetResources()->_SetResource(type, 100);
        Enter(plot);
    }
    void Enter(int plot)
    {
        TrainingCampScreen::InitScreen(plot);
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_TRAINING");
        Step(20);
    }
    std::vector<engine::Ref<TrainingCampItem>> Rows() { return Layer("TrainingLayer").GetAllBelow<TrainingCampItem>(); }
    void Press(int row, const char* button)
    {
        SceneObject& object = *Rows().at(size_t(row))->Owner().FindBelow(button);
        EXPECT_TRUE(Pointer::CanReach(object)) << button;
        Pointer().Click(object);
        Step(8);
    }
    void Confirm()
    {
        EXPECT_TRUE(IsAt("TrainingConfirmationScreen"));
        Pointer().Click(*Layer("TrainingConfirmationLayer").FindBelow("train"));
        Step(20); // until it is gone
    }
    int Queued() { return TrainingCampScreen::Instance()->CampData()->NumTraining(); }
};

}

TEST(TrainingCamp, SendsTapsTogether)
{
    Workshop camp(5);
    ASSERT_EQ(camp.Rows().size(), 6) << "two levels ahead, and the last one";
    camp.Press(0, "Make");
    camp.Confirm();
    camp.Press(0, "More");
    camp.Press(0, "More");
    camp.Press(0, "Less");
    EXPECT_EQ(camp.Queued(), 0) << "nothing is sent yet";
    EXPECT_EQ(TrainingCampScreen::Instance()->GetNumberTraining(), 2);
    camp.Step(80);
    EXPECT_EQ(camp.Queued(), 2);
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::recruits), 20 - 2 * 4);
    camp.Press(0, "Less");
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK");
    camp.Step(10);
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::recruits), 20 - 4) << "leaving sends at once";
}

TEST(TrainingCamp, LearnsOneThingAtATime)
{
    Workshop camp(5);
    PlayerData::GetResources()->_SetResource(eResourceType::cash, 1000);
    camp.Press(2, "Learn");
    camp.Confirm();
    EXPECT_TRUE(TrainingCampScreen::Instance()->CampData()->IsResearching(2));
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::cash), 300);
    EXPECT_FALSE(camp.Rows().at(0)->Owner().FindBelow("Make")->IsActive()) << "the camp is busy";
    EXPECT_TRUE(camp.Rows().at(2)->IsMainItem());
}

// A better forge begins with an empty queue.
TEST(Forge, IsNotRebuiltWhileItMakesSomething)
{
    Workshop forge(3);
    PlayerData::GetResources()->_SetResource(eResourceType::metal, 1'000'000);
    const auto offersMore = [&] {
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK");
        forge.Step(20);
        return BaseWidgetManager::Instance()->GetPlotWidget(3)->Get<ZT::Variables>()->GetBool("can_upgrade");
    };
    EXPECT_TRUE(offersMore());
    forge.Enter(3);
    forge.Press(2, "Make");
    forge.Confirm();
    EXPECT_EQ(forge.Rows().at(0)->Get<ZT::Variables>()->GetString("busy_with"), "Waits for:\nSticking Plaster");
    EXPECT_FALSE(offersMore());
}

TEST(Forge, MakesWhatItsRowsShow)
{
    Workshop camp(5); // whose rows are used again
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK");
    camp.Step(20);
    camp.Enter(3);
    std::vector<std::string> shown;
    for (const auto& row : camp.Rows())
        if (row->Owner().IsActive()) shown.push_back(row->Owner().Find("Row/Title")->Get<engine::Label>()->Text());
    ASSERT_GE(shown.size(), 3);
    EXPECT_EQ(shown.at(0), ZT::Localization::Get("TEXT_ResourceName_clan_buff_tokens"));
    EXPECT_EQ(shown.at(2), ZT::Localization::Get("TEXT_ResourceName_b1_1"));
    PlayerData::GetResources()->_RewardResource(eResourceType::b1_1, 7);
    EXPECT_EQ(camp.Rows().at(2)->Get<ZT::Variables>()->GetInt("current_amount"),
              PlayerData::GetResources()->GetResource(eResourceType::b1_1));
    camp.Press(2, "Make");
    camp.Confirm();
    camp.Step(80);
    const auto made = BaseParams::Instance()->m_forge.GetLevel(TrainingCampScreen::Instance()->GetTrainingLevel());
    EXPECT_EQ(dynamic_cast<const ForgeDefinition::Level&>(*made).m_craftedItem, eResourceType::b1_1);
}

TEST(Forge, HasALimit)
{
    Workshop forge(3);
    const int plaster = 2; // after the flags
    forge.Press(plaster, "Make");
    forge.Confirm();
    for (int i = 0; i < 2; ++i) forge.Press(plaster, "More");
    EXPECT_EQ(TrainingCampScreen::Instance()->GetNumberTraining(), 3);
    forge.Press(plaster, "More");
    EXPECT_TRUE(forge.IsAt("ConfirmationDialog"));
    EXPECT_EQ(TrainingCampScreen::Instance()->GetNumberTraining(), 3);
}
