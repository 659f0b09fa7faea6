#pragma once
// Marks somebody on whom the chosen battle item can be used: a press uses it there.
#include "engine/core/SceneObject.h"

class BattleActor;

class BattleItemTarget : public engine::Component {
public:
    void Init(BattleActor& target, int index);
    const engine::Ref<BattleActor>& Target() const { return m_target; }
    void OnClick();

private:
    engine::Ref<BattleActor> m_target;
    static const bool g_described;
};
