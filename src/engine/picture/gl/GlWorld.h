#pragma once
// Draws on a graphics card what a camera has collected: lit faces, fog, and what is see-through in its order.
#include "engine/picture/CameraView.h"
#include "engine/picture/gl/GlCanvases.h"

namespace engine {

class GlWorld {
public:
    GlWorld(GlDevice& device, GlCanvases& canvases);
    void Draw(const CameraView& view, const Quality& quality); // into the bound frame, whose depths are clear

private:
    static void SetAir(const GlProgram& program, const CameraView& view, int lampCount);
    void Draw(const CameraView& view, const CameraView::Pass& pass, const GlProgram& program, const Quality& quality);
    void DrawKept(const CameraView& view, eSurface surface); // the faces with that surface
    static void SetKept(const GlProgram& program, const Matrix4& place, const Matrix4& normals, const CameraView::Paint& paint);
    GlDevice& m_device;
    GlCanvases& m_canvases;
    std::array<GlProgram, 4> m_programs; // for each kind of surface
    GpuBuffer m_buffer;
};

}
