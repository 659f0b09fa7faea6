#pragma once
// Requests that end a battle against another player or a clan's titan.
#include "player/versus/WarData.h"
#include "requests/UnsentResult.h"

struct BattleReport;

class FinishRaidLogic : public Request<"finishRaid", BattleResultLogic> {
public:
    enum class eResult { WON, WON_EMPTY_TEAM, LOST, QUIT, TIMED_OUT }; // the second: nobody was at home
    FinishRaidLogic(eResult result, const BattleReport& report);       // of which only the team counts when nobody was at home
};
ENUM_NAMES(FinishRaidLogic::eResult, WON, WON_EMPTY_TEAM, LOST, QUIT, TIMED_OUT)

class FinishTitanBattleLogic : public Request<"finishTitanBattle", BattleResultLogic> {
public:
    FinishTitanBattleLogic(const std::string& titanId, double startTime, double titanFinishTime, const BattleReport& report); // server time
};

class QuitTitanLogic : public Request<"quitTitan"> {
public:
    QuitTitanLogic(const std::string& titanId, const BattleReport& report);
};

class FinishWarAttackLogic : public Request<"finishWarAttack", BattleResultLogic> { // the server works out from the damage who has won
public:
    FinishWarAttackLogic(const WarData::WarPlayer& opponent, const BattleReport& report);
};
