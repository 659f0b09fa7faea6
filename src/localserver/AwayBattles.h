#pragma once
// Who wins when somebody comes to raid a player who is away. This server knows no battles: a part of the game that does describes a class
// which derives from this one. Without any, both strengths tell how likely it is.
#include "engine/core/Value.h"
#include <memory>

class AwayBattles {
public:
    virtual ~AwayBattles() = default;
    // Teams as the game is told of them: {"team": [{"d", "a", "x", "s"}], "cars": [{"d", "l", "b"}]}. The same seed gives the same end.
    virtual bool AreWonByAttackers(const engine::Value& attackers, const engine::Value& defenders, uint64_t seed);

    static std::unique_ptr<AwayBattles> Make();
};
