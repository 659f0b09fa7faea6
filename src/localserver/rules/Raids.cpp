// Raids: whom one can visit, what it brings, and who comes while one is away.
#include "engine/core/Vectors.h"
#include "gamedata/clan/RaidParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "localserver/AwayBattles.h"
#include "localserver/city/Teams.h"
#include "localserver/rules/Clans.h"

using engine::Value;

static constexpr double MINUTE = 60, HOUR = 60 * MINUTE;
enum { OPPONENT_DICE = 10, GUEST_DICE }; // what each of them decides

int TrophiesOf(const Account& account) { return account.State()["raid"]["score"].ToInt32(); }

static void ChangeTrophies(Account& player, int points) { player.State()["raid"].Set("score", std::max(TrophiesOf(player) + points, 0)); }

// Each hero stands beside his car.
Value TeamOf(const Account& account, std::string_view team)
{
    const Value heroes = Value::NewList(), cars = Value::NewList();
    const Value& teams = account.State()["roster"]["teams"];
    const auto drivers = teams[team].Items(), driven = teams["cars"][team].Items();
    for (size_t place = 0; place < drivers.size(); ++place) {
        const Value& hero = account.Heroes()[drivers[place].AsText()];
        if (!hero.IsObject()) continue;
        const Value& car = account.Cars()[place < driven.size() ? driven[place].AsText() : ""];
        heroes.Add(hero);
        cars.Add(car.IsObject() ? car : Value::NewObject());
    }
    return Value::NewObject({{"team", heroes}, {"cars", cars}});
}

static int StrengthOf(const Account& account) // of the best team
{
    int strongest = 0;
    for (const auto [team, heroes] : account.State()["roster"]["teams"].Entries())
        if (heroes.IsList()) strongest = std::max(strongest, PowerOf(TeamOf(account, team)));
    return strongest;
}

// Where the player stands

static std::vector<People::Person> RankAll(const City& city, int player)
{
    std::vector<People::Person> all{city.Find(player)};
    for (const int id : city.Everybody()) all.push_back(city.Find(id));
    std::ranges::stable_sort(all, std::greater(), &People::Person::trophies);
    return all;
}

static int RankOf(const City& city, int trophies)
{
    return int(std::ranges::count_if(city.Everybody(), [&](int id) { return city.Find(id).trophies > trophies; }));
}

static void PushTrophies(Call& call, const City& city)
{
    const int trophies = TrophiesOf(call.Player());
    call.Push("setPlayerRaidData", Value::NewObject({{"score", trophies}, {"rank", RankOf(city, trophies)}}));
}

static void PushHistory(Call& call) { call.Push("addPlayerRaidHistory", Value::NewObject({{"history", call.State()["raids"]}})); }

static void GetLeaderboard(Call& call)
{
    constexpr int BEST = 20, AROUND_PLAYER = 8;
    City city = CityAround(call);
    const int player = call.Player().Id();
    const auto all = RankAll(city, player);
    const int own = int(std::ranges::find(all, player, &People::Person::id) - all.begin());
    const Value rows = Value::NewList();
    for (int rank = 0; rank < int(all.size()); ++rank) {
        if (rank >= BEST && std::abs(rank - own) > AROUND_PLAYER) continue;
        const People::Person& person = all[size_t(rank)];
        rows.Add(Value::NewObject({{"player_id", person.id},
                                   {"name", person.name},
                                   {"avatar", person.avatar},
                                   {"level", person.level},
                                   {"score", person.trophies},
                                   {"rank", rank},
                                   {"clan_name", city.Clan(city.ClanOf(person.id))["name"].ToText()},
                                   {"is_player", person.id == player}}));
    }
    rows.Add(Value::NewObject({{"player_id", 0}, {"score", -1}, {"rank", all.size()}})); // all who come after
    TellNews(call, city);
    call.Push("setRaidLeaderboard", Value::NewObject({{"scores", rows}}));
}

// Whom one visits

// Who beats somebody above himself wins more, and loses less to him. What a raid takes is never much.
static int WinPoints(int own, int other) { return std::clamp(28 + (other - own) / 20, 10, 45); }
static int LosePoints(int own, int other) { return std::clamp(12 - (other - own) / 40, 4, 20); }

// Among those who are about as strong as wanted, or come closest to it.
static int ChoosePerson(const City& city, int power, engine::Random dice, const std::function<double(int)>& weight)
{
    constexpr size_t KNOCKED_AT = 30;
    std::vector<int> people = city.Everybody();
    std::erase_if(people, [&](int id) { return city.OwnClan() && city.ClanOf(id) == city.OwnClan(); });
    std::ranges::stable_sort(people, {}, [&](int id) { return std::abs(city.Others().Power(id, city.Now()) - power); });
    people.resize(std::min(people.size(), KNOCKED_AT));
    double all = 0;
    std::vector<double> upTo;
    for (const int id : people) upTo.push_back(all += weight(id));
    const auto chosen = std::ranges::lower_bound(upTo, double(dice.Value01()) * all);
    return people.at(std::min(size_t(chosen - upTo.begin()), people.size() - 1));
}

// Defenders have more than their strength, and ever more as they grow. With this part of the player's he wins three raids in five.
static float FairShare(int strength)
{
    constexpr float BEGINNERS = 0.95f, LESS_FOR_EACH = 0.000025f;
    constexpr int GROWN = 1000;
    return std::clamp(BEGINNERS - LESS_FOR_EACH * float(strength - GROWN), 0.85f, BEGINNERS);
}

// His own team, as far as it is a match for the player's.
static constexpr int NEARLY = 12; // teams can't be made to fit better

static Value TeamOfPerson(const City& city, int id, int strength, float weakest, float strongest)
{
    constexpr size_t FEWEST = 3;
    const int most = int(float(strength) * strongest);
    const int power = std::clamp(city.Others().Power(id, city.Now()), int(float(strength) * weakest), most);
    const Value team = TeamOfPower(power, DiceOf(id, {}));
    for (size_t size = team["team"].Size(); size > FEWEST && PowerOf(team) > most + NEARLY; --size) // nobody is weaker than a beginner
        for (const char* part : {"team", "cars"}) team[part].RemoveAt(size - 1);
    return team;
}

static void MeetOpponent(Call& call, const City& city, int id, const Value& avenged = {})
{
    constexpr float SPREAD = 0.01f, FIRST = 0.8f; // whoever has never won learns it first
    const int strength = StrengthOf(call.Player());
    const float share = FairShare(strength) * (call.Player().Counted("raids_won") ? 1 : FIRST);
    const auto person = city.Find(id);
    const int own = TrophiesOf(call.Player());
    const int clan = city.ClanOf(id);
    const Value opponent = TeamOfPerson(city, id, strength, share - SPREAD, share + SPREAD);
    city.FindAtHome(id, opponent);
    opponent.Set("name", person.name);
    opponent.Set("player_id", id);
    opponent.Set("avatar", person.avatar);
    opponent.Set("score", person.trophies);
    opponent.Set("rank", RankOf(city, person.trophies));
    opponent.Set("level", person.level);
    opponent.Set("clan_id", clan);
    opponent.Set("clan_name", clan ? city.Clan(clan)["name"] : Value(""));
    opponent.Set("clan_symbol", clan ? city.Clan(clan)["symbol"] : Value(0));
    opponent.Set("win_points", std::max(WinPoints(own, person.trophies), avenged["points"].ToInt32())); // revenge brings it back at least
    opponent.Set("lose_points", -std::min(LosePoints(own, person.trophies), own));
    call.State().Set("opponent", Value::NewObject({{"opponent", opponent}, {"since", call.m_now}, {"avenged", avenged["ts"]}}));
}

static void PushOpponent(Call& call)
{
    if (const Value& opponent = call.State()["opponent"]["opponent"]; opponent.IsObject())
        call.Push("setPlayerRaidOpponent", Value::NewObject({{"opponent", opponent}}));
    else
        call.Push("clearPlayerRaidOpponent", Value::NewObject());
}

static void GetOpponent(Call& call)
{
    constexpr double STAYS = MINUTE; // so nobody gets another one for nothing
    City city = CityAround(call);
    const bool isReroll = call.m_body["is_reroll"].ToBool();
    const Value& last = call.State()["opponent"];
    if (isReroll) {
        call.Player().Take("cash", RaidParams::Instance()->GetRerollCost(TrophiesOf(call.Player())));
        call.PushResources();
    }
    if (isReroll || !last.IsObject() || last["since"].ToDouble() + STAYS - Call::CLOCKS_DIFFER < call.m_now) {
        const int met = last["opponent"]["player_id"].ToInt32();
        const int strength = StrengthOf(call.Player());
        const engine::Random dice = DiceOf(int(call.Dice().Next() >> 1), {OPPONENT_DICE});
        const auto isAnother = [met](int id) { return id == met ? 0. : 1.; };
        MeetOpponent(call, city, ChoosePerson(city, int(FairShare(strength) * float(strength)), dice, isAnother));
    }
    TellNews(call, city);
    PushOpponent(call);
}

static Value* FindRaid(Call& call, const Value& attacker, const Value& time)
{
    for (Value& raid : call.State()["raids"].Items())
        if (raid["attacker_id"] == attacker && raid["ts"] == time) return &raid;
    return nullptr;
}

static void GetRevengeOpponent(Call& call)
{
    City city = CityAround(call);
    const Value* raid = FindRaid(call, call.m_body["attacker_id"], call.m_body["attack_ts"]);
    const bool isOpen = raid && !(*raid)["is_revenged"].ToBool() && city.Others().IsOne((*raid)["attacker_id"].ToInt32());
    if (isOpen)
        MeetOpponent(call, city, (*raid)["attacker_id"].ToInt32(), *raid);
    else
        call.State().Remove("opponent");
    TellNews(call, city);
    PushOpponent(call);
}

static void StartRaid(Call& call)
{
    SpendFuel(call, eFuelType::raid_fuel, 1);
    SetOut(call);
}

// How it ends

static void Remember(Call& call, const City& city, int other, bool isAttacker, int points, double time, bool isRevenge)
{
    constexpr size_t MOST_RAIDS = 30;
    constexpr int NEXT_NOTE = 7; // so that all are left before one comes back
    const auto person = city.Find(other);
    const int player = call.Player().Id();
    const Value &notes = call.m_host.GetTable("people")["raids"][points > 0 ? "won" : "lost"], &raid = call.State()["raid"];
    raid.Set("notes", raid["notes"].ToInt32() + 1);
    const Value& raids = call.State()["raids"];
    raids.Add(Value::NewObject({{"name", person.name},
                                {"attacker_id", isAttacker ? player : other},
                                {"defender_id", isAttacker ? other : player},
                                {"avatar", person.avatar},
                                {"level", person.level},
                                {"points", points},
                                {"ts", int64_t(time * 1000)},
                                {"is_revenged", false},
                                {"is_revenge", isRevenge},
                                {"note", notes[size_t(raid["notes"].ToInt32() * NEXT_NOTE) % notes.Size()]}}));
    if (raids.Size() > MOST_RAIDS) raids.RemoveAt(0);
}

// Every rival who was beaten pays, also when the others won.
static Value BountyFor(const Account& player, int beaten)
{
    const RaidParams& params = *RaidParams::Instance();
    const Value rewards = Value::NewObject();
    if (params.m_bountyTiers.empty()) return rewards;
    const auto& tier = params.m_bountyTiers[size_t(params.GetBountyTier(TrophiesOf(player)))];
    for (const auto& [resource, each] : {std::pair("metal", tier.m_metal), {"cash", tier.m_cash}, {"recruits", tier.m_recruits}})
        if (const int amount = each * beaten) rewards.Set(resource, amount);
    return rewards;
}

// When the time runs out, the battle only tells their colours.
static int CountBeaten(const Call& call)
{
    int beaten = 0;
    for (const Value& ofColour : call.m_body["colors_killed"].Items()) beaten += std::max(ofColour.ToInt32(), 0);
    return std::max(call.Number("enemies_killed"), beaten);
}

static void FinishRaid(Call& call)
{
    ComeHome(call);
    const Value met = call.State()["opponent"].Copy(), opponent = met["opponent"];
    call.State().Remove("opponent");
    if (!opponent.IsObject()) return call.Push("clearPlayerRaidOpponent", Value::NewObject()); // it is over already
    City city = CityAround(call);
    Account& player = call.Player();
    const std::string result = call.Text("result");
    const bool isWon = call.m_body["won"].ToBool();
    const int before = TrophiesOf(player), rival = opponent["player_id"].ToInt32();
    const int beaten = std::clamp(CountBeaten(call), 0, int(opponent["team"].Size()));
    const int points = opponent[isWon ? "win_points" : "lose_points"].ToInt32();
    const Value rewards = BountyFor(player, beaten);

    ChangeTrophies(player, points);
    city.AddTrophies(rival, -points);
    Value* avenged = met["avenged"].IsNull() ? nullptr : FindRaid(call, opponent["player_id"], met["avenged"]);
    if (avenged && isWon) avenged->Set("is_revenged", true);
    Remember(call, city, rival, true, points, call.m_now, avenged);
    player.Count("raids_won", isWon);
    player.Count("heroes_killed", beaten);
    player.Count("enemies_killed", beaten);
    FillChest(call, "hero_chest", beaten);

    city.Meet({player.Id(), player.State()["name"].ToText(), player.GetNumber("avatar"), player.Level(), TrophiesOf(player)});
    PushTrophies(call, city);
    PushHistory(call);
    call.Push("clearPlayerRaidOpponent", Value::NewObject());
    call.Give(rewards);
    call.PushCounters();
    call.PushDataBucket("mission.results", Value::NewObject({{"mission_state", isWon                   ? "Won"
                                                                               : result == "TIMED_OUT" ? "TimeUp"
                                                                                                       : "Lost"},
                                                             {"rewards", call.WithoutLost(rewards)},
                                                             {"no_room", call.m_noRoom},
                                                             {"trophies", before}}));
    TellNews(call, city);
}

// Who comes while the player is away

static void ReceiveGuest(Call& call, const City& city, AwayBattles& battles, double time)
{
    constexpr float LESS_THAN_BOTH = 1.92f, SPREAD = 0.03f; // the defenders hold out two times in three
    constexpr int MOST_TAKEN = 10, PART_TAKEN = 5;          // at most a fifth of all
    engine::Random dice = DiceOf(int(call.Dice().Next() >> 1), {GUEST_DICE});
    const int strength = StrengthOf(call.Player()), own = TrophiesOf(call.Player());
    const float share = LESS_THAN_BOTH - FairShare(strength);
    const int guest =
        ChoosePerson(city, strength, dice, [&](int id) { return city.Others().TemperOf(id).raids * city.Others().Wakes(id, time); });
    const Value attackers = TeamOfPerson(city, guest, strength, share - SPREAD, share + SPREAD);
    const Value defenders = TeamOf(call.Player(), call.State()["roster"]["teams"]["def"].ToText());
    const bool isWon = defenders["team"].Size() == 0 || battles.AreWonByAttackers(attackers, defenders, dice.Next());
    const int theirs = city.Find(guest).trophies;
    const int points = isWon ? std::min({WinPoints(theirs, own), MOST_TAKEN, 1 + own / PART_TAKEN}) : -LosePoints(theirs, own);
    ChangeTrophies(call.Player(), -points);
    city.AddTrophies(guest, points);
    Remember(call, city, guest, false, points, time, false);
}

// After each visit there is peace, longer each time: in a month away nobody has more than ten. Who has no trophies has nothing to fear.
static void ReceiveGuests(Call& call, const City& city)
{
    constexpr double PEACE = 6 * HOUR, LONGER = 1.35;
    constexpr int MOST = 10;
    const Value& raid = call.State()["raid"];
    double peace = PEACE, time = raid.Contains("until") ? raid["until"].ToDouble() : call.m_now; // when he last looked
    std::unique_ptr<AwayBattles> battles;
    for (int guests = 0; guests < MOST && TrophiesOf(call.Player()) > 0; ++guests, peace *= LONGER) {
        time += peace * double(call.Dice().Range(1.f, 2.f));
        if (time >= call.m_now) break;
        if (!battles) battles = AwayBattles::Make();
        ReceiveGuest(call, city, *battles, time);
    }
    raid.Set("until", call.m_now);
}

void CatchUpWithRaids(Call& call)
{
    if (call.Player().Level() < ClientTweakParams::Instance()->m_raidUnlockPlayerLevel) return;
    City city = CityAround(call);
    ReceiveGuests(call, city);
    PushTrophies(call, city);
    PushHistory(call);
    TellNews(call, city);
}

const Rules& RaidRules()
{
    static const Rules RULES = {{"getRaidOpponent", GetOpponent},
                                {"getRevengeRaidOpponent", GetRevengeOpponent},
                                {"startRaid", StartRaid},
                                {"finishRaid", FinishRaid},
                                {"getRaidLeaderboard", GetLeaderboard}};
    return RULES;
}
