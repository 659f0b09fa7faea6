// The roster's teams.
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/roster/RosterData.h"
#include <fmt/ranges.h>

static constexpr const char* ATTACK_TEAMS = "attack_teams"; // "DEFAULT:1,RAID:2"

static bool IsNumbered(std::string_view teamId)
{
    int number = 0;
    const auto [end, error] = std::from_chars(teamId.data(), teamId.data() + teamId.size(), number);
    return error == std::errc() && end == teamId.data() + teamId.size();
}

template <class T> static bool Has(const std::vector<T>& list, std::string_view item)
{
    return std::ranges::find(list, item) != list.end();
}

std::shared_ptr<RosterTeam> RosterData::FindTeam(std::string_view teamId) const { return FindRow(m_teams, &Team::m_id, teamId); }

void RosterData::SerialiseTeams(ZT::DictReader& reader)
{
    reader.Push("teams");
    const engine::Value block = reader.GetHashtable();
    auto teams = m_teams;
    for (const auto [id, uids] : block.Entries()) {
        if (id == "def" || id == "items" || id == "cars") continue;
        const auto team = std::make_shared<Team>(std::string(id));
        reader.Serialise(id, team->m_heroes);
        const auto known = std::ranges::find(teams, id, [](const auto& one) -> std::string_view { return one->m_id; });
        known != teams.end() ? void(*known = team) : teams.push_back(team);
    }
    m_teams = std::move(teams);
    if (block.Contains("def")) m_defenseTeam = block["def"].AsText();
    const engine::Value &items = block["items"], &cars = block["cars"];
    for (const auto& team : m_teams) {
        const engine::Value names = items[team->m_id];
        if (team->m_items.size() < Team::BATTLE_ITEM_SLOTS) team->m_items.resize(Team::BATTLE_ITEM_SLOTS, eResourceType::NUM);
        for (size_t slot = 0; slot < std::min(names.Size(), Team::BATTLE_ITEM_SLOTS) && names.IsList(); ++slot) {
            const std::string_view name = names[slot].AsText();
            team->m_items[slot] = name.empty() ? eResourceType::NUM : engine::ParseEnum<eResourceType>(name).value_or(eResourceType());
        }
        if (cars[team->m_id].IsList()) {
            team->m_cars.clear();
            for (const engine::Value& uid : cars[team->m_id].Items()) team->m_cars.emplace_back(uid.AsText());
        }
    }
    reader.Pop();
}

RosterData::Uids RosterData::GetTeamIds() const
{
    Uids ids;
    for (const auto& team : m_teams)
        if (IsNumbered(team->m_id)) ids.push_back(team->m_id);
    return ids;
}

RosterData::Uids RosterData::GetTeamHeroes(std::string_view teamId) const
{
    const auto team = FindTeam(teamId);
    return team ? team->m_heroes : Uids();
}

RosterData::Uids RosterData::GetTeamCars(std::string_view teamId) const
{
    const auto team = FindTeam(teamId);
    return team ? team->m_cars : Uids();
}

std::vector<eResourceType> RosterData::GetItemsForTeam(std::string_view teamId) const
{
    const auto team = FindTeam(teamId);
    return team ? team->m_items : std::vector<eResourceType>();
}

void RosterData::AddTeam(std::string_view teamId, const Uids& heroUids)
{
    auto team = FindTeam(teamId);
    if (!team) {
        if (IsNumbered(teamId) && int(m_teams.size()) >= LevelingParams::Instance()->m_maxTeams) Debug::LogError("Team limit exceeded");
        team = m_teams.emplace_back(std::make_shared<Team>(std::string(teamId)));
    }
    team->m_heroes = heroUids;
}

void RosterData::SetItems(std::string_view teamId, const std::vector<eResourceType>& items)
{
    if (const auto team = FindTeam(teamId)) team->m_items = items;
}

void RosterData::SetCars(std::string_view teamId, const Uids& cars)
{
    if (const auto team = FindTeam(teamId)) team->m_cars = cars;
}

void RosterData::SetDefenseTeamId(std::string_view teamId)
{
    if (FindTeam(teamId)) m_defenseTeam = teamId;
}

std::string RosterData::GetAttackTeamId(eAttackTeam mode) const
{
    for (const auto& [known, teamId] : m_attackTeams)
        if (known == mode) return teamId;
    const Uids ids = GetTeamIds();
    return ids.empty() ? std::string() : ids.front();
}

void RosterData::SetAttackTeamId(std::string_view teamId, eAttackTeam mode)
{
    const auto known = std::ranges::find(m_attackTeams, mode, [](const auto& entry) { return entry.first; });
    known != m_attackTeams.end() ? void(known->second = teamId) : void(m_attackTeams.emplace_back(mode, teamId));
    SaveAttackTeams();
}

void RosterData::SaveAttackTeams() const
{
    Uids parts;
    for (const auto& [mode, teamId] : m_attackTeams) parts.push_back(engine::EnumText(mode) + ":" + teamId);
    ZT::PerPlayerPrefs::SetString(ATTACK_TEAMS, fmt::format("{}", fmt::join(parts, ",")));
}

void RosterData::LoadAttackTeams()
{
    for (const std::string& part : ZT::StringUtils::Split(ZT::PerPlayerPrefs::GetString(ATTACK_TEAMS), ',')) {
        const Uids pieces = ZT::StringUtils::Split(part, ':');
        const auto mode = engine::EnumTable::Of<eAttackTeam>().Number(pieces[0]);
        if (pieces.size() != 2 || !mode) continue;
        std::erase_if(m_attackTeams, [&](const auto& entry) { return entry.first == eAttackTeam(*mode); });
        m_attackTeams.emplace_back(eAttackTeam(*mode), pieces[1]);
    }
}

RosterData::Heroes RosterData::FindHeroes(const Uids& uids) const
{
    Heroes heroes;
    for (const std::string& uid : uids) heroes.push_back(GetHero(uid));
    return heroes;
}

RosterData::Cars RosterData::FindCars(const Uids& uids) const
{
    Cars cars;
    for (const std::string& uid : uids) cars.push_back(GetCar(uid));
    return cars;
}

RosterData::Heroes RosterData::GetAttackTeam(eAttackTeam mode) const { return FindHeroes(GetTeamHeroes(GetAttackTeamId(mode))); }
RosterData::Cars RosterData::GetAttackTeamCars(eAttackTeam mode) const { return FindCars(GetTeamCars(GetAttackTeamId(mode))); }

std::string RosterData::GetFirstTeamIdContainingHero(std::string_view heroUid) const
{
    for (const auto& team : m_teams)
        if (IsNumbered(team->m_id) && Has(team->m_heroes, heroUid)) return team->m_id;
    return {};
}

std::string RosterData::GetFirstTeamIdContaining(const Car& car) const
{
    for (const auto& team : m_teams)
        if (Has(team->m_cars, car.m_id)) return team->m_id;
    return {};
}

static std::string NumberedTeamsWith(const std::vector<std::shared_ptr<RosterTeam>>& teams, RosterData::Uids RosterTeam::* members,
                                     std::string_view uid)
{
    RosterData::Uids ids;
    for (const auto& team : teams)
        if (IsNumbered(team->m_id) && Has(*team.*members, uid)) ids.push_back(team->m_id);
    return fmt::format("{}", fmt::join(ids, " "));
}

std::string RosterData::GetTeamString(std::string_view heroUid) const { return NumberedTeamsWith(m_teams, &Team::m_heroes, heroUid); }
std::string RosterData::GetTeamString(const Car& car) const { return NumberedTeamsWith(m_teams, &Team::m_cars, car.m_id); }

int RosterData::GetTeamPower(std::string_view teamId) const
{
    return GetTeamPower(FindHeroes(GetTeamHeroes(teamId)), FindCars(GetTeamCars(teamId)));
}

int RosterData::GetTeamPower(const Heroes& heroes, const Cars& cars)
{
    int power = 0;
    for (const HeroPtr& hero : heroes) power += hero ? hero->GetPower() : 0;
    for (const CarPtr& car : cars) power += car ? car->GetPower() : 0;
    return power;
}

// What this device remembers of the player

static constexpr const char *NEW_HEROES = "new_heroes", *NEW_CARS = "new_cars", *KNOWN_HEROES = "known_heroes", *KNOWN_CARS = "known_cars",
                            *LOCKED_HEROES = "LockedHeroes", *LOCKED_CARS = "LockedCars";

static void Load(const char* key, char separator, RosterData::Uids& list)
{
    const std::string stored = ZT::PerPlayerPrefs::GetString(key);
    if (!stored.empty()) list = ZT::StringUtils::Split(stored, separator);
}

static void SaveNew(const char* key, const RosterData::Uids& list)
{
    ZT::PerPlayerPrefs::SetString(key, fmt::format("{}", fmt::join(list, ",")));
    ZT::PerPlayerPrefs::Save();
}

static void ToggleLock(const char* key, RosterData::Uids& list, const std::string& uid)
{
    if (!std::erase(list, uid)) list.push_back(uid);
    list.empty() ? ZT::PerPlayerPrefs::DeleteKey(key) : ZT::PerPlayerPrefs::SetString(key, fmt::format("{}", fmt::join(list, ";")));
}

template <class List> static void SaveKnown(const char* key, const List& owned)
{
    RosterData::Uids known;
    for (const auto& one : owned) known.push_back(one->m_id);
    SaveNew(key, known);
}

// Whoever has come since the player last looked is new, also when the game ended before it could say so. Who has gone again isn't.
template <class List> static void FindNew(const char* knownKey, const List& owned, RosterData::Uids& fresh)
{
    std::erase_if(fresh,
                  [&](const std::string& uid) { return std::ranges::none_of(owned, [&](const auto& one) { return one->m_id == uid; }); });
    if (!ZT::PerPlayerPrefs::HasKey(knownKey)) return SaveKnown(knownKey, owned);
    RosterData::Uids known;
    Load(knownKey, ',', known);
    std::ranges::sort(known);
    for (const auto& one : owned)
        if (!std::ranges::binary_search(known, one->m_id) && !std::ranges::count(fresh, one->m_id)) fresh.push_back(one->m_id);
}

void RosterData::Login()
{
    Load(NEW_HEROES, ',', m_newHeroes);
    Load(NEW_CARS, ',', m_newCars);
    FindNew(KNOWN_HEROES, GetHeroes(), m_newHeroes);
    FindNew(KNOWN_CARS, GetCars(), m_newCars);
    LoadAttackTeams();
}

void RosterData::LoadLocks()
{
    m_lockedHeroes.clear();
    m_lockedCars.clear();
    Load(LOCKED_HEROES, ';', m_lockedHeroes);
    Load(LOCKED_CARS, ';', m_lockedCars);
}

void RosterData::AddNewHeroes(const Heroes& heroes)
{
    for (const HeroPtr& hero : heroes) m_newHeroes.push_back(hero->m_id);
    SaveNew(NEW_HEROES, m_newHeroes);
}

void RosterData::AddNewCars(const Cars& cars)
{
    for (const CarPtr& car : cars) m_newCars.push_back(car->m_id);
    SaveNew(NEW_CARS, m_newCars);
}

void RosterData::ClearNewHeroes()
{
    m_newHeroes.clear();
    SaveNew(NEW_HEROES, m_newHeroes);
    SaveKnown(KNOWN_HEROES, m_heroes);
}

void RosterData::ClearNewCars()
{
    m_newCars.clear();
    SaveNew(NEW_CARS, m_newCars);
    SaveKnown(KNOWN_CARS, m_cars);
}

void RosterData::ToggleLocked(const Hero& hero)
{
    if (IsInRoster(&hero)) ToggleLock(LOCKED_HEROES, m_lockedHeroes, hero.m_id);
}

void RosterData::ToggleLocked(const Car& car)
{
    if (IsInRoster(&car)) ToggleLock(LOCKED_CARS, m_lockedCars, car.m_id);
}

bool RosterData::IsLocked(const Hero& hero) const { return IsInRoster(&hero) && Has(m_lockedHeroes, hero.m_id); }
bool RosterData::IsLocked(const Car& car) const { return IsInRoster(&car) && Has(m_lockedCars, car.m_id); }
