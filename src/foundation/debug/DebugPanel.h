#pragma once
// The developers' panel: keeps the sections that others add to it, by priority. A player's game has none; who develops has one that is drawn.
// CMakeLists.txt names the files that add sections.
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>
#include <vector>

#ifdef WITH_DEVTOOLS
class DebugPanel : public ZT::SceneSingleton<DebugPanel> {
public:
    using RenderDebugGUI = engine::Action<>;
    struct DebugSection {
        int priority;
        std::string sName;
        RenderDebugGUI callback; // draws what is in it
        bool bOpened = false;
    };

    static bool Exists() { return bool(Instance()); }
    // Without a panel they do nothing.
    static void RegisterSection(std::string name, int priority, RenderDebugGUI callback);
    static void UnregisterSection(const std::string& name);
    const std::vector<DebugSection>& Sections() const { return m_debugSections; }

protected:
    std::vector<DebugSection> m_debugSections; // the lowest priority first

private:
    static const bool g_described;
};
#else
struct DebugPanel {
    static void RegisterSection(std::string_view, int, const engine::Action<>&) {}
    static void UnregisterSection(std::string_view) {}
};
#endif
