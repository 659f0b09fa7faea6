#include "engine/motion/ClipRun.h"
#include "engine/core/Transform.h"

namespace engine {

void ClipRun::FindTargets(SceneObject& root)
{
    m_targets.clear();
    m_targets.reserve(m_clip->AllKeys().size());
    for (const Keys& keys : m_clip->AllKeys()) {
        SceneObject* object = keys.Path().empty() ? &root : root.Find(keys.Path()).Get();
        Component* component = !object ? nullptr : keys.Class() ? object->Get(*keys.Class()) : &object->GetTransform();
        Target& target = m_targets.emplace_back(component, component ? component->GetType().FindField(keys.FieldName()) : nullptr);
        if (target.m_field) target.m_field->GetNumbers(component, target.m_before.data());
    }
}

void ClipRun::PutBack() const
{
    for (size_t i = 0; i < m_targets.size(); ++i) {
        const Target& target = m_targets[i];
        if (Component* component = target.m_component; component && target.m_field)
            m_clip->AllKeys()[i].PutBack(*target.m_field, component, target.m_before);
    }
}

void ClipRun::Pose(float time, float weight) const
{
    const float inClip = m_clip->TimeInClip(time);
    for (size_t i = 0; i < m_targets.size(); ++i) {
        const Target& target = m_targets[i];
        if (Component* component = target.m_component; component && target.m_field)
            m_clip->AllKeys()[i].Write(*target.m_field, component, inClip, weight);
    }
}

size_t ClipRun::MarksUpTo(float time) const
{
    const auto& marks = m_clip->Marks();
    return size_t(std::ranges::upper_bound(marks, time, {}, &Clip::Mark::m_at) - marks.begin());
}

void ClipRun::CallMarks(float time, SceneObject& root)
{
    const std::vector<Clip::Mark>& marks = m_clip->Marks();
    if (marks.empty()) return;
    const float length = m_clip->Length(), round = m_clip->IsLooping() && length > 0 ? std::floor(std::max(time, 0.0f) / length) : 0;
    const size_t first = m_nextMark, passed = MarksUpTo(time - round * length);
    const float rounds = round - std::exchange(m_round, round);
    m_nextMark = passed;
    Scratch<const Clip::Mark*> due;
    for (size_t i = first; i < (rounds > 0 ? marks.size() : passed); ++i) due.push_back(&marks[i]);
    for (size_t i = 0; rounds > 0 && i < (rounds > 1 ? first : std::min(first, passed)); ++i) due.push_back(&marks[i]);
    const std::shared_ptr<const Clip> held = m_clip; // a call may give this place to another clip
    const Ref<SceneObject> object = &root;
    for (const Clip::Mark* mark : due)
        if (object) object->Send(mark->m_call, mark->m_with);
}

void ClipRun::JumpTo(float time)
{
    const float length = m_clip->Length();
    m_round = m_clip->IsLooping() && length > 0 ? std::floor(std::max(time, 0.0f) / length) : 0;
    const auto& marks = m_clip->Marks();
    m_nextMark = size_t(std::ranges::lower_bound(marks, time - m_round * length, {}, &Clip::Mark::m_at) - marks.begin());
}

}
