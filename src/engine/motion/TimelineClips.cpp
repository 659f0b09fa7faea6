// The clips that every timeline can use. Each works on the object that its track is bound to.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/motion/ClipRun.h"
#include "engine/motion/TimelinePlayer.h"
#include "engine/picture/ParticleEffect.h"
#include "engine/sound/AudioSource.h"

namespace engine {

// Moves the object by a clip. Where two overlap, the later comes in over the earlier.
class PlayClip : public TimelineClip {
    class Behaviour : public ClipBehaviour {
    public:
        Behaviour(const std::shared_ptr<const Clip>& clip, SceneObject* bound) : m_run(clip), m_bound(bound) {}
        void OnBehaviourPlay() override
        {
            // Done at each start of the clip, not when the playback is built: the run goes back to
            // 0, and the targets are looked up as the object is then.
            m_run.JumpTo(0);
            if (m_bound) m_run.FindTargets(*m_bound);
        }
        void OnFrame(const ClipFrame& frame) override
        {
            if (!m_bound) return;
            // Takes the fade-in and not m_weight, which would fade the earlier clip out too. Clips
            // are updated in order of start, so the later poses last: 0.1 into an overlap of 0.4
            // it gets 0.25, while an earlier clip that is fully in still gets 1.
            m_run.Pose(float(frame.m_time), frame.m_fadeIn);
            m_run.CallMarks(float(frame.m_time), *m_bound);
        }

    private:
        ClipRun m_run;
        Ref<SceneObject> m_bound;
    };
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        // Thrown while the playback is being built: TimelinePlayback reports it, and the track
        // goes on without this clip.
        if (!m_clip) throw std::logic_error("PlayClip without a clip");
        return std::make_unique<Behaviour>(m_clip, context.m_bound);
    }
    // This is asked before CreatePlayable, so it has to cope with a missing clip. That counts as
    // endless, as a looping one does, and adds nothing past its start to the timeline's duration.
    double NaturalLength(const ClipContext&) const override { return !m_clip || m_clip->IsLooping() ? ENDLESS : double(m_clip->Length()); }
    std::shared_ptr<const Clip> m_clip;
    static const bool g_described;
};
const bool PlayClip::g_described = Describe<PlayClip>("PlayClip").Set<&PlayClip::m_clip>("clip");

// The object is active while the clip plays, and only then.
class Activate : public TimelineClip {
    class Behaviour : public ClipBehaviour {
    public:
        explicit Behaviour(SceneObject* bound) : m_bound(bound) {}
        // The object goes inactive as soon as the playback starts, however late the clip begins.
        // Its earlier state isn't kept, so it is inactive after the clip as well.
        void OnStart() override { Set(false); }
        void OnBehaviourPlay() override { Set(true); }
        void OnBehaviourPause() override { Set(false); }

    private:
        void Set(bool active)
        {
            if (m_bound) m_bound->SetActive(active);
        }
        Ref<SceneObject> m_bound;
    };
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        // NaturalLength isn't overridden, so without a length in the file the object stays active
        // until the track's next clip or the end of the timeline.
        return std::make_unique<Behaviour>(context.m_bound);
    }
    static const bool g_described;
};
const bool Activate::g_described = Describe<Activate>("Activate");

// Particle effects and sounds, on the object and below it, begin with the clip and end with it.
class PlayEffect : public TimelineClip {
    class Behaviour : public ClipBehaviour {
    public:
        explicit Behaviour(SceneObject* bound) : m_bound(bound) {}
        void OnBehaviourPlay() override
        {
            ForEach([](ParticleEffect& particles) { particles.Play(false); }, [](AudioSource& sound) { sound.Play(); });
        }
        // Also called when the playback ends within the clip, so effects and sounds are stopped
        // then too.
        void OnBehaviourPause() override
        {
            ForEach([](ParticleEffect& particles) { particles.Stop(false); }, [](AudioSource& sound) { sound.Stop(); });
        }

    private:
        // Searches anew at each call, so the end of the clip reaches what is below the object at
        // that time, not the set that was started. Without a bound object nothing happens.
        template <class P, class S> void ForEach(P forParticles, S forSound)
        {
            if (!m_bound) return;
            for (ParticleEffect* particles : m_bound->GetAllBelow<ParticleEffect>()) forParticles(*particles);
            for (AudioSource* sound : m_bound->GetAllBelow<AudioSource>()) forSound(*sound);
        }
        Ref<SceneObject> m_bound;
    };
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        return std::make_unique<Behaviour>(context.m_bound);
    }
    static const bool g_described;
};
const bool PlayEffect::g_described = Describe<PlayEffect>("PlayEffect");

// An event to the object's graph, or to all graphs that there are.
class SendGraphEvent : public TimelineClip {
    class Behaviour : public ClipBehaviour {
    public:
        Behaviour(std::string event, std::vector<Ref<Graph>> graphs) : m_event(std::move(event)), m_graphs(std::move(graphs)) {}
        void OnBehaviourPlay() override
        {
            // All graphs are looked up only when the clip starts, so those made since the playback
            // began get the event too. Each is tested just before its turn, as an earlier graph's
            // reaction may have removed it.
            for (const Ref<Graph>& graph : m_graphs.empty() ? World::Current().FindAll<Graph>() : m_graphs)
                if (graph) graph->SendEvent(m_event);
        }

    private:
        std::string m_event;
        std::vector<Ref<Graph>> m_graphs; // none: all
    };
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        if (m_isToAll) return std::make_unique<Behaviour>(m_event, std::vector<Ref<Graph>>());
        // The vector must have one entry even if there is no object or graph, because an empty
        // vector means all graphs. The empty Ref is then skipped, and nothing is sent.
        return std::make_unique<Behaviour>(m_event, std::vector{context.m_bound ? context.m_bound->Get<Graph>() : Ref<Graph>()});
    }
    // A clip of length 0 still gets its start: TimelinePlayback::Update also plays a clip whose
    // whole stretch fell between two frames.
    double NaturalLength(const ClipContext&) const override { return 0; }
    std::string m_event;
    bool m_isToAll = false;
    static const bool g_described;
};
const bool SendGraphEvent::g_described =
    Describe<SendGraphEvent>("SendGraphEvent").Set<&SendGraphEvent::m_event>("event").Set<&SendGraphEvent::m_isToAll>("to_all");

}
