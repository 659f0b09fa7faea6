#pragma once
// An opponent of a clan's war by himself. The map shows him on a card instead, so that no screen has this yet.
#include "engine/core/Component.h"
#include "engine/core/WorldLocal.h"
#include "player/versus/WarData.h"

namespace ZT {
class Variables;
}

class ClanWarAttackScreen : public engine::Component {
public:
    static void InitScreen(WarData::WarPlayerPtr opponent); // before it is shown
    void Refresh() {}
    void OnAttack() {}

private:
    void OnTransitionInStarted();
    engine::Ref<ZT::Variables> m_dd;
    static const engine::WorldLocal<WarData::WarPlayerPtr> g_opponent;
    static const bool g_described;
};
