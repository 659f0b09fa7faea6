#pragma once
// One of the enemies who wait in a mission: face, colour and whether it is a boss.
#include "engine/core/Component.h"
#include <string>

struct EnemyDefinition;

namespace ZT {
class Variables;
}

class EnemyWidget : public engine::Component {
public:
    void Init(const std::string& defId, bool isBoss, bool isSideMission); // an empty id hides it
    static std::string GetPicture(const EnemyDefinition& enemy);

private:
    engine::Ref<ZT::Variables> m_dd;
    static const bool g_described;
};
