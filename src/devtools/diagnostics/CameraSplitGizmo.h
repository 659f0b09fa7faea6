#pragma once
// A guide for who places things before a camera: splits its view into seven upright strips of the same width.
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"
#include <array>

class CameraSplitGizmo : public engine::Component {
public:
    static constexpr int STRIPS = 7;
    float m_distance = 10; // at which they are as wide

    std::array<engine::Vector3, STRIPS + 1> Ends() const; // of the lines that begin at the camera
    void OnDrawGizmos(float scale) const;                 // within a pass of the panel

private:
    static const bool g_described;
};
