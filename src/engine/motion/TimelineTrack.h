#pragma once
// Clips of a timeline that follow and blend into each other, and the object that they are about.
//
//     <track bind="Car"> <PlayClip clip="lunge" start="0" length="0.6"/> </track>
//
// A derived track is a described class with an element of its own, and may have a mixer.
#include "engine/motion/TimelineClip.h"
#include <span>

namespace engine {

class TrackMixer {
public:
    struct Input {
        ClipBehaviour& m_behaviour;
        float m_weight; // 0 when it doesn't play
    };
    virtual ~TrackMixer() = default;
    virtual void OnFrame(std::span<const Input> inputs) = 0; // all clips of the track in order, each frame, after they had theirs
};

class TimelineTrack {
public:
    virtual ~TimelineTrack() = default;
    virtual std::unique_ptr<TrackMixer> CreateTrackMixer(const ClipContext& context)
    {
        (void)context;
        return nullptr;
    }

    std::string m_bind;                                 // resolved by the player; empty is the player's own object
    std::vector<std::unique_ptr<TimelineClip>> m_clips; // by their start

private:
    static const bool g_described;
};

}
