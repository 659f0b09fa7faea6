#pragma once
// How a battle ended, until the server has answered. This device keeps it, on its disk before it is first sent, so that it is told again after
// each login when the game or the connection ended first. The server takes it once for each start of a battle.
#include "server/TransactionLogic.h"

namespace UnsentResult {

void Keep(std::string_view request, const engine::Value& body);
void Forget();
void Send(); // after a login: what was kept of this player, if anything

}

// A request that tells it: Request<"finishRaid", BattleResultLogic>
class BattleResultLogic : public TransactionLogic {
protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;
};
