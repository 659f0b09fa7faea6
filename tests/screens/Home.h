#pragma once
// The home screen of a player, as it is in the game.
#include "foundation/storage/PerPlayerPrefs.h"
#include "GameScreens.h"

struct Home : GameScreens {
    static constexpr const char* NEW_BASE = R"({"stronghold":[{"plot":0,"level":0}],"cash_farm":[{"plot":1,"level":0,"farm_ts":1799990000}],
        "metal_farm":[{"plot":2,"level":0,"farm_ts":1799999000}],"builders":[],"training_research":[128],"crafting_research":[128]})";

    explicit Home(const std::string& base = NEW_BASE, const engine::WorldOptions& options = {}) : GameScreens(options)
    {
        Push("setPlayerLevel", R"({"level":0})");
        Push("setPlayerTutorial", R"({"tutorial_bits":[255,255,255,224]})"); // all lessons are done
        Push("setPlayerBase", base);
        Push("setPlayerResources", R"({"cash":500,"metal":1500,"gems":50,"recruits":20})");
        ZT::PerPlayerPrefs::SetPlayerIdSource([] { return 7; });
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_HOME");
        Step(20);
    }
    engine::SceneObject& Layer(const char* name) { return ZT::FEScreenManager::Instance()->FindLayer(name)->Owner(); }
};
