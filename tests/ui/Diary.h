#pragma once
// Test screens whose objects write down what they are told, and a hand to lead them.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/pointer/Pointer.h"
#include "ui/screens/FEScreenManager.h"
#include <fmt/ranges.h>

namespace ZT {

struct DiaryText {
    std::vector<std::string> m_lines;
    std::string m_current; // who was told last that it is the current screen
};
inline const engine::WorldLocal<DiaryText> g_diary;

struct ScreenWorld {
    engine::World m_world{{.content = "content", .builtContent = "tests/ui/content"}};
    std::vector<std::string> m_errors;
    explicit ScreenWorld(const char* scene = "Screens")
    {
        m_world.GetLog().RemoveSinks();
        m_world.GetLog().AddSink([this](engine::eLog level, std::string_view line) {
            if (level == engine::eLog::Error) m_errors.emplace_back(line);
        });
        m_world.LoadScene(scene);
        Step();
    }
    FEScreenManager& Manager() { return *FEScreenManager::Instance(); }
    void Step(int frames = 1)
    {
        for (int i = 0; i < frames; ++i) m_world.Step(0.02);
    }
    // What was written since the last call.
    std::string Told() { return fmt::format("{}", fmt::join(std::exchange(g_diary->m_lines, {}), ", ")); }
    std::string Errors() { return fmt::format("{}", fmt::join(std::exchange(m_errors, {}), ", ")); }
};

}
