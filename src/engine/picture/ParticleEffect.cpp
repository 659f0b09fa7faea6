#include "engine/picture/ParticleEffect.h"
#include "engine/core/Describe.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/picture/CameraView.h"
#include "engine/picture/Picture.h"
#include <numbers>

namespace engine {

struct Chance {
    Random m_random; // apart from the game's own, whose numbers must not depend on what is drawn
    float m_longestStep = 0.1f;
    float Between(float low, float high) { return Lerp(low, high, m_random.Value01()); }
    float Between(Vector2 range) { return Between(range.x, range.y); }
};
static const WorldLocal<Chance> g_chance;

float ParticleEffect::LongestStep() { return g_chance->m_longestStep; }
void ParticleEffect::SetLongestStep(float seconds) { g_chance->m_longestStep = seconds; }

template <class F> void ParticleEffect::WithChildren(bool withChildren, F action)
{
    if (!withChildren) return action(*this);
    for (const Ref<ParticleEffect>& effect : Owner().GetAllBelow<ParticleEffect>(true)) action(*effect.Get());
}

void ParticleEffect::Play(bool withChildren)
{
    WithChildren(withChildren, [](ParticleEffect& effect) {
        if (std::exchange(effect.m_isPlaying, true)) return;
        effect.m_time = -effect.m_delay;
        effect.m_due = 0;
        effect.m_toCatchUp = effect.m_ahead;
    });
}

void ParticleEffect::Stop(bool withChildren)
{
    WithChildren(withChildren, [](ParticleEffect& effect) { effect.m_isPlaying = false; });
}

void ParticleEffect::Clear(bool withChildren)
{
    WithChildren(withChildren, [](ParticleEffect& effect) { effect.m_particles.clear(), effect.m_unseen = 0; });
}

void ParticleEffect::OnEnable()
{
    if (!m_isOnCanvas) Show();
    if (m_playsOnAwake) Play(false);
}

void ParticleEffect::OnDisable()
{
    if (!m_isOnCanvas) Hide();
    m_isPlaying = false;
    m_unseen = 0;
    m_particles.clear();
}

void ParticleEffect::SetOnCanvas(bool isOnCanvas)
{
    if (std::exchange(m_isOnCanvas, isOnCanvas) == isOnCanvas || !IsRunning()) return;
    if (isOnCanvas)
        Hide();
    else
        Show();
}

void ParticleEffect::Update()
{
    if (!IsPlaying()) return; // as most, most of the time
    const Clock& clock = World::Current().GetClock();
    constexpr float STEP = 1 / 30.0f;
    for (; m_toCatchUp > 0; m_toCatchUp -= STEP) Run(std::min(STEP, m_toCatchUp));
    Run(std::min(m_isUnscaled ? clock.UnscaledDeltaTime() : clock.DeltaTime(), LongestStep()));
}

void ParticleEffect::Run(float seconds)
{
    m_unseen -= seconds;
    if (!m_particles.empty()) Advance(seconds);
    if (!m_isPlaying) return;
    const bool isFirst = m_time <= 0;
    m_time += seconds;
    if (m_time < 0) return;
    if (isFirst) Make(m_burst);
    if (m_rate > 0) Make(int((m_due += seconds * m_rate)));
    m_due -= std::floor(m_due);
    if (m_time < m_length) return;
    if (m_isLooping)
        m_time = 0;
    else
        m_isPlaying = false;
}

void ParticleEffect::Advance(float seconds)
{
    const float kept = std::exp(-m_drag * seconds);
    const Vector3 pull = m_isOnCanvas && !m_isLocal ? m_pull * std::abs(GetTransform().LossyScale().y) : m_pull;
    for (Particle& one : m_particles) {
        one.m_age += seconds;
        one.m_speed = one.m_speed * kept + pull * seconds;
        one.m_position += one.m_speed * seconds;
        one.m_turn += one.m_spin * seconds;
    }
    std::erase_if(m_particles, [](const Particle& one) { return one.m_age >= one.m_life; });
}

Vector3 ParticleEffect::ChooseWay() const
{
    Chance& chance = *g_chance;
    if (m_isOnCanvas) return Quaternion::Euler({0, 0, chance.Between(-m_spread, m_spread)}) * Vector3(0, 1, 0);
    const float around = chance.Between(0, 360), away = m_spread * std::sqrt(chance.Between(0, 1));
    return Quaternion::Euler({0, 0, around}) * (Quaternion::Euler({away, 0, 0}) * Vector3(0, 0, 1));
}

void ParticleEffect::Make(int count)
{
    if (count > 0 && !Picture::Instance().IsReal()) {
        m_unseen = m_life.y;
        return;
    }
    Chance& chance = *g_chance;
    const Transform& transform = GetTransform();
    if (count > 0) m_particles.reserve(size_t(m_most));
    for (count = std::min(count, m_most - int(m_particles.size())); count > 0; --count) {
        const Vector3 way = ChooseWay();
        Particle one{way * (m_radius * chance.Between(0, 1)), way * chance.Between(m_speed)};
        if (!m_isLocal) {
            one.m_position = transform.TransformPoint(one.m_position);
            one.m_speed = m_isOnCanvas ? transform.ToWorld().Direction(one.m_speed) : transform.TransformDirection(one.m_speed);
        }
        one.m_color = m_startColor2.a < 0 ? m_startColor : Lerp(m_startColor, m_startColor2, chance.Between(0, 1));
        one.m_life = std::max(chance.Between(m_life), 0.001f);
        one.m_size = chance.Between(m_size);
        one.m_turn = m_spin == Vector2{} ? 0 : chance.Between(0, 360);
        one.m_spin = chance.Between(m_spin);
        m_particles.push_back(one);
    }
}

Vector3 ParticleEffect::InWorld(const Particle& particle) const
{
    return m_isLocal ? GetTransform().TransformPoint(particle.m_position) : particle.m_position;
}

Color ParticleEffect::ColorOf(const Particle& particle) const
{
    return m_colorOverLife.Stops().empty() ? particle.m_color
                                           : particle.m_color * m_colorOverLife.Evaluate(particle.m_age / particle.m_life);
}

float ParticleEffect::SizeOf(const Particle& particle) const
{
    return m_sizeOverLife.Keys().empty() ? particle.m_size : particle.m_size * m_sizeOverLife.Evaluate(particle.m_age / particle.m_life);
}

Bounds ParticleEffect::WorldBounds() const
{
    Bounds bounds{GetTransform().Position(), {}};
    for (const Particle& one : m_particles) {
        const float reach = one.m_size + m_stretch * one.m_speed.Length();
        bounds.Encapsulate(Bounds{InWorld(one), {reach, reach, reach}});
    }
    return bounds;
}

static constexpr Vector2 CORNERS[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

void ParticleEffect::Draw(CameraView& view)
{
    Scratch<WorldVertex> vertices;
    WorldVertex vertex;
    vertex.m_shape = m_texture ? eWorldShape::Picture : m_shape;
    vertex.m_light = m_isLight ? 255 : 0;
    for (const Particle& one : m_particles) {
        const float half = SizeOf(one) / 2, angle = one.m_turn * std::numbers::pi_v<float> / 180;
        Vector3 right = view.Right() * std::cos(angle) + view.Up() * std::sin(angle);
        Vector3 up = view.Up() * std::cos(angle) - view.Right() * std::sin(angle);
        float length = half;
        const Vector2 way{Dot(one.m_speed, view.Right()), Dot(one.m_speed, view.Up())}; // as the camera sees it
        if (const float speed = way.Length(); m_stretch > 0 && speed > 0) {
            up = (view.Right() * way.x + view.Up() * way.y) / speed;
            right = (view.Right() * way.y - view.Up() * way.x) / speed;
            length += speed * m_stretch / 2;
        }
        vertex.m_color = ColorOf(one);
        for (const Vector2 corner : CORNERS) {
            vertex.m_uv = corner;
            vertex.m_position = InWorld(one) + right * ((corner.x * 2 - 1) * half) + up * ((corner.y * 2 - 1) * length);
            vertices.push_back(vertex);
        }
    }
    view.AddSeeThrough(vertices, m_texture);
}

void ParticleEffect::AddToCanvas(std::vector<UiVertex>& vertices) const
{
    UiVertex vertex;
    vertex.m_light = m_isLight ? 255 : 0;
    vertex.m_shape = m_texture ? eUiShape::Picture : m_shape == eWorldShape::Solid ? eUiShape::Box : eUiShape::Shadow;
    if (const size_t room = vertices.size() + m_particles.size() * 4; vertices.capacity() < room)
        vertices.reserve(room * 2); // more will come
    const Matrix4 toOwn = m_isLocal ? Matrix4() : GetTransform().ToWorld().Inverse();
    for (const Particle& one : m_particles) {
        const Vector3 speed = toOwn.Direction(one.m_speed);
        const float half = SizeOf(one) / 2, length = half + m_stretch * speed.Length() / 2;
        const float angle = m_stretch > 0 ? std::atan2(-speed.x, speed.y) : one.m_turn * std::numbers::pi_v<float> / 180;
        const Vector2 right{std::cos(angle), std::sin(angle)}, up{-right.y, right.x};
        const Vector2 centre(toOwn.Point(one.m_position));
        vertex.m_color = ColorOf(one);
        if (vertex.m_shape == eUiShape::Shadow) {
            vertex.m_halfSize = {half * 0.5f, length - half * 0.5f};
            vertex.m_radius = vertex.m_rim = half * 0.5f;
        }
        for (const Vector2 corner : CORNERS) {
            vertex.m_uv = corner;
            vertex.m_place = (corner * 2 - Vector2{1, 1}) * Vector2{half, length};
            vertex.m_position = centre + right * vertex.m_place.x + up * vertex.m_place.y;
            vertices.push_back(vertex);
        }
    }
}

const bool ParticleEffect::g_described = Describe<ParticleEffect>("Particles")
                                             .Set<&ParticleEffect::m_playsOnAwake>("plays")
                                             .Set<&ParticleEffect::m_isLooping>("loop")
                                             .Set<&ParticleEffect::m_isLocal>("local")
                                             .Set<&ParticleEffect::m_isLight>("light")
                                             .Set<&ParticleEffect::m_isUnscaled>("unscaled")
                                             .Set<&ParticleEffect::m_length>("length")
                                             .Set<&ParticleEffect::m_delay>("delay")
                                             .Set<&ParticleEffect::m_ahead>("ahead")
                                             .Set<&ParticleEffect::m_rate>("rate")
                                             .Set<&ParticleEffect::m_burst>("burst")
                                             .Set<&ParticleEffect::m_most>("most")
                                             .Set<&ParticleEffect::m_life>("life")
                                             .Set<&ParticleEffect::m_speed>("speed")
                                             .Set<&ParticleEffect::m_size>("size")
                                             .Set<&ParticleEffect::m_spin>("spin")
                                             .Set<&ParticleEffect::m_spread>("spread")
                                             .Set<&ParticleEffect::m_radius>("radius")
                                             .Set<&ParticleEffect::m_drag>("drag")
                                             .Set<&ParticleEffect::m_stretch>("stretch")
                                             .Set<&ParticleEffect::m_pull>("pull")
                                             .Set<&ParticleEffect::m_startColor>("color")
                                             .Set<&ParticleEffect::m_startColor2>("color2")
                                             .Set<&ParticleEffect::m_sizeOverLife>("size_over_life")
                                             .Set<&ParticleEffect::m_colorOverLife>("color_over_life")
                                             .Set<&ParticleEffect::m_shape>("shape")
                                             .Set<&ParticleEffect::m_texture>("texture");

}
