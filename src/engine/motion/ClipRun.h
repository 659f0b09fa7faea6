#pragma once
// A clip at work on one object. The properties that it moves are found once.
#include "engine/core/SceneObject.h"
#include "engine/core/Scratch.h"
#include "engine/motion/Clip.h"

namespace engine {

class ClipRun {
public:
    explicit ClipRun(std::shared_ptr<const Clip> clip) : m_clip(std::move(clip)) {}
    const Clip& GetClip() const { return *m_clip; }
    const std::shared_ptr<const Clip>& Shared() const { return m_clip; }
    void FindTargets(SceneObject& root); // what isn't there is left out
    void Pose(float time, float weight = 1) const;
    void PutBack() const; // what it moves, to where that was when it was found
    // Calls each mark up to this time that wasn't called yet, in order. A clip that went round several times calls each once.
    void CallMarks(float time, SceneObject& root);
    void JumpTo(float time); // marks before it will not be called

private:
    struct Target {
        Ref<Component> m_component;
        const Field* m_field = nullptr;
        Keys::Numbers m_before{};
    };
    size_t MarksUpTo(float time) const;
    std::shared_ptr<const Clip> m_clip;
    Scratch<Target> m_targets; // one for each of the clip's keys
    size_t m_nextMark = 0;
    float m_round = 0;
};

}
