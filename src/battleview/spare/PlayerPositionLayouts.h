#pragma once
// Named arrangements of the heroes in a stage.
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"
#include <string>
#include <vector>

namespace Match3 {

class PlayerPositionLayouts : public engine::Component {
public:
    struct Layout {
        std::string m_name;
        std::vector<engine::Vector3> m_positions, m_special, m_teamSpecial; // to fight, and for specials of one and of all
        static const bool g_described;
    };
    std::vector<Layout> m_layouts;

private:
    static const bool g_described;
};

}
