// Plays every mission of the campaign, beside it and of quests by autoplay, with crews of the strength that the mission asks for, and prints
// how many they win.
//
//     bench_campaign 40         so many battles for each mission
//     bench_campaign 40 0.85    with crews 15 % weaker
//     bench_campaign 40 1 _9    only the missions with that in their names
//     bench_campaign 40 first   the campaign with the first crew, as far as the road has let it grow by then
#include "../tests/battle/Battle.h"
#include "app/bundles/AssetBundleManager.h"
#include "engine/core/Describe.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "mission/MissionController.h"
#include "player/PlayerData.h"
#include "player/roster/RosterHero.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <optional>
#include <thread>

static constexpr int MOST_TURNS = 300;

// A mission as the game plays it, but for the server that hears of its end.
class Campaign : public MissionController {
public:
    bool m_isStageWon = false;
    std::optional<eState> m_end;

    void StageFinished(eState state, int enemiesKilled) override
    {
        if (state != eState::Won || IsFinalStage()) {
            m_end = state;
            return;
        }
        MissionController::StageFinished(state, enemiesKilled);
        m_isStageWon = true;
    }
    static const bool g_described;
};
const bool Campaign::g_described = engine::Describe<Campaign>("Campaign").Order(-50);

struct Record {
    std::atomic<int> m_power; // of the last crew
    std::atomic<int> m_won, m_endless, m_turns, m_heroesLeft, m_badBoards, m_errors;
};

// Crews of one hero for each colour.
class Crews {
public:
    Crews()
    {
        for (const auto& definition : HeroParams::Instance()->m_heroes) {
            if (definition->IsTrainer() || definition->m_specialEffects.empty()) continue;
            RosterHero hero;
            hero.m_defId = definition->m_id;
            const auto rarity = LevelingParams::Instance()->GetRarityDef(hero.GetRarity());
            for (hero.m_ascension = 0; hero.m_ascension <= rarity->GetMaxAscension(); ++hero.m_ascension)
                for (int level = 0; level <= rarity->m_maxLevelPerAscension[size_t(hero.m_ascension)]; ++level) {
                    hero.m_xp = hero.GetXpForLevel(level, hero.m_ascension);
                    m_heroes[size_t(definition->m_element)].emplace(hero.GetPower(), hero);
                }
        }
    }
    M3PlayerTeam::RosterHeroes Make(int power) const
    {
        constexpr int NEARLY = 20; // in twentieths of it more
        M3PlayerTeam::RosterHeroes crew;
        for (const auto& heroes : m_heroes) {
            auto first = heroes.lower_bound(power / 5);
            if (first == heroes.end()) --first;
            const auto last = heroes.upper_bound(std::max(first->first, power / 5 + power / 5 / NEARLY));
            const int count = int(std::distance(first, last));
            crew.push_back(std::make_shared<RosterHero>(std::next(first, engine::World::Current().GetRandom().Range(0, count))->second));
        }
        return crew;
    }

    // Who never calls anybody and shares all recruits among the first five.
    static M3PlayerTeam::RosterHeroes GrowFirst(int campaignIndex)
    {
        constexpr int AT_START = 20;
        constexpr float XP_OF_RECRUIT = 8;      // four are a trainee
        constexpr float WINS_OF_MISSION = 1.5f; // who comes back wins some of them again
        float recruits = AT_START;
        for (const auto& mission : MissionParams::Instance()->m_missions)
            if (mission->m_campaignIndex < campaignIndex) recruits += mission->m_recruits * WINS_OF_MISSION;
        M3PlayerTeam::RosterHeroes crew;
        for (const char* id : {"pepper", "moss", "nan", "luna", "bea"}) {
            const auto hero = crew.emplace_back(std::make_shared<RosterHero>());
            hero->m_defId = id;
            hero->m_xp = int(recruits * XP_OF_RECRUIT / 5);
            while (hero->IsMaxLevel() && !hero->IsMaxAscension()) {
                hero->m_xp -= hero->GetXpForLevel(
                    LevelingParams::Instance()->GetRarityDef(hero->GetRarity())->m_maxLevelPerAscension[size_t(hero->m_ascension)],
                    hero->m_ascension);
                ++hero->m_ascension;
            }
        }
        return crew;
    }

private:
    std::array<std::multimap<int, RosterHero>, 5> m_heroes; // at all levels, by power
};

static void Play(Battle& battle, Campaign& campaign, const MissionDefinition& mission, const Crews& crews, float strength, uint64_t seed,
                 Record& record)
{
    constexpr double LOOK = 0.4; // seconds, less than autoplay waits for a move
    const int errors = battle.Errors();
    battle.Prepare(seed);
    campaign.m_isStageWon = false;
    campaign.m_end.reset();
    if (dynamic_cast<const CampaignMissionDefinition*>(&mission))
        campaign.InitMission(mission.m_id, 0);
    else
        campaign.InitQuest(0, 0, mission.m_id);
    const auto crew = strength ? crews.Make(int(float(mission.m_targetTeamPower) * strength))
                               : Crews::GrowFirst(dynamic_cast<const CampaignMissionDefinition&>(mission).m_campaignIndex);
    record.m_power = 0;
    for (const auto& hero : crew) record.m_power += hero->GetPower();
    M3PlayerTeam::Instance()->Init(crew, {});
    battle.MakeBoard();
    campaign.SetupNextStage({});
    battle.Wait(LOOK);
    M3Autoplay::Instance()->Toggle();
    while (!campaign.m_end && battle.Game().TotalTurns() < MOST_TURNS) {
        battle.Wait(LOOK);
        if (!campaign.m_end && !battle.Board().IsBusy() && !battle.IsBoardPlayable()) ++record.m_badBoards;
        if (std::exchange(campaign.m_isStageWon, false)) campaign.SetupNextStage({});
    }
    record.m_won += campaign.m_end == eMissionState::Won;
    record.m_turns += battle.Game().TotalTurns();
    for (const auto& hero : battle.Game().PlayerActors()) record.m_heroesLeft += hero->Health().IsAlive();
    record.m_errors += battle.Errors() - errors;
    if (campaign.m_end) return;
    ++record.m_endless;
    fmt::print("{} with seed {} never ends\n", mission.m_id, seed);
}

static std::vector<const MissionDefinition*> AllMissions(bool isFirstCrew = false)
{
    std::vector<const MissionDefinition*> all;
    const auto add = [&](const auto& missions) {
        for (const auto& mission : missions) all.push_back(mission.get());
    };
    const MissionParams& params = *MissionParams::Instance();
    add(params.m_missions);
    if (isFirstCrew) return all;
    add(params.m_sideMissions);
    add(params.m_questMissions);
    return all;
}

static void PlayAll(std::vector<Record>& records, const std::vector<std::string>& names, std::atomic<int>& next, int battles,
                    float strength)
{
    Battle battle;
    engine::World& world = battle.m_world;
    engine::SceneObject& services = world.Create("services");
    world.KeepThroughLoads(services);
    services.Add<ServerTime>();
    services.Add<ServerTransactionController>();
    services.Add<AssetBundleManager>();
    services.Add<PlayerData>();
    Campaign& campaign = services.Add<Campaign>();
    const Crews crews;
    const auto missions = AllMissions();
    for (int i = next++; i < int(names.size()) * battles; i = next++) {
        const size_t mission = size_t(i) % names.size();
        const auto definition = std::ranges::find(missions, names[mission], &MissionDefinition::m_id);
        Play(battle, campaign, **definition, crews, strength, uint64_t(i), records[mission]);
    }
}

int main(int count, char** arguments)
{
    const int battles = count > 1 ? std::atoi(arguments[1]) : 10;
    const bool isFirstCrew = count > 2 && std::string_view(arguments[2]) == "first";
    const float strength = isFirstCrew ? 0 : count > 2 ? float(std::atof(arguments[2])) : 1; // 0: of the first crew
    const std::string_view wanted = count > 3 ? arguments[3] : "";
    std::vector<std::string> names;
    {
        Battle battle;
        for (const MissionDefinition* mission : AllMissions(isFirstCrew))
            if (mission->m_id.find(wanted) != std::string::npos) names.push_back(mission->m_id);
    }
    std::vector<Record> records(names.size());
    std::atomic<int> next = 0;
    const auto start = std::chrono::steady_clock::now();
    {
        std::vector<std::jthread> threads;
        for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i)
            threads.emplace_back([&] { PlayAll(records, names, next, battles, strength); });
    }
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();

    int won = 0, endless = 0, badBoards = 0, errors = 0;
    fmt::print("{:20} {:>6} {:>6} {:>6} {:>12}\n", "mission", "power", "won", "turns", "heroes left");
    for (size_t i = 0; i < names.size(); ++i) {
        const Record& one = records[i];
        const auto mean = [&](int sum) { return double(sum) / battles; };
        fmt::print("{:20} {:6} {:5.0f}% {:6.1f} {:12.1f}\n", names[i], one.m_power.load(), mean(one.m_won) * 100, mean(one.m_turns),
                   mean(one.m_heroesLeft));
        won += one.m_won;
        endless += one.m_endless;
        badBoards += one.m_badBoards;
        errors += one.m_errors;
    }
    const int all = battles * int(names.size());
    fmt::print("{} battles, {:.0f} a second: {} won, {} endless, {} boards that can't be played, {} errors\n", all, all / seconds, won,
               endless, badBoards, errors);
    return endless || badBoards || errors;
}
