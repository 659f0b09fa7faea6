// What timelines of attack effects can do: play the part of each target, tell of contact, and let the battle, the screen and time itself feel it.
//
//     <timeline> <ZT.Timeline.PlayTargetAttackEffect index="0" start="0.1"/> <AttackVisuals.ShakeHud start="0.4" shared="Hit"/> </timeline>
//     <timeline length="0.9"> <PlayClip clip="AttackEffects/Strike" start="0"/> <ZT.Timeline.TriggerContact start="0.3"/> </timeline>
#include "battle/actors/BattleActor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/rules/M3Game.h"
#include "battleview/cameras/M3GameplayCamera.h"
#include "battleview/visuals/AttackVisualEffectPlayer.h"
#include "battleview/visuals/ShakeHudConfig.h"
#include "battleview/visuals/TargetAttackEffect.h"
#include "battleview/visuals/TimelineAttackEffect.h"
#include "device/DeviceSettings.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/motion/TimelinePlayer.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/RectTransform.h"
#include "mission/hud/Match3HUD.h"

using engine::ClipBehaviour;
using engine::ClipContext;
using engine::ClipFrame;
using engine::Describe;
using engine::RectTransform;
using engine::Ref;
using engine::Vector2;

namespace ZT::Timeline {

// The effect's part for one target, in step with this clip. One part alone is for all targets.
struct PlayTargetAttackEffectBehaviour : ClipBehaviour {
    PlayTargetAttackEffectBehaviour(size_t index, TargetAttackEffect* effect, bool allTargets)
        : m_index(index), m_effect(effect), m_allTargets(allTargets)
    {
    }
    void OnStart() override { Hide(); }
    void OnBehaviourPlay() override
    {
        if (!m_effect) return;
        if (m_allTargets)
            m_effect->Play();
        else
            m_effect->Play(m_index);
    }
    void OnFrame(const ClipFrame& frame) override
    {
        if (!m_effect || !m_effect->Owner().IsActive()) return;
        const auto timeline = m_effect->Get<engine::TimelinePlayer>();
        if (!timeline) return;
        timeline->SetTime(frame.m_time);
        timeline->Evaluate();
    }
    void OnBehaviourPause() override { Hide(); }
    void Hide() const
    {
        if (m_effect) m_effect->Owner().SetActive(false);
    }
    const size_t m_index;
    const Ref<TargetAttackEffect> m_effect;
    const bool m_allTargets;
};

class PlayTargetAttackEffect : public engine::TimelineClip {
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        const auto effects = context.m_player.Owner().GetAllBelow<TargetAttackEffect>(true);
        return std::make_unique<PlayTargetAttackEffectBehaviour>(m_index, m_index < effects.size() ? effects[m_index].Get() : nullptr,
                                                                 effects.size() == 1);
    }
    double NaturalLength(const ClipContext& context) const override
    {
        const auto effects = context.m_player.Owner().GetAllBelow<TargetAttackEffect>(true);
        const auto timeline = m_index < effects.size() ? effects[m_index]->Get<engine::TimelinePlayer>() : Ref<engine::TimelinePlayer>();
        return timeline ? timeline->Duration() : ENDLESS;
    }
    uint32_t m_index = 0;
    static const bool g_described;
};
const bool PlayTargetAttackEffect::g_described =
    Describe<PlayTargetAttackEffect>("ZT.Timeline.PlayTargetAttackEffect").Set<&PlayTargetAttackEffect::m_index>("index");

// The moment at which the targets feel it: all of the effect, or those of the part whose timeline this is.
struct TriggerContactBehaviour : ClipBehaviour {
    explicit TriggerContactBehaviour(engine::SceneObject& owner) : m_owner(&owner) {}
    void OnFrame(const ClipFrame& frame) override
    {
        if (frame.m_previousTime != 0 || frame.m_time <= 0 || !m_owner) return;
        if (const auto effect = m_owner->Get<TimelineAttackEffect>())
            effect->TargetContact();
        else if (const auto part = m_owner->Get<TargetAttackEffect>())
            part->TargetContact();
    }
    const Ref<engine::SceneObject> m_owner;
};

class TriggerContact : public engine::TimelineClip {
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        return std::make_unique<TriggerContactBehaviour>(context.m_player.Owner());
    }
    double NaturalLength(const ClipContext&) const override { return 3.5; } // so that it is reached, whatever comes before it
    static const bool g_described;
};
const bool TriggerContact::g_described = Describe<TriggerContact>("ZT.Timeline.TriggerContact");

// Time itself runs slower or faster, and stays so until the next of these. One that is cut off would leave it so for good: then it runs as
// usual.
struct SetTimeScaleBehaviour : ClipBehaviour {
    explicit SetTimeScaleBehaviour(float scale) : m_scale(scale) {}
    void OnFrame(const ClipFrame& frame) override
    {
        m_isCutOff = frame.m_time < frame.m_length && frame.m_length != engine::TimelineClip::ENDLESS;
        Set(m_scale);
    }
    void OnBehaviourPause() override
    {
        if (m_isCutOff) Set(1);
    }
    static void Set(float scale)
    {
        engine::Clock& clock = engine::World::Current().GetClock();
        if (clock.TimeScale() == 0) return; // the game is paused
        clock.SetTimeScale(double(scale));
        clock.SetFixedStep(double(DeviceSettings::FixedDeltaTime() * scale));
    }
    const float m_scale;
    bool m_isCutOff = false;
};

class SetTimeScale : public engine::TimelineClip {
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext&) override { return std::make_unique<SetTimeScaleBehaviour>(m_scale); }
    float m_scale = 1;
    static const bool g_described;
};
const bool SetTimeScale::g_described = Describe<SetTimeScale>("ZT.Timeline.SetTimeScale").Set<&SetTimeScale::m_scale>("scale");

class SetTimeScaleTrack : public engine::TimelineTrack {
    static const bool g_described;
};
const bool SetTimeScaleTrack::g_described = Describe<SetTimeScaleTrack>("ZT.Timeline.SetTimeScaleTrack");

}

namespace AttackVisuals {

// The battle goes on only after the clip.
struct WaitForVisualsBehaviour : ClipBehaviour {
    void OnBehaviourPlay() override { Wait(true); }
    void OnBehaviourPause() override { Wait(false); }
    void Wait(bool isWaiting)
    {
        const auto game = M3Game::Instance();
        if (game && std::exchange(m_isWaiting, isWaiting) != isWaiting) game->WaitForVisuals(isWaiting);
    }
    bool m_isWaiting = false;
};

class WaitForVisuals : public engine::TimelineClip {
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext&) override { return std::make_unique<WaitForVisualsBehaviour>(); }
    static const bool g_described;
};
const bool WaitForVisuals::g_described = Describe<WaitForVisuals>("AttackVisuals.WaitForVisuals");

class WaitForVisualsTrack : public engine::TimelineTrack {
    static const bool g_described;
};
const bool WaitForVisualsTrack::g_described = Describe<WaitForVisualsTrack>("AttackVisuals.WaitForVisualsTrack");

struct ShakeHudBehaviour : ClipBehaviour {
    ShakeHudBehaviour(const ShakeHudConfig& config, bool portraitsOnly) : m_config(config), m_portraitsOnly(portraitsOnly) {}
    void OnFrame(const ClipFrame& frame) override
    {
        const auto time = float(frame.m_time);
        if (const auto hud = Match3HUD::Loaded())
            hud->SetShake({m_config.m_x.Evaluate(time), m_config.m_y.Evaluate(time)}, m_portraitsOnly);
    }
    const ShakeHudConfig& m_config; // of the timeline, which lasts as long as its playback
    const bool m_portraitsOnly;
};

class ShakeHud : public engine::TimelineClip {
    const ShakeHudConfig& Config() const { return m_sharedConfig ? m_sharedConfig->m_config : m_config; }
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext&) override
    {
        return std::make_unique<ShakeHudBehaviour>(Config(), m_portraitsOnly);
    }
    double NaturalLength(const ClipContext&) const override
    {
        const ShakeHudConfig& config = Config();
        if (config.m_x.Keys().empty() && config.m_y.Keys().empty()) return ENDLESS;
        return double(std::max(config.m_x.Length(), config.m_y.Length()));
    }
    ShakeHudConfig m_config;
    std::shared_ptr<SharedShakeHudConfig> m_sharedConfig;
    bool m_portraitsOnly = false;
    static const bool g_described;
};
const bool ShakeHud::g_described = Describe<ShakeHud>("AttackVisuals.ShakeHud")
                                       .Set<&ShakeHud::m_config>("config")
                                       .Set<&ShakeHud::m_sharedConfig>("shared")
                                       .Set<&ShakeHud::m_portraitsOnly>("portraits_only");

class ShakeHudTrack : public engine::TimelineTrack {
    static const bool g_described;
};
const bool ShakeHudTrack::g_described = Describe<ShakeHudTrack>("AttackVisuals.ShakeHudTrack");

// A card that comes out of the enemy's plate and flies to its place on the screen. The track is bound to the card.
struct AnimateAvatarCardBehaviour : ClipBehaviour {
    explicit AnimateAvatarCardBehaviour(Ref<RectTransform> target) : m_referenceRect(target) {}
    void OnFrame(const ClipFrame& frame) override
    {
        const auto card = frame.m_bound ? frame.m_bound->Get<RectTransform>() : Ref<RectTransform>();
        if (!card || !m_referenceRect) return;
        if (m_sourceRect)
            Place(*card);
        else
            FindSource(*card);
    }
    void FindSource(const RectTransform& card)
    {
        const auto player = card.GetAbove<AttackVisualEffectPlayer>();
        const auto enemy = player && player->Attacker() ? player->Attacker()->GetBelow<EnemyActor>() : Ref<EnemyActor>();
        if (enemy) m_sourceRect = enemy->AvatarRect();
    }
    void Place(RectTransform& card) const;
    const Ref<RectTransform> m_referenceRect;
    Ref<RectTransform> m_sourceRect; // the enemy's own avatar
    float m_lerp = 0;                // 0 there, 1 here
    static const bool g_described;
};
const bool AnimateAvatarCardBehaviour::g_described =
    Describe<AnimateAvatarCardBehaviour>("AttackVisuals.AnimateAvatarCardBehaviour").Set<&AnimateAvatarCardBehaviour::m_lerp>("lerp");

void AnimateAvatarCardBehaviour::Place(RectTransform& card) const
{
    const RectTransform* parent = card.ParentRect();
    if (!parent) return;
    const auto camera = M3GameplayCamera::Active();
    const engine::Matrix4 toViewport =
        camera ? camera->GetCurrentWorldtoViewportMatrix() : BattleCamera::Current().GetWorldtoViewportMatrix();
    const auto inViewport = [&](engine::Vector3 point) { return (Vector2(toViewport.Project(point)) + Vector2(1, 1)) / 2; };
    const RectTransform::Corners corners = m_sourceRect->WorldCorners();
    const Vector2 sourceSize = inViewport(corners[2]) - inViewport(corners[0]);
    const Vector2 screen = engine::Picture::Instance().Size(), room = parent->Size();
    Vector2 source = inViewport(m_sourceRect->Position()), target = Vector2(m_referenceRect->Position()) / screen;
    if (const float taller = room.x / room.y / (screen.x / screen.y); taller > 1) { // the screen is longer than what lies on it
        source.y = taller * (source.y - 0.5f) + 0.5f;
        target.y = taller * (target.y - 0.5f) + 0.5f;
    }
    card.SetAnchors({0, 0}, {0, 0});
    card.SetAnchoredPosition(Lerp(source * room, target * room, m_lerp));
    const Vector2 from{std::abs(sourceSize.x) * room.x, std::abs(sourceSize.y) * room.y};
    const Vector2 to = m_referenceRect->Size() * Vector2(m_referenceRect->LocalScale());
    card.SetLocalScale(engine::Vector3(Lerp(from, to, m_lerp) / card.Size(), 0));
}

class AnimateAvatarCard : public engine::TimelineClip {
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        return std::make_unique<AnimateAvatarCardBehaviour>(context.m_player.Resolve<RectTransform>(m_target));
    }
    std::string m_target;
    static const bool g_described;
};
const bool AnimateAvatarCard::g_described =
    Describe<AnimateAvatarCard>("AttackVisuals.AnimateAvatarCard").Set<&AnimateAvatarCard::m_target>("target");

class AnimateAvatarCardTrack : public engine::TimelineTrack {
    static const bool g_described;
};
const bool AnimateAvatarCardTrack::g_described = Describe<AnimateAvatarCardTrack>("AttackVisuals.AnimateAvatarCardTrack");

}
