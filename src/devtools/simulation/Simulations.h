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
    // "titans [NAME] [BATTLES] [harmless]", or "stages [NAME]" for a short look into each stage of titans. Tells the table's file. Throws when it
    // is none of these.
    static std::string Run(std::span<const std::string> words, const engine::WorldOptions& game, std::atomic<int>& played);
    static void Check(const std::vector<std::string>& words); // throws likewise; needs the tables
    static std::string Folder(const engine::WorldOptions& game);
    void Watch(const std::vector<std::string>& words); // the same in the game itself, from the home screen or the map

    void Start() override;
    void OnDestroy() override;

private:
    void OnRenderDebugGUI();
    void DrawWatched();
    void DrawFinish();
    void Begin(std::vector<std::string> words);

    std::vector<std::string> Words(const char* kind) const;

    std::string m_name = "all", m_battles = "5", m_result;
    bool m_areTitansHarmless = false;
    std::atomic<int> m_played = 0;
    std::future<std::string> m_running; // its end waits for it
    static const bool g_described;
};
