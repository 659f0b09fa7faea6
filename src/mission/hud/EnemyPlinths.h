#pragma once
// The plates over the enemies, with their health and moves. Each hangs over its enemy's columns of the board; those of the front row lie over
// those behind, which can be lifted above them.
#include "engine/core/SceneObject.h"
#include "engine/core/Vectors.h"
#include <span>
#include <vector>

namespace engine {
class RectTransform;
}
namespace ZT {
class Variables;
}
class EnemyActor;

class EnemyPlinths {
public:
    struct FloatingPlinth {
        engine::Ref<engine::RectTransform> m_plinth;
        engine::Ref<engine::Transform> m_anchor; // on the enemy
        engine::Ref<EnemyActor> m_enemy;
        engine::Vector3 m_aside; // how far what is seen of it has stepped aside, and how much wider it is: in its own units
        bool m_isSeen = false;
    };

    // A copy of the original beside the reticle, which stays above all of them; asleep until it is enabled.
    engine::Ref<ZT::Variables> Add(ZT::Variables& original, engine::Transform* anchor, EnemyActor& enemy, engine::SceneObject& reticle);
    void SetEnabled(const EnemyActor& enemy, bool enabled);
    // Each frame; also drops those whose enemy is gone. Plates of back rows can be lifted above those in front of them.
    void Place(bool preventBarsOverlappingY);
    engine::Ref<EnemyActor> FindAt(engine::Vector2 point) const;         // whose plate, or a sign on it, is there
    const std::vector<FloatingPlinth>& All() const { return m_plinths; } // the front row first

private:
    struct Board;
    struct SeenPlate {
        FloatingPlinth* m_plinth;
        engine::Rect m_place; // shares of the screen
        float m_scale;        // from the plate's own units to shares of the screen's width
        float m_buffs;        // how far their icons rise above it
    };
    void Place(FloatingPlinth& plinth, Board& board);
    static void Spread(std::span<SeenPlate> row);
    void KeepApart(bool liftsBackRows);
    float SpecialWidth() const; // of plates of enemies with a special, in columns
    std::vector<FloatingPlinth> m_plinths;
    std::vector<SeenPlate> m_seenPlates; // of this frame, row by row
    size_t m_numSeen = 0;
    float m_buffsSeen = 0; // all that rise above the plates
    float m_settling = 0;  // seconds that are left until each is at its new place
};
