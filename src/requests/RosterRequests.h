/*
 * Declares one small class per server action, each passing the action's name to Request as a
 * template argument. A caller builds the object from its arguments, submits it and, for some of
 * them, reads the outcome through getters. HandleResponse fills the fields behind those getters,
 * so until the answer has come they give defaults such as 0, false or an empty list.
 */
#pragma once
// Requests that change the player's heroes, cars and teams. Each shows its effect at once.
#include "gamedata/ResourceCollection.h"
#include "player/roster/RosterData.h"
#include "server/TransactionLogic.h"

class LevelUpHeroLogic : public Request<"levelUpHero"> { // by feeding others to it
public:
    LevelUpHeroLogic(const RosterHero& hero, const RosterData::Heroes& feeders, bool hasXpBuff, bool hasSpecialChanceBuff,
                     bool isBonusWheelUnavailable, int levelsUpgraded);
    int XpBonusPercent() const { return m_xpBonusPercent; } // on which the wheel lands
    bool GetSpecialSkillUpgraded() const { return m_specialUpgraded; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    int m_xpBonusPercent = 0;
    bool m_specialUpgraded = false;
};

class RerollLevelUpBonusLogic : public Request<"rerollLevelUpBonus"> {
public:
    RerollLevelUpBonusLogic(const RosterHero& hero, int gemsSpent);
    int XpBonusPercent() const { return m_xpBonusPercent; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    int m_xpBonusPercent = 0;
};

class LevelUpCarLogic : public Request<"levelUpCar"> {
public:
    explicit LevelUpCarLogic(const RosterCar& car); // below its top level
};

class SalvageCarLogic : public Request<"salvageCar"> {
public:
    explicit SalvageCarLogic(const RosterData::Cars& cars);
    // The raw value under the answer's rewards key; whoever reads it has to interpret it.
    const engine::Value& GetRewards() const { return m_rewards; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    engine::Value m_rewards;
};

class InstallCarComponentLogic : public Request<"installCarComponent"> {
public:
    // slotIndex picks both the number of components required and the slot that is filled.
    InstallCarComponentLogic(const RosterCar& car, int slotIndex, eResourceType componentId, bool isFree);
};

class EditTeamLogic : public Request<"editTeam"> {
public:
    // An item may be eResourceType::NUM, for a slot left empty.
    EditTeamLogic(const std::string& teamId, const RosterData::Uids& heroUids, const std::vector<eResourceType>& items,
                  const RosterData::Uids& carUids);
};

class SetDefenceTeamLogic : public Request<"setDefenceTeam"> {
public:
    explicit SetDefenceTeamLogic(const std::string& teamId);
};

class BuyRosterCapacity : public Request<"buyRosterCapacity"> {
public:
    explicit BuyRosterCapacity(int gems);
};

class AscendHeroLogic : public Request<"ascendHero"> {
public:
    // The hero must not be null: its ascension and cost are read during construction, and this
    // very object is changed.
    explicit AscendHeroLogic(RosterData::HeroPtr hero);

protected:
    bool HandleResponse(const std::string& json) override;

private:
    // Has to stay declared before the next two fields, since members are initialised in this order
    // and those two read through it.
    const RosterData::HeroPtr m_hero;
    const int m_oldAscension;
    const ResourceCollection m_cost;
};

// New heroes and cars, as records for the screen that shows them; the roster gets its own by push.
class SummonHeroLogic : public Request<"summonHero"> {
public:
    // PAID alone makes the request spend gems locally.
    enum class eCostType { PAID, FREE_DAILY, SUMMON_TOKEN, EPIC_HERO_TOKEN, EPIC_CAR_TOKEN, ALT_COST };
    SummonHeroLogic(const std::string& summonId, int numSummons, eCostType costType, const std::string& summonEvent);
    const RosterData::Heroes& GetNewHeroes() const { return m_newHeroes; }
    const RosterData::Cars& GetNewCars() const { return m_newCars; }
    // Expects the m_id of a new hero, not its m_defId, because the list holds uids.
    bool IsHeroOfTheMonth(const std::string& heroId) const { return std::ranges::count(m_heroesOfTheMonth, heroId) > 0; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    RosterData::Heroes m_newHeroes;
    RosterData::Cars m_newCars;
    RosterData::Uids m_heroesOfTheMonth;
};
// Repeats the enum's values in the same order; a new cost type belongs in both places.
ENUM_NAMES(SummonHeroLogic::eCostType, PAID, FREE_DAILY, SUMMON_TOKEN, EPIC_HERO_TOKEN, EPIC_CAR_TOKEN, ALT_COST)
