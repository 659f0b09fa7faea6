#include "foundation/debug/DebugPanel.h"
#include "engine/core/Describe.h"

void DebugPanel::RegisterSection(std::string name, int priority, RenderDebugGUI callback)
{
    if (!Exists()) return;
    auto& sections = Instance()->m_debugSections;
    const auto place = std::ranges::upper_bound(sections, priority, {}, &DebugSection::priority);
    sections.insert(place, {priority, std::move(name), std::move(callback)});
}

void DebugPanel::UnregisterSection(const std::string& name)
{
    if (!Exists()) return;
    auto& sections = Instance()->m_debugSections;
    const auto section = std::ranges::find(sections, name, &DebugSection::sName);
    if (section != sections.end()) sections.erase(section);
}

const bool DebugPanel::g_described = engine::Describe<DebugPanel>("DebugPanel");
