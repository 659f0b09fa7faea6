#include "battle/actors/M3EnemyPosition.h"
#include "engine/core/Describe.h"

void M3EnemyPosition::SetAllyDeadPosition() { m_moveOnAllyDead.m_newPosition = GetTransform().Position(); }

void M3EnemyPosition::SetNamesToSequential()
{
    const engine::Ref<engine::SceneObject> parent = Owner().Parent();
    const std::string name = Name().substr(0, Name().rfind('_') + 1);
    for (size_t i = 0; parent && i < parent->ChildCount(); ++i)
        if (&parent->Child(i) == &Owner()) return Owner().SetName(name + std::to_string(i));
}

const bool M3EnemyPosition::MoveOnAllyDead::g_described = engine::Describe<MoveOnAllyDead>("M3EnemyPosition.MoveOnAllyDead")
                                                              .Set<&MoveOnAllyDead::m_leftEnemyDeadPosition>("left")
                                                              .Set<&MoveOnAllyDead::m_bothSidesEnemyDeadPosition>("both")
                                                              .Set<&MoveOnAllyDead::m_rightEnemyDeadPosition>("right")
                                                              .Set<&MoveOnAllyDead::m_allySpawn>("ally")
                                                              .Set<&MoveOnAllyDead::m_newPosition>("new_position");
const bool M3EnemyPosition::g_described = engine::Describe<M3EnemyPosition>("M3EnemyPosition")
                                              .Set<&M3EnemyPosition::m_minColumn>("first_column")
                                              .Set<&M3EnemyPosition::m_maxColumn>("last_column")
                                              .Set<&M3EnemyPosition::m_zDepth>("depth")
                                              .Set<&M3EnemyPosition::m_uiPlinthParent>("plinth")
                                              .Set<&M3EnemyPosition::m_isBackground>("background")
                                              .Set<&M3EnemyPosition::m_flipAttackPos>("flip_attack")
                                              .Set<&M3EnemyPosition::m_moveOnAllyDead>("move_on_dead")
                                              .On<&M3EnemyPosition::SetAllyDeadPosition>("SetAllyDeadPosition")
                                              .On<&M3EnemyPosition::SetNamesToSequential>("SetNamesToSequential");
