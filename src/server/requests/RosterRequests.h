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
    static constexpr int PLACES = 5; // for each purchase
    explicit BuyRosterCapacity(int gems);
    std::string_view GetHandlerID() const override { return "buyRosterCapacity"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};
