// Plays every mission of the campaign, beside it and of quests without a picture, and prints how many are won. Words say how:
//
//     bench_campaign 40         so many battles for each mission, by autoplay, with crews of the strength that it asks for
//     bench_campaign 40 0.85    with crews 15 % weaker
//     bench_campaign 40 first   the campaign with the first crew, as far as the road has let it grow by then
//     bench_campaign 40 new     with the first crew as it was when the game began
//     bench_campaign 40 good    by somebody who chooses each move and each special with care
//     bench_campaign 40 usual   by somebody who takes that care with every second move
//     bench_campaign 40 saving  by somebody careless who saves all specials for the last wave; with "good", only his swaps are good
//     bench_campaign 40 _9      only the missions with that in their names, or in that of their structure: "_Boss" are all bosses
#include "../tests/mission/Simulation.h"
#include "gamedata/heroes/LevelingParams.h"
#include <atomic>
#include <charconv>
#include <chrono>
#include <sys/resource.h>
#include <thread>

struct Plan {
    enum class eCrew { AsAsked, Grown, New };
    int m_battles = 10; // for each mission
    float m_strength = 1;
    eCrew m_crew = eCrew::AsAsked;
    Simulation::ePlayer m_player = Simulation::ePlayer::Careless;
    bool m_savesSpecials = false;
    std::string m_wanted;

    void Read(std::string_view word)
    {
        const char* end = word.data() + word.size();
        if (word == "first")
            m_crew = eCrew::Grown;
        else if (word == "new")
            m_crew = eCrew::New;
        else if (word == "good")
            m_player = Simulation::ePlayer::Good;
        else if (word == "usual")
            m_player = Simulation::ePlayer::Mixed;
        else if (word == "saving")
            m_savesSpecials = true;
        else if (int whole = 0; std::from_chars(word.data(), end, whole).ptr == end)
            m_battles = whole;
        else if (float share = 0; std::from_chars(word.data(), end, share).ptr == end)
            m_strength = share;
        else
            m_wanted = word;
    }
};

struct Record {
    std::atomic<int> m_power; // of the last crew
    std::atomic<int> m_won, m_allStand, m_endless, m_turns, m_heroesLeft, m_ownFalls, m_badBoards, m_errors;
};

// Who never calls anybody, and shares teachers and recruits among the first five.
static int XpByMission(int campaignIndex)
{
    constexpr float TEACHERS = 4 * 120, RECRUITS_AT_START = 20;
    constexpr float XP_OF_RECRUIT = 8; // four are a trainee
    float recruits = RECRUITS_AT_START;
    for (const auto& mission : MissionParams::Instance()->m_missions)
        if (mission->m_campaignIndex < campaignIndex) recruits += mission->m_recruits;
    return int((TEACHERS + recruits * XP_OF_RECRUIT) / 5);
}

static M3PlayerTeam::RosterHeroes FirstCrew(int xp)
{
    M3PlayerTeam::RosterHeroes crew;
    for (const char* id : {"pepper", "moss", "nan", "luna", "bea"}) {
        const auto hero = crew.emplace_back(std::make_shared<RosterHero>());
        hero->m_defId = id;
        hero->m_xp = xp;
        while (hero->IsMaxLevel() && !hero->IsMaxAscension()) {
            const auto rarity = LevelingParams::Instance()->GetRarityDef(hero->GetRarity());
            hero->m_xp -= hero->GetXpForLevel(rarity->m_maxLevelPerAscension[size_t(hero->m_ascension)], hero->m_ascension);
            ++hero->m_ascension;
        }
    }
    return crew;
}

static void Play(Simulation& simulation, const MissionDefinition& mission, const Crews& crews, const Plan& plan, uint64_t seed,
                 Record& record)
{
    const auto campaign = dynamic_cast<const CampaignMissionDefinition*>(&mission);
    simulation.m_battle.m_world.GetRandom().Seed(seed);
    const auto crew = plan.m_crew == Plan::eCrew::AsAsked
                          ? crews.Make(int(float(mission.m_targetTeamPower) * plan.m_strength))
                          : FirstCrew(plan.m_crew == Plan::eCrew::New ? 0 : XpByMission(campaign->m_campaignIndex));
    const auto begin = [&](MissionController& controller) {
        if (campaign)
            controller.InitMission(mission.m_id, 0);
        else
            controller.InitQuest(0, 0, mission.m_id);
    };
    simulation.m_savesSpecials = plan.m_savesSpecials;
    simulation.m_skill = 0.5f;
    const Simulation::Result result = simulation.Play(seed, crew, begin, plan.m_player);
    int power = 0;
    for (const auto& hero : crew) power += hero->GetPower();
    record.m_power = power;
    record.m_won += result.m_end == eMissionState::Won;
    record.m_allStand += result.m_end == eMissionState::Won && result.m_heroesLeft == int(crew.size());
    record.m_turns += result.m_turns;
    record.m_heroesLeft += result.m_heroesLeft;
    record.m_ownFalls += result.m_ownFalls;
    record.m_badBoards += result.m_badBoards;
    record.m_errors += result.m_errors;
    if (result.m_end) return;
    ++record.m_endless;
    fmt::print("{} with seed {} never ends\n", mission.m_id, seed);
}

static std::vector<const MissionDefinition*> AllMissions(const Plan& plan)
{
    std::vector<const MissionDefinition*> all;
    const auto add = [&](const auto& missions) {
        for (const auto& mission : missions)
            if ((mission->m_id + ' ' + mission->m_structure).find(plan.m_wanted) != std::string::npos) all.push_back(mission.get());
    };
    const MissionParams& params = *MissionParams::Instance();
    add(params.m_missions);
    if (plan.m_crew != Plan::eCrew::AsAsked) return all;
    add(params.m_sideMissions);
    add(params.m_questMissions);
    return all;
}

static void PlayAll(std::vector<Record>& records, std::atomic<int>& next, const Plan& plan)
{
    Simulation simulation;
    const Crews crews;
    const auto missions = AllMissions(plan);
    for (int i = next++; i < int(missions.size()) * plan.m_battles; i = next++) {
        const size_t mission = size_t(i) % missions.size();
        Play(simulation, *missions[mission], crews, plan, uint64_t(i), records[mission]);
    }
}

static double MostMemory() // of this program so far, in MB
{
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return double(usage.ru_maxrss) / 1024;
}

static void Print(const std::vector<Record>& records, const std::vector<std::string>& names, const Plan& plan, double seconds)
{
    int won = 0, ownFalls = 0, endless = 0, badBoards = 0, errors = 0;
    std::vector<std::pair<std::string, std::pair<int, int>>> districts; // won of how many
    fmt::print("{:20} {:>6} {:>6} {:>9} {:>6} {:>12}\n", "mission", "power", "won", "all stand", "turns", "heroes left");
    for (size_t i = 0; i < names.size(); ++i) {
        const Record& one = records[i];
        const auto mean = [&](int sum) { return double(sum) / plan.m_battles; };
        fmt::print("{:20} {:6} {:5.0f}% {:8.0f}% {:6.1f} {:12.1f}\n", names[i], one.m_power.load(), mean(one.m_won) * 100,
                   mean(one.m_allStand) * 100, mean(one.m_turns), mean(one.m_heroesLeft));
        const std::string district = names[i].substr(0, names[i].find('_'));
        if (districts.empty() || districts.back().first != district) districts.push_back({district, {}});
        districts.back().second.first += one.m_won;
        districts.back().second.second += plan.m_battles;
        won += one.m_won;
        ownFalls += one.m_ownFalls;
        endless += one.m_endless;
        badBoards += one.m_badBoards;
        errors += one.m_errors;
    }
    for (const auto& [district, share] : districts) fmt::print("{} {:.0f}%, ", district, 100. * share.first / share.second);
    const int all = plan.m_battles * int(names.size());
    fmt::print("\n{} battles, {:.0f} a second: {} won, {} endless, {} boards that can't be played, {} errors\n", all, all / seconds, won,
               endless, badBoards, errors);
    fmt::print("{} times a hero with more than half his health fell by his own special\n", ownFalls);
}

int main(int count, char** arguments)
{
    Plan plan;
    for (int i = 1; i < count; ++i) plan.Read(arguments[i]);
    std::vector<std::string> names;
    {
        Battle battle;
        for (const MissionDefinition* mission : AllMissions(plan)) names.push_back(mission->m_id);
    }
    if (names.empty()) {
        fmt::print("No mission has \"{}\" in its name. bench/campaign.cpp tells the words.\n", plan.m_wanted);
        return 1;
    }
    std::vector<Record> records(names.size());
    std::atomic<int> next = 0;
    const unsigned worlds = std::thread::hardware_concurrency();
    const double memory = MostMemory();
    const auto start = std::chrono::steady_clock::now();
    {
        std::vector<std::jthread> threads;
        for (unsigned i = 0; i < worlds; ++i) threads.emplace_back([&] { PlayAll(records, next, plan); });
    }
    Print(records, names, plan, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    fmt::print("{:.1f} MB for each of {} worlds, beside {:.0f} MB for all\n", (MostMemory() - memory) / worlds, worlds, memory);
    return std::ranges::any_of(records, [](const Record& one) { return one.m_endless || one.m_badBoards || one.m_errors; });
}
