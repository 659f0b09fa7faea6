#include "devtools/simulation/Simulations.h"
#include "app/GameManager.h"
#include "devtools/panel/DebugGui.h"
#include "devtools/panel/DebugPanelView.h"
#include "devtools/simulation/WatchedHeroTest.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "foundation/debug/DebugPanel.h"
#include <filesystem>

static constexpr const char* SECTION = "Simulations";

std::string Simulations::Folder(const engine::WorldOptions& game)
{
    return (std::filesystem::path(game.content).parent_path() / "ParamSetups/Simulations").string();
}

static int ReadCount(std::span<const std::string> words, size_t index, int usual)
{
    if (index >= words.size()) return usual;
    const auto count = engine::ParseDouble(words[index]);
    if (!count || *count < 1 || *count > 1e6) throw std::invalid_argument(fmt::format("\"{}\" is no number of battles.", words[index]));
    return int(*count);
}

static std::unique_ptr<HeroTest> MakeHeroTest(std::span<const std::string> words, std::atomic<int>& played)
{
    auto test = std::make_unique<HeroTest>(played);
    const std::string name = words.size() > 1 ? words[1] : "all";
    test->m_numCombinations = ReadCount(words, 2, test->m_numCombinations);
    if (const auto rarity = engine::ParseEnum<eRarity>(name)) {
        test->m_testType = HeroTest::eTestType::RARITY;
        test->m_testRarity = *rarity;
    } else if (name != "all") {
        test->m_testType = HeroTest::eTestType::SINGLE_HERO;
        test->m_testHeroId = name;
    }
    return test;
}

std::string Simulations::Run(std::span<const std::string> words, const engine::WorldOptions& game, std::atomic<int>& played)
{
    const std::string kind = words.empty() ? "" : words[0], name = words.size() > 1 ? words[1] : "all";
    if (kind == "heroes") return MakeHeroTest(words, played)->Run(game, Folder(game));
    if (kind == "titans" || kind == "stages") {
        TitanTest test(played);
        test.m_testBalance = kind == "titans";
        test.m_numRepeats = ReadCount(words, 2, test.m_numRepeats);
        if (name != "all") test.m_titanIds = {name};
        return test.Run(game, Folder(game));
    }
    throw std::invalid_argument(
        "Simulate what? \"heroes all 5\", \"heroes Epic\", \"heroes pepper 1000\", \"titans all 2\" or \"stages all\"");
}

void Simulations::Start() { DebugPanel::RegisterSection(SECTION, 30, {this, &Simulations::OnRenderDebugGUI}); }
void Simulations::OnDestroy()
{
    DebugPanel::UnregisterSection(SECTION);
    if (m_running.valid()) m_running.wait();
}

void Simulations::Begin(std::vector<std::string> words)
{
    m_played = 0;
    m_result.clear();
    const engine::WorldOptions& game = engine::World::Current().Options();
    m_running = std::async(std::launch::async, [this, words = std::move(words), game] {
        try {
            return "Written: " + Run(words, game, m_played);
        } catch (const std::exception& fault) {
            return std::string(fault.what());
        }
    });
}

void Simulations::OnRenderDebugGUI()
{
    if (m_running.valid()) {
        if (m_running.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return DebugGui::Label(fmt::format("{} battles played", int(m_played)));
        m_result = m_running.get();
    }
    m_name = DebugGui::TextField("a hero, a rarity, a titan, or all", m_name);
    m_battles = DebugGui::TextField("battles for each", m_battles);
    DebugGui::BeginHorizontal();
    if (DebugGui::Button("Simulate heroes")) Begin({"heroes", m_name, m_battles});
    if (DebugGui::Button("Simulate titans")) Begin({"titans", m_name, m_battles});
    DebugGui::EndHorizontal();
    const auto watched = Get<WatchedHeroTest>();
    if (watched->IsRunning()) return DebugGui::Label("The battles are played here.");
    if (GameManager::Instance() && GameManager::Instance()->IsInFrontend() && DebugGui::Button("Watch heroes")) {
        watched->Begin(MakeHeroTest(std::vector<std::string>{"heroes", m_name, m_battles}, m_played),
                       Folder(engine::World::Current().Options()));
        DebugPanelView::Close();
    }
    if (!watched->Result().empty()) DebugGui::Label("Written: " + watched->Result());
    if (!m_result.empty()) DebugGui::Label(m_result);
}

const bool Simulations::g_described = engine::Describe<Simulations>("Simulations").Requires<WatchedHeroTest>();
