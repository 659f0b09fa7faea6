#pragma once
// A smooth path through the places of its object's children, its nodes. They may move at any time. A parameter from 0 to 1 is the share of
// the path's length; what lies outside counts as the nearer end.
//
//     <object name="Flight"> <Spline closed="false"/> <object position="0 1 0"/> <object position="0 4 8"/> </object>
#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include <array>

namespace engine {

class Spline : public Component {
public:
    size_t NodeCount() const { return Owner().ChildCount(); }
    Transform& Node(size_t index) const { return Owner().Child(index).GetTransform(); }
    bool IsClosed() const { return m_isClosed; } // the last node leads to the first
    Vector3 Position(float parameter);
    Quaternion Rotation(float parameter);
    float Length();
    // The parameter of the closest point. After each round the search goes on around the best one with a finer step.
    float ClosestParameter(Vector3 point, int rounds = 3, float from = 0, float to = 1, float step = 0.01f);

private:
    static constexpr int STEPS = 16; // in which a stretch between two nodes is measured
    struct Blend {                   // of four neighbouring nodes
        std::array<size_t, 4> m_nodes;
        std::array<float, 4> m_weights;
    };
    struct Measured {
        const Transform* m_node;
        uint32_t m_version;
        bool operator==(const Measured&) const = default;
    };
    size_t StretchCount() const { return NodeCount() < 2 ? 0 : NodeCount() - !m_isClosed; }
    Blend At(size_t stretch, float share) const;
    Blend Find(float parameter);
    Vector3 Position(const Blend& blend) const;
    void Measure();
    bool m_isClosed = false;
    std::vector<Measured> m_measured;
    std::vector<float> m_lengths; // up to each step
    static const bool g_described;
};

}
