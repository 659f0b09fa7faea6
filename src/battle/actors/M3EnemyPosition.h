#pragma once
// Where an enemy of a stage's layout stands: over which columns of the board, and in which row from the front.
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"
#include <string>

class M3EnemyPosition : public engine::Component {
public:
    // Where it moves when its neighbours have died, from its place; zero: nowhere.
    struct MoveOnAllyDead {
        engine::Ref<M3EnemyPosition> m_allySpawn; // these two are for whoever lays out a stage
        engine::Vector3 m_newPosition;
        engine::Vector3 m_leftEnemyDeadPosition, m_bothSidesEnemyDeadPosition, m_rightEnemyDeadPosition;
        static const bool g_described;
    };

    int m_minColumn = 0, m_maxColumn = 0;
    int m_zDepth = 0; // 0 is the front
    std::string m_uiPlinthParent = "default";
    bool m_isBackground = false;  // tiles never reach it
    bool m_flipAttackPos = false; // it strikes towards the other side
    MoveOnAllyDead m_moveOnAllyDead;

    float AverageColumn() const { return float(m_minColumn + m_maxColumn) / 2; }
    void SetAllyDeadPosition();  // notes where it stands
    void SetNamesToSequential(); // "front_3_1": its place among its siblings comes last
    bool Covers(int column) const { return column >= m_minColumn && column <= m_maxColumn; }

private:
    static const bool g_described;
};
