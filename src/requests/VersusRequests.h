#pragma once
// Requests that end a battle against another player or a clan's titan. They read the battle's numbers when they are made.
#include "battle/BattleEnums.h"
#include "player/versus/WarData.h"
#include "server/TransactionLogic.h"
#include <array>

class FinishRaidLogic : public TransactionLogic {
public:
    enum class eResult { WON, WON_EMPTY_TEAM, LOST, QUIT, TIMED_OUT }; // the second: nobody was at home
    FinishRaidLogic(eResult result, const std::string& attackTeamId, int enemiesKilled, const std::array<int, 5>& coloursKilled);
    std::string_view GetHandlerID() const override { return "finishRaid"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};
ENUM_NAMES(FinishRaidLogic::eResult, WON, WON_EMPTY_TEAM, LOST, QUIT, TIMED_OUT)

// How a titan's stage was fought.
struct TitanBattle {
    std::string m_titanId;
    int m_stageIndex = 0;
    std::vector<int> m_enemyDamage; // by their places
    std::string m_teamId;
    float m_timeRemaining = 0; // seconds
    eMissionState m_state = eMissionState::Active;
    double m_startTime = 0, m_titanFinishTime = 0; // by the server's clock
};

class FinishTitanBattleLogic : public TransactionLogic {
public:
    explicit FinishTitanBattleLogic(const TitanBattle& battle);
    std::string_view GetHandlerID() const override { return "finishTitanBattle"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class QuitTitanLogic : public TransactionLogic {
public:
    explicit QuitTitanLogic(const std::string& titanId);
    std::string_view GetHandlerID() const override { return "quitTitan"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class FinishWarAttackLogic : public TransactionLogic { // the server works out from the damage who has won
public:
    FinishWarAttackLogic(const WarData::WarPlayer& opponent, const std::vector<int>& damage);
    std::string_view GetHandlerID() const override { return "finishWarAttack"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};
