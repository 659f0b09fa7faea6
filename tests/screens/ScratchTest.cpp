#include "Home.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/BuildingPlotWidget.h"
#include "player/PlayerResources.h"
#include "player/base/BaseData.h"
#include <gtest/gtest.h>
using namespace engine;
static void Save(const char* n) { Picture::Instance().Capture().Save(std::string("build/pictures/") + n + ".png"); }
[[maybe_unused]] static const char* RICH = R"({"stronghold":[{"plot":0,"level":5}],"cash_farm":[{"plot":1,"level":2,"farm_ts":1799990000},{"plot":9,"level":1,"farm_ts":1799999900}],
 "metal_farm":[{"plot":2,"level":2,"farm_ts":1799999000}],"training_camp":[{"plot":5,"level":1}],"recruits_store":[{"plot":6,"level":3}],"cash_store":[{"plot":4,"level":4}],
 "forge":[{"plot":3,"level":2}],"metal_store":[{"plot":7,"level":3}],"scrapyard":[{"plot":-2,"level":1,"farm_ts":1799990000}],
 "builders":[{"type":"forge","index":0,"ts":1800000760}],"training_research":[128],"crafting_research":[128]})";
struct Scratch : testing::Test { 
  void Press(Home& h, const char* layer, const char* name) { SceneObject* o = h.Layer(layer).FindBelow(name); ASSERT_TRUE(o) << name; EXPECT_TRUE(Pointer::CanReach(*o)) << name; Pointer().Click(*o); h.Step(20); }
};
TEST_F(Scratch, New) { Home h(Home::NEW_BASE, {.picture = ePicture::OffScreen});
    Pointer().Click(*BaseWidgetManager::Instance()->Owner().Find("Plot03/Empty/Press")); h.Step(20); Save("S1");
    SceneObject* list = h.Layer("BuildOptionsLayer").FindBelow("Buildings"); 
    for (auto& c : list->Children()) printf("%s %d\n", c->Name().c_str(), c->IsActive());
    Pointer().Click(list->Child(list->ChildCount()>1?1:0)); h.Step(40); Save("S2");
    Pointer().Click(*BaseWidgetManager::Instance()->Owner().Find("Plot00/Standing/Press")); h.Step(40); Save("S3");
    Press(h, "HomeBackgroundLayer", "Upgrade"); Save("S4");
    Press(h, "UpgradeConfirmationLayer", "Upgrade"); Save("S5");
    printf("state %s\n", ZT::FEFlowController::Instance()->GetCurrentStateName().c_str());
    h.Wait(15); h.Step(30); Save("S6");
}
TEST_F(Scratch, More) { Home h(RICH, {.picture = ePicture::OffScreen}); h.Push("setPlayerStats", R"({})"); 
   h.Step(10); Save("T1"); Press(h, "HomeSharedLayer", "More"); Save("T2");
   for (int i = 0; i < 3; ++i) { Pointer().Drag({270, 500}, {60, 560}, 6); h.Step(25); } Save("T3"); 
   Press(h, "HomeLayer", "Crew"); Save("T4"); }
TEST_F(Scratch, Sizes) { 
   for (auto [w,hh,n] : {std::tuple{360,840,"U1"}, {1440,1920,"U2"}}) { Home h(Home::NEW_BASE, {.picture = ePicture::OffScreen,.width=w,.height=hh}); h.Push("setPlayerTutorial", R"({"tutorial_bits":[255,255,255,224]})"); ZT::FEFlowController::Instance()->SendFlowEvent("ON_CAMPAIGN");h.Step(20); ZT::FEFlowController::Instance()->SendFlowEvent("ON_HOME");
   h.Step(30); Save(n); BaseWidgetManager::Instance()->OnBuildingSelected(1); BaseWidgetManager::Instance()->ScrollToPlot(1,false,true); h.Step(50); Save((std::string(n)+"b").c_str()); } }
TEST_F(Scratch, Training) { Home h(R"({"stronghold":[{"plot":0,"level":5}],"training_camp":[{"plot":5,"level":2}],"forge":[{"plot":3,"level":3,"train_ts":1799999000,"train_level":0,"train_num":3}],"training_research":[192],"crafting_research":[224]})", {.picture = ePicture::OffScreen}); 
   BaseWidgetManager::Instance()->OnBuildingSelected(5); h.Step(20); Press(h, "HomeBackgroundLayer", "Train"); h.Step(10); Save("V1");
   Press(h, "TrainingLayer", "Make"); h.Step(10); Save("V2"); Press(h, "TrainingConfirmationLayer", "train"); Save("V3"); Press(h, "TrainingLayer", "More");  h.Step(80); Save("V4");
   ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK"); h.Step(20);
   BaseWidgetManager::Instance()->OnBuildingSelected(3); h.Step(20); Press(h, "HomeBackgroundLayer", "Craft"); h.Step(10); Save("V5"); }
#include "screens/base/production/TrainingCampScreen.h"
#include "screens/base/production/TrainingCampItem.h"
TEST_F(Scratch, Taps) { Home h(R"({"stronghold":[{"plot":0,"level":5}],"training_camp":[{"plot":5,"level":2}],"training_research":[192],"crafting_research":[224]})");
   TrainingCampScreen::InitScreen(5); ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_TRAINING"); h.Step(10);
   auto say=[&](const char* n){ auto& s=*TrainingCampScreen::Instance(); printf("%s n=%d cost=%d avail=%d\n", n, s.GetNumberTraining(), s.GetQueuedTrainingCost(eResourceType::recruits), h.Layer("TrainingLayer").GetAllBelow<TrainingCampItem>()[0]->NumAvailable); };
   Press(h,"TrainingLayer","Make"); Press(h,"TrainingConfirmationLayer","train"); say("first");
   for (int i=0;i<3;++i) { Press(h,"TrainingLayer","More"); say("more"); } Press(h,"TrainingLayer","Less"); say("less");
   for (int i=0;i<6;++i) { Pointer().Click(*h.Layer("TrainingLayer").FindBelow(i%2?"Less":"More")); h.Step(4); say("quick"); } }
TEST_F(Scratch, Salvage) { Home h(RICH, {.picture = ePicture::OffScreen}); 
   h.Push("setRoster", R"({"heroes":{"h1":{"d":"pepper"}},"cars":{"a":{"d":"pomelozest","l":0},"b":{"d":"pomelozest","l":3},"c":{"d":"pomelozest","l":0},"e":{"d":"wainwrightduchess","l":0},"f":{"d":"wainwrighthotplate","l":0},"g":{"d":"wainwrighthotplate","l":0},"i":{"d":"wainwrighthotplate","l":0}}, "teams":{"1":["h1"],"cars":{"1":["c"]}}})");
   ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_SALVAGE"); h.Step(30); Press(h,"SalvageLayer","Quick"); Save("W1"); Press(h,"SalvageLayer","Salvage"); Save("W2"); }
TEST_F(Scratch, Inventory) { Home h(RICH, {.picture = ePicture::OffScreen}); int n=0; for (auto t : {eResourceType::b1_1,eResourceType::b1_2,eResourceType::b1_3,eResourceType::b2_1,eResourceType::b2_3,eResourceType::b3_1,eResourceType::campaign_flasks,eResourceType::a1_1}) PlayerData::GetResources()->_SetResource(t, ++n*3);
   ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_INVENTORY"); h.Step(30); Save("X1"); Press(h,"InventoryLayer","Battle"); Save("X2"); Press(h,"InventoryLayer","General"); Save("X3"); Press(h,"InventoryLayer","Use"); Save("X4"); }
#include "mission/MissionController.h"
TEST_F(Scratch, Quests) { Home h(RICH, {.picture = ePicture::OffScreen}); h.m_world.Create("m").Add<MissionController>();
   h.Push("setQuests", R"({"quests":[{"id":1,"def_id":"scrap_run","start_time":1799990000,"finish_time":1800050000,"progress":1},{"id":2,"def_id":"vault","start_time":1799990000,"finish_time":1800050000,"progress":0},{"id":3,"def_id":"high_water","start_time":1799990000,"finish_time":1800050000,"progress":3}]})");
   ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_QUESTS"); h.Step(30); Save("Y1"); Press(h,"QuestSelectLayer","QuestPin"); h.Step(20); Save("Y2"); Press(h,"QuestMissionSelectLayer","Play"); h.Step(10); Save("Y3"); printf("%s\n", ZT::FEFlowController::Instance()->GetCurrentStateName().c_str()); }
