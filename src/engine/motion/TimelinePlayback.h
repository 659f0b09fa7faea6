#pragma once
// One playback of a timeline: the behaviours of its clips, and how far it has come. Any call that it makes may end it.
#include "engine/core/Scratch.h"
#include "engine/motion/Timeline.h"

namespace engine {

struct Field;

class TimelinePlayback {
public:
    TimelinePlayback(TimelinePlayer& player, std::shared_ptr<Timeline> timeline, double from);
    void Start();
    void Evaluate(double time);
    void End(); // every clip that plays is told
    double Duration() const { return m_duration; }

private:
    struct Clip {
        const TimelineClip* m_clip;
        std::unique_ptr<ClipBehaviour> m_behaviour;
        Scratch<const Field*> m_fields;         // one for each of the clip's keys
        double m_start, m_length, m_from, m_to; // the last two with what it holds
        double m_fadeIn = 0, m_fadeOut = 0;     // how long it overlaps with its neighbours
        double m_previous = 0;
        float m_weight = 0;
        bool m_isOn = false;
    };
    struct Track {
        Ref<SceneObject> m_bound;
        Scratch<Clip> m_clips;
        std::unique_ptr<TrackMixer> m_mixer;
    };
    void Build(TimelineTrack& source);
    static Clip Build(TimelineClip& source, const ClipContext& context);
    static void Arrange(Scratch<Clip>& clips);
    static void FindFields(Clip& clip);
    bool Update(const Track& track, Clip& clip, double last, double time); // false: a call has ended the playback
    bool ShowFrame(const Track& track, Clip& clip, double time);
    bool Mix(const Track& track);
    bool Notify(double last, double time);
    template <class F> bool Call(F action);

    TimelinePlayer& m_player;
    std::shared_ptr<Timeline> m_timeline;
    Scratch<Track> m_tracks;
    Scratch<bool> m_told; // which marks
    double m_duration, m_time;
    bool m_isOver = false;
};

}
