// The roster in the orders that screens show.
#include "foundation/text/TextOrder.h"
#include "player/roster/RosterData.h"

using ZT::CompareText;

int RosterData::ComparePower(const Hero& a, const Hero& b) { return b.GetPower() - a.GetPower(); }
int RosterData::ComparePower(const Car& a, const Car& b) { return b.GetPower() - a.GetPower(); }
int RosterData::CompareName(const Hero& a, const Hero& b) { return CompareText(a.GetName(), b.GetName()); }
int RosterData::CompareName(const Car& a, const Car& b) { return CompareText(a.GetName(), b.GetName()); }

template <class T> static int RarityFirst(const T& a, const T& b)
{
    const int difference = int(b.GetRarity()) - int(a.GetRarity());
    return difference ? difference : RosterData::ComparePower(a, b);
}
template <class T> static int ElementFirst(const T& a, const T& b)
{
    const int difference = int(a.GetElement()) - int(b.GetElement());
    return difference ? difference : RosterData::ComparePower(a, b);
}

int RosterData::CompareRarity(const Hero& a, const Hero& b) { return RarityFirst(a, b); }
int RosterData::CompareRarity(const Car& a, const Car& b) { return RarityFirst(a, b); }
int RosterData::CompareElement(const Hero& a, const Hero& b) { return ElementFirst(a, b); }
int RosterData::CompareElement(const Car& a, const Car& b) { return ElementFirst(a, b); }

template <class T> static auto CompareBy(RosterData::eSortOrder sort) -> int (*)(const T&, const T&)
{
    switch (sort) {
    case RosterData::eSortOrder::RARITY: return &RosterData::CompareRarity;
    case RosterData::eSortOrder::POWER: return &RosterData::ComparePower;
    case RosterData::eSortOrder::ELEMENT: return &RosterData::CompareElement;
    default: return &RosterData::CompareName;
    }
}

int (*RosterData::GetCompareFunc(eSortOrder sort))(const Hero&, const Hero&) { return CompareBy<Hero>(sort); }
int (*RosterData::GetCarCompareFunc(eSortOrder sort))(const Car&, const Car&) { return CompareBy<Car>(sort); }

// By team first, each asked for once: those without one come last.
template <class T, class TeamOf, class Compare>
static void SortByTeam(std::vector<std::shared_ptr<T>>& list, TeamOf teamOf, Compare compare)
{
    std::vector<std::pair<std::string, std::shared_ptr<T>>> keyed;
    for (auto& item : list) keyed.emplace_back(teamOf(*item), item);
    std::ranges::stable_sort(keyed, [&](const auto& a, const auto& b) {
        if (a.first.empty() != b.first.empty()) return b.first.empty();
        const int teams = a.first == b.first ? 0 : CompareText(a.first, b.first);
        return teams ? teams < 0 : compare(*a.second, *b.second) < 0;
    });
    std::ranges::transform(keyed, list.begin(), [](auto& entry) { return std::move(entry.second); });
}

RosterData::Heroes RosterData::GetAllHeroes(eSortOrder sort) const
{
    Heroes heroes = m_heroes;
    if (sort != eSortOrder::NONE)
        SortByTeam(heroes, [this](const Hero& hero) { return GetFirstTeamIdContainingHero(hero.m_id); }, GetCompareFunc(sort));
    return heroes;
}

RosterData::Cars RosterData::GetAllCars(eSortOrder sort, eElement element) const
{
    Cars cars;
    for (const CarPtr& car : m_cars)
        if (element == eElement::Empty || car->GetElement() == element) cars.push_back(car);
    if (sort != eSortOrder::NONE)
        SortByTeam(
            cars, [this](const Car& car) { return GetFirstTeamIdContaining(car); },
            [compare = GetCarCompareFunc(sort)](const Car& a, const Car& b) {
                const int order = compare(a, b);
                return order ? order : CompareText(a.m_defId, b.m_defId);
            });
    return cars;
}
