#pragma once
// A place on an actor's model where effects can attach: "projectile_source" is where shots leave it.
#include "engine/core/Component.h"
#include <string>

namespace AttackVisuals {

class AttackVisualNode : public engine::Component {
public:
    std::string m_id;

private:
    static const bool g_described;
};

}
