// The heroes and cars to choose from, and the team that fills itself.
#include "battle/board/Cell.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/TextOrder.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "player/clan/PlayerClanData.h"
#include "player/roster/RosterData.h"
#include "player/versus/WarData.h"
#include "screens/crew/heroes/HeroSortOrderWidget.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/dd/Variables.h"
#include "ui/lists/UIGridPopulator.h"
#include <fmt/ranges.h>

using engine::Value, ZT::CompareText, ZT::ListExtensions::GetMax;

// Builds the lists of heroes and cars to choose from and fills the empty places of a team from the
// roster. FindTeamsOf marks each entry with the ids of the teams it is in, the refresh methods
// sort by those marks and hand the result to a grid, and UpdateRoster later renews a single entry
// without sorting again. Autofill has to place heroes before cars, because a car is picked by the
// element of the hero in the same place. HasPlacesToFill runs the same autofill on a copy, so
// asking and doing follow the same rules.
static RosterData& Roster() { return *PlayerData::GetRoster(); }

// With which teams they are marked. Those that are being changed count as they are now.

void EditTeamScreen::RosterItem::CacheRosterString() { m_rosterString = fmt::format("{}", fmt::join(m_rosterTeams, " ")); }

// Decides where the marks come from: true takes them from m_teams, which this screen edits, false
// from the teams the roster holds.
bool EditTeamScreen::IsUsingRosterTeams() const
{
    return m_mode != eMode::WAR_ATTACK && m_mode != eMode::WAR_DEFENCE && m_attackTeam != RosterData::eAttackTeam::NON_ROSTER;
}

// The member pointer picks the hero or the car list of a team, so one method serves both kinds.
// The ids keep the order in which the teams are visited, which matters because the hero sort looks
// at the first one.
void EditTeamScreen::FindTeamsOf(RosterItem& item, MemberList members) const
{
    item.m_rosterTeams.clear();
    const auto add = [&](const RosterData::Team& team) {
        if (std::ranges::count(team.*members, item.Id())) item.m_rosterTeams.push_back(team.m_id);
    };
    if (IsUsingRosterTeams())
        for (const TeamPtr& team : m_teams) add(*team);
    else
        for (const std::string& id : Roster().GetTeamIds()) add(*Roster().GetTeam(id));
    item.CacheRosterString();
}

template <class T>
void EditTeamScreen::UpdateRoster(const std::vector<std::shared_ptr<T>>& items, const std::string& id, MemberList members)
{
    // An empty id stands for an empty place, so callers may pass on whatever was there before.
    if (id.empty()) return;
    for (const std::shared_ptr<T>& item : items) {
        if (item->Id() != id) continue;
        // Marks taken from m_teams change with each edit and are found anew; otherwise the entry
        // is only told to redraw. Its position in the list stays the same until the next refresh.
        if (IsUsingRosterTeams()) FindTeamsOf(*item, members);
        return item->m_updated();
    }
}

void EditTeamScreen::UpdateRosterHero(const std::string& heroId) { UpdateRoster(m_rosterHeroes, heroId, &RosterData::Team::m_heroes); }
void EditTeamScreen::UpdateRosterCar(const std::string& carId) { UpdateRoster(m_rosterCars, carId, &RosterData::Team::m_cars); }

// The lists

void EditTeamScreen::RefreshHeroSelectList()
{
    m_rosterHeroes.clear();
    for (const RosterData::HeroPtr& hero : Roster().GetHeroes())
        if (IsAllowed(*hero)) m_rosterHeroes.push_back(std::make_shared<RosterHero>(hero));
    // Has to come before the sort, whose comparison reads m_rosterTeams.
    for (const auto& hero : m_rosterHeroes) FindTeamsOf(*hero, &RosterData::Team::m_heroes);

    const auto compare = RosterData::GetCompareFunc(m_sortPopup->SortOrder);
    // Members of the current team come first, then those of other teams by their first team id,
    // then those without a team; the chosen order decides within a group. With team 2 on show, a
    // hero in team 2 comes before one in team 1, and one in no team comes last.
    std::ranges::stable_sort(m_rosterHeroes, [&](const auto& a, const auto& b) {
        const auto isHere = [this](const RosterHero& hero) { return std::ranges::count(hero.m_rosterTeams, CurrentTeamId()) > 0; };
        if (isHere(*a) != isHere(*b)) return isHere(*a);
        if (a->m_rosterTeams.empty() != b->m_rosterTeams.empty()) return b->m_rosterTeams.empty();
        // Here both have teams or neither has, so b has a first id whenever a has one.
        if (!a->m_rosterTeams.empty())
            if (const int order = CompareText(a->m_rosterTeams[0], b->m_rosterTeams[0])) return order < 0;
        return compare(*a->m_item, *b->m_item) < 0;
    });
    m_heroGrid->Populate(Value::NewList(m_rosterHeroes));
    // An empty list is reported only while a restriction is set.
    m_dd->SetVariable("has_no_heroes", m_rosterHeroes.empty() && !m_heroRestriction.empty());
    const auto fighters = std::ranges::count_if(m_rosterHeroes, [](const auto& hero) { return hero->m_item->CanFight(); });
    m_dd->SetVariable("has_no_others", fighters > 0 && fighters <= RosterData::MAX_TEAM_SIZE);
}

void EditTeamScreen::RefreshCarSelectList()
{
    m_rosterCars.clear();
    // Empty both when no car place is chosen and when the chosen one has no hero. Either way the
    // list stays empty without an error; only an id the roster doesn't know is logged.
    const std::string driver = SelectedHeroForCar();
    const RosterData::HeroPtr hero = Roster().GetHero(driver);
    if (!hero && !driver.empty()) Debug::LogError("Unknown hero " + driver + " in team", this);
    if (hero)
        for (const RosterData::CarPtr& car : Roster().GetAllCars(RosterData::eSortOrder::NONE, hero->GetElement()))
            m_rosterCars.push_back(std::make_shared<RosterCar>(car));
    for (const auto& car : m_rosterCars) FindTeamsOf(*car, &RosterData::Team::m_cars);

    const auto compare = RosterData::GetCarCompareFunc(m_carSortPopup->SortOrder);
    std::ranges::stable_sort(m_rosterCars, [&](const auto& a, const auto& b) {
        // Cars are grouped by the whole string of team ids, those without a team last. Unlike in
        // the hero list, the current team gets no precedence.
        if (a->m_rosterString.empty() != b->m_rosterString.empty()) return b->m_rosterString.empty();
        const int order = CompareText(a->m_rosterString, b->m_rosterString);
        return order ? order < 0 : compare(*a->m_item, *b->m_item) < 0;
    });
    m_carGrid->Populate(Value::NewList(m_rosterCars));
    m_dd->SetVariable("has_no_cars", m_rosterCars.empty());
}

int EditTeamScreen::GetIndex(const RosterData::Hero& hero) const
{
    // Compares addresses, not ids: another object with the same id gives -1.
    const auto found = std::ranges::find(m_rosterHeroes, &hero, [](const auto& entry) { return entry->m_item.get(); });
    return found == m_rosterHeroes.end() ? -1 : int(found - m_rosterHeroes.begin());
}

// A team that fills itself

// The strongest one that fits leaves the list; none when nothing fits.
template <class T> static std::shared_ptr<T> Take(std::vector<std::shared_ptr<T>>& strongestFirst, eElement element)
{
    const auto found = std::ranges::find(strongestFirst, element, [](const auto& item) { return item->GetElement(); });
    if (found == strongestFirst.end()) return {};
    // The pointer is copied first, because erase destroys the entry that found refers to.
    const std::shared_ptr<T> taken = *found;
    strongestFirst.erase(found);
    return taken;
}

// The team on show is not written to, but entries of the open list may still be told to redraw
// while the copy is filled.
bool EditTeamScreen::HasPlacesToFill()
{
    Team trial(static_cast<const RosterData::Team&>(*CurrentTeam())); // as it is now, not as it was sent
    AutofillHeroes(trial);
    AutofillCars(trial);
    return trial.HasChanges();
}

void EditTeamScreen::OnAutofillTeam()
{
    AutofillHeroes(*CurrentTeam());
    AutofillCars(*CurrentTeam());
    UpdateCars();
    ShowCurrentTeamStats();
}

// Each place goes to a colour of which the team has fewest.
void EditTeamScreen::AutofillHeroes(Team& team)
{
    // The element travels with its count because the sort below reorders the pairs.
    struct ElementCount {
        eElement m_element;
        int m_count;
    };
    std::vector<ElementCount> colours;
    for (const eElement colour : Cell::ALL_COLOURS) colours.push_back({colour, 0});
    const auto count = [&](eElement element) {
        for (ElementCount& colour : colours) colour.m_count += colour.m_element == element;
    };

    RosterData::Heroes candidates;
    const auto& usedHeroes = PlayerData::GetClanData()->GetWarData().m_usedHeroes;
    for (const RosterData::HeroPtr& hero : Roster().GetHeroes()) {
        // Heroes who already have a seat count for their colour and are no candidates, so nobody
        // is seated twice.
        if (std::ranges::count(team.m_heroes, hero->m_id)) {
            count(hero->GetElement());
            continue;
        }
        // Heroes used in the war are left out whatever m_mode is.
        if (hero->CanFight() && !usedHeroes.contains(hero->m_id) && IsAllowed(*hero)) candidates.push_back(hero);
    }
    ZT::ListExtensions::SortDescending(candidates, [](const RosterData::HeroPtr& hero) { return hero->GetPower(); });

    for (int place = 0; place < RosterData::MAX_TEAM_SIZE; ++place) {
        if (!team.m_heroes[size_t(place)].empty()) continue;
        // With red 2, green 1 and the others 0, a free place goes to a colour with 0, which then
        // counts 1, so the next place goes to another with 0. Green and red get their turn only
        // when no candidate of the rarer colours is left.
        std::ranges::stable_sort(colours, {}, &ElementCount::m_count);
        for (const ElementCount& colour : colours) {
            const RosterData::HeroPtr hero = Take(candidates, colour.m_element);
            if (!hero) continue;
            team.m_heroes[size_t(place)] = hero->m_id;
            count(hero->GetElement());
            team.m_heroUpdated(place);
            UpdateRosterHero(hero->m_id);
            break;
        }
    }
}

void EditTeamScreen::AutofillCars(Team& team)
{
    RosterData::Cars candidates;
    // Cars of every element are candidates; Take picks the one that suits the hero.
    for (const RosterData::CarPtr& car : Roster().GetCars())
        if (!std::ranges::count(team.m_cars, car->m_id)) candidates.push_back(car);
    ZT::ListExtensions::SortDescending(candidates, [](const RosterData::CarPtr& car) { return car->GetPower(); });
    for (int place = 0; place < RosterData::MAX_TEAM_SIZE; ++place) {
        const RosterData::HeroPtr hero = Roster().GetHero(team.m_heroes[size_t(place)]);
        // A place without a hero gets no car, and a car that is already there stays.
        if (!hero || !team.m_cars[size_t(place)].empty()) continue;
        const RosterData::CarPtr car = Take(candidates, hero->GetElement());
        if (!car) continue;
        team.m_cars[size_t(place)] = car->m_id;
        team.m_heroUpdated(place);
        UpdateRosterCar(car->m_id);
    }
}

// Finds the first place with a hero but no car for whose element the roster has one, and suggests
// the car of highest rarity, not power. Without such a place it returns -1 and car is null.
int EditTeamScreen::GetFirstSlotWithVehicleSuggestion(RosterData::CarPtr& car) const
{
    car = nullptr;
    for (int place = 0; place < RosterData::MAX_TEAM_SIZE; ++place) {
        const RosterData::HeroPtr hero = Roster().GetHero(GetHeroInCurrentTeam(place));
        if (!hero || !GetCarInCurrentTeam(place).empty()) continue;
        const RosterData::Cars cars = Roster().GetAllCars(RosterData::eSortOrder::NONE, hero->GetElement());
        if (cars.empty()) continue;
        car = GetMax(cars, [](const RosterData::CarPtr& one) { return int(one->GetRarity()); });
        return place;
    }
    return -1;
}
