#include "engine/picture/Visible.h"
#include "engine/core/Scratch.h"
#include "engine/core/WorldLocal.h"

namespace engine {

static const WorldLocal<std::vector<Visible*>> g_shown;

const std::vector<Visible*>& Visible::All() { return *g_shown; }
void Visible::Show() { g_shown->push_back(this); }

void Visible::Hide()
{
    std::erase(*g_shown, this);
    m_isSeen = false;
    if (std::exchange(m_wasSeen, false)) OnSeen(false);
}

void Visible::ReportSeen()
{
    Scratch<Visible*> changed;
    for (Visible* visible : *g_shown) {
        if (visible->m_isSeen != visible->m_wasSeen) changed.push_back(visible);
        visible->m_wasSeen = std::exchange(visible->m_isSeen, false);
    }
    for (Visible* visible : changed)
        if (std::ranges::find(*g_shown, visible) != g_shown->end()) visible->OnSeen(visible->m_wasSeen); // another may have hidden it
}

}
