// What the server and analytics hear of a team that has fought.
#include "foundation/maths/MathUtils.h"
#include "foundation/serialiser/DictWriter.h"
#include "foundation/text/TextOrder.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "player/roster/RosterData.h"
#include <fmt/ranges.h>
#include <numeric>
#include <set>

using engine::EnumText;

static std::string Joined(const std::vector<std::string>& parts, std::string_view between = ".")
{
    return fmt::format("{}", fmt::join(parts, between));
}
static int Sum(const std::vector<int>& numbers) { return std::accumulate(numbers.begin(), numbers.end(), 0); }
static int Deviation(const std::vector<int>& numbers) { return int(std::nearbyint(ZT::MathUtils::GetStandardDeviation(numbers, false))); }
template <class T> static bool IsFilled(const std::shared_ptr<T>& item) { return item && !item->m_defId.empty(); }

// A hero without a car drives the common one of his colour.
static RosterData::CarPtr StandByCar(const RosterData::HeroPtr& hero)
{
    const auto definition = hero ? CarParams::Instance()->GetDefaultCarDef(hero->GetElement(), eRarity::Common) : nullptr;
    return std::make_shared<RosterCar>(definition ? definition->m_id : "");
}

void RosterData::AddTeamServerLogicStats(std::string_view id, std::string_view teamId, ZT::DictWriter& writer) const
{
    const Heroes heroes = FindHeroes(GetTeamHeroes(teamId));
    const Uids uids = GetTeamCars(teamId);
    Cars cars = FindCars(uids);
    for (size_t slot = 0; slot < cars.size(); ++slot)
        if (uids[slot].empty()) cars[slot] = StandByCar(slot < heroes.size() ? heroes[slot] : nullptr);
    AddTeamServerLogicStats(id, writer, heroes, cars);
}

void RosterData::AddTeamServerLogicStats(std::string_view id, ZT::DictWriter& writer, const Heroes& heroes, const Cars& cars)
{
    std::vector<int> powers;
    Uids defIds, uids, carUids;
    writer.Push(id);
    writer.Push("heroes");
    for (size_t slot = 0; slot < heroes.size(); ++slot) {
        const HeroPtr& hero = heroes[slot];
        defIds.push_back(IsFilled(hero) ? hero->m_defId : "null");
        uids.push_back(IsFilled(hero) ? hero->m_id : "-1");
        if (!IsFilled(hero)) continue;
        powers.push_back(hero->GetPower());
        writer.Push(std::to_string(slot));
        writer.Serialise("hero_id", hero->m_defId);
        writer.Serialise("power", powers.back());
        writer.Serialise("level", hero->GetLevel());
        writer.Serialise("rank", hero->m_ascension);
        writer.Pop();
    }
    writer.Pop();
    writer.Push("cars");
    for (size_t slot = 0; slot < cars.size(); ++slot) {
        const CarPtr& car = cars[slot];
        carUids.push_back(IsFilled(car) ? car->m_id : "");
        if (!IsFilled(car)) continue;
        writer.Push(std::to_string(slot));
        writer.Serialise("car_id", car->m_defId);
        writer.Serialise("level", car->m_level);
        writer.Pop();
    }
    writer.Pop();
    writer.Serialise("team_power", Sum(powers));
    writer.Serialise("team_power_sd", Deviation(powers));
    writer.Serialise("team", Joined(defIds));
    writer.Serialise("team_uid", Joined(uids));
    writer.Serialise("car_uid", Joined(carUids));
    std::erase(defIds, "null");
    std::ranges::sort(defIds, [](const std::string& a, const std::string& b) { return ZT::CompareText(a, b) < 0; });
    writer.Serialise("team_sorted", Joined(defIds));
    writer.Pop();
}

void RosterData::AddTeamAnalytics(const engine::Value& dict, std::string_view teamId, std::string_view prefix) const
{
    AddTeamAnalytics(dict, FindHeroes(GetTeamHeroes(teamId)), FindCars(GetTeamCars(teamId)), prefix);
}

static std::string StarsAsDigits(std::vector<int> stars)
{
    std::ranges::sort(stars);
    std::string digits;
    for (const int one : stars) digits += std::to_string(one);
    return digits;
}

// Both give the powers by slot.
static std::vector<int> AddCrewAnalytics(const engine::Value& dict, const RosterData::Heroes& heroes, size_t slots, std::string_view prefix)
{
    std::vector<int> powers(slots), allStars;
    std::vector<eElement> colours;
    RosterData::Uids ids;
    const auto crew = [&](std::string_view key, const engine::Value& value) { dict.Set(fmt::format("{}_crew_{}", prefix, key), value); };
    for (size_t slot = 0; slot < heroes.size(); ++slot) {
        const RosterData::HeroPtr& hero = heroes[slot];
        if (!IsFilled(hero)) continue;
        const auto set = [&](std::string_view key, const engine::Value& value) { crew(fmt::format("{}_{}", key, slot + 1), value); };
        powers[slot] = hero->GetPower();
        allStars.push_back(int(hero->GetRarity()) + 1);
        colours.push_back(hero->GetElement());
        ids.push_back(hero->m_defId);
        set("element", EnumText(hero->GetElement()));
        set("rarity", EnumText(hero->GetRarity()));
        set("stars", allStars.back());
        set("level", hero->GetLevel() + 1);
        set("rank", hero->m_ascension + 1);
        set("cost", hero->GetTeamCost());
        set("character", hero->GetName());
        set("id", hero->m_defId);
        set("special", hero->m_specialSkillLevel + 1);
        set("power", powers[slot]);
    }
    std::ranges::sort(colours);
    std::string letters;
    for (const eElement colour : colours) letters += EnumText(colour)[0];
    const int distinct = int(std::set(colours.begin(), colours.end()).size());
    crew("elements", distinct);
    crew("rainbow", distinct == int(eElement::NUM));
    crew("team_power", Sum(powers));
    crew("team_power_stddev", Deviation(powers));
    crew("ids", Joined(ids));
    crew("rarity", StarsAsDigits(allStars));
    crew("element", letters);
    return powers;
}

static std::string LikedCategory(const RosterData::Heroes& heroes, size_t slot)
{
    const bool isKnown = slot < heroes.size() && IsFilled(heroes[slot]) && heroes[slot]->GetDefinition();
    return isKnown ? heroes[slot]->GetDefinition()->m_prefCarCategory : "";
}

static std::vector<int> AddCarAnalytics(const engine::Value& dict, const RosterData::Cars& cars, const RosterData::Heroes& heroes,
                                        size_t slots, std::string_view prefix)
{
    std::vector<int> powers(slots), allStars;
    RosterData::Uids ids, names;
    const auto garage = [&](std::string_view key, const engine::Value& value) { dict.Set(fmt::format("{}_car_{}", prefix, key), value); };
    for (size_t slot = 0; slot < cars.size(); ++slot) {
        const RosterData::CarPtr& car = cars[slot];
        if (!IsFilled(car)) continue;
        const auto set = [&](std::string_view key, const engine::Value& value) { garage(fmt::format("{}_{}", key, slot + 1), value); };
        powers[slot] = car->GetPower();
        allStars.push_back(int(car->GetRarity()) + 1);
        ids.push_back(car->m_defId);
        names.push_back(car->GetName());
        set("id", car->m_defId);
        set("rarity", EnumText(car->GetRarity()));
        set("name", names.back());
        set("power", powers[slot]);
        set("match", car->GetDefinition() && car->GetDefinition()->m_category == LikedCategory(heroes, slot));
    }
    garage("count", ids.size());
    garage("names", Joined(names));
    garage("ids", Joined(ids));
    garage("rarity", StarsAsDigits(allStars));
    garage("power", Sum(powers));
    garage("power_stddev", Deviation(powers));
    return powers;
}

void RosterData::AddTeamAnalytics(const engine::Value& dict, const Heroes& heroes, const Cars& cars, std::string_view prefix)
{
    const size_t slots = std::max({heroes.size(), cars.size(), size_t(MAX_TEAM_SIZE)});
    const std::vector<int> heroPowers = AddCrewAnalytics(dict, heroes, slots, prefix);
    const std::vector<int> carPowers = AddCarAnalytics(dict, cars, heroes, slots, prefix);
    std::vector<int> totals;
    for (size_t slot = 0; slot < slots; ++slot) totals.push_back(heroPowers[slot] + carPowers[slot]);
    const int all = Sum(totals);
    dict.Set(fmt::format("{}_car_power_contribution", prefix), all ? float(Sum(carPowers)) / float(all) : 0.f);
    dict.Set(fmt::format("{}_total_power", prefix), all);
    dict.Set(fmt::format("{}_total_power_stddev", prefix), Deviation(totals));
}
