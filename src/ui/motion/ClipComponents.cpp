// Helpers of clips, animators and textures that move.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/picture/MeshRenderer.h"
#include "foundation/maths/MathUtils.h"

using engine::ClipPlayer, engine::ClipState, engine::Describe, engine::Ref, engine::World;

class ResetTriggerOnExit : public engine::AnimatorBehaviour {
    void OnExit(engine::Animator& animator) override { animator.ResetTrigger(m_trigger); }
    std::string m_trigger;
    static const bool g_described;
};
const bool ResetTriggerOnExit::g_described =
    Describe<ResetTriggerOnExit>("ResetTriggerOnExit").Set<&ResetTriggerOnExit::m_trigger>("trigger");

// Plays a clip of the graph's object from the end of the frame on, and finishes with it.
class PlayAnimationOnFrameEnd : public engine::GraphAction {
    void OnEnter() override
    {
        m_animation = Owner()->Get<ClipPlayer>();
        if (Owner()->IsActive()) StartTask(Play());
    }
    engine::Task Play()
    {
        co_await engine::EndOfFrame();
        const Ref<ClipState> state = m_animation->Find(m_animName);
        m_animation->Play(m_animName);
        co_await engine::Until([state] { return !state || !state->IsEnabled(); });
        SendEvent(m_finishEvent);
        Finish();
    }
    std::string m_animName;
    engine::GraphEvent m_finishEvent;
    Ref<ClipPlayer> m_animation;
    static const bool g_described;
};
const bool PlayAnimationOnFrameEnd::g_described = Describe<PlayAnimationOnFrameEnd>("PlayAnimationOnFrameEnd")
                                                      .Set<&PlayAnimationOnFrameEnd::m_animName>("clip")
                                                      .Set<&PlayAnimationOnFrameEnd::m_finishEvent>("event");

// <StartClip clip="Hurt"/>: a clip of the graph's object, or of another one, anew and already in this frame. Finishes with it.
class StartClip : public engine::GraphAction {
    void OnEnter() override
    {
        ClipPlayer& player = *m_object->Get<ClipPlayer>();
        m_state = {};
        if (!player.IsRunning()) return;
        player.Stop();
        if (player.Play(m_clip)) m_state = player.Find(m_clip);
        player.Sample();
    }
    void OnUpdate() override
    {
        if (!m_state || !m_state->IsEnabled()) Finish();
    }
    Ref<engine::SceneObject> m_object = Owner();
    std::string m_clip;
    Ref<ClipState> m_state;
    static const bool g_described;
};
const bool StartClip::g_described = Describe<StartClip>("StartClip").Set<&StartClip::m_object>("object").Set<&StartClip::m_clip>("clip");

// Moves the texture of its mesh upwards.
class ScrollingTexture : public engine::Component {
    void Awake() override
    {
        if (const auto mesh = Get<engine::MeshRenderer>()) m_material = mesh->GetMaterial();
        if (!m_material) SetEnabled(false);
    }
    void Update() override
    {
        m_texOffset.y -= World::Current().DeltaTime() * m_verticalSpeed;
        m_texOffset.y -= std::floor(m_texOffset.y);
        m_material->SetTextureOffset(m_texOffset);
    }
    float m_verticalSpeed = 0.7f; // heights a second
    std::shared_ptr<engine::Material> m_material;
    engine::Vector2 m_texOffset;
    static const bool g_described;
};
const bool ScrollingTexture::g_described = Describe<ScrollingTexture>("ScrollingTexture").Set<&ScrollingTexture::m_verticalSpeed>("speed");

// Moves a texture of its renderer. Surfaces place no other than the main one.
class UVScroller : public engine::Component {
    void LateUpdate() override
    {
        uvOffset += uvAnimationRate * World::Current().DeltaTime();
        const auto renderer = Get<engine::Renderer>();
        if (!renderer || !renderer->IsEnabled() || textureName != "_MainTex") return;
        if (const auto& material = renderer->GetMaterials().at(size_t(materialIndex))) material->SetTextureOffset(uvOffset);
    }
    int materialIndex = 0;
    engine::Vector2 uvAnimationRate{1, 0}, uvOffset; // a second
    std::string textureName = "_MainTex";
    static const bool g_described;
};
const bool UVScroller::g_described = Describe<UVScroller>("UVScroller")
                                         .Set<&UVScroller::materialIndex>("material")
                                         .Set<&UVScroller::uvAnimationRate>("rate")
                                         .Set<&UVScroller::textureName>("texture");

namespace ZT {

// Keep the clip that plays on their object going in real time.
class RealTimePlayer : public engine::Component {
protected:
    ClipState* CurrentState()
    {
        const auto player = Get<ClipPlayer>();
        if (!player || !player->IsPlaying()) return m_state = {}, nullptr;
        if (m_state && m_state->IsEnabled()) return m_state;
        m_state = {};
        for (const auto& state : player->States())
            if (!m_state && state->IsEnabled()) m_state = state.get();
        return m_state;
    }
    Ref<ClipState> m_state;

private:
    static const bool g_described;
};
const bool RealTimePlayer::g_described = Describe<RealTimePlayer>("ZT.RealTimePlayer");

class PlayAnimationInRealtime : public RealTimePlayer {
    void Update() override
    {
        const engine::Clock& clock = World::Current().GetClock();
        const float missing = clock.UnscaledDeltaTime() - clock.DeltaTime();
        ClipState* state = missing != 0 ? CurrentState() : nullptr;
        if (state) state->Advance(missing);
    }
    static const bool g_described;
};
const bool PlayAnimationInRealtime::g_described = Describe<PlayAnimationInRealtime>("ZT.PlayAnimationInRealtime");

// Only while game time stands still.
class PlayAnimationWhenPaused : public RealTimePlayer {
    void OnEnable() override { m_timeAtLastFrame = World::Current().GetClock().RealTime(); }
    void Update() override
    {
        const engine::Clock& clock = World::Current().GetClock();
        if (clock.TimeScale() > 0) return;
        const double now = clock.RealTime();
        const auto passed = float(now - std::exchange(m_timeAtLastFrame, now));
        if (ClipState* state = CurrentState()) state->Advance(m_useAnimationStateSpeed ? passed * state->Speed() : passed);
    }
    bool m_useAnimationStateSpeed = false;
    double m_timeAtLastFrame = 0;
    static const bool g_described;
};
const bool PlayAnimationWhenPaused::g_described =
    Describe<PlayAnimationWhenPaused>("ZT.PlayAnimationWhenPaused").Set<&PlayAnimationWhenPaused::m_useAnimationStateSpeed>("own_speed");

// Poses its object as at a moment of a clip.
class SetAnimationTimeOnEnable : public engine::Component {
    void OnEnable() override
    {
        ClipPlayer& player = *Get<ClipPlayer>();
        ClipState& state = *player.Find(m_animationName);
        player.SetDefaultClip(state.SharedClip());
        player.Play(m_animationName);
        state.SetTime(m_time);
        player.Sample();
        if (!m_play) player.Stop();
    }
    std::string m_animationName;
    float m_time = 0;
    bool m_play = false; // from there on
    static const bool g_described;
};
const bool SetAnimationTimeOnEnable::g_described = Describe<SetAnimationTimeOnEnable>("ZT.SetAnimationTimeOnEnable")
                                                       .Set<&SetAnimationTimeOnEnable::m_animationName>("clip")
                                                       .Set<&SetAnimationTimeOnEnable::m_time>("time")
                                                       .Set<&SetAnimationTimeOnEnable::m_play>("plays")
                                                       .Order(1); // after the player itself

}
