#pragma once
// Draws on a graphics card what a camera has collected: lit faces, fog, and what is see-through in its order.
#include "engine/picture/CameraView.h"
#include "engine/picture/gl/GlCanvases.h"
#include "engine/picture/gl/GlFrame.h"

namespace engine {

class Light;
class MeshFaces;

class GlWorld {
public:
    GlWorld(GlDevice& device, GlCanvases& canvases);
    void SetLampCount(int count); // that shine on anything at once
    // Makes one of the shaders that it will need, as all at once would hold up a frame, and draws nothing with it into the bound frame. False
    // when it has them all. Those for streets take longest.
    bool PrepareNext(bool hasStreets);
    // For wet ground, if any is seen, before the frame is bound: what it will show, in a picture of that size.
    void DrawBelow(const CameraView& view, const Quality& quality, int width, int height);
    void Draw(const CameraView& view, const Quality& quality); // into the bound frame, whose depths are clear

private:
    struct Shader {
        std::unique_ptr<GlProgram> m_program; // made when it is first needed
        bool m_hasAir = false;                // of what is being drawn
    };
    void StartPass(const CameraView& view, size_t lampCount);
    std::unique_ptr<GlProgram> MakeProgram(eSurface surface) const;
    Shader& ShaderOf(eSurface surface, bool isSeeThrough) { return m_shaders[size_t(surface) * 2 + isSeeThrough]; }
    void DrawNothing(const GlProgram& program, bool isSeeThrough);
    const GlProgram& Use(eSurface surface);
    void SetAir(const GlProgram& program) const;
    void StartSolid();
    void StartSeeThrough();
    void End();
    void Draw(const CameraView::Pass& pass, const Quality& quality);
    void DrawKept(eSurface surface); // the faces with that surface
    eSurface SurfaceOf(const CameraView::Kept& kept) const;
    Scratch<uint32_t> ChooseFaces(const CameraView::Kept& kept, const MeshFaces& faces, eSurface surface) const;
    bool IsNearLamp(const CameraView::Kept& kept) const;
    void DrawWet(const Quality& quality);
    static void SetKept(const GlProgram& program, const Matrix4& place, const Matrix4& normals, const CameraView::Paint& paint);
    GlDevice& m_device;
    GlCanvases& m_canvases;
    std::array<Shader, 7 * 2> m_shaders; // for each kind of surface, solid and seen through
    bool m_isSeeThrough = false;         // what is being drawn
    const CameraView* m_view = nullptr;  // that is being drawn
    const Light* m_sun = nullptr;
    size_t m_lampCount;                         // for which the shaders are made
    std::vector<Vector4> m_lamps, m_lampColors; // place and range of as many; those that don't shine now are nowhere
    bool m_hasLamps = false;
    GpuBuffer m_buffer;
    GlFrame m_below;
    std::shared_ptr<Texture> m_mirrored; // the world upside down
    bool m_isUpsideDown = false;         // while that is drawn
};

}
