#include "engine/picture/CameraView.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Sky.h"
#include "engine/picture/Visible.h"
#include <numbers>

namespace engine {

CameraView::CameraView(const Camera& camera)
    : m_camera(camera), m_toScreen(camera.Projection() * camera.View()), m_right(camera.GetTransform().Right()),
      m_up(camera.GetTransform().Up())
{
}

bool CameraView::Sees(const Bounds& bounds) const
{
    int outside[6] = {};
    for (int corner = 0; corner < 8; ++corner) {
        const Vector3 sign(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        const Vector3 p = bounds.m_centre + sign * bounds.m_extents;
        const auto row = [&](int i) {
            const float* m = m_toScreen.m + i;
            return m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12];
        };
        const float w = row(3);
        for (int axis = 0; axis < 3; ++axis) {
            outside[axis * 2] += row(axis) < -w;
            outside[axis * 2 + 1] += row(axis) > w;
        }
    }
    return std::ranges::none_of(outside, [](int corners) { return corners == 8; });
}

void CameraView::Collect()
{
    struct Far {
        int m_order;
        float m_distance;
        Visible* m_visible;
    };
    Scratch<Far> solid, seeThrough;
    const Vector3 eye = m_camera.GetTransform().Position(), ahead = m_camera.GetTransform().Forward();
    const Vector3 depth{std::abs(ahead.x), std::abs(ahead.y), std::abs(ahead.z)};
    for (Visible* visible : Visible::All()) {
        if (!(m_camera.CullingMask() >> visible->VisibleLayer() & 1)) continue;
        const Bounds bounds = visible->WorldBounds();
        if (!Sees(bounds)) continue;
        visible->MarkSeen();
        const float distance = Dot(bounds.m_centre - eye, ahead);
        if (visible->IsSeeThrough())
            seeThrough.push_back({visible->SortingOrder(), -distance, visible});
        else
            solid.push_back({0, distance + Dot(bounds.m_extents, depth), visible});
    }
    std::ranges::sort(solid, {}, &Far::m_distance); // what ends nearer comes first, and spares what it hides
    for (const Far& one : solid) one.m_visible->Draw(*this);
    if (m_camera.Clear() == eCameraClear::Sky) AddSky();
    SortInPlace(seeThrough, [](const Far& one) { return std::pair(one.m_order, one.m_distance); });
    for (const Far& one : seeThrough) one.m_visible->Draw(*this);
}

// Bands behind everything, each with the colours of its height above the horizon.
void CameraView::AddSky()
{
    constexpr int BANDS = 24;
    const Sky& sky = Sky::Current();
    const Vector3 eye = m_camera.GetTransform().Position();
    const float distance = m_camera.FarClipPlane() * 0.99f;
    const auto corner = [&](float x, int band) {
        WorldVertex vertex;
        const Vector2 at{x, float(band) / BANDS};
        vertex.m_position = m_camera.ViewportToWorld({at, distance});
        const Vector3 way = m_camera.IsOrthographic() ? m_camera.GetTransform().Forward() : (vertex.m_position - eye).Normalised();
        const float degrees = std::asin(std::clamp(way.y, -1.0f, 1.0f)) * 180 / std::numbers::pi_v<float>;
        vertex.m_color = sky.m_colors.Evaluate(m_camera.IsOrthographic() ? at.y : degrees / sky.m_height);
        vertex.m_isFogged = 0;
        return vertex;
    };
    for (int band = 0; band < BANDS; ++band)
        AddSolid(std::array{corner(0, band), corner(0, band + 1), corner(1, band + 1), corner(1, band)});
}

CameraView::Paint::Paint(const Material& material)
    : m_main(material.MainColor()), m_hit(material.Has("_HitColor") ? material.GetColor("_HitColor") : Color::Clear()),
      m_emission(material.HasKeyword("_EMISSION") && material.Has("_EmissionColor") ? material.GetColor("_EmissionColor") : Color::Clear()),
      m_mirror(material.HasKeyword("ENVMAP") ? 0.5f : material.GetFloat("_Shine")), m_isLit(material.Shader() != "Unlit"),
      m_isWet(material.HasKeyword("WET"))
{
}

void CameraView::Place(std::span<const MeshVertex> vertices, const Matrix4& place, const Paint& paint, Scratch<WorldVertex>& placed)
{
    const Color hit = paint.m_hit;
    const Matrix4 normals = place.ForNormals();
    placed.clear();
    placed.reserve(vertices.size());
    for (const MeshVertex& from : vertices) {
        WorldVertex& vertex = placed.emplace_back();
        vertex.m_position = place.Point(from.m_position);
        if (paint.m_isLit && !from.m_isHalo) vertex.m_normal = normals.Direction(from.m_normal).Normalised();
        vertex.m_uv = from.m_uv;
        const Color own = from.m_color, glow = from.m_glow;
        const Color painted = from.m_isPaint ? own * paint.m_main : own.WithAlpha(own.a * paint.m_main.a);
        vertex.m_color = (painted * (1 - hit.a)).WithAlpha(painted.a);
        vertex.m_glow =
            (glow * glow.a + paint.m_emission + hit * hit.a).WithAlpha(std::max(from.m_shine, from.m_isPaint ? paint.m_mirror : 0));
        vertex.m_shape = from.m_isHalo ? eWorldShape::Disc : eWorldShape::Solid;
        vertex.m_light = from.m_isHalo ? 255 : 0;
        vertex.m_isFogged = from.m_isFogged;
    }
    if (place.IsMirrored()) TurnFaces(std::span(placed));
}

void CameraView::Draw(const Mesh& mesh, const Matrix4& place, const Material& material)
{
    constexpr size_t LEAST_KEPT = 400; // small meshes cost less when they are sent together
    const Paint paint(material);
    const std::shared_ptr<Texture>& texture = material.MainTexture();
    const bool isLight = material.HasKeyword("ADDITIVE");
    const bool isSeeThrough = paint.m_main.a < 1 || isLight || material.HasKeyword("TRANSPARENT");
    if (!texture && !isSeeThrough && !paint.m_isWet && mesh.Vertices().size() >= LEAST_KEPT) {
        m_kept.push_back({&mesh, place, place.ForNormals(), paint, place.IsMirrored()});
        return;
    }
    Place(mesh.Vertices(), place, paint, m_placed);
    for (WorldVertex& vertex : m_placed) {
        vertex.m_uv = vertex.m_uv * material.TextureScale() + material.TextureOffset();
        if (texture) vertex.m_shape = eWorldShape::Picture;
        if (isLight) vertex.m_light = 255;
    }
    if (isSeeThrough)
        AddSeeThrough(m_placed, texture);
    else if (paint.m_isWet)
        Add(m_solid[size_t(eSurface::Wet)], eSurface::Wet, m_placed, texture);
    else
        AddSolid(m_placed, texture);
    if (mesh.Halos().empty()) return;
    Place(mesh.Halos(), place, paint, m_placed);
    AddSeeThrough(m_placed);
}

void CameraView::Draw(UiBatch& canvas, const Matrix4& place)
{
    m_seeThrough.m_steps.push_back({eSurface::Any, nullptr, 0, 0, &canvas, place});
}

static eSurface SurfaceOf(const WorldVertex& vertex)
{
    if (vertex.m_shape != eWorldShape::Solid || vertex.m_glow.a || vertex.m_light) return eSurface::Any;
    return vertex.m_normal == Vector3() && !vertex.m_isFogged ? eSurface::Plain : eSurface::Lit;
}

void CameraView::AddSolid(std::span<const WorldVertex> vertices, const std::shared_ptr<Texture>& texture)
{
    // One whole mesh at a time: most have one kind of surface.
    eSurface surface = eSurface::Plain;
    for (const WorldVertex& vertex : vertices) surface = std::max(surface, SurfaceOf(vertex));
    Add(m_solid[size_t(surface)], surface, vertices, texture);
}

void CameraView::AddSeeThrough(std::span<const WorldVertex> vertices, const std::shared_ptr<Texture>& texture)
{
    const bool isLight = !texture && std::ranges::all_of(vertices, [](const WorldVertex& vertex) {
        return (vertex.m_shape == eWorldShape::Solid || vertex.m_shape == eWorldShape::Disc) && vertex.m_normal == Vector3();
    });
    Add(m_seeThrough, isLight ? eSurface::Halo : eSurface::Any, vertices, texture);
}

void CameraView::Add(Pass& pass, eSurface surface, std::span<const WorldVertex> vertices, const std::shared_ptr<Texture>& texture)
{
    if (vertices.empty()) return;
    const auto first = uint32_t(pass.m_vertices.size() / 4), count = uint32_t(vertices.size() / 4);
    pass.m_vertices.insert(pass.m_vertices.end(), vertices.begin(), vertices.end());
    Step* last = pass.m_steps.empty() ? nullptr : &pass.m_steps.back();
    if (!last || last->m_canvas || last->m_surface != surface || (texture && last->m_texture && last->m_texture != texture))
        last = &pass.m_steps.emplace_back(Step{surface, nullptr, first, 0, nullptr, {}});
    last->m_count += count;
    if (texture) last->m_texture = texture;
}

}
