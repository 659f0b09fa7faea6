#pragma once
// The road that a battle drives on. Without one, everybody is seen where he is.
#include "engine/core/Vectors.h"
#include "foundation/Around.h"

class BattleRoad : public Around<BattleRoad> {
public:
    struct Place {
        engine::Vector3 m_position;
        engine::Quaternion m_rotation;
    };
    virtual ~BattleRoad() = default;

    virtual Place Bend(const Place& straight) const { return straight; } // where that is on the road with its bends
};
