#pragma once
// Requests that change the player's heroes, cars and teams. Each shows its effect at once.
#include "gamedata/ResourceCollection.h"
#include "player/roster/RosterData.h"
#include "server/TransactionLogic.h"

class LevelUpHeroLogic : public TransactionLogic { // by feeding others to it
public:
    LevelUpHeroLogic(const RosterHero& hero, const RosterData::Heroes& feeders, bool hasXpBuff, bool hasSpecialChanceBuff,
                     bool isBonusWheelUnavailable, int levelsUpgraded);
    std::string_view GetHandlerID() const override { return "levelUpHero"; }
    int XpBonusPercent() const { return m_xpBonusPercent; } // on which the wheel lands
    bool GetSpecialSkillUpgraded() const { return m_specialUpgraded; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    int m_xpBonusPercent = 0;
    bool m_specialUpgraded = false;
};

class RerollLevelUpBonusLogic : public TransactionLogic {
public:
    RerollLevelUpBonusLogic(const RosterHero& hero, int gemsSpent);
    std::string_view GetHandlerID() const override { return "rerollLevelUpBonus"; }
    int XpBonusPercent() const { return m_xpBonusPercent; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    int m_xpBonusPercent = 0;
};

class LevelUpCarLogic : public TransactionLogic {
public:
    explicit LevelUpCarLogic(const RosterCar& car); // below its top level
    std::string_view GetHandlerID() const override { return "levelUpCar"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class SalvageCarLogic : public TransactionLogic {
public:
    explicit SalvageCarLogic(const RosterData::Cars& cars);
    std::string_view GetHandlerID() const override { return "salvageCar"; }
    const engine::Value& GetRewards() const { return m_rewards; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    engine::Value m_rewards;
};

class InstallCarComponentLogic : public TransactionLogic {
public:
    InstallCarComponentLogic(const RosterCar& car, int slotIndex, eResourceType componentId, bool isFree);
    std::string_view GetHandlerID() const override { return "installCarComponent"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class EditTeamLogic : public TransactionLogic {
public:
    EditTeamLogic(const std::string& teamId, const RosterData::Uids& heroUids, const std::vector<eResourceType>& items,
                  const RosterData::Uids& carUids);
    std::string_view GetHandlerID() const override { return "editTeam"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class SetDefenceTeamLogic : public TransactionLogic {
public:
    explicit SetDefenceTeamLogic(const std::string& teamId);
    std::string_view GetHandlerID() const override { return "setDefenceTeam"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class BuyRosterCapacity : public TransactionLogic {
public:
    explicit BuyRosterCapacity(int gems);
    std::string_view GetHandlerID() const override { return "buyRosterCapacity"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class AscendHeroLogic : public TransactionLogic {
public:
    explicit AscendHeroLogic(RosterData::HeroPtr hero);
    std::string_view GetHandlerID() const override { return "ascendHero"; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const RosterData::HeroPtr m_hero;
    const int m_oldAscension;
    const ResourceCollection m_cost;
};

// New heroes and cars, as records for the screen that shows them; the roster gets its own by push.
class SummonHeroLogic : public TransactionLogic {
public:
    enum class eCostType { PAID, FREE_DAILY, SUMMON_TOKEN, EPIC_HERO_TOKEN, EPIC_CAR_TOKEN, ALT_COST };
    SummonHeroLogic(const std::string& summonId, int numSummons, eCostType costType, const std::string& summonEvent);
    std::string_view GetHandlerID() const override { return "summonHero"; }
    const RosterData::Heroes& GetNewHeroes() const { return m_newHeroes; }
    const RosterData::Cars& GetNewCars() const { return m_newCars; }
    bool IsHeroOfTheMonth(const std::string& heroId) const { return std::ranges::count(m_heroesOfTheMonth, heroId) > 0; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    RosterData::Heroes m_newHeroes;
    RosterData::Cars m_newCars;
    RosterData::Uids m_heroesOfTheMonth;
};
ENUM_NAMES(SummonHeroLogic::eCostType, PAID, FREE_DAILY, SUMMON_TOKEN, EPIC_HERO_TOKEN, EPIC_CAR_TOKEN, ALT_COST)
