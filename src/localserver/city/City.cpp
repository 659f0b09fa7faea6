// The clans, and who is in them.
#include "localserver/city/City.h"
#include "localserver/city/Teams.h"
#include <algorithm>
#include <cmath>
#include <fmt/format.h>

using engine::Value;

static constexpr double DAY = 86'400;
static constexpr int FOUNDED_BY_PLAYER = 22; // members that his clan comes to have

static Value NewMember(int id, eClanRole role, double since)
{
    return Value::NewObject({{"player_id", id}, {"role", int(role)}, {"join_ts", std::floor(since)}});
}

// The hardest clan to get into chooses first, and takes those who are just good enough for it. Captains own them all.
static Value FirstClans(int seed, const Value& book, const People& people, double now)
{
    std::vector<People::Person> free, captains;
    for (int i = 0; i < people.Count(); ++i)
        (people.Is(People::FIRST_ID + i, "captain") ? captains : free).push_back(people.Find(People::FIRST_ID + i, now));
    std::ranges::sort(captains, std::greater(), &People::Person::trophies);
    std::vector<Value> byNeed;
    for (const Value& clan : book["clans"].Items()) byNeed.push_back(clan.Copy());
    std::ranges::stable_sort(byNeed, std::greater(), [](const Value& clan) { return clan["req_trophies"].ToInt32(); });

    const Value clans = Value::NewObject();
    for (size_t place = 0; place < byNeed.size(); ++place) {
        const Value& clan = byNeed[place];
        engine::Random dice = DiceOf(seed, {0, int64_t(place)});
        const int need = clan["req_trophies"].ToInt32(), size = need == 0 ? dice.Range(12, 27) : dice.Range(5, 12);
        const Value members = Value::NewList({NewMember(captains.at(place).id, eClanRole::Owner, now - dice.Range(400, 700) * DAY)});
        while (int(members.Size()) < size) {
            std::vector<double> upTo;
            double all = 0;
            for (const auto& person : free) upTo.push_back(all += person.trophies < need ? 0 : 1 / (1 + (person.trophies - need) / 500.));
            if (all <= 0) break;
            const size_t chosen = size_t(std::ranges::lower_bound(upTo, double(dice.Value01()) * all) - upTo.begin());
            const int rank = int(members.Size());
            const eClanRole role = rank <= size / 10 ? eClanRole::Leader : rank <= size / 4 ? eClanRole::Elder : eClanRole::Member;
            members.Add(NewMember(free.at(chosen).id, role, now - dice.Range(5, 400) * DAY));
            free.erase(free.begin() + int64_t(chosen));
        }
        clan.Set("size", size);
        clan.Set("members", members);
        clans.Set(std::to_string(place + 1), clan);
    }
    return clans;
}

Value City::NewState(int seed, const Book& book, double now)
{
    const People people(book.people, seed, now, now);
    const Value clans = FirstClans(seed, book.people, people, now);
    return Value::NewObject({{"seed", seed},
                             {"since", now},
                             {"until", now - DAY}, // they were there before the player came
                             {"next", 1},
                             {"next_clan", clans.Size() + 1},
                             {"player", Value::NewObject({{"clan", 0}, {"deeds", 0}})},
                             {"clans", clans},
                             {CLAN, Value::NewList()},
                             {NOTICES, Value::NewList()},
                             {EVERYBODY, Value::NewList()},
                             {"said", Value::NewObject()},
                             {"helps", Value::NewList()},
                             {"invites", Value::NewList()},
                             {"plans", Value::NewList()}});
}

// Whoever has the highest role, and of those who came first
static void ChooseOwner(const Value& members)
{
    const auto rank = [](const Value& member) { return std::pair(member["role"].ToInt32(), -member["join_ts"].ToDouble()); };
    if (members.Size()) std::ranges::max_element(members.Items(), {}, rank)->Set("role", int(eClanRole::Owner));
}

// A newer book may have fewer people.
static void DropUnknown(const People& people, const Value& members)
{
    const size_t before = members.Size();
    for (size_t place = before; place-- > 0;)
        if (const int id = members[place]["player_id"].ToInt32(); id >= People::FIRST_ID && !people.IsOne(id)) members.RemoveAt(place);
    if (members.Size() < before) ChooseOwner(members);
}

City::City(Book book, Value state)
    : m_book(std::move(book)), m_state(std::move(state)), m_now(m_state["until"].ToDouble()), m_livesUntil(m_now),
      m_seed(m_state["seed"].ToInt32()), m_people(m_book.people, m_seed, m_state["since"].ToDouble(), m_now)
{
    for (const auto [id, clan] : m_state["clans"].Entries()) {
        DropUnknown(m_people, clan["members"]);
        for (const Value& member : clan["members"].Items()) m_clanOf[member["player_id"].ToInt32()] = std::stoi(std::string(id));
    }
}

People::Person City::Find(int id) const
{
    if (IsPlayer(id)) return m_player;
    if (!m_people.IsOne(id)) return {};
    People::Person person = m_people.Find(id, m_now);
    if (const Value* won = m_state["trophies"].Find(std::to_string(id))) person.trophies = std::max(person.trophies + won->ToInt32(), 0);
    return person;
}

double City::LastSeen(int id) const
{
    double seen = m_people.LastSeen(id, m_now);
    for (const std::string_view room : ROOMS) // who speaks is there
        for (const Value& line : m_state[room].Items())
            if (line["player_id"] == Value(id)) seen = std::max(seen, line["ts"].ToDouble());
    return seen;
}

void City::AddTrophies(int id, int trophies) const
{
    if (!m_state.Contains("trophies")) m_state.Set("trophies", Value::NewObject());
    const std::string key = std::to_string(id);
    m_state["trophies"].Set(key, m_state["trophies"][key].ToInt32() + trophies);
}

Value City::HomeTeam(int id) const
{
    const Value& found = m_state["homes"][std::to_string(id)];
    return found["until"].ToDouble() > m_now ? found["team"].Copy() : TeamOfPower(m_people.Power(id, m_now), DiceOf(id, {}));
}

// Whom the player has met at somebody's door stays there for some days, wherever he looks.
void City::FindAtHome(int id, const Value& team) const
{
    constexpr double STAYS = 7 * DAY;
    const Value homes = Value::NewObject();
    for (const auto [other, found] : m_state["homes"].Entries())
        if (found["until"].ToDouble() > m_now) homes.Set(other, found);
    homes.Set(std::to_string(id), Value::NewObject({{"until", m_now + STAYS}, {"team", team.Copy()}}));
    m_state.Set("homes", homes);
}

int City::ClanOf(int id) const
{
    const auto found = m_clanOf.find(id);
    return found != m_clanOf.end() ? found->second : 0;
}

const Value* City::FindMember(int clan, int id) const
{
    for (const Value& member : Clan(clan)["members"].Items())
        if (member["player_id"] == Value(id)) return &member;
    return nullptr;
}

eClanRole City::RoleIn(int clan, int id) const
{
    const Value* member = FindMember(clan, id);
    return member ? eClanRole((*member)["role"].ToInt32()) : eClanRole::Member;
}

std::vector<int> City::OthersIn(int clan) const
{
    std::vector<int> others;
    for (const Value& member : Clan(clan)["members"].Items())
        if (const int id = member["player_id"].ToInt32(); !IsPlayer(id)) others.push_back(id);
    return others;
}

int City::Score(int clan) const
{
    int score = 0;
    for (const Value& member : Clan(clan)["members"].Items()) score += Find(member["player_id"].ToInt32()).trophies;
    return score;
}

// The stars of the titan that comes for them. It fits their teams; where the player drives, he counts as much as all others together.
float City::TitanDifficulty(int clan) const
{
    constexpr float POWER_FOR_FIRST = 800, FOR_A_STAR = 1.42f, MOST_STARS = 7;
    const std::vector<int> others = OthersIn(clan);
    const float own = float(People::PowerAt(m_player.level));
    float power = 0;
    for (const int other : others) power += float(m_people.Power(other, m_now)) / float(others.size());
    if (FindMember(clan, m_player.id)) power = others.empty() ? own : (power + own) / 2;
    return std::clamp(1 + std::log(std::max(power, 1.f) / POWER_FOR_FIRST) / std::log(FOR_A_STAR), 1.f, MOST_STARS);
}

// How clans are told to the game

static const char* const FACTS[] = {"name", "motto", "symbol", "join_criteria", "req_trophies", "lang_code"};

static int OwnerOf(const Value& clan)
{
    for (const Value& member : clan["members"].Items())
        if (member["role"] == Value(int(eClanRole::Owner))) return member["player_id"].ToInt32();
    return 0;
}

Value City::DescribeMember(int clan, int id) const
{
    const Value* member = FindMember(clan, id);
    if (!member) return Value::NewObject({{"clan_id", -1}, {"player_id", id}});
    const Value told = member->Copy();
    const auto person = Find(id);
    told.Set("clan_id", clan);
    told.Set("n", person.name);
    told.Set("a", person.avatar);
    told.Set("l", person.level);
    told.Set("t", person.trophies);
    return told;
}

Value City::Describe(int id) const
{
    const Value &clan = Clan(id), members = Value::NewList();
    if (!clan.IsObject()) return Value::NewObject({{"clan_id", 0}}); // it is gone
    for (const Value& member : clan["members"].Items()) members.Add(DescribeMember(id, member["player_id"].ToInt32()));
    const int owner = OwnerOf(clan);
    const Value told = Value::NewObject({{"clan_id", id},
                                         {"owner_id", owner},
                                         {"owner_name", Find(owner).name},
                                         {"score", Score(id)},
                                         {"titan_difficulty", TitanDifficulty(id)},
                                         {"members", members}});
    for (const char* fact : FACTS) told.Set(fact, clan[fact]);
    return told;
}

Value City::DescribeBriefly(int id) const
{
    const Value& clan = Clan(id);
    const Value told = Value::NewObject({{"clan_id", id},
                                         {"owner_name", Find(OwnerOf(clan)).name},
                                         {"num_members", clan["members"].Size()},
                                         {"score", Score(id)},
                                         {"titan", int(TitanDifficulty(id))}});
    for (const char* fact : FACTS) told.Set(fact, clan[fact]);
    return told;
}

std::vector<int> City::FindClans(const std::function<bool(int)>& isWanted) const
{
    std::vector<int> found;
    for (const auto [id, clan] : m_state["clans"].Entries())
        if (const int number = std::stoi(std::string(id)); isWanted(number)) found.push_back(number);
    return found;
}

// Who comes and goes

bool City::IsNameFree(std::string_view name, int but) const
{
    const auto isSame = [&](const Value& other) {
        const std::string taken = other["name"].ToText();
        return std::ranges::equal(
            taken, name, {}, [](unsigned char c) { return std::toupper(c); }, [](unsigned char c) { return std::toupper(c); });
    };
    return FindClans([&](int id) { return id != but && isSame(Clan(id)); }).empty();
}

int City::Found(const Value& rules)
{
    const int id = m_state["next_clan"].ToInt32();
    m_state.Set("next_clan", id + 1);
    const Value clan = Value::NewObject({{"size", FOUNDED_BY_PLAYER}, {"founded", std::floor(m_now)}, {"members", Value::NewList()}});
    for (const char* fact : FACTS) clan.Set(fact, rules[fact]);
    m_state["clans"].Set(std::to_string(id), clan);
    Join(id, m_player.id, eClanRole::Owner);
    return id;
}

void City::Join(int clan, int id, eClanRole role)
{
    if (ClanOf(id)) Leave(id);
    if (IsPlayer(id)) {
        m_state["player"].Set("clan", clan);
        m_state["player"].Set("deeds", 0);
        Recall(ReturnToClan(clan));
    }
    Clan(clan)["members"].Add(NewMember(id, role, m_now));
    m_clanOf[id] = clan;
    if (IsPlayer(id)) ClanWar(*this); // which may be on
    if (clan != OwnClan()) return;
    ClanChanged();
    engine::Random dice = NextDice();
    const int greetings = IsPlayer(id) ? 2 + dice.Range(0, 2) : 1;
    for (int i = 0; i < greetings; ++i)
        Remark(CLAN, IsPlayer(id) ? "player_joins" : "joins", Find(id).name, 0, 8 + dice.Range(10, 50) * (i + (IsPlayer(id) ? 0 : 2)));
}

void City::Leave(int id)
{
    const int clan = ClanOf(id);
    if (!clan) return;
    const Value& members = Clan(clan)["members"];
    const bool isOwner = RoleIn(clan, id) == eClanRole::Owner;
    for (size_t place = members.Size(); place-- > 0;)
        if (members[place]["player_id"] == Value(id)) members.RemoveAt(place);
    m_clanOf.erase(id);
    if (members.Size() == 0)
        m_state["clans"].Remove(std::to_string(clan));
    else if (isOwner)
        ChooseOwner(members);
    if (IsPlayer(id))
        LeaveClanBehind(clan);
    else if (clan == OwnClan()) {
        ClanChanged();
        Remark(CLAN, "leaves", Find(id).name, 0, NextDice().Range(60, 900));
    }
}

// What only the player's clan has. It lies in the clan while he is away, so that he finds the same when he soon comes back.
static constexpr std::string_view LISTS[] = {City::CLAN, City::NOTICES, "helps", "invites"};
static constexpr const char* OF_CLAN[] = {"titan", "flags", "war", "war_chest", "war_teams"};

void City::LeaveClanBehind(int clan)
{
    const Value left = Value::NewObject({{"since", m_now}}), others = Value::NewList(), own = Value::NewList();
    for (const Value& plan : m_state["plans"].Items()) (plan["room"] == Value(EVERYBODY) ? others : own).Add(plan);
    left.Set("plans", own);
    for (const std::string_view list : LISTS) left.Set(list, m_state[list]), m_state.Set(list, Value::NewList());
    for (const char* part : OF_CLAN)
        if (m_state.Contains(part)) left.Set(part, m_state[part]), m_state.Remove(part);
    m_state.Set("plans", others);
    m_state["player"].Set("clan", 0);
    m_state["player"].Set("left", m_now);
    m_warChanges = {};
    if (Clan(clan).IsObject()) Clan(clan).Set("left", left);
}

double City::ReturnToClan(int clan)
{
    const Value left = Clan(clan)["left"];
    if (!left.IsObject()) return m_now - DAY;
    Clan(clan).Remove("left");
    for (const Value& plan : left["plans"].Items()) m_state["plans"].Add(plan);
    for (const std::string_view list : LISTS) m_state.Set(list, left[list]);
    for (const char* part : OF_CLAN)
        if (left.Contains(part)) m_state.Set(part, left[part]);
    return left["since"].ToDouble();
}

void City::SetRole(int clan, int id, eClanRole role)
{
    const Value* member = FindMember(clan, id);
    if (!member) return;
    const bool isPromoted = int(role) > (*member)["role"].ToInt32();
    if (role == eClanRole::Owner) // there is one; he hands it over
        for (const Value& other : Clan(clan)["members"].Items())
            if (other["role"] == Value(int(eClanRole::Owner))) other.Set("role", int(eClanRole::Leader));
    member->Set("role", int(role));
    if (clan != OwnClan()) return;
    ClanChanged();
    if (isPromoted) Remark(CLAN, "promoted", Find(id).name, 0, NextDice().Range(20, 240));
}

// Those who ask to be let in

void City::Knock(int clan)
{
    constexpr int SOONEST = 90, LATEST = 600;
    Plan(m_now + NextDice().Range(SOONEST, LATEST), "let_in",
         Value::NewObject({{"room", EVERYBODY}, {"clan", clan}, {"since", m_now}, {"until", m_now + 7 * DAY}}));
}

void City::AnswerKnock(int id, int answeredBy, bool isLetIn)
{
    for (const Value& invite : m_state["invites"].Items()) {
        const Value& asked = invite["data"];
        if (!(asked["player_id"] == Value(id)) || asked["response"].ToInt32() > 0) continue;
        const bool isFull = Clan(OwnClan())["members"].Size() >= MOST_MEMBERS, isElsewhere = ClanOf(id) != 0;
        asked.Set("accepted", isLetIn && !isFull && !isElsewhere);
        asked.Set("response", answeredBy);
        asked.Set("ts", WholeNow());
        m_news.push_back({"setClanInvite", invite.Copy()});
        if (asked["accepted"].ToBool()) Join(OwnClan(), id);
        return;
    }
}
