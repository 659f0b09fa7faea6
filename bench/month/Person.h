#pragma once
// Somebody who plays for a month. Each time he sits down he looks after his crew and his base, then he drives until his time or his fuel is over.
// The server's own rules answer him. Battles are played whole, without items, and take as long as their moves.
//
// One file for each of his jobs: PersonDay.cpp, PersonCrew.cpp, PersonBase.cpp, PersonRoad.cpp, PersonClan.cpp.
#include "../../tests/mission/Simulation.h"
#include "Diary.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "localserver/Account.h"
#include "localserver/GameHost.h"
#include "player/roster/RosterData.h"
#include <set>

struct Habit {
    struct Sitting {
        double m_hour, m_minutes;
    };
    std::vector<Sitting> m_sittings; // of each day
    bool m_buysVip = false;          // for the keys that come in
    bool m_hurries = false;          // who has five minutes doesn't linger

    static Habit Named(std::string_view name);
};

class Person {
public:
    using Value = engine::Value;
    using Hero = RosterData::HeroPtr;
    using Car = RosterData::CarPtr;

    Person(GameHost& host, Simulation& simulation, int seed, Habit habit);
    Diary PlayMonth();

private:
    struct Team {
        std::vector<Hero> m_heroes;
        std::vector<Car> m_cars;
        int m_power = 0;
    };
    struct Plan {
        std::shared_ptr<const MissionDefinition> m_mission;
        enum class eKind { Next, Side, Quest, Again } m_kind = eKind::Again;
        int m_quest = -1, m_step = 0;
        eElement m_colour = eElement::NUM; // three of them, for the last star
    };
    struct Work {
        std::string m_type;
        int m_index, m_level, m_cost; // index -1: a new building
    };

    // The server
    const Value& State() const { return m_account.State(); }
    int Held(std::string_view resource) const { return m_account.Held(resource); }
    int Held(eResourceType resource) const { return Held(engine::EnumText(resource)); }
    int Storage(std::string_view resource) const;
    bool Ask(const char* handler, const Value& body = Value::NewObject()); // false when it is refused
    Value Heard(const std::string& command) const;                         // what it has pushed last
    void NoteGoods(const char* handler, const Value& before);
    bool CanPay(const ResourceCollection& cost, int cashLeft = 1) const; // and still have so many times the cash
    static const RosterData& Roster() { return *PlayerData::GetRoster(); }
    void TellGame(); // about the crew: the game's own classes know what it is worth

    // The day
    void Sit(double seconds);
    void LookAfterAll();
    void Learn();
    void Spend(double seconds) { m_now += m_habit.m_hurries ? seconds / 2 : seconds; }
    double Left() const { return m_end - m_now; }
    double WaitForSomething() const; // seconds until a builder or the fuel is ready
    void Note(const std::string& event) { m_diary.m_firstDays.try_emplace(event, int(m_diary.m_days.size()) + 1); }
    void EndDay();
    void NoteWait(size_t next);
    void RiseLevels();
    void TakeGifts();
    void TakeStarChests();
    void TakeGoals();
    void TakeTasks(size_t list);
    int StarsIn(int district) const;
    void CountTask(const std::string& task, int amount);

    // The crew: one hero for each colour, as strong as the player's level allows
    using Worth = std::function<int(const RosterHero&)>;
    std::vector<Hero> BestOfEachColour(const Worth& worth) const;
    std::vector<Hero> Fighters() const;
    std::vector<Hero> Hopes() const; // who is worth growing: the rarest that fit into one team
    Team MakeTeam(std::vector<Hero> heroes) const;
    Team Best() const { return MakeTeam(Fighters()); }
    Team WithColour(eElement colour) const;
    bool HasRoom() const;
    bool Summon(const char* summon, const char* cost);
    void SummonAll();
    void GrowCrew();
    bool Ascend();
    bool Feed();
    bool Feed(const RosterHero& eater, const std::vector<Hero>& feeders);
    std::vector<Hero> Spare(const std::set<std::string>& kept) const;
    void Equip();
    void FeedEquipment(const std::set<std::string>& worn);
    int HighestCarLevel() const; // that the scrapyard allows
    void TuneCars();
    void SaveTeam();
    std::map<eResourceType, int> MissingToAscend() const;
    std::map<eResourceType, int> MissingForCars() const;

    // The base
    int Stronghold() const { return State()["base"]["stronghold"][size_t(0)]["level"].ToInt32(); }
    size_t MaxBuilders() const;
    void FinishWork();
    void CollectFarms();
    void Produce(bool isCamp);
    void Research(bool isCamp, int index, int level);
    void Train(int index);
    void Craft(int index, int level);
    void Build();
    bool BuildNext();
    bool IsLearning() const; // until the forge has made something
    void HurryLesson(const Work& work);
    std::vector<Work> FindWorks(Work& stronghold) const;
    std::vector<Work> ChooseWorks() const;
    void BuyFromMarket();
    bool IsWanted(const BlackMarketItemParams::ItemDefinition& item) const;

    // Others
    Value City() const;
    bool HasClan() const;
    bool JoinClan();
    void LookAfterClan();
    void LendHands();
    void GiveFlags();
    bool FightOthers();
    bool Raid();
    bool AttackTitan();
    bool AttackInWar();
    void PassOn(const char* command);
    Simulation::Result Battle(const Team& team, const std::function<void(MissionController&)>& begin);

    // The road
    int Fuel() const;
    bool CanDrive(const MissionDefinition& mission) const; // perhaps with a flask
    bool Fight();
    bool Drive();
    Plan Choose(const Team& team);
    Plan ChooseBesideTheRoad(const Team& team) const;
    Plan ChooseAgain(const Team& team) const;
    void Play(const Plan& plan, const Team& team);
    void UseTickets(); // for what is left in the tank
    Value Report(const Plan& plan, const Team& team, const Simulation::Result& result) const;
    void NoteBattle(const Plan& plan, const Team& team, const Simulation::Result& result);

    static constexpr double BATTLE = 150, MOVE = 6, AROUND_IT = 30; // seconds: most battles, a move, and until and after the fight
    GameHost& m_host;
    Simulation& m_simulation;
    const int m_seed;
    const Habit m_habit;
    const float m_skill; // how many of his swaps are chosen with care
    double m_now, m_end = 0, m_buildersBusyUntil = 0;
    Account m_account;
    Value m_answer; // to the last request
    std::map<std::string, Value> m_heard;
    Diary m_diary;
    Day m_day;
    int m_tries = 0, m_triedMission = -1, m_triedPower = 0; // of the next mission, since the crew has last grown
    std::map<std::string, int> m_sideLosses;
    std::array<double, 2> m_tasksExpire{};
    std::array<std::map<std::string, int>, 2> m_taskProgress; // of the day and the week
};
