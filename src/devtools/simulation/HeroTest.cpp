#include "devtools/simulation/HeroTest.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"
#include "devtools/diagnostics/CSVWriter.h"
#include "devtools/simulation/TestTeams.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/heroes/HeroParams.h"
#include <numeric>

static constexpr size_t TEAM_SIZE = 5;

static const std::vector<std::string> FULL_HEADINGS{"Hero 1", "Hero 2", "Hero 3", "Hero 4", "Hero 5", "Total Damage"};

std::string HeroTest::Run(const engine::WorldOptions& game, const std::string& folder)
{
    m_played = 0;
    FastBattle::PlayAll(
        game, [this] { return Plan(); }, [this](FastBattle& battle, size_t index) { Play(battle, index); }, m_played, m_cores);
    return Finish(folder);
}

// Who fights whom

static std::vector<std::shared_ptr<const HeroDefinition>> Fighters()
{
    std::vector<std::shared_ptr<const HeroDefinition>> heroes;
    for (const auto& hero : HeroParams::Instance()->m_heroes)
        if (!hero->IsTrainer()) heroes.push_back(hero); // the others are food
    return heroes;
}
static const HeroDefinition& Need(const std::string& id) { return ChooseRow(HeroParams::Instance()->m_heroes, id); }

size_t HeroTest::Plan()
{
    m_combinations.clear();
    m_heroStats.clear();
    engine::World::Current().GetRandom().Seed(m_seed);
    const std::vector<Hero> heroes = Fighters();
    switch (m_testType) {
    case eTestType::SINGLE_HERO: BuildCombinations(Need(m_testHeroId)); break;
    case eTestType::RARITY:
    case eTestType::ALL:
        for (const Hero& hero : heroes)
            if (m_testType == eTestType::ALL || hero->m_rarity == m_testRarity) BuildCombinations(*hero);
        break;
    case eTestType::SPECIFIC_TEAM: {
        for (const std::string& hero : m_testTeam) Need(hero);
        const eRarity rarity = Need(m_testTeam.at(m_testTeam.size() / 2)).m_rarity;
        m_combinations.assign(size_t(m_numDuplicates) + 1, {m_testTeam, rarity, -1});
        break;
    }
    case eTestType::CHECK_ALL: CheckAll(heroes); break;
    }
    return m_combinations.size();
}

// With one mate of each other colour, who take turns.
void HeroTest::BuildCombinations(const HeroDefinition& hero)
{
    std::array<Team, TEAM_SIZE> mates; // by colour
    for (const Hero& other : Fighters())
        if (other->m_rarity == hero.m_rarity && other->m_element != hero.m_element &&
            std::ranges::find(m_excludedHeroes, other->m_id) == m_excludedHeroes.end())
            mates.at(size_t(other->m_element)).push_back(other->m_id);
    if (std::ranges::all_of(mates, &Team::empty)) return Debug::LogErrorFormat("No combinations for {}", hero.m_id);
    for (Team& ofColour : mates) ZT::ListExtensions::Reshuffle(ofColour);
    m_heroStats.push_back({hero.m_id});
    for (int i = 0; i < m_numCombinations; ++i) {
        Team team{hero.m_id};
        for (Team& ofColour : mates) {
            if (ofColour.empty()) continue;
            team.push_back(ofColour.front());
            std::ranges::rotate(ofColour, ofColour.begin() + 1);
        }
        ZT::ListExtensions::Reshuffle(team);
        m_combinations.push_back({team, hero.m_rarity, int(m_heroStats.size()) - 1});
    }
}

void HeroTest::CheckAll(std::vector<Hero> heroes)
{
    const std::vector<Hero> all = heroes;
    while (!heroes.empty()) {
        const eRarity rarity = heroes.front()->m_rarity;
        Team team;
        while (team.size() < TEAM_SIZE && !heroes.empty() && heroes.front()->m_rarity == rarity) {
            team.push_back(heroes.front()->m_id);
            heroes.erase(heroes.begin());
        }
        while (team.size() < TEAM_SIZE) {
            Team others, anybody;
            for (const Hero& hero : all) {
                if (hero->m_rarity != rarity) continue;
                anybody.push_back(hero->m_id);
                if (std::ranges::find(team, hero->m_id) == team.end()) others.push_back(hero->m_id);
            }
            const Team& choice = others.empty() ? anybody : others;
            team.push_back(choice[size_t(engine::World::Current().GetRandom().Range(0, int(choice.size())))]);
        }
        m_combinations.push_back({team, rarity, -1});
    }
}

void HeroTest::printCombination(const Team& arr, size_t n, size_t r) { combinationUtil(std::span(arr).first(n), r, {}); }
void HeroTest::combinationUtil(std::span<const std::string> left, size_t r, const Team& chosen)
{
    if (chosen.size() == r) return m_combinations.push_back({chosen, r ? Need(chosen[r / 2]).m_rarity : eRarity::Common, -1});
    for (size_t i = 0; i < left.size(); ++i) {
        Team more = chosen;
        more.push_back(left[i]);
        combinationUtil(left.subspan(i + 1), r, more);
    }
}

// A battle

bool HeroTest::IsNextHero(size_t index) const
{
    return index > 0 && (m_testType == eTestType::CHECK_ALL || m_combinations[index].m_stats != m_combinations[index - 1].m_stats);
}

void HeroTest::SetupMission(Mission& mission, size_t index) const
{
    const Combination& combination = m_combinations[index];
    constexpr int HEALTH = 100'000;
    TestTeams::Team team;
    for (const std::string& id : combination.m_team) team.m_heroes.push_back({id});
    M3PlayerTeam::Instance()->Init(team.ToRoster(), {});
    const RaritySetup& setup = m_setupsPerRarity.at(combination.m_rarity);
    MissionStage stage{.m_locale = "Docks_Car_Day", .m_layout = "front_5"};
    for (const char* enemy : {"DocksMob1_R", "DocksMob1_G", "DocksMob1_B", "DocksMob1_Y", "DocksMob1_P"})
        stage.m_enemies.push_back({enemy, setup.m_attack, setup.m_defense, HEALTH});
    mission.m_stages = {stage};
}

void HeroTest::Record(size_t index, const M3Game::Enemies& enemies)
{
    m_combinations[index].m_isPlayed = true;
    for (const auto& enemy : enemies) m_combinations[index].m_damage += enemy->Health().StartHealth() - enemy->Health().CurrentHealth();
}
void HeroTest::FireSpecials()
{
    M3Game& game = *M3Game::Instance();
    for (const auto& hero : game.PlayerActors())
        if (hero->GetBattleActor()->IsManaReady()) game.TriggerSpecialAttack(*hero->GetBattleActor());
}
void HeroTest::HitEverybody(const M3Game::Enemies& enemies)
{
    constexpr eElement COLOURS[] = {eElement::Red, eElement::Green, eElement::Blue, eElement::Yellow, eElement::Purple};
    for (size_t i = 0; i < enemies.size(); ++i)
        if (enemies[i] && enemies[i]->Health().IsAlive()) Match3Controller::Instance()->DebugHit(*enemies[i], COLOURS[i]);
    M3Game::Instance()->CheckForEnemyAttack({});
}

void HeroTest::Play(FastBattle& battle, size_t index)
{
    constexpr int MOST_TURNS = 100; // of a team that heals itself for ever
    battle.BeginTrial(m_seed * 1'000'003 + index + 1, [&](Mission& mission) { SetupMission(mission, index); });
    const M3Game::Enemies enemies = M3Game::Instance()->GetEnemies();
    for (int turn = 0; turn < MOST_TURNS && battle.WaitUntilFree(); ++turn) {
        FireSpecials();
        if (!battle.WaitUntilFree()) break;
        HitEverybody(enemies);
        battle.Wait();
    }
    Record(index, enemies);
}

// The tables

std::string HeroTest::Prefix() const
{
    switch (m_testType) {
    case eTestType::SINGLE_HERO: return m_testHeroId + "_";
    case eTestType::RARITY: return fmt::format("{}_", engine::EnumText(m_testRarity));
    case eTestType::ALL: return "ALL_";
    case eTestType::SPECIFIC_TEAM: return "TEAM_";
    case eTestType::CHECK_ALL: return "CHECK_ALL_";
    }
    return "";
}

std::string HeroTest::Finish(const std::string& folder)
{
    CSVWriter full, summary;
    full.SetHeadings(FULL_HEADINGS);
    for (const Combination& combination : m_combinations) {
        if (!combination.m_isPlayed) continue;
        full.SetColumns(0, combination.m_team);
        full.SetColumn("Total Damage", combination.m_damage);
        full.NewRow();
        if (combination.m_stats < 0) continue;
        HeroStats& stats = m_heroStats[size_t(combination.m_stats)];
        stats.m_totalEnemyDamage += combination.m_damage;
        ++stats.m_numTests;
    }
    summary.SetHeadings({"ID", "DAMAGE", "TESTS", "AVERAGE"});
    for (const HeroStats& stats : m_heroStats) {
        if (!stats.m_numTests) continue;
        summary.SetColumn("ID", stats.m_heroId);
        summary.SetColumn("DAMAGE", stats.m_totalEnemyDamage);
        summary.SetColumn("TESTS", stats.m_numTests);
        summary.SetColumn("AVERAGE", stats.m_totalEnemyDamage / float(stats.m_numTests));
        summary.NewRow();
    }
    const std::string file = folder + "/" + Prefix() + "HeroSimulationResults.csv";
    summary.Save(file);
    full.Save(folder + "/" + Prefix() + "FullHeroSimulationResults.csv");
    return file;
}
