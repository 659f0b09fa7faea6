#pragma once
// One run of the game, from its first scene to its end: the world and, unless another is named, a game server of its own.
//
//     GameRun game(GameRun::UsualWorld());
//     game.PlayUntil(&GameRun::IsAtHome);
#include "engine/core/World.h"
#include <atomic>
#include <functional>
#include <memory>
#include <string>

class LocalServer;
enum class eMishap;

class GameRun {
public:
    static engine::WorldOptions UsualWorld(); // with the content of this project, and the folder of this machine's player

    enum class ePlayer { Newcomer, KnowsTheGame }; // whether a new one begins with the lessons
    explicit GameRun(engine::WorldOptions options, const std::string& host = {}, ePlayer newPlayer = ePlayer::KnowsTheGame);
    ~GameRun();

    engine::World& GetWorld() { return m_world; }
    void Step(double seconds);
    // Without a player. A virtual clock stands still while an answer is on its way. False after too long.
    bool PlayUntil(const std::function<bool()>& isReached, double seconds = 60);
    void Play(double seconds);
    static bool IsAtHome(); // and nothing moves any more

    void StopServer(); // as if it had died
    void StartServer(std::function<eMishap(std::string_view path)> mishap = {});
    bool HasServer() const { return bool(m_server); }

private:
    engine::World m_world;
    std::atomic<double> m_utc = 0; // of the world, for the server's thread
    const ePlayer m_newPlayer;
    uint16_t m_port = 0;
    std::unique_ptr<LocalServer> m_server; // ends before the world
};
