#include "devtools/simulation/Simulations.h"
#include "app/GameManager.h"
#include "devtools/panel/DebugGui.h"
#include "devtools/panel/DebugPanelView.h"
#include "devtools/simulation/MissionLayoutTest.h"
#include "devtools/simulation/WatchedHeroTest.h"
#include "devtools/simulation/WatchedTitanTest.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "foundation/debug/DebugPanel.h"
#include "foundation/text/StringUtils.h"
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
    } else if (name == "check") {
        test->m_testType = HeroTest::eTestType::CHECK_ALL;
    } else if (name.find(',') != std::string::npos) {
        test->m_testType = HeroTest::eTestType::SPECIFIC_TEAM;
        test->m_testTeam = ZT::StringUtils::Split(name, ',');
        test->m_numDuplicates = test->m_numCombinations - 1;
    } else if (name != "all") {
        test->m_testType = HeroTest::eTestType::SINGLE_HERO;
        test->m_testHeroId = name;
    }
    return test;
}

static std::unique_ptr<TitanTest> MakeTitanTest(std::span<const std::string> words, std::atomic<int>& played)
{
    auto test = std::make_unique<TitanTest>(played);
    test->m_testBalance = words[0] == "titans";
    test->m_numRepeats = ReadCount(words, 2, test->m_numRepeats);
    if (words.size() > 1 && words[1] != "all") test->m_titanIds = {words[1]};
    test->m_disableTitanAttackDamage = words.size() > 3 && words[3] == "harmless";
    return test;
}

std::string Simulations::Run(std::span<const std::string> words, const engine::WorldOptions& game, std::atomic<int>& played)
{
    const std::string kind = words.empty() ? "" : words[0];
    if (kind == "heroes") return MakeHeroTest(words, played)->Run(game, Folder(game));
    if (kind == "titans" || kind == "stages") return MakeTitanTest(words, played)->Run(game, Folder(game));
    throw std::invalid_argument(
        "Simulate what? \"heroes all 5\", \"heroes Epic\", \"heroes pepper 1000\", \"titans all 2\" or \"stages all\"");
}

void Simulations::Check(const std::vector<std::string>& words)
{
    std::atomic<int> played = 0;
    words[0] == "heroes" ? MakeHeroTest(words, played)->Plan() : MakeTitanTest(words, played)->Plan();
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

void Simulations::DrawFinish()
{
    DebugGui::Label("The battles are played here.");
    if (!DebugGui::Button("Finish after this hero, titan or layout")) return;
    for (const auto& test : Owner().GetAll<WatchedTest>()) test->m_forceFinish = true;
}

void Simulations::Watch(const std::vector<std::string>& words)
{
    const std::string folder = Folder(engine::World::Current().Options());
    if (words[0] == "heroes") return Get<WatchedHeroTest>()->Begin(MakeHeroTest(words, m_played), folder);
    Get<WatchedTitanTest>()->Begin(MakeTitanTest(words, m_played), folder);
}

std::vector<std::string> Simulations::Words(const char* kind) const
{
    return {kind, m_name, m_battles, m_areTitansHarmless ? "harmless" : ""};
}

void Simulations::DrawWatched()
{
    DebugGui::BeginHorizontal();
    const bool heroes = DebugGui::Button("Watch heroes"), titans = DebugGui::Button("Watch titans"),
               stages = DebugGui::Button("Look into titans' stages"), layouts = DebugGui::Button("Look at layouts");
    DebugGui::EndHorizontal();
    if (!heroes && !titans && !stages && !layouts) return;
    m_result.clear();
    try {
        if (!layouts) Watch(Words(heroes ? "heroes" : titans ? "titans" : "stages"));
        if (layouts) {
            MissionLayoutTest& test = *Get<MissionLayoutTest>();
            test.m_folder = Folder(engine::World::Current().Options()) + "/Layouts";
            test.m_includeOnlyScenes.clear();
            if (m_name != "all") test.m_includeOnlyScenes = {m_name};
            test.Begin();
        }
        DebugPanelView::Close();
    } catch (const std::invalid_argument& fault) {
        m_result = fault.what();
    }
}

void Simulations::OnRenderDebugGUI()
{
    if (m_running.valid()) {
        if (m_running.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return DebugGui::Label(fmt::format("{} battles played", int(m_played)));
        m_result = m_running.get();
    }
    m_name = DebugGui::TextField("a hero, a rarity, a titan, a place, or all", m_name);
    m_battles = DebugGui::TextField("battles for each", m_battles);
    m_areTitansHarmless = DebugGui::Toggle(m_areTitansHarmless, "Titans do no harm");
    DebugGui::BeginHorizontal();
    if (DebugGui::Button("Simulate heroes")) Begin(Words("heroes"));
    if (DebugGui::Button("Simulate titans")) Begin(Words("titans"));
    DebugGui::EndHorizontal();
    const auto watched = Owner().GetAll<WatchedTest>();
    if (std::ranges::any_of(watched, [](const auto& test) { return test->IsRunning(); })) return DrawFinish();
    if (GameManager::Instance() && GameManager::Instance()->IsInFrontend()) DrawWatched();
    for (const auto& test : watched)
        if (!test->Result().empty()) DebugGui::Label("Written: " + test->Result());
    if (!m_result.empty()) DebugGui::Label(m_result);
}

const bool Simulations::g_described =
    engine::Describe<Simulations>("Simulations").Requires<WatchedHeroTest>().Requires<WatchedTitanTest>().Requires<MissionLayoutTest>();
