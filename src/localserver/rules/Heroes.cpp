// The crew and its cars: growing, teams, and calls that bring somebody new.
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/heroes/SummonParams.h"
#include "localserver/Call.h"
#include <fmt/format.h>

using engine::Value;

static Value Hero(Call& call, std::string_view uid)
{
    const Value hero = call.Player().Heroes()[uid];
    if (!hero.IsObject()) throw std::runtime_error("there is no such hero");
    return hero;
}

struct Grown {
    std::shared_ptr<const HeroDefinition> m_definition;
    std::shared_ptr<const RarityDefinition> m_rarity;
    int m_ascension = 0, m_level = 0;
    explicit Grown(const Value& hero)
        : m_definition(HeroParams::Instance()->GetHeroDef(hero["d"].ToText())),
          m_rarity(m_definition ? LevelingParams::Instance()->GetRarityDef(m_definition->m_rarity) : nullptr),
          m_ascension(hero["a"].ToInt32())
    {
        if (!m_rarity) throw std::runtime_error("the tables don't know this hero");
        int left = hero["x"].ToInt32();
        for (const auto& step : m_rarity->GetXpLevelGraph(m_ascension).m_keyFrames) {
            if (left < int(step.m_value)) break;
            left -= int(step.m_value), ++m_level;
        }
    }
    int FeedsWith(eElement colour) const
    {
        int power = m_rarity->m_xpFeedPowerTrainer;
        if (!m_definition->IsTrainer()) {
            int levels = m_level;
            for (int i = 0; i < m_ascension; ++i) levels += m_rarity->m_maxLevelPerAscension.at(size_t(i)) + 1;
            power = m_rarity->m_xpFeedPowerBase + levels * m_rarity->m_xpFeedPowerGradient;
        }
        if (m_definition->m_element == colour)
            power += int(std::nearbyint(LevelingParams::Instance()->m_xpFeedPowerSameColorBonus * float(power) / 100));
        return power;
    }
};

// The wheel: each segment has its chance.
static int DrawBonus(Call& call, int above)
{
    const auto& chances = LevelingParams::Instance()->m_bonusXpChances;
    std::vector<LevelingParams::BonusXpChance> open;
    float all = 0;
    for (const auto& one : chances)
        if (one.m_percent > above) open.push_back(one), all += one.m_chance;
    if (open.empty()) return chances.empty() ? 0 : chances.back().m_percent;
    float drawn = call.Dice().Value01() * all;
    for (const auto& one : open)
        if ((drawn -= one.m_chance) <= 0) return one.m_percent;
    return open.back().m_percent;
}

static void SetXp(const Value& hero, int xp)
{
    const Grown grown(hero);
    hero.Set("x", std::min(xp, grown.m_rarity->GetTotalXp(grown.m_ascension)));
}

static void LevelUpHero(Call& call)
{
    const std::string uid = call.Text("hero_uid");
    const Value hero = Hero(call, uid);
    const Grown grown(hero);
    const LevelingParams& leveling = *LevelingParams::Instance();
    int fed = 0, chance = 0, count = 0;
    for (const Value& feederUid : call.m_body["feeder_uids"].Items()) {
        const Value feeder = call.Player().Heroes()[feederUid.AsText()];
        if (!feeder.IsObject() || feederUid.AsText() == uid) continue;
        const Grown one(feeder);
        const bool isSameColour = one.m_definition->m_element == grown.m_definition->m_element;
        fed += one.FeedsWith(grown.m_definition->m_element);
        chance += (int(one.m_definition->m_rarity) + 1) *
                  (isSameColour ? leveling.m_specialSkillChanceOnColor : leveling.m_specialSkillChanceOffColor);
        if (one.m_definition == grown.m_definition) chance += leveling.m_specialSkillChanceSameHero;
        call.Player().Heroes().Remove(feederUid.AsText());
        ++count;
    }
    const int bonus = call.m_body["is_bonus_wheel_locked"].ToBool() ? 0 : DrawBonus(call, -1);
    const bool isSkilled = hero["s"].ToInt32() < leveling.m_maxSpecialSkill && call.Dice().Range(0, 100) < chance;
    call.Player().Add("cash", -(grown.m_rarity->m_feedCostBase + grown.m_level * grown.m_rarity->m_feedCostGradient) * count);
    call.State().Set("last_feeding", Value::NewObject({{"hero", uid}, {"before", hero["x"].ToInt32()}, {"fed", fed}, {"bonus", bonus}}));
    SetXp(hero, hero["x"].ToInt32() + fed + fed * bonus / 100);
    if (isSkilled) hero.Set("s", hero["s"].ToInt32() + 1);
    call.Push("updateRoster",
              Value::NewObject({{"heroes", Value::NewObject({{uid, hero}})}, {"removed_heroes", call.m_body["feeder_uids"]}}));
    call.PushResources();
    call.m_own.Set("special_upgraded", isSkilled);
    call.m_own.Set("xp_bonus_percent", bonus);
}

static void RerollLevelUpBonus(Call& call)
{
    const Value& last = call.State()["last_feeding"];
    const std::string uid = call.Text("hero_uid");
    if (last["hero"].ToText() != uid) throw std::runtime_error("nobody has fed this hero");
    const Value hero = Hero(call, uid);
    const int bonus = DrawBonus(call, last["bonus"].ToInt32() + LevelingParams::Instance()->m_minBonusXpPercentIncrease - 1);
    last.Set("bonus", bonus);
    SetXp(hero, last["before"].ToInt32() + last["fed"].ToInt32() * (100 + bonus) / 100);
    call.Player().Add("gems", -std::max(call.Number("gems_spent"), 0));
    call.Push("updateRoster", Value::NewObject({{"heroes", Value::NewObject({{uid, hero}})}}));
    call.PushResources();
    call.m_own.Set("xp_bonus_percent", bonus);
}

static void AscendHero(Call& call)
{
    const Value hero = Hero(call, call.Text("hero_uid"));
    const Grown grown(hero);
    if (grown.m_ascension < grown.m_rarity->GetMaxAscension()) {
        call.Player().Spend(grown.m_rarity->GetAscensionCost(grown.m_definition->m_element, grown.m_ascension));
        hero.Set("a", grown.m_ascension + 1);
        hero.Set("x", 0);
    }
    call.Push("updateRoster", Value::NewObject({{"heroes", Value::NewObject({{call.Text("hero_uid"), hero}})}}));
    call.PushResources();
}

// Cars

static Value Car(Call& call, std::string_view uid)
{
    const Value car = call.Player().Cars()[uid];
    if (!car.IsObject()) throw std::runtime_error("there is no such car");
    return car;
}

static void LevelUpCar(Call& call)
{
    const Value car = Car(call, call.Text("car_uid"));
    car.Set("l", car["l"].ToInt32() + 1);
    call.Player().SpendClientCost(call.m_body["client_cost"]);
    call.PushResources();
}

static void SalvageCar(Call& call)
{
    ResourceCollection rewards;
    for (const Value& uid : call.m_body["car_uids"].Items()) {
        const Value car = call.Player().Cars()[uid.AsText()];
        const auto definition = CarParams::Instance()->GetCarDef(car["d"].ToText());
        const auto levels = definition ? CarParams::Instance()->GetCarLevelDef(definition->m_rarity) : nullptr;
        if (!levels) continue;
        rewards.AddResource(eResourceType::cubes, levels->GetCubes(car["l"].ToInt32()));
        const std::string& loot = definition->m_salvageLootDef.empty() ? levels->m_salvageLootDef : definition->m_salvageLootDef;
        if (!loot.empty()) rewards.AddResources(call.m_host.GetLoot().Draw(loot));
        call.Player().Cars().Remove(uid.AsText());
    }
    call.Player().Add(rewards);
    call.m_own.Set("rewards", ToValue(rewards));
    call.PushResources();
}

static void InstallCarComponent(Call& call)
{
    const Value car = Car(call, call.Text("car_uid"));
    const Value& slots = car["b"];
    const size_t slot = size_t(std::clamp(call.Number("buff_slot"), 0, 15));
    while (slots.Size() <= slot) slots.Add("");
    slots[slot] = call.m_body["component_id"];
    if (!call.m_body["is_free"].ToBool()) call.Player().SpendClientCost(call.m_body["client_cost"]);
    call.PushResources();
}

// Teams

static void EditTeam(Call& call)
{
    const std::string team = call.Text("team_id");
    const Value& teams = call.State()["roster"]["teams"];
    if (team.empty() || team == "def" || team == "items" || team == "cars") return;
    teams.Set(team, call.m_body["hero_uids"]);
    teams["items"].Set(team, call.m_body["items"]);
    teams["cars"].Set(team, call.m_body["cars"]);
}

static void SetDefenceTeam(Call& call) { call.State()["roster"]["teams"].Set("def", call.m_body["team_id"]); }

static void BuyRosterCapacity(Call& call)
{
    constexpr int PLACES = 5;
    const Value& roster = call.State()["roster"];
    roster.Set("capacity", roster["capacity"].ToInt32() + PLACES);
    call.Player().Add("gems", -std::max(call.Number("gems"), 0));
    call.PushResources();
}

// Calls

struct Answers {
    Value m_heroes = Value::NewObject(), m_cars = Value::NewObject();
};

static const SummonParams::SummonScore* DrawScore(Call& call, const SummonParams::SummonDefinition& summon, bool& isCar)
{
    int all = 0;
    for (const auto* list : {&summon.m_heroScores, &summon.m_carScores})
        for (const auto& one : *list) all += one.m_score;
    int left = call.Dice().Range(0, all);
    for (const auto* list : {&summon.m_heroScores, &summon.m_carScores})
        for (const auto& one : *list)
            if ((left -= one.m_score) < 0) {
                isCar = list == &summon.m_carScores;
                return &one;
            }
    return nullptr;
}

template <class T> static std::string DrawOf(Call& call, const Rows<T>& rows, const SummonParams::SummonScore& score)
{
    std::vector<std::string> ids;
    for (const auto& row : rows)
        if (row->m_rarity == score.m_rarity) ids.push_back(row->m_id);
    return ids.empty() ? rows.empty() ? std::string() : rows.front()->m_id : ids[size_t(call.Dice().Range(0, int(ids.size())))];
}

static void Pay(Call& call, const SummonParams::SummonDefinition& summon, int count)
{
    const std::string cost = call.Text("cost_type");
    static constexpr std::pair<std::string_view, std::string_view> TOKENS[] = {
        {"SUMMON_TOKEN", "summon_tokens"}, {"EPIC_HERO_TOKEN", "epic_hero_tokens"}, {"EPIC_CAR_TOKEN", "epic_car_tokens"}};
    if (cost == "PAID") call.Player().Add("gems", -(count >= 30 ? summon.m_costThirty : count >= 10 ? summon.m_costTen : summon.m_costOne));
    if (cost == "FREE_DAILY") call.State()["resources"].Set("daily_summon", call.m_now);
    if (cost == "ALT_COST") call.Player().Spend(summon.m_altCost);
    for (const auto& [type, token] : TOKENS)
        if (cost == type) call.Player().Add(token, -count);
}

static void SummonHero(Call& call)
{
    const auto summon = SummonParams::Instance()->GetSummonDef(call.Text("summon_id"));
    if (!summon) throw std::runtime_error("there is no such summon");
    const int count = std::clamp(call.Number("num_summons"), 1, 30);
    const HeroParams& heroes = *HeroParams::Instance();
    const auto availableHeroes = SummonParams::Instance()->GetAvailableHeroes(summon->m_id, heroes.m_heroes);
    const auto availableCars = SummonParams::Instance()->GetAvailableCars(summon->m_id, CarParams::Instance()->m_cars);
    Answers answers;
    for (int i = 0; i < count; ++i) {
        // The first answers are those that a new player is meant to get.
        const char* first = summon->m_id == "summon_daily" ? "called_daily" : summon->m_id == "summon_epic_hero" ? "called_epic" : "";
        std::string hero, car;
        if (*first && !call.State()[first].ToBool()) {
            call.State().Set(first, true);
            hero = summon->m_id == "summon_daily" ? heroes.m_tutorialSummonHero : heroes.m_tutorialSummonEpicHero;
        } else {
            bool isCar = false;
            const auto* score = DrawScore(call, *summon, isCar);
            if (score) (isCar ? car : hero) = isCar ? DrawOf(call, availableCars, *score) : DrawOf(call, availableHeroes, *score);
        }
        if (!hero.empty()) {
            const std::string uid = call.Player().AddHero(hero);
            answers.m_heroes.Set(uid, call.Player().Heroes()[uid]);
        }
        if (!car.empty()) {
            const std::string uid = call.Player().AddCar(car);
            answers.m_cars.Set(uid, call.Player().Cars()[uid]);
        }
    }
    Pay(call, *summon, count);
    call.Push("updateRoster", Value::NewObject({{"heroes", answers.m_heroes}, {"cars", answers.m_cars}}));
    call.PushResources();
    call.m_own.Set("new_heroes", answers.m_heroes);
    call.m_own.Set("new_cars", answers.m_cars);
}

const Rules& HeroRules()
{
    static const Rules RULES = {{"levelUpHero", LevelUpHero},
                                {"rerollLevelUpBonus", RerollLevelUpBonus},
                                {"ascendHero", AscendHero},
                                {"levelUpCar", LevelUpCar},
                                {"salvageCar", SalvageCar},
                                {"installCarComponent", InstallCarComponent},
                                {"editTeam", EditTeam},
                                {"setDefenceTeam", SetDefenceTeam},
                                {"buyRosterCapacity", BuyRosterCapacity},
                                {"summonHero", SummonHero}};
    return RULES;
}
