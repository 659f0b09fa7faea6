#pragma once
// A volume that others can enter. In each fixed step its object hears of what is in it: OnTriggerEnter, OnTriggerStay, OnTriggerExit.
#include "engine/physics/Touches.h"

namespace engine {

class TriggerBox : public BoxCollider {
public:
    bool IsSolid() const override { return false; }
    void FixedUpdate() override;
    void OnDisable() override;

private:
    Touches m_touches;
    static const bool g_described;
};

}
