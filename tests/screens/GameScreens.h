#pragma once
// The screens of the game with a player, and no server: what the player has is pushed to them.
#include "../player/Player.h"
#include "engine/picture/Picture.h"
#include "engine/ui/pointer/Pointer.h"
#include "foundation/text/LocalizationInit.h"
#include "gamedata/settings/GameSettings.h"
#include "mission/MissionController.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

struct GameScreens : Player {
    explicit GameScreens(const engine::WorldOptions& options = {}) : Player(options)
    {
        m_world.Create("Texts").Add<ZT::LocalizationInit>();
        m_world.Create("GameSettings").Add<GameSettings>();
        m_world.Create("Mission").Add<MissionController>();
        for (const char* part : {"ScreenManager", "FlowController", "Screens/ConfirmationDialog", "Screens/TopBar"})
            m_world.Instantiate(std::string("Frontend/") + part);
        Step(1);
    }
    void Step(int frames = 20)
    {
        for (int i = 0; i < frames; ++i) m_world.Step(0.03);
    }
    void Press(engine::SceneObject& target)
    {
        engine::Pointer().Click(target);
        Step(4);
    }
    void Press(const char* layer, const char* path) { Press(Find(layer, path)); }
    engine::SceneObject& Find(const char* layer, const char* path) const
    {
        return *ZT::FEScreenManager::Instance()->FindLayer(layer)->Owner().Find(path);
    }
    bool IsAt(const char* screen) const { return ZT::FEScreenManager::Instance()->IsAtScreen(screen); }
    ZT::Variables& Shown(const char* screen) const { return *ZT::FEScreenManager::Instance()->FindScreen(screen)->Get<ZT::Variables>(); }
    void Save(const std::string& name) const
    {
        const engine::Vector2 size = engine::Picture::Instance().Size();
        engine::Picture::Instance().Capture().Save(fmt::format("build/pictures/{}-{}x{}.png", name, int(size.x), int(size.y)));
    }
};
