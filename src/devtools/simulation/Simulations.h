#pragma once
// Starts simulations, from the command line and from the panel's section "Simulations", where they run beside the game.
#include "devtools/simulation/HeroTest.h"
#include "devtools/simulation/TitanTest.h"
#include "engine/core/Component.h"
#include <future>
#include <memory>
#include <span>

class Simulations : public engine::Component {
public:
    // "heroes NAME [BATTLES]", where the name is a hero, a rarity, a team as "a,b,c,d,e", "all", or "check" for everybody once,
    // "titans [NAME] [BATTLES]", or "stages [NAME]" for a short look into each stage of titans. Tells the table's file. Throws when it is none of these.
    static std::string Run(std::span<const std::string> words, const engine::WorldOptions& game, std::atomic<int>& played);
    static std::string Folder(const engine::WorldOptions& game);

    void Start() override;
    void OnDestroy() override;

private:
    void OnRenderDebugGUI();
    void DrawWatched();
    void DrawFinish();
    void Begin(std::vector<std::string> words);

    std::string m_name = "all", m_battles = "5", m_result;
    std::atomic<int> m_played = 0;
    std::future<std::string> m_running; // its end waits for it
    static const bool g_described;
};
