/*
 * Holds the player's heroes and cars and applies what the server sends about them. A full roster
 * builds fresh lists and swaps them in, while an update changes the present records in place and
 * then removes the named ones. After each message m_rosterUpdated fires, once the lists are
 * complete. Lookups go by uid, but IsInRoster goes by the record itself, which is how holders of
 * an old pointer learn that it no longer counts.
 */
#include "player/roster/RosterData.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "player/SoundNumbers.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "rules/RosterPlaces.h"

using ZT::DictReader;

RosterData::RosterData()
{
    Handle("setRoster", &RosterData::SetRoster);
    Handle("updateRoster", &RosterData::UpdateRoster);
    Handle("updateTeams", &RosterData::UpdateTeams);
}

// The records under a key, each with its uid: new ones are added, those that are there get what is told.
template <class T> static void ReadRecords(DictReader& reader, std::string_view key, std::vector<std::shared_ptr<T>>& list)
{
    // The keys are views into the m_id of the records. Records live on the heap behind shared
    // pointers, so the views stay valid while the list grows, but no m_id may change meanwhile. A
    // new record is therefore entered under its own m_id and not under the uid of the callback.
    std::map<std::string_view, std::shared_ptr<T>> known;
    for (const auto& item : list) known.emplace(item->m_id, item);
    reader.IterateHashtable(key, [&](const std::string& uid) {
        auto found = known.find(uid);
        if (found == known.end()) {
            list.push_back(std::make_shared<T>());
            list.back()->m_id = uid;
            found = known.emplace(list.back()->m_id, list.back()).first;
        }
        found->second->Serialise(reader);
    });
}

template <class T> static void RemoveRecords(DictReader& reader, std::string_view key, std::vector<std::shared_ptr<T>>& list)
{
    RosterData::Uids removed;
    reader.Serialise(key, removed);
    if (!removed.empty()) std::erase_if(list, [&](const auto& item) { return std::ranges::find(removed, item->m_id) != removed.end(); });
}

void RosterData::SetRoster(ZT::DictReader& reader)
{
    constexpr int MOST_PLACES = 10'000; // each is shown
    SerialiseWithin(reader, "capacity", m_additionalCapacity, 0, MOST_PLACES);
    // Starting from empty lists makes every hero and car a new record, so pointers kept from
    // before fail IsInRoster even when the uid is the same.
    Heroes heroes;
    Cars cars;
    ReadRecords(reader, "heroes", heroes);
    ReadRecords(reader, "cars", cars);
    SerialiseTeams(reader);
    m_heroes = std::move(heroes); // when something of it can't be read the player keeps what is there
    m_cars = std::move(cars);
    Analytics::DoUserUpdate();
    LoadLocks();
    m_rosterUpdated();
}

void RosterData::UpdateRoster(ZT::DictReader& reader)
{
    ReadRecords(reader, "heroes", m_heroes);
    // Removal comes after reading, so a uid that is in both parts of the message ends up removed.
    RemoveRecords(reader, "removed_heroes", m_heroes);
    ReadRecords(reader, "cars", m_cars);
    RemoveRecords(reader, "removed_cars", m_cars);
    m_rosterUpdated();
}

void RosterData::UpdateTeams(ZT::DictReader& reader)
{
    SerialiseTeams(reader);
    m_rosterUpdated();
}

int RosterData::GetCapacity() const { return RosterPlaces::Get(PlayerData::GetLevel(), m_additionalCapacity); }

RosterData::HeroPtr RosterData::GetHero(std::string_view id) const { return id.empty() ? nullptr : FindRow(m_heroes, &Hero::m_id, id); }
RosterData::CarPtr RosterData::GetCar(std::string_view id) const { return id.empty() ? nullptr : FindRow(m_cars, &Car::m_id, id); }

bool RosterData::IsInRoster(const Hero* hero) const { return hero && std::ranges::find(m_heroes, hero, &HeroPtr::get) != m_heroes.end(); }
bool RosterData::IsInRoster(const Car* car) const { return car && std::ranges::find(m_cars, car, &CarPtr::get) != m_cars.end(); }

bool RosterData::HasHeroOfDefId(std::string_view defId) const
{
    return std::ranges::any_of(m_heroes, [&](const HeroPtr& hero) { return hero->m_defId == defId; });
}

void RosterData::GetRequiredAssetBundles(AssetKeys& keys) const
{
    // A car without a definition adds no bundles.
    for (const CarPtr& car : m_cars)
        if (car->GetDefinition()) car->GetDefinition()->GetRequiredAssetBundles(keys);
}

void RosterData::_LevelUpCar(std::string_view carId)
{
    const CarPtr car = GetCar(carId);
    // An unknown uid is logged and changes nothing; listeners aren't told either.
    if (!car) return Debug::LogErrorCat("No car to level up: ", std::string(carId));
    car->_LevelUp();
    m_rosterUpdated();
}

void RosterData::RemoveHero(const HeroPtr& hero)
{
    // Its lock and its mark as new go with the hero, so neither list keeps a uid without a record.
    // Teams aren't touched and m_rosterUpdated isn't raised here.
    std::erase(m_heroes, hero);
    if (!hero) return;
    std::erase(m_lockedHeroes, hero->m_id);
    std::erase(m_newHeroes, hero->m_id);
}

void RosterData::RemoveCar(const CarPtr& car)
{
    // Works as for heroes: a null pointer ends it before any uid is read.
    std::erase(m_cars, car);
    if (!car) return;
    std::erase(m_lockedCars, car->m_id);
    std::erase(m_newCars, car->m_id);
}
