#include "PlayedGame.h"
#include "engine/ui/pointer/Pointer.h"
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/BuildingPlotWidget.h"
#include "screens/base/building/BuildOptionsScreen.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>
using namespace engine;
struct Robot {
    PlayedGame& game;
    BaseWidgetManager& View() { return *BaseWidgetManager::Instance(); }
    bool Select(int plot) {
        View().OnBackgroundClicked(); game.Play(0.3);
        View().ScrollToPlot(plot, false, true);
        game.PlayUntil([&]{ return !View().IsScrolling; }, 5); game.Play(0.1);
        SceneObject* press = View().GetPlotWidget(plot)->Owner().FindBelow("Press");
        if (!press || !Pointer::CanReach(*press)) { printf("cannot reach plot %d: %s\n", plot, press ? Pointer::ObjectAt(Pointer::PlaceOf(*press))->Path().c_str() : "-"); return false; }
        Pointer().Click(*press); game.Play(1.2); return true;
    }
    void Wait(double s) { game.Step(s); game.Play(0.3); }
    std::string Say() { std::string t; for (auto& b : PlayerData::GetBase()->GetAllBuildings()) t += fmt::format("{}{} ", EnumText(b->BuildingType()).substr(0,6), b->Level()); return t; }
    void CollectAll() {
        for (auto& b : PlayerData::GetBase()->GetAllBuildings()) {
            auto farm = std::dynamic_pointer_cast<FarmBuildingData>(b);
            if (farm && farm->GetFarmedAmount() > 0 && !PlayerData::GetBase()->IsUpgrading(*b)) { View().CollectFarmClicked(*View().GetPlotWidget(b->PlotIndex())); game.Play(0.2);
               if (!GameRun::IsAtHome()) { ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK"); game.PlayUntil(&GameRun::IsAtHome, 5);} }
        }
    }
};
TEST(Scratch, Grows) {
    PlayedGame game({}, ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    Robot r{game}; BaseData& base = *PlayerData::GetBase();
    const int limit = getenv("STEPS") ? atoi(getenv("STEPS")) : 60; int idle = 0;
    for (int step = 0; step < limit; ++step) {
        ASSERT_TRUE(GameRun::IsAtHome()) << game.Where();
        r.CollectAll();
        if (!PlayerData::GetBase()->HasFreeBuilder()) { auto b = PlayerData::GetBase()->GetNextBuilderToFinish(); double left = b->FinishTime() - game.GetWorld().GetClock().UtcSeconds(); r.Wait(std::min(std::max(left + 1, 1.0), 3600.0*6)); continue; }
        // new building?
        bool did = false;
        int plot = base.GetFirstEmptyPlot();
        const int sl = base.StrongholdLevel();
        for (int t = 1; t <= 7 && plot > 0 && !did; ++t) {
            auto type = eBuildingType(t); auto& def = BaseParams::Instance()->GetBuildingDefinition(type);
            if (base.GetNumBuildingsOfType(type, true) >= BaseParams::Instance()->GetMaxBuildingsAtLevel(sl, type)) continue;
            if (!PlayerData::GetResources()->CanAfford(def.m_upgrades[0]->m_cost) || def.m_upgrades[0]->m_strongholdLevel > sl) continue;
            if (!r.Select(plot)) { FAIL(); }
            ASSERT_TRUE(game.WaitFor("BuildOptionsScreen", 5)) << game.Where() << r.Say();
            for (auto& item : ZT::FEScreenManager::Instance()->FindLayer("BuildOptionsLayer")->Owner().GetAllBelow<BuildOptionsItem>())
                if (item->Definition == &def) { ASSERT_TRUE(Pointer::CanReach(item->Owner())); Pointer().Click(item->Owner()); }
            game.Play(0.5); ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome, 5)) << game.Where(); game.Play(1);
            printf("%d built %s: %s\n", step, EnumText(type).c_str(), r.Say().c_str()); did = true;
        }
        if (did) continue;
        if (base.GetBuildings(eBuildingType::scrapyard).empty() && sl >= 3) {
            ASSERT_TRUE(r.Select(-2)); ASSERT_TRUE(game.WaitFor("RepairScrapyardScreen", 5)) << game.Where(); ASSERT_TRUE(game.Press("RepairScrapyardScreen/Repair")); ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome, 5)) << game.Where(); printf("%d scrapyard\n", step); continue; }
        BaseData::Building best;
        for (auto& b : base.GetAllBuildings()) {
            if (b->IsMaxUpgraded() || !b->CanUpgrade()) continue;
            auto& u = b->GetUpgradeDefinition();
            if (u.m_strongholdLevel > sl || !PlayerData::GetResources()->CanAfford(u.m_cost)) continue;
            if (!best || b->Level() < best->Level() || b->BuildingType() == eBuildingType::stronghold) { best = b; }
        }
        if (best) {
            ASSERT_TRUE(r.Select(best->PlotIndex())) << r.Say();
            ASSERT_TRUE(game.Press("Selected/Upgrade", 5)) << game.Where() << " " << EnumText(best->BuildingType());
            ASSERT_TRUE(game.WaitFor("UpgradeConfirmationScreen", 5)) << game.Where();
            ASSERT_TRUE(game.Press("UpgradeConfirmationScreen/Upgrade", 5)) << game.Where();
            ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome, 5)) << game.Where(); game.Play(1);
            ASSERT_TRUE(base.IsBuilding()) << EnumText(best->BuildingType());
            idle = 0; if (step % 10 == 0) printf("%d %s\n", step, r.Say().c_str());
            continue;
        }
        if (++idle > 100) { printf("idle: %s cash %d metal %d max %d\n", r.Say().c_str(), PlayerData::GetResources()->GetResource(eResourceType::cash), PlayerData::GetResources()->GetResource(eResourceType::metal), base.GetMaxStorage(eResourceType::metal)); break; }
        r.Wait(3600);
    }
    printf("%s errors %d\n", r.Say().c_str(), game.Errors());
}
#include <chrono>
TEST(Scratch, Speed) {
  for (auto pic : {ePicture::None, ePicture::OffScreen}) {
    PlayedGame game({}, pic); ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)); game.Play(3);
    auto t = std::chrono::steady_clock::now(); int n = pic == ePicture::None ? 1000 : 60; for (int i = 0; i < n; ++i) game.Step(1/60.0);
    printf("%s: %.3f ms a frame\n", pic == ePicture::None ? "none" : "drawn", std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - t).count() / n);
  }
}
