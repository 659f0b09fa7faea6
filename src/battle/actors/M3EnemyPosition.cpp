#include "battle/actors/M3EnemyPosition.h"
#include "engine/core/Describe.h"

const bool M3EnemyPosition::MoveOnAllyDead::g_described = engine::Describe<MoveOnAllyDead>("M3EnemyPosition.MoveOnAllyDead")
                                                              .Set<&MoveOnAllyDead::m_leftEnemyDeadPosition>("left")
                                                              .Set<&MoveOnAllyDead::m_bothSidesEnemyDeadPosition>("both")
                                                              .Set<&MoveOnAllyDead::m_rightEnemyDeadPosition>("right");
const bool M3EnemyPosition::g_described = engine::Describe<M3EnemyPosition>("M3EnemyPosition")
                                              .Set<&M3EnemyPosition::m_minColumn>("first_column")
                                              .Set<&M3EnemyPosition::m_maxColumn>("last_column")
                                              .Set<&M3EnemyPosition::m_zDepth>("depth")
                                              .Set<&M3EnemyPosition::m_uiPlinthParent>("plinth")
                                              .Set<&M3EnemyPosition::m_isBackground>("background")
                                              .Set<&M3EnemyPosition::m_flipAttackPos>("flip_attack")
                                              .Set<&M3EnemyPosition::m_moveOnAllyDead>("move_on_dead");
