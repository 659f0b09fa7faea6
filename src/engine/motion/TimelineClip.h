#pragma once
// A stretch of a timeline in which something happens. What the file says of it is a TimelineClip, shared by all players; each playback
// makes a ClipBehaviour of it that does the work. Derived clips are described classes, and their names are the elements of the file.
//
//     <FlyTo start="0.2" length="1" hold_after="true" target="Stage/Gate"> <key set="share" at="0 1" to="0 1"/> </FlyTo>
//
//     class FlyTo : public engine::TimelineClip {
//         class Behaviour : public engine::ClipBehaviour { float m_share = 0; void OnFrame(const engine::ClipFrame& frame) override; ... };
//         std::unique_ptr<engine::ClipBehaviour> CreatePlayable(const engine::ClipContext& context) override
//         {
//             return std::make_unique<Behaviour>(context.m_player.Resolve(m_target)); // objects are named, and the player knows them
//         }
//         std::string m_target;
//     };
//
// A <key> moves a described field of the behaviour: that class is described too.
#include "engine/core/Blocks.h"
#include "engine/motion/Keys.h"
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class SceneObject;
class TimelinePlayer;

struct ClipContext {
    TimelinePlayer& m_player;
    SceneObject* m_bound; // what the track is bound to, if it is there
};

struct ClipFrame {
    double m_time;         // since the clip's start
    double m_previousTime; // at its last frame; 0 in its first frame of a playback
    double m_length;
    float m_weight; // below 1 while it blends with its neighbours: together they have 1
    float m_fadeIn; // how far it has come in over the clip before it
    SceneObject* m_bound;
};

class ClipBehaviour : public InBlocks {
public:
    virtual ~ClipBehaviour() = default;
    virtual void OnStart() {}                                     // the playback starts, long before the clip may
    virtual void OnBehaviourPlay() {}                             // the clip starts
    virtual void OnFrame(const ClipFrame& frame) { (void)frame; } // at least once, at its end if it was shorter than a frame
    virtual void OnBehaviourPause() {}                            // the clip ends, or the playback does within it
    virtual void OnStop() {}
};

class TimelineClip {
public:
    static constexpr double ENDLESS = std::numeric_limits<double>::infinity();
    static constexpr double NATURAL = -1;

    virtual ~TimelineClip() = default;
    virtual std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) = 0;
    // When the file gives no length. An endless clip plays until the next one of its track starts or the timeline ends, and doesn't make
    // that longer.
    virtual double NaturalLength(const ClipContext& context) const
    {
        (void)context;
        return ENDLESS;
    }
    double Length(const ClipContext& context) const { return m_length == NATURAL ? NaturalLength(context) : m_length; }

    double m_start = 0, m_length = NATURAL;
    bool m_holdsBefore = false, m_holdsAfter = false; // shows its first or last moment up to its neighbour
    std::vector<Keys> m_keys;

private:
    static const bool g_described;
};

}
