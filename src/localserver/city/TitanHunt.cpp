#include "localserver/city/TitanHunt.h"
#include "gamedata/clan/ClanLeagueParams.h"
#include "gamedata/missions/MissionParams.h"
#include "localserver/city/City.h"
#include "localserver/city/League.h"
#include <algorithm>
#include <cmath>

using engine::Value;

static constexpr double MINUTE = 60, HOUR = 3600, DAY = 24 * HOUR;
static constexpr double STAYS = 22 * HOUR, PAUSE = 2 * HOUR;
static constexpr double LAST_BATTLE = 3 * MINUTE; // who has begun in time may finish
static constexpr int ATTACKS = 15;                // of a team like the clan's others bring it down
static constexpr int CHEST = 100;                 // dents, each a hundredth of a titan

static std::shared_ptr<const TitanDefinition> FindTitan(const Value& state)
{
    return FindRow(MissionParams::Instance()->m_titanDefinitions, &TitanDefinition::m_id, state["titan_id"].ToText());
}

static int Sum(const Value& stage, const char* what)
{
    int sum = 0;
    for (const Value& enemy : stage["enemies"].Items()) sum += enemy[what].ToInt32();
    return sum;
}

static int SumOfAll(const Value& stages, const char* what)
{
    int sum = 0;
    for (const Value& stage : stages.Items()) sum += Sum(stage, what);
    return sum;
}

static float ShareDone(const Value& state)
{
    const int full = SumOfAll(state["stages"], "max_health");
    return full > 0 ? 1 - float(SumOfAll(state["stages"], "health")) / float(full) : 0;
}

TitanHunt::TitanHunt(City& city) : m_city(city)
{
    if (!city.m_state.Contains("titan")) {
        constexpr int EARLIEST = 6, LATEST = 14; // hours; who joins a clan remembers its last day
        const double next = std::floor(city.m_now + city.NextDice().Range(EARLIEST, LATEST) * HOUR);
        city.m_state.Set("titan", Value::NewObject({{"state", "WAIT"},
                                                    {"mode", "NONE"},
                                                    {"next_ts", next},
                                                    {"number", 0},
                                                    {"since", int(city.m_now / DAY)},
                                                    {"points", Value::NewObject()},
                                                    {"chest", Value::NewObject({{"all", 0}, {"own", 0}, {"of", 0}})},
                                                    {"full_chests", Value::NewList()}}));
        city.Plan(next, "titan_comes", Value::NewObject({{"room", City::CLAN}}));
    }
    m_state = city.m_state["titan"];
}

bool TitanHunt::IsOn() const { return m_state["state"].AsText() == "ACTIVE"; }

void TitanHunt::CarryOut(const Value& plan)
{
    const std::string_view what = plan["what"].AsText();
    if (what == "titan_comes" && !IsOn()) Come();
    if (what == "titan_leaves" && IsOn() && plan["number"] == m_state["number"]) Leave();
    if (what == "titan_strike" && IsOn()) StrikeByItself(plan["who"].ToInt32());
}

// Coming and going

void TitanHunt::Come()
{
    const int stars = int(m_city.TitanDifficulty(m_city.OwnClan())), number = m_state["number"].ToInt32() + 1;
    std::vector<std::shared_ptr<const TitanDefinition>> titans;
    for (const auto& titan : MissionParams::Instance()->m_titanDefinitions)
        if (!titan->m_disabled) titans.push_back(titan);
    const auto fit = std::ranges::min_element(titans, {}, [stars](const auto& titan) { return std::abs(titan->m_difficulty - stars); });
    if (fit == titans.end()) return;
    const Value stages = Value::NewList();
    for (const auto& stage : (*fit)->m_stages) {
        const Value enemies = Value::NewList();
        for (const auto& enemy : stage.m_enemies)
            enemies.Add(Value::NewObject({{"health", enemy.m_health}, {"max_health", enemy.m_health}}));
        stages.Add(Value::NewObject({{"enemies", enemies}}));
    }
    const double finish = std::floor(m_city.m_now + STAYS);
    m_state.Set("number", number);
    m_state.Set("state", "ACTIVE");
    m_state.Set("mode", "KILL_ALL");
    m_state.Set("titan_id", (*fit)->m_id);
    m_state.Set("stages", stages);
    m_state.Set("finish_ts", finish);
    m_state.Set("next_ts", finish + PAUSE);
    m_state.Set("history", Value::NewList());
    m_state.Set("scores", Value::NewList());
    if (const Value& chest = m_state["chest"]; chest["of"].ToInt32() <= 0) chest.Set("of", SumOfAll(stages, "max_health"));
    m_city.Plan(finish + LAST_BATTLE, "titan_leaves", Value::NewObject({{"room", City::CLAN}, {"number", number}}));
    m_city.TitanChanged();
    Remark("titan_awake", m_city.NextDice().Range(20, 200));
}

void TitanHunt::Leave()
{
    const bool isTowed = StagesLeft().empty();
    const Value& points = m_state["points"];
    const int season = League::SeasonAt(m_city.m_now);
    const std::string key = std::to_string(season);
    const auto titan = FindTitan(m_state);
    const auto& worth = ClanLeagueParams::Instance()->m_titanPoints;
    const int finish =
        titan && isTowed && size_t(titan->m_difficulty) < worth.size() ? worth[size_t(titan->m_difficulty)].m_finishPoints : 0;
    points.Set(key, points[key].ToInt32() + PointsNow(m_city) + finish);
    points.Remove(std::to_string(season - 2)); // the last one is still counted

    const double next = std::floor(m_city.m_now + PAUSE);
    m_state.Set("state", "WAIT");
    m_state.Set("next_ts", next);
    m_city.Plan(next, "titan_comes", Value::NewObject({{"room", City::CLAN}}));
    CloseChest();
    m_city.TitanChanged();
    if (!isTowed) return;
    Remark("titan_beaten", m_city.NextDice().Range(5, 60));
    const auto isPlayer = [this](const Value& score) { return m_city.IsPlayer(score["pid"].ToInt32()); };
    if (std::ranges::any_of(m_state["scores"].Items(), isPlayer)) m_state.Set("beaten", m_state["beaten"].ToInt32() + 1);
}

int TitanHunt::TakeBeaten()
{
    const int beaten = m_state["beaten"].ToInt32();
    m_state.Remove("beaten");
    return beaten;
}

// It is opened when the titan is gone, by all who have filled it.
void TitanHunt::CloseChest()
{
    const Value& chest = m_state["chest"];
    if (chest["all"].ToInt32() < chest["of"].ToInt32()) return;
    constexpr int HARDEST = 3, HELPED = 10;
    const Value scores = Value::NewList();
    for (const Value& score : m_state["scores"].Items()) {
        const int rank = int(scores.Size());
        scores.Add(Value::NewObject({{"i", score["pid"]}, {"s", score["d"]}, {"t", rank < HARDEST ? 1 : rank < HELPED ? 2 : 3}}));
    }
    const Value& itself = m_state["stages"][size_t(0)];
    if (chest["own"].ToInt32() > 0)
        m_state["full_chests"].Add(Value::NewObject({{"titan_id", m_state["titan_id"]},
                                                     {"number", m_state["number"]},
                                                     {"health", Sum(itself, "health")},
                                                     {"max_health", Sum(itself, "max_health")},
                                                     {"scores", scores}}));
    for (const char* part : {"all", "own", "of"}) chest.Set(part, 0);
}

std::vector<Value> TitanHunt::TakeChests()
{
    const Value full = m_state["full_chests"].Copy();
    m_state["full_chests"].Clear();
    const auto chests = full.Items();
    return {chests.begin(), chests.end()};
}

// Striking

std::vector<size_t> TitanHunt::StagesLeft() const
{
    std::vector<size_t> left;
    const auto stages = m_state["stages"].Items();
    for (size_t stage = 0; stage < stages.size(); ++stage)
        if (Sum(stages[stage], "health") > 0) left.push_back(stage);
    return left;
}

void TitanHunt::Strike(int id, int stage, const std::vector<int>& damage)
{
    const auto stages = m_state["stages"].Items();
    if (!IsOn() || stage < 0 || size_t(stage) >= stages.size()) return;
    const bool wasFresh = ShareDone(m_state) < 0.5f;
    const auto enemies = stages[size_t(stage)]["enemies"].Items();
    int dealt = 0;
    for (size_t i = 0; i < std::min(enemies.size(), damage.size()); ++i) {
        const int health = enemies[i]["health"].ToInt32(), hit = std::clamp(damage[i], 0, std::max(health, 0));
        enemies[i].Set("health", health - hit);
        dealt += hit;
    }
    if (dealt <= 0) return;
    AddScore(id, stage, dealt);
    m_city.TitanChanged();
    if (StagesLeft().empty()) return Leave();
    if (wasFresh && ShareDone(m_state) >= 0.5f) Remark("titan_hurt", m_city.NextDice().Range(10, 120));
    if (!m_city.IsPlayer(id)) return;
    engine::Random dice = m_city.NextDice(); // where one strikes, others join in
    const int friendly = double(dice.Value01()) < 0.6 ? m_city.ChooseAwake(&People::Temper::fights, dice) : 0;
    if (friendly)
        m_city.Plan(m_city.m_now + dice.Range(20, 150), "titan_strike", Value::NewObject({{"room", City::CLAN}, {"who", friendly}}));
}

void TitanHunt::AddScore(int id, int stage, int damage)
{
    constexpr size_t MOST_LINES = 20;
    const Value &history = m_state["history"], &chest = m_state["chest"];
    history.Add(Value::NewObject({{"pid", id}, {"i", stage}, {"d", damage}, {"t", m_city.m_now}}));
    if (history.Size() > MOST_LINES) history.RemoveAt(0);
    chest.Set("all", std::min(chest["all"].ToInt32() + damage, chest["of"].ToInt32()));
    if (m_city.IsPlayer(id)) chest.Set("own", std::min(chest["own"].ToInt32() + damage, chest["all"].ToInt32()));

    const auto known = m_state["scores"].Items();
    std::vector<Value> scores(known.begin(), known.end());
    auto score = std::ranges::find_if(scores, [id](const Value& one) { return one["pid"] == Value(id); });
    if (score == scores.end()) score = scores.insert(scores.end(), Value::NewObject({{"pid", id}, {"d", 0}}));
    score->Set("d", (*score)["d"].ToInt32() + damage);
    std::ranges::stable_sort(scores, std::greater(), [](const Value& one) { return one["d"].ToInt32(); });
    m_state.Set("scores", Value::NewList(scores));
}

int TitanHunt::ArmourNow() const
{
    const auto titan = FindTitan(m_state);
    float armour = 0;
    for (const size_t stage : StagesLeft())
        if (titan && stage > 0 && stage <= titan->m_minionBuffs.size()) armour += titan->m_minionBuffs[stage - 1].m_amount;
    return int(armour);
}

// As hard as his team is among the clan's. Most see to the guards first, for the titan's armour is new in each battle.
void TitanHunt::StrikeByItself(int id)
{
    const std::vector<size_t> left = StagesLeft();
    if (left.empty() || m_city.ClanOf(id) != m_city.OwnClan()) return;
    engine::Random dice = m_city.NextDice();
    const std::vector<int> others = m_city.OthersIn(m_city.OwnClan());
    double all = 0;
    for (const int other : others) all += m_city.m_people.Power(other, m_city.m_now);
    const double strength = m_city.m_people.Power(id, m_city.m_now) * double(others.size()) / std::max(all, 1.);
    const bool isForTitan = left.front() == 0 && (left.size() == 1 || double(dice.Value01()) < 0.35);
    const size_t stage = isForTitan ? 0 : left[size_t(dice.Range(left.front() == 0 ? 1 : 0, int(left.size())))];
    int damage = int(SumOfAll(m_state["stages"], "max_health") / ATTACKS * std::pow(strength, 2) * double(dice.Range(0.7f, 1.3f)));
    if (stage == 0) damage = std::max(damage - ArmourNow(), damage / 4);
    std::vector<int> each;
    for (const Value& enemy : m_state["stages"][stage]["enemies"].Items()) {
        each.push_back(std::min(damage, std::max(enemy["health"].ToInt32(), 0)));
        damage -= each.back();
    }
    Strike(id, int(stage), each);
}

// But the chest stays, and whoever has a share in it.
bool TitanHunt::IsForgotten() const { return m_city.IsForgotten() && m_state["chest"]["own"].ToInt32() == 0; }

// A clan of 25 brings it down in about a day without the player, a small one needs him.
void TitanHunt::PassMoment(engine::Random dice)
{
    constexpr double MOST = 0.3;
    const double chance = dice.Value01();
    if (chance > MOST || !IsOn() || IsForgotten() || chance > 0.028 * std::pow(m_city.CountAwake(&People::Temper::fights), 0.8)) return;
    if (const int fighter = m_city.ChooseAwake(&People::Temper::fights, dice)) StrikeByItself(fighter);
}

void TitanHunt::Remark(const char* occasion, double after)
{
    m_city.Remark(City::CLAN, occasion, m_city.m_book.text("TEXT_Titan_" + m_state["titan_id"].ToText()), 0, after);
}

// How it stands

int TitanHunt::PointsNow(const City& city)
{
    const Value& state = city.State()["titan"];
    const auto titan = FindTitan(state);
    const auto& worth = ClanLeagueParams::Instance()->m_titanPoints;
    if (state["state"].AsText() != "ACTIVE" || !titan || size_t(titan->m_difficulty) >= worth.size()) return 0;
    return int(float(worth[size_t(titan->m_difficulty)].m_healthPoints) * ShareDone(state));
}

int TitanHunt::PointsIn(const City& city, int season)
{
    const int won = city.State()["titan"]["points"][std::to_string(season)].ToInt32();
    return won + (season == League::SeasonAt(city.Now()) ? PointsNow(city) : 0);
}

int64_t TitanHunt::Since(const City& city) { return int64_t(city.State()["titan"]["since"].ToInt32()); }

Value TitanHunt::Describe() const
{
    const Value told = Value::NewObject();
    for (const char* fact : {"state", "finish_ts", "next_ts", "mode", "titan_id", "stages", "history", "scores"})
        if (m_state.Contains(fact)) told.Set(fact, m_state[fact].Copy());
    const Value& chest = m_state["chest"];
    const double full = std::max(chest["of"].ToDouble(), 1.);
    told.Set("titan_chest", int(CHEST * chest["all"].ToDouble() / full));
    told.Set("chest_participation", int(CHEST * chest["own"].ToDouble() / full));
    told.Set("chest_target", CHEST);
    return told;
}
