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
    std::function<void(std::string_view call)> m_reaction; // to every call but an update
    void Awake() override { Tell("awake"); }
    void OnEnable() override { Tell("enable"); }
    void Start() override { Tell("start"); }
    void Update() override
    {
        Note(Name() + ".update");
        if (m_onUpdate) m_onUpdate(*this);
    }
    void OnDisable() override { Tell("disable"); }
    void OnDestroy() override { Tell("destroy"); }
    void OnPing() { Tell("ping"); }

private:
    void Tell(std::string_view call)
    {
        Note(Name() + "." + std::string(call));
        if (m_reaction) m_reaction(call);
    }
};

class Early : public Probe {
    static const bool g_described;
};

}
