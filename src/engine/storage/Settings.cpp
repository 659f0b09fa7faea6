/*
 * Keeps one set of named values per world; a lookup gives the caller's fallback when the name is
 * missing or empty.
 */
#include "engine/storage/Settings.h"
#include "engine/core/WorldLocal.h"

namespace engine {

static const WorldLocal<Settings> g_settings;

Settings& Settings::Current() { return *g_settings; }

std::string Settings::Get(const std::string& name, std::string_view otherwise) const
{
    const auto found = m_values.find(name);
    return found != m_values.end() && !found->second.empty() ? found->second : std::string(otherwise);
}

}
