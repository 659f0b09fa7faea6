#pragma once
// A component that notes each of its life-cycle calls, so that a test can compare the order.
#include "engine/core/World.h"

namespace engine {

extern const WorldLocal<std::string> g_notes;
inline void Note(std::string_view text) { g_notes->append(text).append(" "); }
inline std::string TakeNotes()
{
    std::string notes = std::exchange(*g_notes, {});
    if (!notes.empty()) notes.pop_back();
    return notes;
}

class Probe : public Component {
public:
    std::function<void(Probe&)> m_onUpdate;
    void Awake() override { Note(Name() + ".awake"); }
    void OnEnable() override { Note(Name() + ".enable"); }
    void Start() override { Note(Name() + ".start"); }
    void Update() override
    {
        Note(Name() + ".update");
        if (m_onUpdate) m_onUpdate(*this);
    }
    void OnDisable() override { Note(Name() + ".disable"); }
    void OnDestroy() override { Note(Name() + ".destroy"); }
};

class Early : public Probe {
    static const bool g_described;
};

}
