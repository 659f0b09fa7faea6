// Who fights, and how he grows: by others whom he learns from, by what he wears and by his car.
#include "gamedata/base/BaseParams.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/shop/IapParams.h"
#include "Person.h"
#include "player/items/EquipmentData.h"

using engine::Value;

static constexpr size_t COLOURS = 5;

static Value Uids(const RosterData::Heroes& heroes)
{
    const Value uids = Value::NewList();
    for (const auto& hero : heroes) uids.Add(hero->m_id);
    return uids;
}

// The team

std::vector<Person::Hero> Person::BestOfEachColour(const Worth& worth) const
{
    std::array<std::vector<Hero>, COLOURS> byColour;
    for (const Hero& hero : Roster().GetHeroes())
        if (hero->CanFight() && worth(*hero) >= 0) byColour[size_t(hero->GetElement())].push_back(hero);
    for (auto& list : byColour) { // a weaker one only when he costs less
        std::ranges::sort(list, std::greater(), [&](const Hero& hero) { return std::pair(worth(*hero), hero->GetPower()); });
        std::vector<Hero> useful;
        for (const Hero& hero : list)
            if (useful.empty() || hero->GetTeamCost() < useful.back()->GetTeamCost()) useful.push_back(hero);
        list = std::move(useful);
    }
    const int limit = LevelingParams::Instance()->GetMaxTeamCost(m_account.Level());
    std::vector<Hero> best, chosen;
    int most = -1;
    const std::function<void(size_t, int, int)> choose = [&](size_t colour, int cost, int sum) {
        if (cost > limit) return;
        if (colour == COLOURS) {
            if (sum > most) most = sum, best = chosen;
            return;
        }
        if (byColour[colour].empty()) return choose(colour + 1, cost, sum);
        for (const Hero& hero : byColour[colour]) {
            chosen.push_back(hero);
            choose(colour + 1, cost + hero->GetTeamCost(), sum + worth(*hero));
            chosen.pop_back();
        }
    };
    choose(0, 0, 0);
    return best;
}

std::vector<Person::Hero> Person::Fighters() const
{
    return BestOfEachColour([](const RosterHero& hero) { return hero.GetPower(); });
}

std::vector<Person::Hero> Person::Hopes() const
{
    return BestOfEachColour([](const RosterHero& hero) { return hero.GetDefinition()->m_powerRangePerAscension.back().m_max; });
}

Person::Team Person::MakeTeam(std::vector<Hero> heroes) const
{
    constexpr int LIKES_IT = 15; // as much as that much power
    Team team{.m_heroes = std::move(heroes), .m_cars = {}};
    for (const Hero& hero : team.m_heroes) {
        const auto worth = [&](const Car& car) {
            return car->GetPower() + (car->GetDefinition()->m_category == hero->GetDefinition()->m_prefCarCategory ? LIKES_IT : 0);
        };
        Car best;
        for (const Car& car : Roster().GetCars())
            if (car->GetElement() == hero->GetElement() && !std::ranges::count(team.m_cars, car) && (!best || worth(car) > worth(best)))
                best = car;
        team.m_cars.push_back(best);
    }
    team.m_power = RosterData::GetTeamPower(team.m_heroes, team.m_cars);
    return team;
}

Person::Team Person::WithColour(eElement colour) const
{
    constexpr size_t ASKED = 3;
    const auto byPower = [](std::vector<Hero>& heroes) {
        std::ranges::sort(heroes, std::greater(), [](const Hero& hero) { return hero->GetPower(); });
    };
    std::vector<Hero> team = Roster().GetHeroes(), others = Fighters();
    std::erase_if(team, [&](const Hero& hero) { return !hero->CanFight() || hero->GetElement() != colour; });
    std::erase_if(others, [&](const Hero& hero) { return hero->GetElement() == colour; });
    byPower(team), byPower(others);
    team.resize(std::min(team.size(), ASKED));
    others.resize(std::min(others.size(), COLOURS - team.size()));
    team.insert(team.end(), others.begin(), others.end());
    return MakeTeam(std::move(team));
}

// Calls

bool Person::HasRoom() const
{
    const int bought = State()["roster"]["capacity"].ToInt32();
    return int(m_account.Heroes().Size()) < LevelingParams::Instance()->GetRosterCapacity(m_account.Level()) + bought;
}

bool Person::Summon(const char* summon, const char* cost)
{
    Spend(10);
    return Ask("summonHero", Value::NewObject({{"summon_id", summon}, {"num_summons", 1}, {"cost_type", cost}}));
}

void Person::SummonAll()
{
    constexpr int GOLDEN_CALL = 300; // gems
    const double isFree = State()["resources"]["daily_summon"].ToDouble() + EconomyParams::Instance()->m_dailySummonCooldown;
    if (isFree <= m_now && HasRoom()) Summon("summon_daily", "FREE_DAILY");
    while (Held("summon_tokens") > 0 && HasRoom() && Summon("summon_daily", "SUMMON_TOKEN")) {
    }
    while (Held("epic_hero_tokens") > 0 && HasRoom() && Summon("summon_epic_hero", "EPIC_HERO_TOKEN")) {
    }
    while (Held("epic_car_tokens") > 0 && Summon("summon_epic_car", "EPIC_CAR_TOKEN")) {
    }
    while (Held("gems") >= GOLDEN_CALL && HasRoom() && Summon("summon_epic_hero", "PAID")) {
    }
}

// Learning

void Person::GrowCrew()
{
    constexpr int MOST_AT_ONCE = 40;
    for (int i = 0; i < MOST_AT_ONCE && (Ascend() || Feed()); ++i) TellGame();
}

bool Person::Ascend()
{
    std::vector<Hero> all = Hopes();
    for (const Hero& hero : Fighters()) all.push_back(hero);
    for (const Hero& hero : all) {
        if (!hero->IsMaxLevel() || hero->IsMaxAscension() || !CanPay(hero->GetAscensionCost())) continue;
        if (!Ask("ascendHero", Value::NewObject({{"hero_uid", hero->m_id}}))) continue;
        Note(fmt::format("{} hero at rank {}", engine::EnumText(hero->GetRarity()), hero->m_ascension + 2));
        Spend(12);
        return true;
    }
    return false;
}

// Teachers, common ones, and whoever is there twice.
std::vector<Person::Hero> Person::Spare(const std::set<std::string>& kept) const
{
    std::vector<Hero> spare = Roster().GetHeroes();
    const auto isNeeded = [&](const Hero& hero) {
        if (kept.contains(hero->m_id)) return true;
        if (!hero->CanFight() || hero->GetRarity() <= eRarity::Uncommon) return false;
        return std::ranges::none_of(Roster().GetHeroes(), [&](const Hero& other) {
            return other->m_defId == hero->m_defId && other->m_id != hero->m_id && (kept.contains(other->m_id) || other->m_id < hero->m_id);
        });
    };
    std::erase_if(spare, isNeeded);
    return spare;
}

// The hopes first. Whoever still fights in their place learns too when there are many teachers.
bool Person::Feed()
{
    constexpr size_t MANY = 12;
    std::vector<Hero> hungry = Hopes();
    std::set<std::string> kept;
    for (const Hero& hero : hungry) kept.insert(hero->m_id);
    const std::vector<Hero> fighters = Fighters();
    const std::set<std::string> hopes = kept;
    for (const Hero& hero : fighters) kept.insert(hero->m_id);
    const std::vector<Hero> spare = Spare(kept);
    if (spare.size() > MANY)
        for (const Hero& hero : fighters)
            if (!hopes.contains(hero->m_id)) hungry.push_back(hero);
    std::erase_if(hungry, [](const Hero& hero) { return hero->IsMaxLevel(); });
    std::ranges::sort(hungry, {}, [](const Hero& hero) { return hero->GetPower(); });
    const auto isOf = [](const Hero& teacher) { return [&](const Hero& hero) { return hero->GetElement() == teacher->GetElement(); }; };
    for (const Hero& eater : hungry) {
        std::vector<Hero> teachers = spare; // of his colour; others go to the weakest
        std::erase_if(teachers, [&](const Hero& teacher) {
            return !isOf(teacher)(eater) && (eater != hungry.front() || std::ranges::any_of(hungry, isOf(teacher)));
        });
        if (Feed(*eater, teachers)) return true;
    }
    return false;
}

bool Person::Feed(const RosterHero& eater, const std::vector<Hero>& feeders)
{
    constexpr size_t MOST = 10;
    const size_t affordable = size_t(Held("cash") / std::max(eater.GetCashCostPerFeeder(), 1));
    int missing = eater.GetXpForLevel(1000, eater.m_ascension) - eater.m_xp;
    std::vector<Hero> eaten;
    for (const Hero& hero : feeders) {
        if (missing <= 0 || eaten.size() >= std::min(MOST, affordable)) break;
        eaten.push_back(hero);
        missing -= hero->GetFeederXpPower(eater.GetElement());
    }
    if (eaten.empty()) return false;
    const int before = eater.GetLevel();
    const std::string uid = eater.m_id;
    if (!Ask("levelUpHero", Value::NewObject({{"hero_uid", uid}, {"feeder_uids", Uids(eaten)}}))) return false;
    Spend(12);
    TellGame();
    CountTask("levelup_crew", Roster().GetHero(uid)->GetLevel() - before);
    return true;
}

std::map<eResourceType, int> Person::MissingToAscend() const
{
    std::map<eResourceType, int> missing;
    for (const Hero& hero : Hopes()) {
        if (!hero->IsMaxLevel() || hero->IsMaxAscension()) continue;
        for (const auto& one : hero->GetAscensionCost().m_items)
            if (const int lack = one.m_amount - Held(one.m_resourceType); lack > 0) missing[one.m_resourceType] += lack;
    }
    return missing;
}

// Equipment: the best of the hero's colour

void Person::Equip()
{
    std::set<std::string> worn;
    for (const Hero& hero : Fighters()) {
        EquipmentData::Items pieces = PlayerData::GetHeroEquipment()->GetAllItems();
        std::erase_if(pieces,
                      [&](const auto& item) { return !item->GetDefinition() || item->GetDefinition()->m_element != hero->GetElement(); });
        std::ranges::sort(pieces, std::greater(), [](const auto& item) { return item->GetEffectStat(); });
        pieces.resize(std::min(pieces.size(), size_t(hero->GetNumSlotsUnlocked())));
        const Value slots = Value::NewList();
        for (const auto& item : pieces) slots.Add(item->m_id), worn.insert(item->m_id);
        if (pieces.empty() || State()["equipment"]["slots"][hero->m_id] == slots) continue;
        Ask("editHeroEquipment", Value::NewObject({{"hero_id", hero->m_id}, {"slot_items", slots}}));
        Spend(8);
    }
    FeedEquipment(worn);
}

void Person::FeedEquipment(const std::set<std::string>& worn)
{
    constexpr size_t FEWEST = 3, MOST = 5;
    const EquipmentData& equipment = *PlayerData::GetHeroEquipment();
    for (const std::string& uid : worn) {
        const auto item = equipment.GetItem(uid);
        if (!item || item->IsMaxLevel()) continue;
        const Value fed = Value::NewList();
        for (const auto& other : equipment.GetAllItems())
            if (!worn.contains(other->m_id) && other->GetDefinition() && fed.Size() < MOST &&
                other->GetDefinition()->m_rarity <= item->GetDefinition()->m_rarity)
                fed.Add(other->m_id);
        if (fed.Size() < FEWEST || item->GetCashCostPerFeeder() * int(fed.Size()) > Held("cash") / 4) continue;
        Ask("levelUpEquipment", Value::NewObject({{"item_uid", uid}, {"feeder_uids", fed}}));
        Spend(10);
        return TellGame();
    }
}

// The team's cars are tuned, others are pressed

int Person::HighestCarLevel() const
{
    const Value& yard = State()["base"]["scrapyard"];
    if (!yard.Size() || yard[size_t(0)]["level"].ToInt32() < 0) return 0;
    return BaseParams::Instance()->m_scrapyard.m_levels[size_t(yard[size_t(0)]["level"].ToInt32())]->m_maxCarLevel;
}

std::map<eResourceType, int> Person::MissingForCars() const
{
    std::map<eResourceType, int> missing;
    for (const Car& car : Best().m_cars)
        if (const auto cost = car && car->m_level < HighestCarLevel() ? car->GetUpgradeCost() : std::nullopt)
            for (const auto& one : cost->m_items)
                if (const int lack = one.m_amount - Held(one.m_resourceType); lack > 0) missing[one.m_resourceType] += lack;
    return missing;
}

void Person::TuneCars()
{
    const int most = HighestCarLevel();
    if (most == 0) return;
    const Team team = Best();
    for (const Car& car : team.m_cars) {
        const auto cost = car && car->m_level < most ? car->GetUpgradeCost() : std::nullopt;
        if (!cost || !CanPay(*cost, 2) || !Ask("levelUpCar", Value::NewObject({{"car_uid", car->m_id}}))) continue;
        Note("a car tuned");
        Spend(8);
    }
    const Value scrap = Value::NewList();
    for (const Car& car : Roster().GetCars())
        if (!std::ranges::count(team.m_cars, car) && car->GetRarity() <= eRarity::Rare) scrap.Add(car->m_id);
    if (scrap.Size() < 2) return;
    Ask("salvageCar", Value::NewObject({{"car_uids", scrap}}));
    Spend(10);
}

// It goes on raids, and defends while he is away.
void Person::SaveTeam()
{
    const Team team = Best();
    const Value heroes = Uids(team.m_heroes), cars = Value::NewList(), items = Value::NewList({"", "", "", ""});
    for (const Car& car : team.m_cars) cars.Add(car ? car->m_id : "");
    const Value& saved = State()["roster"]["teams"];
    if (saved["1"] != heroes || saved["cars"]["1"] != cars)
        Ask("editTeam", Value::NewObject({{"team_id", "1"}, {"hero_uids", heroes}, {"cars", cars}, {"items", items}}));
}
