#pragma once
// The developers' panel: keeps the sections that others add to it, by priority. Only src/devtools makes one, so a player's game has none.
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>
#include <vector>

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
