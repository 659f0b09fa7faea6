#include "engine/picture/gl/GlWorld.h"
#include "engine/core/Scratch.h"
#include "engine/picture/Camera.h"
#include "engine/picture/gl/GpuMesh.h"
#include "engine/picture/Light.h"
#include "engine/picture/Sky.h"
#include <fmt/format.h>

namespace engine {

static constexpr int MOST_LAMPS = 8;  // as in the shader
static constexpr Matrix4 NOWHERE{{}}; // leaves normals at zero: no light falls on the faces
static constexpr const char* ATTRIBUTES[] = {"a_position", "a_normal", "a_uv", "a_color", "a_glow", "a_kind"};

// From the air and the sun
static constexpr const char* LIGHT = R"(
uniform vec3 u_above, u_below, u_sun, u_toSun;
vec3 LightOn(vec3 normal) { return mix(u_below, u_above, normal.y * 0.5 + 0.5) + u_sun * max(dot(normal, u_toSun), 0.0); }
)";

static constexpr const char* VERTEX_SHADER = R"(
in vec3 a_position, a_normal;
in vec2 a_uv;
in vec4 a_color, a_glow, a_kind;
uniform mat4 u_toScreen, u_place, u_normals;
uniform vec4 u_paint, u_hit; // of meshes that stay on the card
uniform vec4 u_shine;        // the light of its own, and how much it mirrors
uniform float u_ground;      // lights that lie lower are left out
uniform vec2 u_fogReach;
out vec3 v_position, v_normal, v_lamplit;
out vec2 v_uv;
out float v_distance, v_fog;
out vec4 v_color, v_glow;
flat out vec4 v_kind;
void main()
{
    vec4 position = u_place * vec4(a_position, 1.0);
    gl_Position = u_toScreen * position;
    v_position = position.xyz;
    v_distance = gl_Position.w;
    v_fog = (v_distance * u_fogReach.x + u_fogReach.y) * a_kind.z;
    v_normal = mat3(u_normals) * a_normal;
    v_uv = a_uv;
    v_color = a_color * mix(vec4(1.0, 1.0, 1.0, u_paint.a), u_paint, a_kind.w) * vec4(vec3(1.0 - u_hit.a), 1.0);
    if (a_kind.x >= 2.0 && position.y < u_ground) v_color.a = 0.0;
    v_glow = a_glow + vec4(u_shine.rgb + u_hit.rgb * u_hit.a, u_shine.a * a_kind.w);
    v_kind = a_kind;
#ifdef IS_DULL
    v_lamplit = vec3(0.0);
    if (dot(v_normal, v_normal) > 0.0) {
        v_lamplit = v_color.rgb;
        v_color.rgb *= LightOn(normalize(v_normal));
    }
    v_color.rgb += v_glow.rgb;
#endif
#ifdef IS_HALO
    v_uv = a_kind.x == 2.0 ? a_uv * 2.0 - 1.0 : vec2(0.0);
    v_color.rgb += v_glow.rgb;
    v_kind.x = a_kind.x == 2.0 && a_kind.y > 0.0 ? 1.0 : 0.0; // whether it fades
#endif
}
)";

static constexpr const char* FRAGMENT_SHADER = R"(
in vec3 v_position, v_normal, v_lamplit;
in vec2 v_uv;
in float v_distance, v_fog;
in vec4 v_color, v_glow;
flat in vec4 v_kind;
uniform sampler2D u_picture;
uniform vec4 u_pictureAt;
uniform vec3 u_eye, u_horizon, u_fog;
uniform vec4 u_lamps[8], u_lampColors[8];
uniform float u_time;
out vec4 o_color;

vec3 LampsOn(vec3 normal)
{
    vec3 light = vec3(0.0);
    for (int i = 0; i < LAMPS; ++i) {
        vec3 way = u_lamps[i].xyz - v_position;
        float away = dot(way, way), share = max(1.0 - away * u_lampColors[i].a, 0.0);
        light += u_lampColors[i].rgb * (share * share * max(dot(normal, way), 0.0) * inversesqrt(away));
    }
    return light;
}

float ToThe8th(float x)
{
    float square = x * x, fourth = square * square;
    return fourth * fourth;
}

// What polished paint and glass show: the sky above its bright rim, the sun, and the city's lights as they roll by.
vec3 Mirrored(vec3 normal)
{
    vec3 sight = normalize(v_position - u_eye);
    vec3 way = reflect(sight, normal);
    float edge = 1.0 - max(dot(-sight, normal), 0.0);
    float rim = max(1.0 - abs(way.y - 0.2) * 4.0, 0.0);
    float lamp = ToThe8th(max(sin(way.z * 5.0 + way.x * 3.0 + u_time * 4.0), 0.0)), sun = ToThe8th(max(dot(way, u_toSun), 0.0));
    vec3 air = u_above * max(way.y, 0.0) * 0.4 + u_horizon * rim;
    return air * (0.2 + 1.6 * edge * edge * edge) + u_sun * (sun * sun * sun) + vec3(1.0, 0.85, 0.6) * (lamp * lamp * max(way.y, 0.0) * 0.6);
}

#ifdef HAS_WATER
uniform sampler2D u_mirrored;
uniform vec2 u_mirroredAt;

// The world upside down, drawn out towards the eye and clear only in puddles.
vec3 Wet(vec3 dry)
{
    vec2 road = v_uv * 6.2832; // whole waves: no seam where one piece of road meets the next
    float puddle = sin(road.y * 3.0 + 2.0 * sin(road.x)) * sin(road.y * 2.0 - road.x * 2.0) * 0.5 + 0.5;
    float reach = mix(0.018, 0.006, puddle);
    vec3 seen = vec3(0.0);
    for (float i = -3.0; i <= 3.0; ++i) seen += texture(u_mirrored, gl_FragCoord.xy * u_mirroredAt + vec2(sin(i * 2.2) * 0.004, i * reach)).rgb;
    float slant = 1.0 - abs(normalize(v_position - u_eye).y);
    return dry * (1.0 - v_glow.a * 0.6) + seen / 7.0 * v_glow.a * mix(0.45, 1.0, puddle) * (0.3 + 0.9 * slant * slant);
}
#endif

#ifdef IS_DULL
void main()
{
    vec3 color = v_color.rgb;
#ifdef HAS_LAMPS
    color += v_lamplit * LampsOn(normalize(v_normal));
#endif
    o_color = vec4(mix(color, u_fog, clamp(v_fog, 0.0, 1.0)), 1.0);
}
#elif defined(IS_HALO)
void main()
{
    float share = max(1.0 - dot(v_uv, v_uv), 0.0), cover = 1.0 - v_kind.y / 255.0;
    // A glow that the eye passes through fades before; one that lies on the road stays.
    float fading = v_kind.x * (1.0 - smoothstep(2.0, 18.0, v_distance)) * clamp(v_position.y, 0.0, 1.0);
    float alpha = v_color.a * share * share * (1.0 - fading);
    o_color = vec4(mix(v_color.rgb, u_fog * cover, clamp(v_fog, 0.0, 1.0)), cover) * alpha;
}
#else
void main()
{
    vec4 color = v_color;
    float cover = 1.0;
#ifdef HAS_PICTURE
    if (v_kind.x == 1.0) {
        vec4 texel = texture(u_picture, v_uv * u_pictureAt.zw + u_pictureAt.xy);
        color *= vec4(texel.rgb / max(texel.a, 0.001), texel.a);
    }
#endif
#ifdef HAS_SPOTS
    if (v_kind.x >= 2.0) {
        float away = length(v_uv * 2.0 - 1.0);
        float share = max(1.0 - away * away, 0.0);
        color.a *= v_kind.x == 2.0 ? share * share : smoothstep(0.25, 0.0, abs(away - 0.75));
        // A glow that the eye passes through fades before; one that lies on the road stays.
        if (v_kind.y > 0.0) color.a *= mix(1.0, smoothstep(2.0, 18.0, v_distance), clamp(v_position.y, 0.0, 1.0));
    }
    cover -= v_kind.y / 255.0;
#endif
#ifdef HAS_LIGHT
    if (dot(v_normal, v_normal) > 0.0) {
        vec3 normal = normalize(v_normal);
        color.rgb *= LightOn(normal) + LampsOn(normal);
#ifdef HAS_WATER
        color.rgb = Wet(color.rgb);
#endif
#ifdef HAS_MIRROR
        if (v_glow.a > 0.0) color.rgb += Mirrored(normal) * v_glow.a;
#endif
    }
#endif
#ifdef HAS_FOG
    color.rgb = mix(color.rgb + v_glow.rgb, u_fog * cover, clamp(v_fog, 0.0, 1.0));
#endif
    o_color = vec4(color.rgb * color.a, color.a * cover);
}
#endif
)";

// Software renderers walk through every branch, so simple faces get simple shaders. The light of air and sun on those that are dull is
// worked out for their corners alone; lamps are so near that each pixel differs.
static constexpr const char* WORDS[] = {"",
                                        "#define IS_DULL\n",
                                        "#define HAS_LIGHT\n#define HAS_FOG\n#define HAS_SPOTS\n#define HAS_PICTURE\n#define HAS_MIRROR\n",
                                        "#define HAS_LIGHT\n#define HAS_FOG\n#define HAS_WATER\n",
                                        "#define IS_HALO\n",
                                        "#define HAS_LIGHT\n#define HAS_FOG\n#define HAS_MIRROR\n",
                                        "#define IS_DULL\n#define HAS_LAMPS\n"};

std::unique_ptr<GlProgram> GlWorld::MakeProgram(eSurface surface) const
{
    const std::string beginning = fmt::format("#define LAMPS {}\n{}{}", m_lampCount, WORDS[size_t(surface)], LIGHT);
    return std::make_unique<GlProgram>(ATTRIBUTES, beginning + VERTEX_SHADER, beginning + FRAGMENT_SHADER);
}

GlWorld::GlWorld(GlDevice& device, GlCanvases& canvases)
    : m_device(device), m_canvases(canvases), m_lampCount(size_t(Quality().m_pixelLightCount)), m_buffer(device.Context()),
      m_below(device.Context())
{
    m_buffer.Bind();
    GpuMesh::SetLayout();
}

void GlWorld::SetLampCount(int count)
{
    if (m_lampCount == std::exchange(m_lampCount, size_t(std::clamp(count, 0, MOST_LAMPS)))) return;
    for (Shader& shader : m_shaders) shader.m_program.reset();
}

bool GlWorld::PrepareNext(bool hasStreets)
{
    struct Usual {
        eSurface m_surface;
        bool m_isSeeThrough = false, m_isOfStreets = false;
    };
    static constexpr Usual g_usual[] = {{eSurface::Plain},           {eSurface::Lit},
                                        {eSurface::Halo, true},      {eSurface::Shiny},
                                        {eSurface::Lamplit},         {eSurface::Any, false, true},
                                        {eSurface::Any, true, true}, {eSurface::Wet, false, true}};
    for (const Usual& usual : g_usual) {
        std::unique_ptr<GlProgram>& program = ShaderOf(usual.m_surface, usual.m_isSeeThrough).m_program;
        if (program || (usual.m_isOfStreets && !hasStreets)) continue;
        program = MakeProgram(usual.m_surface);
        DrawNothing(*program, usual.m_isSeeThrough);
        return true;
    }
    return false;
}

// Some drivers finish a shader only when something is drawn with it.
void GlWorld::DrawNothing(const GlProgram& program, bool isSeeThrough)
{
    static constexpr WorldVertex g_nowhere[4] = {};
    program.Use();
    StartSolid();
    if (isSeeThrough) StartSeeThrough();
    m_buffer.Bind();
    m_buffer.Send(g_nowhere, sizeof g_nowhere);
    m_device.DrawQuads(0, 1);
    End();
}

static Vector3 Strength(const Light& light)
{
    const Color color = light.GetColor() * light.Intensity();
    return {color.r, color.g, color.b};
}

struct Lamp {
    const Light* m_light;
    float m_distance, m_share = 1; // of its strength
};

// The sun and the lamps that are nearest to what the camera looks at. Those that are about to give way to nearer ones have faded by then.
static const Light* ChooseLights(const Camera& camera, size_t lampCount, Scratch<Lamp>& lamps)
{
    constexpr float SEEN = 20, FADE = 12; // metres
    const Light* sun = nullptr;
    const Vector3 middle = camera.GetTransform().Position() + camera.GetTransform().Forward() * SEEN;
    for (const Light* light : Light::Shining()) {
        if (light->Kind() == eLight::Sun)
            sun = sun ? sun : light;
        else if (light->Intensity() > 0)
            lamps.push_back({light, (light->GetTransform().Position() - middle).Length() - light->Range()});
    }
    if (lamps.size() > lampCount) {
        SortInPlace(lamps, &Lamp::m_distance);
        const float farthest = lamps[lampCount].m_distance;
        lamps.resize(lampCount);
        for (Lamp& lamp : lamps) lamp.m_share = std::min((farthest - lamp.m_distance) / FADE, 1.f);
    }
    return sun;
}

void GlWorld::StartPass(const CameraView& view, size_t lampCount)
{
    constexpr float FAR_BELOW = -1e6f;
    for (Shader& shader : m_shaders) shader.m_hasAir = false;
    m_view = &view;
    Scratch<Lamp> lamps;
    m_sun = ChooseLights(view.GetCamera(), lampCount, lamps);
    m_lamps.clear();
    m_lampColors.clear();
    for (const Lamp& lamp : lamps) {
        const Vector3 at = lamp.m_light->GetTransform().Position(), strength = Strength(*lamp.m_light) * lamp.m_share;
        const float range = std::max(lamp.m_light->Range(), 0.01f);
        m_lamps.push_back({at.x, at.y, at.z, range});
        m_lampColors.push_back({strength.x, strength.y, strength.z, 1 / (range * range)});
    }
    m_hasLamps = !m_lamps.empty();
    m_lamps.resize(m_lampCount, {0, FAR_BELOW, 0, 0});
    m_lampColors.resize(m_lampCount, {0, 0, 0, 1});
}

const GlProgram& GlWorld::Use(eSurface surface)
{
    Shader& shader = ShaderOf(surface, m_isSeeThrough);
    if (!shader.m_program) shader.m_program = MakeProgram(surface);
    shader.m_program->Use();
    if (!std::exchange(shader.m_hasAir, true)) SetAir(*shader.m_program);
    return *shader.m_program;
}

void GlWorld::SetAir(const GlProgram& program) const
{
    const Sky& sky = Sky::Current();
    const auto color = [](Color c) { return Vector3(c.r, c.g, c.b); };
    program.Set("u_toScreen", m_isUpsideDown ? m_view->ToScreen() * Matrix4::Placement({}, {}, {1, -1, 1}) : m_view->ToScreen());
    program.Set("u_ground", m_isUpsideDown ? 0.4f : -1e9f);
    SetKept(program, {}, {}, {}); // most vertices have their places and colours
    program.Set("u_eye", m_view->GetCamera().GetTransform().Position());
    program.Set("u_above", color(sky.m_lightFromAbove));
    program.Set("u_below", color(sky.m_lightFromBelow));
    program.Set("u_horizon", color(sky.m_colors.Evaluate(0)));
    program.Set("u_fog", color(sky.m_fog));
    const float fogShare = 1 / std::max(sky.m_fogEnd - sky.m_fogStart, 0.01f);
    program.Set("u_fogReach", Vector2{fogShare, -sky.m_fogStart * fogShare});
    program.Set("u_time", float(std::fmod(World::Current().Time(), 1000.0)));
    program.Set("u_sun", m_sun ? Strength(*m_sun) : Vector3());
    program.Set("u_toSun", m_sun ? -m_sun->GetTransform().Forward() : Vector3(0, 1, 0));
    if (!m_lamps.empty()) {
        program.Set("u_lamps", m_lamps);
        program.Set("u_lampColors", m_lampColors);
    }
}

// Half as large is enough for what a road shows of the world above it.
void GlWorld::DrawBelow(const CameraView& view, const Quality& quality, int width, int height)
{
    if (view.Solid(eSurface::Wet).m_steps.empty() || quality.m_shadowQuality != eShadowQuality::All) return;
    width = std::max(width / 2, 1), height = std::max(height / 2, 1);
    if (!m_mirrored || m_mirrored->Width() != width || m_mirrored->Height() != height) m_mirrored = Texture::CreateTarget(width, height);
    m_below.Resize(width, height, 0);
    m_below.Bind();
    const Color air = Sky::Current().m_fog;
    glClearColor(air.r, air.g, air.b, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    m_isUpsideDown = true;
    StartPass(view, 0);
    StartSolid();
    for (const eSurface surface : {eSurface::Shiny, eSurface::Lit}) DrawKept(surface);
    StartSeeThrough();
    DrawKept(eSurface::Halo);
    End();
    m_isUpsideDown = false;
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_device.Prepare(*m_mirrored, 0).Frame());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_below.Name());
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void GlWorld::StartSolid()
{
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glFrontFace(GL_CW);
    glEnable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    m_isSeeThrough = false;
}

void GlWorld::StartSeeThrough()
{
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
    m_isSeeThrough = true;
}

void GlWorld::End()
{
    glDepthMask(GL_TRUE);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    m_isSeeThrough = false;
}

void GlWorld::Draw(const CameraView& view, const Quality& quality)
{
    StartPass(view, m_lampCount);
    StartSolid();
    for (const eSurface surface : {eSurface::Shiny, eSurface::Lamplit, eSurface::Lit}) DrawKept(surface); // cars before houses
    for (const eSurface surface : {eSurface::Any, eSurface::Lit}) Draw(view.Solid(surface), quality);
    DrawWet(quality);
    Draw(view.Solid(eSurface::Plain), quality); // the sky fills what is left
    StartSeeThrough();
    DrawKept(eSurface::Halo);
    Draw(view.SeeThrough(), quality);
    End();
}

void GlWorld::DrawWet(const Quality& quality)
{
    const CameraView::Pass& pass = m_view->Solid(eSurface::Wet);
    if (pass.m_steps.empty()) return;
    if (quality.m_shadowQuality != eShadowQuality::All) return Draw(pass, quality);
    const GlProgram& program = Use(eSurface::Wet);
    program.Set("u_mirroredAt", Vector2{0.5f, 0.5f} / m_mirrored->Size());
    glBindTexture(GL_TEXTURE_2D, m_device.Prepare(*m_mirrored, 0).Name());
    Draw(pass, quality);
}

static float LargestScale(const Matrix4& place)
{
    const float* m = place.m;
    return std::max({Vector3(m[0], m[1], m[2]).Length(), Vector3(m[4], m[5], m[6]).Length(), Vector3(m[8], m[9], m[10]).Length()});
}

// Whether any lamp's light gets as far as the mesh.
bool GlWorld::IsNearLamp(const CameraView::Kept& kept) const
{
    const Bounds& bounds = kept.m_mesh->GetBounds();
    const Vector3 centre = kept.m_place.Point(bounds.m_centre);
    const float reach = bounds.m_extents.Length() * LargestScale(kept.m_place);
    return std::ranges::any_of(m_lamps,
                               [&](const Vector4& lamp) { return (Vector3(lamp.x, lamp.y, lamp.z) - centre).Length() < lamp.w + reach; });
}

eSurface GlWorld::SurfaceOf(const CameraView::Kept& kept) const
{
    return kept.m_paint.m_mirror > 0 ? eSurface::Shiny : IsNearLamp(kept) ? eSurface::Lamplit : eSurface::Lit;
}

// Of a mesh that lamps reach only some faces are lit by them.
Scratch<uint32_t> GlWorld::ChooseFaces(const CameraView::Kept& kept, const MeshFaces& faces, eSurface surface) const
{
    Scratch<uint32_t> seen = faces.Seen({*m_view, kept.m_place});
    if (surface == eSurface::Shiny || !IsNearLamp(kept)) return seen;
    const Matrix4 toMesh = kept.m_place.Inverse();
    const float scale = LargestScale(toMesh);
    Scratch<MeshFaces::Lamp> lamps;
    for (const Vector4& lamp : m_lamps) lamps.push_back({toMesh.Point({lamp.x, lamp.y, lamp.z}), lamp.w * scale});
    std::erase_if(seen, [&](uint32_t face) { return faces.IsNear(face, lamps) != (surface == eSurface::Lamplit); });
    return seen;
}

void GlWorld::DrawKept(eSurface surface)
{
    const bool isHalos = surface == eSurface::Halo;
    if (m_view->KeptMeshes().empty()) return;
    const GlProgram& program = Use(surface);
    for (const CameraView::Kept& kept : m_view->KeptMeshes()) {
        const CameraView::Paint& paint = kept.m_paint;
        const GpuMesh& mesh = GpuMesh::Of(*kept.m_mesh, m_device);
        const bool choosesFaces = mesh.m_faces && !isHalos && !m_isUpsideDown;
        const eSurface own = SurfaceOf(kept);
        const bool hasBoth = choosesFaces && own == eSurface::Lamplit && surface == eSurface::Lit;
        if (isHalos ? !mesh.m_haloQuads : surface != own && !hasBoth) continue;
        const Scratch<uint32_t> faces = choosesFaces ? ChooseFaces(kept, *mesh.m_faces, surface) : Scratch<uint32_t>();
        if (choosesFaces && faces.empty()) continue;
        SetKept(program, kept.m_place, paint.m_isLit ? kept.m_normals : NOWHERE, paint);
        mesh.m_buffer.Bind();
        glFrontFace(kept.m_isMirrored != m_isUpsideDown ? GL_CCW : GL_CW);
        if (choosesFaces)
            m_device.DrawQuads(faces);
        else
            m_device.DrawQuads(isHalos ? mesh.m_solidQuads : 0, isHalos ? mesh.m_haloQuads : mesh.m_solidQuads);
    }
    glFrontFace(GL_CW);
    SetKept(program, {}, {}, {});
}

void GlWorld::SetKept(const GlProgram& program, const Matrix4& place, const Matrix4& normals, const CameraView::Paint& paint)
{
    const auto vector = [](Color color) { return Vector4{color.r, color.g, color.b, color.a}; };
    program.Set("u_place", place);
    program.Set("u_normals", normals);
    program.Set("u_paint", vector(paint.m_main));
    program.Set("u_hit", vector(paint.m_hit));
    program.Set("u_shine", vector(paint.m_emission.WithAlpha(paint.m_mirror)));
}

void GlWorld::Draw(const CameraView::Pass& pass, const Quality& quality)
{
    if (pass.m_steps.empty()) return;
    m_buffer.Bind();
    m_buffer.Send(pass.m_vertices.data(), pass.m_vertices.size() * sizeof(WorldVertex));
    m_device.Counts().m_sentBytes += pass.m_vertices.size() * sizeof(WorldVertex);
    for (const CameraView::Step& step : pass.m_steps) {
        if (step.m_canvas) {
            glDisable(GL_CULL_FACE); // a canvas may be mirrored
            m_canvases.Draw(*step.m_canvas, m_view->ToScreen() * step.m_place, quality.m_textureLimit);
            glEnable(GL_CULL_FACE);
            continue;
        }
        const bool isDull =
            step.m_surface == eSurface::Lit || (step.m_surface == eSurface::Wet && quality.m_shadowQuality != eShadowQuality::All);
        const GlProgram& program = Use(!isDull ? step.m_surface : m_hasLamps ? eSurface::Lamplit : eSurface::Lit);
        m_buffer.Bind();
        if (step.m_texture && !step.m_texture->IsReleased()) {
            const GpuTexture& gpu = m_device.Prepare(*step.m_texture, quality.m_textureLimit);
            glBindTexture(GL_TEXTURE_2D, gpu.Name());
            const Rect place = gpu.Place();
            program.Set("u_pictureAt", Vector4{place.x, place.y, place.width, place.height});
        }
        m_device.DrawQuads(step.m_first, step.m_count);
    }
}

}
