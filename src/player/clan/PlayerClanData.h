#pragma once
// The player's clan. So far nobody is in one.
#include "engine/core/Event.h"
#include "gamedata/GameEnums.h"

class PlayerClanData : public engine::Object {
public:
    void Destroy() {}
    void Login(int playerId) { (void)playerId; }
    void Update() {} // each frame while the transport is idle
    int GetClanId() const { return -1; }
    bool IsPlayerInClan() const { return false; }
    bool IsBuffEffectActive(eClanBuffCategory category, eClanBuffType buffType) const { return (void)category, (void)buffType, false; }
};
