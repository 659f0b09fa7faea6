#pragma once
// Plays a timeline. It is built when it starts to play, or is first evaluated by hand, and dropped when it stops or its object is
// deactivated: each playback is a fresh one.
//
//     <TimelinePlayer timeline="Attacks/Rocket"> <bind name="Camera" to="Stage/Camera"/> </TimelinePlayer>
#include "engine/core/SceneObject.h"
#include "engine/motion/Moving.h"
#include "engine/motion/Timeline.h"

namespace engine {

class TimelinePlayback;

class TimelinePlayer : public Component, private Moving {
public:
    struct Binding { // a name that the timeline uses for an object
        std::string m_name;
        Ref<SceneObject> m_object;
        static const bool g_described;
    };

    const std::shared_ptr<Timeline>& GetTimeline() const { return m_timeline; } // may be none
    void SetTimeline(std::shared_ptr<Timeline> timeline);
    // From the time that was set, or the start. While it plays already it starts over, so that every play reaches its marks.
    void Play();
    void Stop();                                   // and back to the start
    bool IsPlaying() const { return m_isPlaying; } // still true in the frame that shows the last moment
    double Time() const { return m_time; }
    void SetTime(double time);
    void Evaluate(); // shows this moment at once; whatever lies between the last evaluated moment and this has passed
    double Duration();

    void Bind(std::string name, SceneObject* object);
    Ref<SceneObject> Resolve(std::string_view reference) const; // a bound name, or else a path below the player's object
    template <class T> Ref<T> Resolve(std::string_view reference) const
    {
        SceneObject* object = Resolve(reference);
        return object ? object->Get<T>() : Ref<T>();
    }

private:
    void OnDisable() override { Stop(); }
    bool Step(float seconds) override;
    bool CanPlay() const { return m_timeline && IsEnabled() && Owner().IsActive(); }
    void Build(double from);
    std::shared_ptr<Timeline> m_timeline;
    std::vector<Binding> m_bindings;
    std::shared_ptr<TimelinePlayback> m_playback;
    double m_time = 0;
    bool m_isPlaying = false, m_isFresh = false, m_isAtEnd = false, m_isEvaluating = false;
    static const bool g_described;
};

}
