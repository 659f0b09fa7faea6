/*
 * Puts the developers' tools into a world as components of one object that outlives scene loads,
 * and runs simulated battles from the command line. The two ways are separate: AddTo prepares a
 * running game, while Simulate plays its battles at once and prints a summary.
 */
#include "devtools/DevTools.h"
#include "app/GameRun.h"
#include "devtools/diagnostics/DebugFpsCounter.h"
#include "devtools/diagnostics/DebugUtils.h"
#include "devtools/diagnostics/LicensedCarTracker.h"
#include "devtools/diagnostics/QuestDebugPanel.h"
#include "devtools/panel/DebugPanelView.h"
#include "devtools/panel/Shortcuts.h"
#include "devtools/panel/TileFrequency.h"
#include "devtools/panel/UiHacks.h"
#include "devtools/platform/MainMenu.h"
#include "devtools/simulation/Simulations.h"
#include "devtools/simulation/TestBattle.h"
#include "ui/screens/FEScreenManager.h"

void DevTools::AddTo(engine::World& world, const std::string& battle)
{
    // Checked before anything is created, so a battle that doesn't exist throws and leaves no
    // half-built tools in the world.
    if (!battle.empty()) TestBattle::Check(battle, world.Options());
    engine::SceneObject& tools = world.Create("DevTools");
    world.KeepThroughLoads(tools);
    tools.Add<ZT::DebugFpsCounter>();
    auto& panel = tools.Add<DebugPanelView>();
    panel.m_scaleDebugPanel = true; // as large on every screen
    panel.m_onlyScaleForBiggerScreens = false;
    panel.m_screenWidth = 720;
    tools.Add<UiHacks>();
    tools.Add<QuestDebugPanel>();
    tools.Add<LicensedCarTracker>();
    tools.Add<Simulations>();
    tools.Add<TestBattle>().m_atStart = battle;
    tools.Add<TileFrequency>();
    tools.Add<Shortcuts>();
    // A child of the kept tools object, not a second object at the top of the world.
    world.Create("Platform", &tools).Add<OrvanePlatform::Testing::MainMenu>();
}

bool DevTools::IsInBattle()
{
    const auto screens = ZT::FEScreenManager::Instance();
    // While screens change the answer is no, even when the grid screen is already on the stack.
    return screens && screens->IsScreenOnStack("Match3GridScreen") && !screens->IsTransitioning();
}

bool DevTools::Simulate(const std::vector<std::string>& words)
{
    if (words.empty() || words[0] != "simulate") return false;
    std::atomic<int> played = 0;
    const auto start = std::chrono::steady_clock::now();
    // The span drops the leading "simulate". Run counts the battles through the reference to
    // played, so the number is read after it returns.
    const std::string file = Simulations::Run(std::span(words).subspan(1), GameRun::UsualWorld(), played);
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    fmt::print("{} battles in {} s. {}\n", int(played), ZT::DebugUtils::Print(seconds), file);
    return true;
}
