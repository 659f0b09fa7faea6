#include "localserver/city/Guards.h"
#include "gamedata/clan/WarParams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "rules/XpClimb.h"
#include <algorithm>
#include <cmath>

using engine::Value;

static constexpr int POWER_FOR_A_POINT = 10;

struct Grown {
    int m_power = 0, m_health = 0;
};

static Grown GrownOf(const Value& hero)
{
    const auto definition = HeroParams::Instance()->GetHeroDef(hero["d"].ToText());
    const auto rarity = definition ? LevelingParams::Instance()->GetRarityDef(definition->m_rarity) : nullptr;
    if (!rarity || definition->IsTrainer() || rarity->m_maxLevelPerAscension.empty()) return {};
    const int ascension = std::clamp(hero["a"].ToInt32(), 0, rarity->GetMaxAscension());
    const int level =
        std::min(XpClimb(rarity.get(), ascension, hero["x"].ToInt32()).m_level, rarity->m_maxLevelPerAscension[size_t(ascension)]);
    return {definition->GetPower(ascension, level, hero["s"].ToInt32()), definition->GetHealthStat(ascension, level)};
}

Value Guards::Post(const Value& heroes, const Value& cars)
{
    const Value team = Value::NewList(), rides = Value::NewList();
    for (size_t place = 0; place < heroes.Size(); ++place) {
        Value hero = heroes[place].Copy(), ride = place < cars.Size() ? cars[place].Copy() : Value::NewObject();
        const Grown grown = GrownOf(hero);
        if (grown.m_power == 0) hero = ride = Value::NewObject(); // nobody whom the tables know
        if (grown.m_power > 0) {
            const auto car = CarParams::Instance()->GetCarDef(ride["d"].ToText());
            const int power = grown.m_power + (car ? car->m_powerMin : 0);
            hero.Set("power", power);
            hero.Set("max_points", std::max(power / POWER_FOR_A_POINT, 1));
            hero.Set("max_health", grown.m_health + (car ? car->m_healthStatScaleMin : 0));
        }
        team.Add(hero);
        rides.Add(ride);
    }
    return Value::NewObject({{"team", team}, {"cars", rides}});
}

int Guards::PowerOf(const Value& team)
{
    int power = 0;
    for (const Value& hero : team.Items()) power += hero["power"].ToInt32();
    return power;
}

static float HealthLeft(const Value& hero, int damage)
{
    const int most = hero["max_health"].ToInt32();
    return most > 0 ? float(std::max(most - damage, 0)) / float(most) : 0;
}

int Guards::PointsLeft(const Value& hero, int damage)
{
    const int most = hero["max_points"].ToInt32(), forFall = int(std::floor(float(most) * WarParams::Instance()->m_pointsPercentageForWin));
    const float health = HealthLeft(hero, damage);
    return health > 0 ? forFall + int(std::ceil(float(most - forFall) * health)) : 0;
}

double Guards::StrengthLeft(const Value& team, const Value& damage)
{
    double strength = 0;
    for (size_t place = 0; place < team.Size(); ++place)
        strength += team[place]["power"].ToInt32() * double(HealthLeft(team[place], damage[place].ToInt32()));
    return strength;
}

bool Guards::AreDown(const Value& team, const Value& damage) { return StrengthLeft(team, damage) <= 0; }

// One after the other; who is nearly as strong as they are beats them all.
std::vector<int> Guards::Fight(double strength, const Value& team, const Value& damage)
{
    constexpr double IS_ENOUGH = 0.95;
    const double needed = StrengthLeft(team, damage);
    const double share = needed <= 0 || strength >= needed * IS_ENOUGH ? 1 : std::pow(strength / needed, 1.5);
    double left = needed * share;
    std::vector<int> hits;
    for (size_t place = 0; place < team.Size(); ++place) {
        const Value& hero = team[place];
        const int taken = damage[place].ToInt32(), health = std::max(hero["max_health"].ToInt32() - taken, 0);
        const double own = hero["power"].ToInt32() * double(HealthLeft(hero, taken)), part = own > 0 ? std::min(left / own, 1.) : 0;
        hits.push_back(share >= 1 ? health : int(health * part));
        left -= own * part;
    }
    return hits;
}
