// Attacks in a war: of the player, and of the others by themselves.
#include "gamedata/clan/WarParams.h"
#include "localserver/city/City.h"
#include "localserver/city/ClanWar.h"
#include "localserver/city/FlagPoles.h"
#include "localserver/city/Guards.h"
#include "rules/WarClock.h"
#include <algorithm>
#include <cmath>

using engine::Value;

static constexpr double MINUTE = 60, HOUR = 3600;

void ClanWar::Changed(int id) { m_city.m_warChanges.players.insert(id); }

// A garage is open for one at a time.
bool ClanWar::IsEngaged(const Value& player, int but) const
{
    const int attacker = player["attacker"].ToInt32();
    return player["state_ts"].ToDouble() > m_at && attacker > 0 && attacker != but;
}

bool ClanWar::CanAttack(int attacker, int opponent) const
{
    const Value& target = Player(opponent);
    return IsIn(attacker) && target.IsObject() && target["clan_id"] == Value(OtherSide(ClanOf(attacker))) && !target["is_dead"].ToBool() &&
           !IsEngaged(target, attacker);
}

void ClanWar::Engage(int attacker, int opponent, double until)
{
    Player(opponent).Set("attacker", attacker);
    Player(opponent).Set("state_ts", int(until));
    Player(attacker).Set("active_ts", int(m_at));
    Changed(opponent);
}

// The others

// Everybody sends his best first, and flags help those who are attacked.
double ClanWar::StrengthOf(int id) const
{
    const bool isOurs = ClanOf(id) == m_city.OwnClan();
    const int flags = isOurs ? OpponentBuff() : FlagPoles(m_city).Describe(eClanBuffCategory::war)["level"].ToInt32() + 1;
    return Guards::PowerOf(Team(id)) * std::pow(0.95, Player(id)["num_attacks"].ToInt32()) * (1 - 0.04 * flags);
}

// Whoever brings most of those that he can beat, and else the weakest.
int ClanWar::ChooseTarget(int id, double strength) const
{
    int target = 0;
    double best = 0;
    for (const int other : PlayersOf(OtherSide(ClanOf(id)))) {
        if (!CanAttack(id, other)) continue;
        const double needed = Guards::StrengthLeft(Team(other), Player(other)["damage"]), value = needed <= strength ? needed : 1 / needed;
        if (value > best) best = value, target = other;
    }
    return target;
}

void ClanWar::BeginAttack(int id)
{
    engine::Random dice = DiceFor(ATTACK, int64_t(m_at) * 1000 + id % 1000);
    const double strength = StrengthOf(id) * double(dice.Range(0.75f, 1.25f));
    const int target = ChooseTarget(id, StrengthOf(id));
    if (!target) return;
    const double end = m_at + dice.Range(100, 240);
    Player(id).Set("num_attacks", Player(id)["num_attacks"].ToInt32() + 1);
    Engage(id, target, end);
    m_state["running"].Add(Value::NewObject({{"at", end}, {"who", id}, {"target", target}, {"strength", strength}}));
}

void ClanWar::EndAttack(const Value& attack)
{
    const int target = attack["target"].ToInt32();
    Strike(attack["who"].ToInt32(), target, Guards::Fight(attack["strength"].ToDouble(), Team(target), Player(target)["damage"]));
}

// What an attack brings

void ClanWar::Strike(int attacker, int opponent, const std::vector<int>& hits)
{
    const Value &target = Player(opponent), &team = Team(opponent), &damage = target["damage"];
    int points = 0;
    for (size_t place = 0; place < std::min(team.Size(), hits.size()); ++place) {
        const int before = damage[place].ToInt32(), most = team[place]["max_health"].ToInt32();
        damage[place] = std::clamp(before + std::max(hits[place], 0), before, std::max(most, before));
        points += Guards::PointsLeft(team[place], before) - Guards::PointsLeft(team[place], damage[place].ToInt32());
    }
    if (target["attacker"] == Value(attacker)) {
        target.Set("attacker", 0);
        target.Set("state_ts", 0);
    }
    Player(attacker).Set("score", Player(attacker)["score"].ToInt32() + points);
    Player(attacker).Set("active_ts", int(m_at));
    m_state["history"].Add(
        Value::NewObject({{"clan", ClanOf(attacker)}, {"pid", attacker}, {"o", opponent}, {"p", points}, {"t", std::floor(m_at)}}));
    ++m_city.m_warChanges.attacks;
    Changed(attacker);
    Changed(opponent);
    if (!target["is_dead"].ToBool() && Guards::AreDown(team, damage)) Fall(attacker, opponent);
}

// Whoever is beaten rebuilds, each time for longer. When nobody of a clan stands any more, all of them are back at once.
void ClanWar::Fall(int attacker, int opponent)
{
    const WarParams& params = *WarParams::Instance();
    const Value& target = Player(opponent);
    const int falls = target["falls"].ToInt32(), clan = ClanOf(attacker), other = ClanOf(opponent);
    const double hours = double(params.m_baseRespawnHours + params.m_respawnHoursPerDefeat * float(falls));
    target.Set("falls", falls + 1);
    target.Set("is_dead", true);
    target.Set("attacker", 0);
    target.Set("state_ts", int(m_at + hours * HOUR));
    const std::string key = std::to_string(clan);
    m_state["beaten"].Set(key, m_state["beaten"][key].ToInt32() + 1);
    if (clan == m_city.OwnClan()) FillChest(m_city.IsPlayer(attacker));
    if (std::ranges::all_of(PlayersOf(other), [this](int id) { return Player(id)["is_dead"].ToBool(); })) RiseAll(other);
}

void ClanWar::Stand(const Value& player)
{
    player.Set("is_dead", false);
    player.Set("state_ts", 0);
    for (Value& damage : player["damage"].Items()) damage = 0;
}

void ClanWar::Rise()
{
    for (const auto [id, player] : m_state["players"].Entries())
        if (player["is_dead"].ToBool() && player["state_ts"].ToDouble() <= m_at) {
            Stand(player);
            Changed(std::stoi(std::string(id)));
        }
}

void ClanWar::RiseAll(int clan)
{
    for (const int id : PlayersOf(clan)) Stand(Player(id));
    const std::string key = std::to_string(clan);
    m_state["flipped"].Set(key, m_state["flipped"][key].ToInt32() + 1);
    m_city.m_warChanges.isWhole = true;
}

void ClanWar::FillChest(bool isByPlayer)
{
    const Value& chest = m_city.m_state["war_chest"];
    const int points = chest["points"].ToInt32() + 1, own = chest["own"].ToInt32() + int(isByPlayer);
    const bool isFull = points >= WarParams::Instance()->m_targetChestPoints;
    if (isFull) m_state["letters"].Add(Value::NewObject({{"kind", "chest"}, {"at", std::floor(m_at)}, {"own", own}, {"of", points}}));
    chest.Set("points", isFull ? 0 : points);
    chest.Set("own", isFull ? 0 : own);
    if (isFull) m_city.m_warChanges.isWhole = true;
}

// The player

bool ClanWar::HasTimeToAttack() const { return Phase() == "ACTIVE"; }

bool ClanWar::Reserve(int opponent)
{
    const int player = m_city.m_player.id;
    Rise();
    if (!HasTimeToAttack() || !CanAttack(player, opponent)) return false;
    Engage(player, opponent, m_at + double(WarParams::Instance()->m_attackTime));
    return true;
}

void ClanWar::Release(int opponent)
{
    const Value& target = Player(opponent);
    if (!target.IsObject() || !(target["attacker"] == Value(m_city.m_player.id))) return;
    target.Set("attacker", 0);
    target.Set("state_ts", 0);
    Changed(opponent);
}

bool ClanWar::StartAttack(int opponent, const std::vector<std::string>& heroes)
{
    constexpr double ON_THE_WAY = 2 * MINUTE, CLOCKS_DIFFER = 2;
    const int player = m_city.m_player.id;
    double refill = 0;
    const int most = WarClock::GetMaxFuel(Start(), m_at + CLOCKS_DIFFER, refill);
    const auto hasFought = [this](const std::string& hero) { return m_state["used"].Contains(hero); };
    if (std::ranges::any_of(heroes, hasFought) || Player(player)["num_attacks"].ToInt32() >= most || !Reserve(opponent)) return false;
    Engage(player, opponent, m_at + double(WarParams::Instance()->m_attackTime) + ON_THE_WAY);
    Player(player).Set("num_attacks", Player(player)["num_attacks"].ToInt32() + 1);
    for (const std::string& hero : heroes)
        if (!hero.empty()) m_state["used"].Set(hero, 1);
    m_state.Set("attack", opponent);
    Changed(player);
    return true;
}

void ClanWar::FinishAttack(int opponent, const std::vector<int>& damage)
{
    const bool isOn = Phase() == "ACTIVE" || Phase() == "PROCESSING";
    if (!isOn || !(m_state["attack"] == Value(opponent)) || !IsIn(opponent)) return;
    m_state.Remove("attack");
    Rise();
    Strike(m_city.m_player.id, opponent, damage);
}

// What is old news nobody speaks of.

bool ClanWar::IsRecent() const { return m_at > m_city.m_now - 10 * MINUTE; }

void ClanWar::Remark(const char* occasion) const
{
    if (IsRecent()) m_city.Remark(City::CLAN, occasion, {}, 0, m_city.NextDice().Range(20, 600));
}
