#pragma once
// Whom the reports are about. Until there is a player, they wait for him.
#include "engine/core/Value.h"
#include "foundation/Around.h"

class ReportedPlayer : public Around<ReportedPlayer> {
public:
    virtual ~ReportedPlayer() = default;

    virtual int Id() const { return -1; } // below 0 while nobody is logged in
    virtual int VipDaysRemaining() const { return 0; }
    virtual void AddUserProperties(const engine::Value& /*properties*/) const {} // what the analytics services know about him
};
