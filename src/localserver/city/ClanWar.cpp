// The course of a war, who takes part, and what is told of it.
#include "localserver/city/ClanWar.h"
#include "gamedata/clan/WarParams.h"
#include "localserver/city/City.h"
#include "localserver/city/Guards.h"
#include "localserver/city/League.h"
#include "localserver/city/Teams.h"
#include "rules/WarClock.h"
#include <algorithm>
#include <cmath>

using engine::Value;

static constexpr double MINUTE = 60, HOUR = 3600, DAY = 24 * HOUR, WEEK = 7 * DAY;
static constexpr double FRIDAY_EVENING = 4 * DAY + 18 * HOUR;
static constexpr double LAST_ATTACKS = 5 * MINUTE; // who has begun in time may finish
static constexpr double LONGEST_TALE = 10 * DAY;   // of what happened before, only the result is known
static constexpr int WAR_DICE = 77;

static double StartOf(int week) { return League::EndOf(-1) + week * WEEK + FRIDAY_EVENING; }
static double CountedAt(int week) { return WarClock::GetEndTs(StartOf(week)) + LAST_ATTACKS; }
static double ForgottenAt(int week)
{
    return WarClock::GetEndTs(StartOf(week)) + double(WarParams::Instance()->m_finishedToInactiveHours) * HOUR;
}

int ClanWar::WeekAt(double time) { return int(std::floor((time - League::EndOf(-1)) / WEEK)); }
bool ClanWar::IsOver(int week, double now) { return CountedAt(week) <= now; }

ClanWar::ClanWar(City& city) : m_city(city), m_at(city.m_now)
{
    const bool isNew = !city.m_state.Contains("war");
    if (isNew) {
        city.m_state.Set("war", Value::NewObject({{"letters", Value::NewList()}}));
        city.m_state.Set("war_chest", Value::NewObject({{"points", 0}, {"own", 0}}));
        city.m_state.Set("war_teams", Value::NewObject());
    }
    m_state = city.m_state["war"];
    m_teams = city.m_state["war_teams"];
    if (!isNew) return;
    const int week = WeekAt(m_at);
    WaitFor(ForgottenAt(week - 1) > m_at ? week - 1 : ForgottenAt(week) > m_at ? week : week + 1);
    CarryOut();
}

engine::Random ClanWar::DiceFor(int what, int64_t which) const
{
    return DiceOf(m_city.m_seed, {WAR_DICE, m_state["week"].ToInt32(), what, which});
}

// Its course

double ClanWar::PhaseEnd() const
{
    const int week = m_state["week"].ToInt32();
    const std::string_view phase = Phase();
    return phase == "INACTIVE"     ? WarClock::GetPreparationTs(Start())
           : phase == "PREPARE"    ? WarClock::GetMatchmakingTs(Start())
           : phase == "MATCHMAKE"  ? Start()
           : phase == "ACTIVE"     ? WarClock::GetEndTs(Start())
           : phase == "PROCESSING" ? CountedAt(week)
                                   : ForgottenAt(week);
}

static size_t NextEnding(const Value& running)
{
    const auto all = running.Items();
    return size_t(std::ranges::min_element(all, {}, [](const Value& attack) { return attack["at"].AsDouble(); }) - all.begin());
}

// What is coming lies in a list, the next at its end.
double ClanWar::NextEvent() const
{
    const Value &coming = m_state["coming"], &running = m_state["running"];
    double next = PhaseEnd();
    if (coming.Size()) next = std::min(next, coming[coming.Size() - 1][size_t(0)].AsDouble());
    if (running.Size()) next = std::min(next, running[NextEnding(running)]["at"].AsDouble());
    return next;
}

void ClanWar::CarryOut()
{
    for (m_at = NextEvent(); m_at <= m_city.m_now; m_at = NextEvent()) {
        const Value &coming = m_state["coming"], &running = m_state["running"];
        Rise();
        if (const size_t ending = NextEnding(running); running.Size() && running[ending]["at"].AsDouble() <= m_at) {
            const Value attack = running[ending];
            running.RemoveAt(ending);
            EndAttack(attack);
        } else if (coming.Size() && coming[coming.Size() - 1][size_t(0)].AsDouble() <= m_at) {
            const int who = coming[coming.Size() - 1][1].ToInt32();
            coming.RemoveAt(coming.Size() - 1);
            if (Phase() == "PREPARE")
                EnterOther(who, m_city.OwnClan());
            else if (who)
                BeginAttack(who);
            else
                Remark(ScoreOf(m_city.OwnClan()) >= ScoreOf(m_state["opponent"].ToInt32()) ? "war_ahead" : "war_behind");
        } else
            EndPhase();
    }
    m_city.Plan(m_at, "war", Value::NewObject({{"room", City::CLAN}}));
    m_at = m_city.m_now;
}

void ClanWar::SetPhase(std::string_view phase)
{
    m_state.Set("phase", phase);
    m_city.m_warChanges.isWhole = true;
}

void ClanWar::EndPhase()
{
    const std::string phase(Phase());
    const int next = m_state["week"].ToInt32() + 1;
    if (phase == "INACTIVE")
        AskMembers() ? SetPhase("PREPARE") : WaitFor(next);
    else if (phase == "PREPARE")
        PlayersOf(m_city.OwnClan()).empty() ? WaitFor(next) : SetPhase("MATCHMAKE");
    else if (phase == "MATCHMAKE")
        FindOpponent() ? SetPhase("ACTIVE") : WaitFor(next);
    else if (phase == "ACTIVE")
        SetPhase("PROCESSING");
    else if (phase == "PROCESSING")
        Count();
    else
        WaitFor(next);
}

void ClanWar::WaitFor(int week)
{
    m_teams.Clear();
    for (const char* part : {"players", "used", "flipped", "beaten"}) m_state.Set(part, Value::NewObject());
    for (const char* part : {"history", "coming", "running"}) m_state.Set(part, Value::NewList());
    m_state.Remove("attack");
    m_state.Set("week", week);
    m_state.Set("start", StartOf(week));
    m_state.Set("opponent", 0);
    m_state.Set("buff_level", 0);
    m_state.Set("result", "NOT_FINISHED");
    SetPhase("INACTIVE");
}

// Everybody decides at a time of his own. Where the titans are too small there is no war; nor does anybody remember one that the player has
// missed by weeks.
bool ClanWar::AskMembers()
{
    const int clan = m_city.OwnClan();
    if (int(m_city.TitanDifficulty(clan)) < WarParams::Instance()->m_minimumKingpinLevel) return false;
    if (WarClock::GetEndTs(Start()) + LONGEST_TALE < m_city.m_livesUntil) return false;
    std::vector<std::pair<double, int>> coming;
    for (const int id : m_city.OthersIn(clan)) {
        engine::Random dice = DiceFor(WHO_JOINS, id);
        if (double(dice.Value01()) > 0.35 + 0.65 * m_city.m_people.TemperOf(id).fights) continue;
        coming.emplace_back(std::floor(m_at + (WarClock::GetMatchmakingTs(Start()) - m_at) * 0.9 * double(dice.Value01())), id);
    }
    SetComing(std::move(coming));
    return true;
}

void ClanWar::SetComing(std::vector<std::pair<double, int>> events)
{
    std::ranges::sort(events, std::greater());
    const Value coming = Value::NewList();
    for (const auto& [at, who] : events) coming.Add(Value::NewList({at, who}));
    m_state.Set("coming", coming);
}

// A clan that is as strong, and from it those who are as strong as ours. Who has left since he joined stays away.
bool ClanWar::FindOpponent()
{
    const int own = m_city.OwnClan();
    std::vector<std::pair<int, int>> ours; // power, who
    for (const int id : PlayersOf(own))
        if (m_city.ClanOf(id) == own)
            ours.emplace_back(Guards::PowerOf(Team(id)), id);
        else
            m_state["players"].Remove(std::to_string(id));
    if (ours.empty()) return false;
    std::ranges::sort(ours, std::greater());
    int power = 0;
    for (const auto& one : ours) power += one.first / int(ours.size());

    engine::Random dice = DiceFor(OPPONENT);
    const auto distance = [&](int clan) { // in power; somebody who is missing counts as much as 60
        const auto members = m_city.OthersIn(clan);
        int theirs = 0;
        for (const int id : members) theirs += m_city.m_people.Power(id, m_at) / int(members.size());
        return std::abs(theirs - power) + 60 * std::max(int(ours.size()) - int(members.size()), 0) + dice.Range(0, 150);
    };
    const auto clans = m_city.FindClans([&](int clan) { return clan != own && !m_city.OthersIn(clan).empty(); });
    if (clans.empty()) return false;
    std::pair<int, int> best{std::numeric_limits<int>::max(), 0};
    for (const int clan : clans) best = std::min(best, {distance(clan), clan});
    const int opponent = best.second;
    m_state.Set("opponent", opponent);
    m_state.Set("buff_level", dice.Range(0, 4));

    std::vector<int> free = m_city.OthersIn(opponent);
    for (const auto& [strength, id] : ours) {
        if (free.empty()) break;
        const auto match =
            std::ranges::min_element(free, {}, [&](int other) { return std::abs(m_city.m_people.Power(other, m_at) - strength); });
        EnterOther(*match, opponent);
        free.erase(match);
    }
    PlanAttacks();
    Remark("war_declared");
    return true;
}

// Three in the first half and three in the second, when they are awake.
void ClanWar::PlanAttacks()
{
    double refill = 0;
    const double start = Start(), end = WarClock::GetEndTs(start) - 10 * MINUTE;
    const int atFirst = WarClock::GetMaxFuel(start, start, refill);
    double never = 0;
    const int most = WarClock::GetMaxFuel(start, end, never);
    std::vector<std::pair<double, int>> attacks{{refill, 0}}; // when somebody counts
    for (const auto [key, player] : m_state["players"].Entries()) {
        const int id = std::stoi(std::string(key));
        if (m_city.IsPlayer(id)) continue;
        engine::Random dice = DiceFor(WHEN_THEY_FIGHT, id);
        const double zeal = 0.35 + 0.6 * m_city.m_people.TemperOf(id).fights;
        for (int attack = 0; attack < most; ++attack) {
            const double from = attack < atFirst ? start : refill, to = attack < atFirst ? refill : end;
            double at = 0;
            for (int tries = 0; tries < 8; ++tries) {
                at = std::floor(from + (to - from) * double(dice.Value01()));
                if (double(dice.Value01()) < m_city.m_people.Wakes(id, at)) break;
            }
            if (double(dice.Value01()) < zeal) attacks.emplace_back(at, id);
        }
    }
    SetComing(std::move(attacks));
}

// The result

int ClanWar::ScoreOf(int clan) const
{
    int score = 0;
    for (const int id : PlayersOf(clan)) score += Player(id)["score"].ToInt32();
    return score;
}

void ClanWar::Count()
{
    constexpr size_t WARS_IN_A_SEASON = 4;
    const int own = m_city.OwnClan(), opponent = m_state["opponent"].ToInt32(), week = m_state["week"].ToInt32();
    const int ours = ScoreOf(own), theirs = ScoreOf(opponent);
    const auto outcome = [&](int clan, bool isWon) {
        return Value::NewObject({{"clan", clan}, {"won", isWon}, {"beaten", m_state["beaten"][std::to_string(clan)].ToInt32()}});
    };
    if (!m_city.m_state.Contains("wars")) m_city.m_state.Set("wars", Value::NewObject());
    const Value& wars = m_city.m_state["wars"];
    wars.Set(std::to_string(week), Value::NewList({outcome(own, ours > theirs), outcome(opponent, theirs > ours)}));
    if (wars.Size() > WARS_IN_A_SEASON) wars.Remove(std::string(wars.Entries()[0].m_key));

    m_state.Set("result", ours > theirs ? "WON" : theirs > ours ? "LOST" : "DRAWN");
    SetPhase("FINISHED");
    Remark(ours > theirs ? "war_won" : "war_lost");
    TellResult();
}

void ClanWar::TellResult()
{
    constexpr size_t BEST = 3;
    const int own = m_city.OwnClan(), opponent = m_state["opponent"].ToInt32();
    std::vector<int> players = PlayersOf(own);
    std::ranges::stable_sort(players, std::greater(), [&](int id) { return Player(id)["score"].ToInt32(); });
    const Value best = Value::NewList();
    for (const int id : players)
        if (best.Size() < BEST) best.Add(Value::NewObject({{"n", NameOf(id)}, {"score", Player(id)["score"]}}));
    const std::string_view result = m_state["result"].AsText();
    const char* message = result == "WON" ? "TEXT_Chat_WarWon" : result == "LOST" ? "TEXT_Chat_WarLost" : "TEXT_Chat_WarDrawn";
    if (IsRecent()) m_city.Say(City::CLAN, players.front(), "war_result", Value::NewObject({{"message", message}, {"top_players", best}}));
    if (!IsIn(m_city.m_player.id)) return;
    const Value letter =
        Value::NewObject({{"kind", "war"}, {"week", m_state["week"]}, {"start_ts", Start()}, {"result", m_state["result"]}});
    for (const auto& [side, clan] : {std::pair("clan", own), std::pair("opponent", opponent)}) {
        letter.Set(fmt::format("{}_name", side), m_city.Clan(clan)["name"]);
        letter.Set(fmt::format("{}_symbol", side), m_city.Clan(clan)["symbol"]);
        letter.Set(fmt::format("{}_score", side), ScoreOf(clan));
    }
    m_state["letters"].Add(letter);
}

std::vector<Value> ClanWar::TakeLetters()
{
    const Value all = m_state["letters"].Copy();
    m_state["letters"].Clear();
    const auto letters = all.Items();
    return {letters.begin(), letters.end()};
}

// Of wars between others only the result is known.
ClanWar::Outcome ClanWar::OutcomeOf(const City& city, int week, int clan)
{
    for (const Value& one : city.State()["wars"][std::to_string(week)].Items())
        if (one["clan"] == Value(clan)) return {one["won"].ToBool(), one["beaten"].ToInt32()};
    engine::Random dice = DiceOf(city.State()["seed"].ToInt32(), {WAR_DICE, week, RESULT, clan});
    const double members = double(city.Clan(clan)["members"].Size()), luck = dice.Value01();
    return {luck < 0.25 + 0.5 * members / City::MOST_MEMBERS, int(members * (1 + double(dice.Value01())))};
}

// Who is in it

const Value& ClanWar::Player(int id) const { return m_state["players"][std::to_string(id)]; }
const Value& ClanWar::Team(int id) const { return m_teams[std::to_string(id)]["team"]; }
int ClanWar::OtherSide(int clan) const { return clan == m_city.OwnClan() ? m_state["opponent"].ToInt32() : m_city.OwnClan(); }

std::string ClanWar::NameOf(int id) const
{
    return m_city.IsPlayer(id) ? m_city.m_player.name : m_teams[std::to_string(id)]["n"].ToText(); // he may have changed it
}

std::vector<int> ClanWar::PlayersOf(int clan) const
{
    std::vector<int> players;
    for (const auto [id, player] : m_state["players"].Entries())
        if (player["clan_id"] == Value(clan)) players.push_back(std::stoi(std::string(id)));
    return players;
}

void ClanWar::Enter(int id, int clan, const Value& guards)
{
    const auto person = m_city.Find(id);
    const std::string key = std::to_string(id);
    m_teams.Set(key,
                Value::NewObject(
                    {{"n", person.name}, {"a", person.avatar}, {"l", person.level}, {"team", guards["team"]}, {"cars", guards["cars"]}}));
    if (!IsIn(id))
        m_state["players"].Set(key, Value::NewObject({{"clan_id", clan},
                                                      {"num_attacks", 0},
                                                      {"attacker", 0},
                                                      {"state_ts", 0},
                                                      {"score", 0},
                                                      {"is_dead", false},
                                                      {"falls", 0},
                                                      {"damage", Value::NewList({0, 0, 0, 0, 0})}}));
    m_city.m_warChanges.players.insert(id);
}

// With the best team that he has by then.
void ClanWar::EnterOther(int id, int clan)
{
    const Value team = TeamOfPower(m_city.m_people.Power(id, m_at), DiceOf(id, {}));
    for (const char* part : {"team", "cars"})
        for (size_t place = 0; place < team[part].Size(); ++place)
            if (team[part][place].Size()) team[part][place].Set("i", fmt::format("{}-{}", id, place));
    Enter(id, clan, Guards::Post(team["team"], team["cars"]));
}

bool ClanWar::SetTeam(const Value& heroes, const Value& cars)
{
    if (Phase() != "PREPARE") return false;
    Enter(m_city.m_player.id, m_city.OwnClan(), Guards::Post(heroes, cars));
    return true;
}

bool ClanWar::Leave()
{
    const std::string key = std::to_string(m_city.m_player.id);
    if (Phase() != "PREPARE") return false;
    m_teams.Remove(key);
    return m_state["players"].Remove(key);
}

// How it is told

static const char* const SHOWN[] = {"num_attacks", "attacker", "state_ts", "score", "is_dead"};

Value ClanWar::DescribePlayer(int id) const
{
    const Value &player = Player(id), &own = m_teams[std::to_string(id)];
    const Value team = own["team"].Copy();
    for (size_t place = 0; place < team.Size(); ++place) {
        if (!team[place].Size()) continue;
        const int damage = player["damage"][place].ToInt32();
        team[place].Set("damage", damage);
        team[place].Set("points", Guards::PointsLeft(team[place], damage));
    }
    const double seen = m_city.IsPlayer(id) ? m_city.m_now : m_city.LastSeen(id);
    const Value told = Value::NewObject({{"player_id", id},
                                         {"clan_id", player["clan_id"]},
                                         {"n", NameOf(id)},
                                         {"a", own["a"]},
                                         {"l", own["l"]},
                                         {"active_ts", int(std::max(seen, player["active_ts"].ToDouble()))},
                                         {"team", team},
                                         {"cars", own["cars"].Copy()}});
    for (const char* fact : SHOWN) told.Set(fact, player[fact]);
    return told;
}

static Value DescribeAttack(const Value& attack) // without whose it is
{
    const Value told = Value::NewObject();
    for (const char* fact : {"pid", "o", "p", "t"}) told.Set(fact, attack[fact]);
    return told;
}

Value ClanWar::DescribeClan(int id) const
{
    const bool isOwn = id == m_city.OwnClan();
    const Value players = Value::NewList(), history = Value::NewList();
    if (id)
        for (const int player : PlayersOf(id)) players.Add(DescribePlayer(player));
    for (const Value& attack : m_state["history"].Items())
        if (attack["clan"] == Value(id)) history.Add(DescribeAttack(attack));
    return Value::NewObject({{"clan_id", id},
                             {"opponent_id", isOwn ? m_state["opponent"].ToInt32() : m_city.OwnClan()},
                             {"start_ts", Start()},
                             {"flipped", m_state["flipped"][std::to_string(id)].ToInt32()},
                             {"name", m_city.Clan(id)["name"].ToText()},
                             {"symbol", m_city.Clan(id)["symbol"].ToInt32()},
                             {"war_chest", isOwn ? m_city.m_state["war_chest"]["points"].ToInt32() : 0},
                             {"players", players},
                             {"history", history}});
}

Value ClanWar::Describe() const
{
    return Value::NewObject({{"state", Phase()},
                             {"result", m_state["result"]},
                             {"buff_index", m_state["week"].ToInt32() % int(WarParams::Instance()->m_buffStats.size())},
                             {"opponent_buff_level", OpponentBuff()},
                             {"player_chest_points", m_city.m_state["war_chest"]["own"]},
                             {"clan", DescribeClan(m_city.OwnClan())},
                             {"opponent_clan", DescribeClan(m_state["opponent"].ToInt32())},
                             {"used_heroes", m_state["used"].Copy()}});
}

// When much has happened, all of it is told at once. Attacks come before the scores: only these make the game show both.
std::vector<std::pair<std::string, Value>> ClanWar::TakeNews()
{
    constexpr size_t MUCH = 8;
    const Changes changes = std::exchange(m_city.m_warChanges, {});
    if (changes.isWhole || changes.players.size() > MUCH) return {{"setWarData", Describe()}};
    std::vector<std::pair<std::string, Value>> news;
    const auto history = m_state["history"].Items();
    for (const Value& attack : history.last(std::min(changes.attacks, history.size())))
        news.emplace_back("addWarAttack", Value::NewObject({{"clan_id", attack["clan"]}, {"history", DescribeAttack(attack)}}));
    for (const int id : changes.players)
        if (IsIn(id)) news.emplace_back("updateWarPlayer", DescribePlayer(id));
    return news;
}
