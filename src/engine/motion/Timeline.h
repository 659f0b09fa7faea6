#pragma once
// A sequence as its file describes it.
//
//     <timeline name="Special" length="1.2">
//         <track bind="Car"> <PlayClip clip="lunge" start="0" length="0.6"/> </track>
//         <TriggerContact start="0.45"/>              a clip beside the tracks has one of its own
//         <mark at="0.5" send="OnHit"/>
//     </timeline>
#include "engine/core/Asset.h"
#include "engine/motion/TimelineMark.h"
#include "engine/motion/TimelineTrack.h"

namespace engine {

class Element;

class Timeline : public Asset {
public:
    const std::string& Name() const { return m_name; } // the file's, unless it says another
    const std::vector<std::unique_ptr<TimelineTrack>>& Tracks() const { return m_tracks; }
    const std::vector<std::unique_ptr<TimelineMark>>& Marks() const { return m_marks; } // in order of time
    double Duration(TimelinePlayer& player) const; // what the file says, or else up to the last end and mark

private:
    static std::shared_ptr<Timeline> FromFile(const std::string& file);
    void Read(const Element& element);
    std::string m_name;
    double m_length = TimelineClip::NATURAL;
    std::vector<std::unique_ptr<TimelineTrack>> m_tracks;
    std::vector<std::unique_ptr<TimelineMark>> m_marks;
    static const bool g_kind;
};

}
