#include "engine/picture/Visible.h"
#include "engine/core/WorldLocal.h"

namespace engine {

static const WorldLocal<std::vector<Visible*>> g_shown;

const std::vector<Visible*>& Visible::All() { return *g_shown; }
void Visible::Show() { g_shown->push_back(this); }
void Visible::Hide() { std::erase(*g_shown, this); }

}
