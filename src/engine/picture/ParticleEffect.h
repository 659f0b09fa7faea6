#pragma once
// Many small short-lived spots: sparks, smoke, fire, confetti. It throws along the object's z axis and is seen by cameras. On a canvas it
// needs a ParticleGraphic beside it, measures in canvas units and throws upwards.
#include "engine/core/Curve.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/UiVertex.h"
#include "engine/picture/WorldVertex.h"

namespace engine {

class ParticleEffect : public Renderer {
public:
    // With those on the objects below it, if asked.
    void Play(bool withChildren = true);
    void Stop(bool withChildren = true); // makes no more; those that live go on
    void Clear(bool withChildren = true);
    bool IsPlaying() const { return m_isPlaying || !m_particles.empty() || m_unseen > 0; }
    bool IsEmitting() const { return m_isPlaying; }
    bool PlaysOnAwake() const { return m_playsOnAwake; }
    size_t Count() const { return m_particles.size(); }
    Color StartColor() const { return m_startColor; }
    void SetStartColor(Color color) { SetStartColor(color, color); }
    void SetStartColor(Color one, Color other) { m_startColor = one, m_startColor2 = other; } // each takes one between them
    // No frame counts for more than this, in seconds, whatever it took.
    static float LongestStep();
    static void SetLongestStep(float seconds);

    void SetOnCanvas(bool isOnCanvas);                       // from then on it is seen by no camera
    void AddToCanvas(std::vector<UiVertex>& vertices) const; // in the object's own units
    const std::shared_ptr<Texture>& GetTexture() const { return m_texture; }

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    Bounds WorldBounds() const override;
    bool IsSeeThrough() const override { return true; }
    void Draw(CameraView& view) override;

private:
    struct Particle {
        Vector3 m_position, m_speed;
        Color m_color;
        float m_age, m_life, m_size, m_turn, m_spin;
    };
    void Run(float seconds);
    void Advance(float seconds);
    void Make(int count);
    Vector3 ChooseWay() const;
    Vector3 InWorld(const Particle& particle) const;
    Color ColorOf(const Particle& particle) const;
    float SizeOf(const Particle& particle) const;
    template <class F> void WithChildren(bool withChildren, F action);

    std::vector<Particle> m_particles;
    float m_time = 0, m_due = 0; // since the start; of the next particle's making
    float m_toCatchUp = 0;
    float m_unseen = 0; // without a picture there are no particles: how long they would live
    bool m_isPlaying = false, m_isOnCanvas = false;

    // What content sets. Of two numbers each particle takes one between them.
    bool m_playsOnAwake = true, m_isLooping = false, m_isLocal = false, m_isLight = false, m_isUnscaled = false;
    float m_length = 1, m_delay = 0, m_rate = 0;
    float m_ahead = 0; // seconds that seem to have passed when it begins, so that rain falls and smoke drifts from the first frame on
    int m_burst = 0, m_most = 200;
    Vector2 m_life{0.5f, 1}, m_speed{1, 2}, m_size{0.1f, 0.2f}, m_spin;
    float m_spread = 180, m_radius = 0;                              // degrees around the axis; of the ball in which they begin
    float m_drag = 0, m_stretch = 0;                                 // share of the speed lost in a second; length for each unit of speed
    Vector3 m_pull;                                                  // gravity or wind
    Color m_startColor = Color::White(), m_startColor2{0, 0, 0, -1}; // below zero: the same
    Curve m_sizeOverLife;
    Gradient m_colorOverLife;
    eWorldShape m_shape = eWorldShape::Disc;
    std::shared_ptr<Texture> m_texture;
    static const bool g_described;
};

}
