#pragma once
// What a camera sees in one frame, collected for the picture: solid faces, and what is see-through in its order.
#include "engine/core/Scratch.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/UiBatch.h"
#include "engine/picture/WorldVertex.h"

namespace engine {

class Camera;

// How much there is to work out for each pixel.
enum class eSurface : uint8_t { Plain, Lit, Any, Wet, Halo, Shiny, Lamplit };

class CameraView {
public:
    struct Step { // faces with one texture and one surface, or a canvas that hangs in the world
        eSurface m_surface;
        std::shared_ptr<Texture> m_texture;
        uint32_t m_first = 0, m_count = 0;
        UiBatch* m_canvas = nullptr;
        Matrix4 m_place;
    };
    // What a material does to the colours of faces.
    struct Paint {
        Paint() = default;
        explicit Paint(const Material& material);
        Color m_main = Color::White(), m_hit = Color::Clear(), m_emission = Color::Clear();
        float m_mirror = 0;
        bool m_isLit = true, m_isWet = false;
    };
    struct Kept { // a mesh that stays on the card and is placed there
        const Mesh* m_mesh;
        Matrix4 m_place, m_normals;
        Paint m_paint;
        bool m_isMirrored;
    };
    struct Pass {
        Scratch<WorldVertex> m_vertices;
        Scratch<Step> m_steps;
    };

    explicit CameraView(const Camera& camera);
    const Camera& GetCamera() const { return m_camera; }
    const Matrix4& ToScreen() const { return m_toScreen; } // from the world
    bool Sees(const Bounds& bounds) const;
    // The axes of faces that look at the camera.
    Vector3 Right() const { return m_right; }
    Vector3 Up() const { return m_up; }

    void Collect(); // everything that shows in this world, then the sky
    void Draw(const Mesh& mesh, const Matrix4& place, const Material& material);
    void Draw(UiBatch& canvas, const Matrix4& place);
    // Four vertices for each face.
    void AddSolid(std::span<const WorldVertex> vertices, const std::shared_ptr<Texture>& texture = nullptr);
    void AddSeeThrough(std::span<const WorldVertex> vertices, const std::shared_ptr<Texture>& texture = nullptr);
    const Pass& Solid(eSurface surface) const { return m_solid[size_t(surface)]; }
    const Pass& SeeThrough() const { return m_seeThrough; }
    std::span<const Kept> KeptMeshes() const { return m_kept; }
    static void Place(std::span<const MeshVertex> vertices, const Matrix4& place, const Paint& paint, Scratch<WorldVertex>& placed);

private:
    static void Add(Pass& pass, eSurface surface, std::span<const WorldVertex> vertices, const std::shared_ptr<Texture>& texture);
    void AddSky();
    const Camera& m_camera;
    Matrix4 m_toScreen;
    Vector3 m_right, m_up;
    std::array<Pass, 4> m_solid;
    Pass m_seeThrough;
    Scratch<Kept> m_kept;
    Scratch<WorldVertex> m_placed;
};

}
