// What happens as time passes: in moments of ten minutes, in days, and at the times that somebody has planned something for.
#include "localserver/city/City.h"
#include "localserver/city/FlagPoles.h"
#include "localserver/city/League.h"
#include "localserver/city/TitanHunt.h"
#include <algorithm>
#include <cmath>

using engine::Value;

static constexpr double MOMENT = 600, DAY = 86'400;
static constexpr double LONGEST_TALE = 10 * DAY;                      // before that nobody remembers what was said
enum { MOMENT_DICE = 1, DAY_DICE, NEXT_DICE, TITAN_DICE, FLAG_DICE }; // what each of them decides

int City::NextNumber() const
{
    const int number = m_state["next"].ToInt32();
    m_state.Set("next", number + 1);
    return number;
}

engine::Random City::NextDice() const { return DiceOf(m_seed, {NEXT_DICE, NextNumber()}); }

int City::Choose(const std::vector<int>& among, engine::Random& dice, const std::function<double(int)>& weight) const
{
    std::vector<double> upTo;
    double all = 0;
    for (const int id : among) upTo.push_back(all += weight(id));
    if (all <= 0) return 0;
    const size_t place = size_t(std::ranges::lower_bound(upTo, double(dice.Value01()) * all) - upTo.begin());
    return among[std::min(place, among.size() - 1)];
}

double City::CountAwake(Weight weight) const
{
    double all = 0;
    for (const int id : OthersIn(OwnClan())) all += m_people.TemperOf(id).*weight * m_people.Wakes(id, m_now);
    return all;
}

int City::ChooseAwake(Weight weight, engine::Random& dice) const
{
    return Choose(OthersIn(OwnClan()), dice, [&](int id) { return m_people.TemperOf(id).*weight * m_people.Wakes(id, m_now); });
}

std::vector<int> City::Everybody() const
{
    std::vector<int> all(size_t(m_people.Count()));
    for (size_t place = 0; place < all.size(); ++place) all[place] = People::FIRST_ID + int(place);
    return all;
}

void City::Plan(double at, std::string_view what, const Value& plan) const
{
    plan.Set("at", std::floor(at));
    plan.Set("what", what);
    m_state["plans"].Add(plan);
}

void City::LiveUntil(double now)
{
    m_livesUntil = now;
    while (m_now < now) {
        const auto plans = m_state["plans"].Items();
        const auto next = std::ranges::min_element(plans, {}, [](const Value& plan) { return plan["at"].AsDouble(); });
        const double moment = std::floor(m_now / MOMENT + 1) * MOMENT;
        if (next != plans.end() && (*next)["at"].AsDouble() < std::min(moment, now)) {
            const Value plan = *next;
            m_state["plans"].RemoveAt(size_t(next - plans.begin()));
            m_now = std::max(m_now, plan["at"].AsDouble());
            CarryOut(plan);
        } else {
            const double next = std::min(moment, now);
            if (OwnClan() && League::SeasonAt(m_now) < League::SeasonAt(next)) EndSeason();
            m_now = next;
            if (m_now == moment) PassMoment(int64_t(moment / MOMENT), now - moment < LONGEST_TALE);
        }
    }
    Forget();
    m_state.Set("until", m_now);
}

// The player hears of it when he next looks, and by then the others have moved on.
void City::EndSeason()
{
    const Value league = League(*this, m_now).Describe(OwnClan()), result = Value::NewObject();
    for (const char* fact : {"league", "position", "points"}) result.Set(fact, league[fact]);
    m_state.Set("season_result", result);
}

// Who comes into a clan finds it in the middle of a conversation.
void City::Recall(double since)
{
    const double now = m_now;
    m_isRecalling = true;
    m_now = since;
    LiveUntil(now);
    m_isRecalling = false;
}

void City::CarryOut(const Value& plan)
{
    const std::string what = plan["what"].ToText(), room = plan["room"].ToText();
    const int who = plan["who"].ToInt32();
    if (what == "say" && (room == EVERYBODY || ClanOf(who) == OwnClan()))
        Say(room, who, room == NOTICES ? "leader" : "msg", Value::NewObject({{"message", plan["message"]}}));
    else if (what == "hand" && ClanOf(who) == OwnClan())
        LendHand(plan["help"].AsText(), who);
    else if (what == "leave" && ClanOf(who) == OwnClan() && RoleIn(OwnClan(), who) != eClanRole::Owner)
        Leave(who);
    else if (what == "answer")
        AnswerForLeaders(who);
    else if (what == "let_in")
        LetIn(plan);
    else if (what == "war")
        ClanWar(*this).CarryOut();
    else if (what.starts_with("titan_") && OwnClan())
        TitanHunt(*this).CarryOut(plan);
}

// The player has knocked. While he is in another clan, or this one is full, his wish stands for as long as the game shows it. Who has left a
// clan since then has a day to look around or to found his own.
void City::LetIn(const Value& plan)
{
    const int id = plan["clan"].ToInt32();
    const Value& clan = Clan(id);
    if (!clan.IsObject() || id == OwnClan()) return;
    const double left = m_state["player"]["left"].ToDouble();
    const bool looksAround = plan["since"].ToDouble() < left && m_now < left + DAY;
    if (OwnClan() || looksAround || clan["members"].Size() >= MOST_MEMBERS) {
        if (m_now < plan["until"].ToDouble()) Plan(m_now + MOMENT, "let_in", plan);
        return;
    }
    Join(id, m_player.id);
    m_news.push_back({"refreshClanData", Value::NewObject()});
}

bool City::IsForgotten() const { return League::SeasonAt(m_now) + 1 < League::SeasonAt(m_livesUntil); }

void City::PassMoment(int64_t moment, bool isRemembered)
{
    engine::Random dice = DiceOf(m_seed, {MOMENT_DICE, moment});
    const double talk = dice.Value01(), cityTalk = dice.Value01(), build = dice.Value01(), notice = dice.Value01(),
                 arrival = dice.Value01(), rise = dice.Value01();
    if (!m_isRecalling && moment % int64_t(DAY / MOMENT) == 0) PassDay(moment);

    // In everybody's room it is as calm as in a clan of 25.
    constexpr double CALM = 0.12, EVENING = 0.08, DAYTIME = 0.04, NIGHT = 0.01;
    const int hour = m_people.Hour(m_now);
    if (isRemembered && !m_isRecalling && cityTalk < (hour >= 17 && hour < 23 ? EVENING : hour >= 7 && hour < 17 ? DAYTIME : NIGHT))
        TalkAmongThemselves(EVERYBODY, Everybody(), dice);

    if (!OwnClan()) return;
    TitanHunt(*this).PassMoment(DiceOf(m_seed, {TITAN_DICE, moment}));
    if (!IsForgotten()) FlagPoles(*this).PassMoment(DiceOf(m_seed, {FLAG_DICE, moment}));
    if (!m_isRecalling) {
        Grow(arrival, dice);
        if (rise < 0.03) PromotePlayer();
    }
    if (!isRemembered || std::min({talk / 2, build, notice}) > CALM) return;
    const std::vector<int> others = OthersIn(OwnClan());
    double lively = 0, awake = 0;
    for (const int id : others) {
        lively += m_people.TemperOf(id).talks * m_people.Wakes(id, m_now);
        awake += m_people.Wakes(id, m_now);
    }
    if (talk < 0.02 * std::pow(lively, 0.75)) TalkAmongThemselves(CLAN, others, dice);
    if (build < 0.0022 * awake) StartBuilding(others, dice);
    if (notice < 0.01 && hour >= 9 && hour < 22) PutUpNotice(others, dice);
}

void City::StartBuilding(const std::vector<int>& others, engine::Random& dice)
{
    static constexpr const char* BUILDINGS[] = {"stronghold",     "cash_farm",     "cash_store", "metal_farm", "metal_store",
                                                "recruits_store", "training_camp", "forge",      "scrapyard"};
    const int builder = Choose(others, dice, [&](int id) { return m_people.Wakes(id, m_now); });
    if (builder) AskForHelp(builder, BUILDINGS[dice.Range(0, int(std::size(BUILDINGS)))], 0, m_now + dice.Range(3, 9) * 3600);
}

void City::PutUpNotice(const std::vector<int>& others, engine::Random& dice)
{
    constexpr double STAYS_UP = 2 * DAY;
    const auto isFresh = [&](const Value& line) { return line["type"].AsText() == "leader" && line["ts"].AsDouble() + STAYS_UP > m_now; };
    if (std::ranges::any_of(m_state[NOTICES].Items(), isFresh)) return;
    const int leader = Choose(others, dice, [&](int id) { return RoleIn(OwnClan(), id) >= eClanRole::Leader ? 1. : 0.; });
    if (leader) PlanLine(NOTICES, leader, Words("notices"), 0);
}

// A young clan finds its first members within minutes, a large one somebody now and then.
void City::Grow(double chance, engine::Random& dice)
{
    constexpr double MOST = 0.5;
    if (chance > MOST) return;
    const Value& clan = Clan(OwnClan());
    const double members = double(clan["members"].Size());
    if (members >= clan["size"].ToDouble() || chance > 1.2 / (members * members)) return;
    const int newcomer = ChooseNewcomer(OwnClan(), dice);
    if (!newcomer) return;
    if (clan["join_criteria"].AsText() == "E") return Join(OwnClan(), newcomer);

    const Value& invites = m_state["invites"];
    const auto isOpen = [&](const Value& invite) { return invite["data"]["response"].ToInt32() <= 0; };
    const auto isSame = [&](const Value& invite) { return invite["data"]["player_id"] == Value(newcomer); };
    if (std::ranges::count_if(invites.Items(), isOpen) >= 3 || std::ranges::any_of(invites.Items(), isSame)) return;
    const std::string words = Words("requests");
    const Value invite = Value::NewObject(
        {{"data", Value::NewObject({{"player_id", newcomer}, {"msg", words}, {"accepted", false}, {"response", -1}, {"ts", -1}})},
         {"since", m_now}});
    invites.Add(invite);
    m_news.push_back({"setClanInvite", invite.Copy()});
    Say(NOTICES, newcomer, "join_request", Value::NewObject({{"message", words}}));
    Plan(m_now + dice.Range(3, 20) * 3600, "answer", Value::NewObject({{"room", CLAN}, {"who", newcomer}}));
}

int City::ChooseNewcomer(int clan, engine::Random& dice) const
{
    const int need = Clan(clan)["req_trophies"].ToInt32();
    const auto isFit = [&](int id) { return Find(id).trophies >= need; };
    return Choose(Everybody(), dice, [&](int id) { return ClanOf(id) || !isFit(id) ? 0. : 1.; });
}

// When the player hasn't answered, another leader does. Where he is the only one, they wait for a day and go home.
void City::AnswerForLeaders(int newcomer)
{
    engine::Random dice = NextDice();
    const std::vector<int> others = OthersIn(OwnClan());
    const int leader = Choose(others, dice, [&](int id) { return RoleIn(OwnClan(), id) >= eClanRole::Leader ? 1. : 0.; });
    if (leader) AnswerKnock(newcomer, leader, double(dice.Value01()) < 0.85);
}

void City::DoGood() { m_state["player"].Set("deeds", m_state["player"]["deeds"].ToInt32() + 1); }

// Who lends hands and talks is noticed.
void City::PromotePlayer()
{
    constexpr int ELDERS_DEEDS = 5, LEADERS_DEEDS = 40;
    const eClanRole role = RoleIn(OwnClan(), m_player.id);
    const Value* player = FindMember(OwnClan(), m_player.id);
    if (!player || role >= eClanRole::Leader) return;
    const double days = (m_now - (*player)["join_ts"].ToDouble()) / DAY;
    const int deeds = m_state["player"]["deeds"].ToInt32();
    const bool isElder = role == eClanRole::Elder;
    if (days >= (isElder ? 10 : 1) && deeds >= (isElder ? LEADERS_DEEDS : ELDERS_DEEDS))
        SetRole(OwnClan(), m_player.id, eClanRole(int(role) + 1));
}

// Somebody of the clan had guests, and tells of it during the day.
void City::ComplainOfRaid(engine::Random& dice)
{
    constexpr double CHANCE = 0.4;
    constexpr int MORNING = 8 * 3600, NIGHT = 22 * 3600;
    if (!OwnClan() || double(dice.Value01()) > CHANCE) return;
    const int raider = Choose(Everybody(), dice, [&](int id) { return ClanOf(id) == OwnClan() ? 0. : m_people.TemperOf(id).raids; });
    Remark(CLAN, "raided", Find(raider).name, 0, dice.Range(MORNING, NIGHT));
}

std::vector<int> City::PlainMembers() const
{
    std::vector<int> plain;
    for (const auto [id, clan] : m_state["clans"].Entries())
        for (const Value& member : clan["members"].Items())
            if (const int who = member["player_id"].ToInt32(); member["role"] == Value(int(eClanRole::Member)) && !IsPlayer(who))
                plain.push_back(who);
    std::ranges::sort(plain);
    return plain;
}

// In all clans together somebody leaves each day, and the free ones find a new home.
void City::PassDay(int64_t day)
{
    engine::Random dice = DiceOf(m_seed, {DAY_DICE, day});
    const int leaver = Choose(PlainMembers(), dice, [](int) { return 1.; });
    if (leaver && ClanOf(leaver) == OwnClan())
        Plan(m_now + dice.Range(0, int(DAY)), "leave", Value::NewObject({{"room", CLAN}, {"who", leaver}}));
    else if (leaver)
        Leave(leaver);
    ComplainOfRaid(dice);

    std::vector<int> open =
        FindClans([&](int id) { return id != OwnClan() && int(Clan(id)["members"].Size()) < Clan(id)["size"].ToInt32(); });
    if (open.empty()) return;
    const int clan = open[size_t(dice.Range(0, int(open.size())))];
    if (const int newcomer = ChooseNewcomer(clan, dice); newcomer && newcomer != leaver) Join(clan, newcomer);
}

// What nobody needs any more
void City::Forget()
{
    constexpr double HELP_IS_SHOWN = 300, ANSWERS_ARE_SHOWN = 2 * DAY;
    const auto drop = [&](std::string_view list, const auto& isOver) {
        const Value& all = m_state[list];
        for (size_t place = all.Size(); place-- > 0;)
            if (isOver(all[place])) all.RemoveAt(place);
    };
    drop("helps", [&](const Value& help) { return help["expire_ts"].ToDouble() + HELP_IS_SHOWN < m_now; });
    drop("invites", [&](const Value& invite) { return invite["since"].ToDouble() + ANSWERS_ARE_SHOWN < m_now; });
    drop(NOTICES, [&](const Value& line) { // the game shows no call for help that is over
        return line["type"].AsText() == "build_help" && !FindHelp(line["help_uid"].AsText());
    });
    for (const auto [id, clan] : m_state["clans"].Entries()) // to one that he left long ago the player comes as a stranger
        if (clan["left"]["since"].ToDouble() + LONGEST_TALE < m_now) clan.Remove("left");
}

std::vector<City::News> City::TakeNews()
{
    std::vector<News> news = std::exchange(m_news, {});
    if (OwnClan())
        for (auto& [command, data] : ClanWar(*this).TakeNews()) news.push_back({command, std::move(data)});
    if (std::exchange(m_hasTitanChanged, false) && OwnClan()) news.insert(news.begin(), {"setTitanData", TitanHunt(*this).Describe()});
    if (std::exchange(m_haveFlagsChanged, false) && OwnClan()) news.insert(news.begin(), {"setClanBuffs", FlagPoles(*this).DescribeAll()});
    if (std::exchange(m_hasClanChanged, false) && OwnClan()) {
        news.insert(news.begin(), {"setClanMemberData", DescribeMember(OwnClan(), m_player.id)});
        news.insert(news.begin(), {"setClanData", Describe(OwnClan())});
    }
    return news;
}
