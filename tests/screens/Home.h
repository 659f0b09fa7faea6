#pragma once
// The home screen of a player, as it is in the game.
#include "../player/Player.h"
#include "engine/picture/Picture.h"
#include "engine/ui/pointer/Pointer.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/LocalizationInit.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

class Home : public Player {
public:
    static constexpr const char* NEW_BASE = R"({"stronghold":[{"plot":0,"level":0}],"cash_farm":[{"plot":1,"level":0,"farm_ts":1799990000}],
        "metal_farm":[{"plot":2,"level":0,"farm_ts":1799999000}],"builders":[],"training_research":[128],"crafting_research":[128]})";

    explicit Home(const std::string& base = NEW_BASE, const engine::WorldOptions& options = {}) : Player(options)
    {
        Push("setPlayerLevel", R"({"level":0})");
        Push("setPlayerTutorial", R"({"tutorial_bits":[255,255,255,224]})"); // all lessons are done
        Push("setPlayerBase", base);
        Push("setPlayerResources", R"({"cash":500,"metal":1500,"gems":50,"recruits":20})");
        ZT::PerPlayerPrefs::SetPlayerIdSource([] { return 7; });
        m_world.Create("Texts").Add<ZT::LocalizationInit>();
        for (const char* part : {"ScreenManager", "FlowController", "Screens/ConfirmationDialog", "Screens/TopBar"})
            m_world.Instantiate(std::string("Frontend/") + part);
        Step(1);
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_HOME");
        Step(20);
    }
    void Step(int frames)
    {
        for (int i = 0; i < frames; ++i) m_world.Step(0.03);
    }
    engine::SceneObject& Layer(const char* name) { return ZT::FEScreenManager::Instance()->FindLayer(name)->Owner(); }
    bool IsAt(const char* screen) { return ZT::FEScreenManager::Instance()->IsAtScreen(screen); }
};
