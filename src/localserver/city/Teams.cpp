#include "localserver/city/Teams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "rules/CarGrowth.h"
#include "rules/XpClimb.h"
#include <algorithm>
#include <array>
#include <ranges>

using engine::Value;

struct Growth {
    int ascension = 0, level = 0, power = 0;
};

// Power only grows with the level.
static Growth GrowTo(const HeroDefinition& hero, int power)
{
    const auto& tops = LevelingParams::Instance()->GetRarityDef(hero.m_rarity)->m_maxLevelPerAscension;
    Growth best{.power = hero.GetPower(0, 0, 0)};
    for (int ascension = 0; ascension < int(std::min(tops.size(), hero.m_powerRangePerAscension.size())); ++ascension) {
        const auto levels = std::views::iota(0, tops[size_t(ascension)] + 1);
        const auto powerAt = [&](int level) { return hero.GetPower(ascension, level, 0); };
        const int enough = std::min(*std::ranges::lower_bound(levels, power, {}, powerAt), tops[size_t(ascension)]);
        for (const int level : {std::max(enough - 1, 0), enough})
            if (const int reached = powerAt(level); std::abs(reached - power) < std::abs(best.power - power))
                best = {ascension, level, reached};
    }
    return best;
}

// Who comes closest; of several that can be made to fit, any.
static std::pair<std::shared_ptr<const HeroDefinition>, Growth> ChooseHero(eElement element, int power, engine::Random& dice)
{
    constexpr int CLOSE = 6;
    std::vector<std::pair<std::shared_ptr<const HeroDefinition>, Growth>> all;
    for (const auto& hero : HeroParams::Instance()->m_heroes)
        if (hero->m_element == element && !hero->IsTrainer()) all.emplace_back(hero, GrowTo(*hero, power));
    const auto distance = [&](const auto& one) { return std::max(std::abs(one.second.power - power), CLOSE); };
    std::ranges::stable_sort(all, {}, distance);
    const auto fit = std::ranges::count(all, distance(all.at(0)), distance);
    return all[size_t(dice.Range(0, int(fit)))];
}

Value TeamOfPower(int power, engine::Random dice)
{
    constexpr int HAS_A_CAR = 230; // from that power of a driver on
    std::array elements{eElement::Red, eElement::Green, eElement::Blue, eElement::Purple, eElement::Yellow};
    for (size_t place = elements.size(); place > 1; --place) std::swap(elements[place - 1], elements[size_t(dice.Range(0, int(place)))]);
    const Value team = Value::NewList(), cars = Value::NewList();
    int left = power;
    for (size_t place = 0; place < elements.size(); ++place) {
        const float share = float(left) / float(elements.size() - place);
        int wanted = int(place + 1 < elements.size() ? share * dice.Range(0.88f, 1.12f) : share);
        const eRarity rarity = wanted > 2 * HAS_A_CAR ? eRarity::Rare : eRarity::Uncommon;
        const auto car = wanted > HAS_A_CAR ? CarParams::Instance()->GetDefaultCarDef(elements[place], rarity) : nullptr;
        if (car) left -= car->m_powerMin, wanted -= car->m_powerMin;
        const auto [hero, growth] = ChooseHero(elements[place], wanted, dice);
        left -= growth.power;
        const int xp = XpClimb::GetXpForLevel(*LevelingParams::Instance()->GetRarityDef(hero->m_rarity), growth.ascension, growth.level);
        team.Add(Value::NewObject({{"d", hero->m_id}, {"a", growth.ascension}, {"x", xp}, {"s", 0}}));
        cars.Add(car ? Value::NewObject({{"d", car->m_id}, {"l", 0}, {"b", Value::NewList()}}) : Value::NewObject());
    }
    return Value::NewObject({{"team", team}, {"cars", cars}});
}

static int PowerOfHero(const Value& hero)
{
    const auto definition = HeroParams::Instance()->GetHeroDef(hero["d"].ToText());
    const auto rarity = definition ? LevelingParams::Instance()->GetRarityDef(definition->m_rarity) : nullptr;
    if (!rarity || rarity->m_maxLevelPerAscension.empty()) return 0;
    const int ascension = std::clamp(hero["a"].ToInt32(), 0, rarity->GetMaxAscension());
    return definition->GetPower(ascension, XpClimb(rarity.get(), ascension, hero["x"].ToInt32()).m_level, hero["s"].ToInt32());
}

int PowerOf(const Value& team)
{
    int power = 0;
    for (const Value& hero : team["team"].Items()) power += PowerOfHero(hero);
    for (const Value& car : team["cars"].Items())
        if (const auto definition = CarParams::Instance()->GetCarDef(car["d"].ToText()))
            power += CarGrowth::GetPower(*definition, car["l"].ToInt32(), car["l"].ToInt32());
    return power;
}
