#pragma once
// The war of the player's clan: one each week, against a clan of its kind. Members say whether they take part, two days of visits to each
// other's garages follow, and who has more points wins. The others fight at times of their own; it is worked out as the city's time passes.
//
//     ClanWar war(city);
//     if (war.Reserve(opponent)) ...
//     Value told = war.Describe();
#include "engine/core/Random.h"
#include "engine/core/Value.h"
#include <set>
#include <string_view>
#include <vector>

class City;

class ClanWar {
public:
    using Value = engine::Value;
    explicit ClanWar(City& city); // of a player who has a clan

    // The player's part. Who may not do it gets false.
    bool SetTeam(const Value& heroes, const Value& cars); // until the other side is looked for
    bool Leave();                                         // likewise
    bool Reserve(int opponent);                           // nobody else attacks him for a while
    void Release(int opponent);
    bool HasTimeToAttack() const;                                           // it is on
    bool StartAttack(int opponent, const std::vector<std::string>& heroes); // each of them once in a war
    void FinishAttack(int opponent, const std::vector<int>& damage);        // to each of his guards

    int OpponentBuff() const { return m_state["buff_level"].ToInt32(); }
    Value Describe() const;                                // as it is pushed
    std::vector<std::pair<std::string, Value>> TakeNews(); // what to push since the last time
    std::vector<Value> TakeLetters();                      // likewise, results and full chests: what each tells, by "kind"

    // For the league: how a week's war went for any clan
    struct Outcome {
        bool isWon = false;
        int beaten = 0; // garages
    };
    static int WeekAt(double time);
    static bool IsOver(int week, double now);
    static Outcome OutcomeOf(const City& city, int week, int clan);

    // For the city
    struct Changes {          // that the game hasn't heard of
        bool isWhole = false; // all of it is new
        std::set<int> players;
        size_t attacks = 0;
    };
    void CarryOut(); // what is due

private:
    enum eDice { WHO_JOINS = 1, OPPONENT, WHEN_THEY_FIGHT, ATTACK, RESULT }; // what they decide
    engine::Random DiceFor(int what, int64_t which = 0) const;

    // Its course
    double Start() const { return m_state["start"].ToDouble(); } // of the fighting
    std::string_view Phase() const { return m_state["phase"].AsText(); }
    double PhaseEnd() const;
    double NextEvent() const;
    void SetComing(std::vector<std::pair<double, int>> events);
    void SetPhase(std::string_view phase);
    void EndPhase();
    void WaitFor(int week);
    bool AskMembers();
    bool FindOpponent();
    void PlanAttacks();
    void Count();
    void TellResult();

    // Who is in it
    bool IsIn(int id) const { return m_state["players"].Contains(std::to_string(id)); }
    const Value& Player(int id) const;
    const Value& Team(int id) const;
    std::string NameOf(int id) const;
    int ClanOf(int id) const { return Player(id)["clan_id"].ToInt32(); }
    std::vector<int> PlayersOf(int clan) const;
    int OtherSide(int clan) const;
    int ScoreOf(int clan) const;
    void Enter(int id, int clan, const Value& guards);
    void EnterOther(int id, int clan);
    Value DescribePlayer(int id) const;
    Value DescribeClan(int id) const; // 0 for none
    void Changed(int id);

    // ClanWarFights.cpp
    bool IsEngaged(const Value& player, int but = 0) const;
    bool CanAttack(int attacker, int opponent) const;
    void Engage(int attacker, int opponent, double until);
    double StrengthOf(int id) const;
    int ChooseTarget(int id, double strength) const; // 0 for nobody
    void BeginAttack(int id);
    void EndAttack(const Value& attack);
    void Strike(int attacker, int opponent, const std::vector<int>& hits);
    void Fall(int attacker, int opponent);
    static void Stand(const Value& player);
    void Rise(); // those whose time has come
    void RiseAll(int clan);
    void FillChest(bool isByPlayer);
    bool IsRecent() const;
    void Remark(const char* occasion) const;

    City& m_city;
    Value m_state, m_teams;
    double m_at; // when it happens
};
