/*
 * Builds a timeline from its XML file and works out how long it lasts. FromFile hands each child
 * of the root to Read, which looks up the type that the element's name stands for and makes a
 * mark, a track with its clips, or a lone clip in a new track. The marks are sorted once all are
 * read, and Duration relies on that. The descriptions at the end tie attributes of the file to
 * fields.
 */
#include "engine/motion/Timeline.h"
#include "engine/content/Documents.h"
#include "engine/core/Describe.h"
#include "engine/motion/TimelinePlayer.h"
#include <filesystem>
#include <fmt/format.h>

namespace engine {

static bool IsClip(std::string_view name)
{
    const Type* type = Type::Find(name);
    return type && type->Is<TimelineClip>();
}

static std::unique_ptr<TimelineClip> ReadClip(const Element& element)
{
    // Callers have checked the name with IsClip, so the type exists.
    const Type& type = *Type::Find(element.Name());
    std::unique_ptr<TimelineClip> clip = type.Make<TimelineClip>();
    // A dynamic_cast to void* gives the address of the most derived object, which is what a
    // description of the derived type needs. The keys are read separately below.
    element.ReadInto(type, dynamic_cast<void*>(clip.get()), {}, [](std::string_view name) { return name == "key"; });
    for (const Element& child : element.Children())
        if (child.Name() == "key") clip->m_keys.push_back(Keys::OfField(child));
    return clip;
}

void Timeline::Read(const Element& element)
{
    const Type* type = Type::Find(element.Name());
    if (type && type->Is<TimelineMark>()) {
        element.ReadInto(*type, dynamic_cast<void*>(m_marks.emplace_back(type->Make<TimelineMark>()).get()), {});
    } else if (type && type->Is<TimelineTrack>()) {
        TimelineTrack& track = *m_tracks.emplace_back(type->Make<TimelineTrack>());
        element.ReadInto(*type, dynamic_cast<void*>(&track), {}, &IsClip);
        for (const Element& child : element.Children())
            if (IsClip(child.Name())) track.m_clips.push_back(ReadClip(child));
        // TimelinePlayback::Arrange compares each clip with the next one, so they must stand in
        // order of start. Clips with the same start keep the order of the file.
        std::ranges::stable_sort(track.m_clips, {}, [](const auto& clip) { return clip->m_start; });
    } else if (IsClip(element.Name())) {
        m_tracks.emplace_back(std::make_unique<TimelineTrack>())->m_clips.push_back(ReadClip(element));
    } else {
        element.Fail(fmt::format("a timeline has no {}", element.Name()));
    }
}

std::shared_ptr<Timeline> Timeline::FromFile(const std::string& file)
{
    const ElementScope scope = Documents::Open(file);
    const Element top = Element::Root(scope);
    auto timeline = std::make_shared<Timeline>();
    timeline->m_name = top.Text("name", std::filesystem::path(file).stem().string());
    // NATURAL marks a missing length, and Duration then works it out.
    timeline->m_length = top.Number("length", TimelineClip::NATURAL);
    for (const Element& element : top.Children()) timeline->Read(element);
    std::ranges::stable_sort(timeline->m_marks, {}, [](const auto& mark) { return mark->m_at; });
    return timeline;
}

double Timeline::Duration(TimelinePlayer& player) const
{
    if (m_length != TimelineClip::NATURAL) return m_length;
    double duration = m_marks.empty() ? 0 : m_marks.back()->m_at;
    for (const auto& track : m_tracks) {
        // A clip's natural length may depend on the bound object, so the duration is worked out
        // for one player.
        const ClipContext context{player, player.Resolve(track->m_bind)};
        for (const auto& clip : track->m_clips) {
            const double length = clip->Length(context);
            // An endless clip counts only up to its start: one that starts at 2 beside another
            // from 0.5 to 1.5 gives a duration of 2.
            duration = std::max(duration, clip->m_start + (length == TimelineClip::ENDLESS ? 0 : length));
        }
    }
    return duration;
}

const bool Timeline::g_kind = Assets::AddKind<Timeline>({{"", "timelines/", {".xml"}}}, &Timeline::FromFile);

const bool TimelineClip::g_described = Describe<TimelineClip>("TimelineClip")
                                           .Set<&TimelineClip::m_start>("start")
                                           .Set<&TimelineClip::m_length>("length")
                                           .Set<&TimelineClip::m_holdsBefore>("hold_before")
                                           .Set<&TimelineClip::m_holdsAfter>("hold_after");
const bool TimelineTrack::g_described = Describe<TimelineTrack>("track").Set<&TimelineTrack::m_bind>("bind");
const bool TimelineMark::g_described = Describe<TimelineMark>("mark")
                                           .Set<&TimelineMark::m_at>("at")
                                           .Set<&TimelineMark::m_message>("send")
                                           .Set<&TimelineMark::m_to>("to")
                                           .Set<&TimelineMark::m_with>("with");

}
