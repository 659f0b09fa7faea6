#pragma once
// Requests that end a battle against another player or a clan's titan.
#include "player/versus/WarData.h"
#include "server/TransactionLogic.h"

struct BattleReport;

class FinishRaidLogic : public TransactionLogic {
public:
    enum class eResult { WON, WON_EMPTY_TEAM, LOST, QUIT, TIMED_OUT }; // the second: nobody was at home
    FinishRaidLogic(eResult result, const BattleReport& report);       // of which only the team counts when nobody was at home
    std::string_view GetHandlerID() const override { return "finishRaid"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};
ENUM_NAMES(FinishRaidLogic::eResult, WON, WON_EMPTY_TEAM, LOST, QUIT, TIMED_OUT)

class FinishTitanBattleLogic : public TransactionLogic {
public:
    FinishTitanBattleLogic(const std::string& titanId, double startTime, double titanFinishTime, const BattleReport& report); // server time
    std::string_view GetHandlerID() const override { return "finishTitanBattle"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class QuitTitanLogic : public TransactionLogic {
public:
    QuitTitanLogic(const std::string& titanId, const BattleReport& report);
    std::string_view GetHandlerID() const override { return "quitTitan"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class FinishWarAttackLogic : public TransactionLogic { // the server works out from the damage who has won
public:
    FinishWarAttackLogic(const WarData::WarPlayer& opponent, const BattleReport& report);
    std::string_view GetHandlerID() const override { return "finishWarAttack"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};
