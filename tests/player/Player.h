#pragma once
// A world with the game's tables, the server's clock and a player, to whom commands can be pushed.
#include "engine/content/ProjectFolders.h"
#include "engine/core/World.h"
#include "player/WhoPlays.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

class Player {
public:
    static constexpr double START = 1'800'000'000; // of the server's clock

    explicit Player(engine::WorldOptions options = {})
        : m_world((options.content = "content", options.builtContent = engine::BuiltContentFolder(), options))
    {
        m_world.GetLog().RemoveSinks();
        m_world.GetClock().SetUtc(START);
        m_world.Create("server").Add<ServerTime>();
        m_world.Create("transport").Add<ServerTransactionController>();
        ServerTime::Instance()->SetServerTimestamp(START, START, START, "test");
        m_world.Instantiate("GameParams");
        m_world.Instantiate("PlayerData");
        m_world.Step(0.01);
    }
    void Push(const std::string& command, const std::string& json)
    {
        ServerTransactionController::Instance()->ProcessClientCommand(command, json, nullptr);
    }
    void Wait(double seconds) { m_world.Step(seconds); }

    engine::World m_world;
};
