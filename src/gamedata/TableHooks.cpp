#include "gamedata/TableHooks.h"
#include "engine/core/WorldLocal.h"

static const engine::WorldLocal<TableHooks> g_hooks;

TableHooks& TableHooks::Current() { return *g_hooks; }
