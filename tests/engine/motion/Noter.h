#pragma once
// Notes what clips and timelines call, so that a test can compare the order.
#include "engine/core/World.h"

namespace engine {

extern const WorldLocal<std::string> g_notes;
inline void Note(std::string_view text) { g_notes->append(g_notes->empty() ? "" : " ").append(text); }
inline std::string TakeNotes() { return std::exchange(*g_notes, {}); }

class Noter : public Component {
    void OnNote(std::string text) { Note(text); }
    static const bool g_described;
};

inline WorldOptions MotionContent() { return {.content = "tests/engine/motion/content", .builtContent = "content"}; }

}
