#pragma once
// How far the battle's screen is pushed aside, in its units, over time. Several timelines can share one: content/shakes/Hit.xml is
//
//     <shake x="0:0 0.05:12 0.1:0" y="0:0 0.05:-8 0.1:0"/>
#include "engine/core/Asset.h"
#include "engine/core/Curve.h"

namespace AttackVisuals {

struct ShakeHudConfig {
    engine::Curve m_x, m_y;
    static const bool g_described;
};

class SharedShakeHudConfig : public engine::Asset {
public:
    ShakeHudConfig m_config;

private:
    static std::shared_ptr<SharedShakeHudConfig> FromFile(const std::string& file);
    static const bool g_kind;
};

}
