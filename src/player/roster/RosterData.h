#pragma once
// The heroes, cars and teams of the player. The server fills and corrects them; requests change them at once by the operations that begin
// with "_" and those of the teams. Screens keep the records: after a new roster IsInRoster tells which still count.
#include "gamedata/AssetKeys.h"
#include "player/PlayerModel.h"
#include "player/roster/RosterCar.h"
#include "player/roster/RosterHero.h"
#include "player/roster/RosterTeam.h"
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictWriter;
}

class RosterData : public PlayerModel {
public:
    using Hero = RosterHero;
    using Car = RosterCar;
    using Team = RosterTeam;
    using HeroPtr = std::shared_ptr<Hero>;
    using CarPtr = std::shared_ptr<Car>;
    using Heroes = std::vector<HeroPtr>; // with none for an empty place, where a team is meant
    using Cars = std::vector<CarPtr>;
    using Uids = std::vector<std::string>;
    static constexpr int MAX_TEAM_SIZE = int(Team::MAX_TEAM_SIZE), BATTLE_ITEM_SLOTS = int(Team::BATTLE_ITEM_SLOTS);
    enum class eAttackTeam { DEFAULT, RAID, TITAN, NON_ROSTER }; // which kind of battle remembers its own team
    enum class eSortOrder { POWER, RARITY, ELEMENT, NAME, NONE };

    RosterData();
    void Login(); // the player is known now, and with it what this device remembers

    engine::Event<> m_rosterUpdated;

    // Heroes and cars
    int GetCapacity() const;
    int GetHeroCount() const { return int(m_heroes.size()); }
    int GetCarCount() const { return int(m_cars.size()); }
    HeroPtr GetHero(int index) const { return m_heroes.at(size_t(index)); }
    HeroPtr GetHero(std::string_view id) const;
    CarPtr GetCar(std::string_view id) const;
    const Heroes& GetHeroes() const { return m_heroes; }
    const Cars& GetCars() const { return m_cars; }
    bool IsInRoster(const Hero* hero) const; // that very record
    bool IsInRoster(const Car* car) const;
    bool HasHeroOfDefId(std::string_view defId) const;
    void GetRequiredAssetBundles(AssetKeys& keys) const;
    void _IncreaseCapacity(int extraCapacity) { m_additionalCapacity += extraCapacity; }
    void _LevelUpCar(std::string_view carId);
    void RemoveHero(const HeroPtr& hero);
    void RemoveCar(const CarPtr& car);

    // Teams. A numbered one is the player's own, others serve special battles.
    Uids GetTeamIds() const; // of the numbered ones
    bool IsRosterTeam(std::string_view teamId) const { return bool(FindTeam(teamId)); }
    std::shared_ptr<Team> GetTeam(std::string_view teamId) const { return FindTeam(teamId); } // none when there is no such
    Uids GetTeamHeroes(std::string_view teamId) const;
    Uids GetTeamCars(std::string_view teamId) const;
    std::vector<eResourceType> GetItemsForTeam(std::string_view teamId) const;
    void AddTeam(std::string_view teamId, const Uids& heroUids); // or gives one other heroes
    void SetItems(std::string_view teamId, const std::vector<eResourceType>& items);
    void SetCars(std::string_view teamId, const Uids& cars);
    const std::string& GetDefenseTeamId() const { return m_defenseTeam; }
    void SetDefenseTeamId(std::string_view teamId);
    std::string GetAttackTeamId(eAttackTeam mode) const; // the first numbered one unless another was chosen
    void SetAttackTeamId(std::string_view teamId, eAttackTeam mode);
    Heroes GetAttackTeam(eAttackTeam mode) const;
    Cars GetAttackTeamCars(eAttackTeam mode) const;
    std::string GetFirstTeamIdContainingHero(std::string_view heroUid) const; // among the numbered ones; empty when none has it
    std::string GetFirstTeamIdContaining(const Car& car) const;               // among all
    std::string GetTeamString(std::string_view heroUid) const;                // the numbered teams with it: "1 3"
    std::string GetTeamString(const Car& car) const;
    int GetTeamPower(std::string_view teamId) const;
    static int GetTeamPower(const Heroes& heroes, const Cars& cars);

    // Lists: members of teams first, by team, then in the order that is asked for. Comparisons are below 0 when the first comes first.
    Heroes GetAllHeroes(eSortOrder sort) const;
    Cars GetAllCars(eSortOrder sort, eElement element = eElement::Empty) const; // Empty takes any colour
    static int ComparePower(const Hero& a, const Hero& b);
    static int CompareRarity(const Hero& a, const Hero& b);
    static int CompareElement(const Hero& a, const Hero& b);
    static int CompareName(const Hero& a, const Hero& b);
    static int ComparePower(const Car& a, const Car& b);
    static int CompareRarity(const Car& a, const Car& b);
    static int CompareElement(const Car& a, const Car& b);
    static int CompareName(const Car& a, const Car& b);
    static int (*GetCompareFunc(eSortOrder sort))(const Hero&, const Hero&);
    static int (*GetCarCompareFunc(eSortOrder sort))(const Car&, const Car&);

    // What the player hasn't looked at yet, and what must not be fed or scrapped. This device remembers both.
    void AddNewHeroes(const Heroes& heroes);
    void AddNewCars(const Cars& cars);
    const Uids& GetNewHeroes() const { return m_newHeroes; }
    const Uids& GetNewCars() const { return m_newCars; }
    void ClearNewHeroes();
    void ClearNewCars();
    void ToggleLocked(const Hero& hero);
    void ToggleLocked(const Car& car);
    bool IsLocked(const Hero& hero) const;
    bool IsLocked(const Car& car) const;

    // What the server and analytics hear of a team that has fought
    void AddTeamServerLogicStats(std::string_view id, std::string_view teamId, ZT::DictWriter& writer) const;
    static void AddTeamServerLogicStats(std::string_view id, ZT::DictWriter& writer, const Heroes& heroes, const Cars& cars);
    void AddTeamAnalytics(const engine::Value& dict, std::string_view teamId, std::string_view prefix) const;
    static void AddTeamAnalytics(const engine::Value& dict, const Heroes& heroes, const Cars& cars, std::string_view prefix);

private:
    void SetRoster(ZT::DictReader& reader);
    void UpdateRoster(ZT::DictReader& reader);
    void UpdateTeams(ZT::DictReader& reader);
    void SerialiseTeams(ZT::DictReader& reader);
    void LoadAttackTeams();
    void SaveAttackTeams() const;
    void LoadLocks();
    std::shared_ptr<Team> FindTeam(std::string_view teamId) const;
    Heroes FindHeroes(const Uids& uids) const;
    Cars FindCars(const Uids& uids) const;

    int m_additionalCapacity = 0;
    Heroes m_heroes;
    Cars m_cars;
    std::vector<std::shared_ptr<Team>> m_teams; // in the order in which they first came
    std::string m_defenseTeam;
    Uids m_newHeroes, m_newCars;
    std::vector<std::pair<eAttackTeam, std::string>> m_attackTeams;
    Uids m_lockedHeroes, m_lockedCars;
};
ENUM_NAMES(RosterData::eAttackTeam, DEFAULT, RAID, TITAN, NON_ROSTER)
ENUM_NAMES(RosterData::eSortOrder, POWER, RARITY, ELEMENT, NAME, NONE)

namespace PlayerData {
RosterData* GetRoster();
}
