#pragma once
// Puts back what a step has changed, when the step ends or its lesson is stopped:
//
//     const AtEnd timeGoesOn([] { World::Current().GetClock().SetTimeScale(1); });
//
// What it needs may be gone by then: it has to look first.
#include <utility>

template <class F> class AtEnd {
public:
    explicit AtEnd(F undo) : m_undo(std::move(undo)) {}
    AtEnd(const AtEnd&) = delete;
    ~AtEnd() { m_undo(); }

private:
    F m_undo;
};
