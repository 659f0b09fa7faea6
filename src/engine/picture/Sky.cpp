#include "engine/picture/Sky.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"

namespace engine {

static const WorldLocal<std::vector<const Sky*>> g_skies;
static const WorldLocal<Sky> g_plain;

const Sky& Sky::Current() { return g_skies->empty() ? *g_plain : *g_skies->back(); }
void Sky::OnEnable() { g_skies->push_back(this); }
void Sky::OnDisable() { std::erase(*g_skies, this); }

const bool Sky::g_described = Describe<Sky>("Sky")
                                  .Set<&Sky::m_colors>("colors")
                                  .Set<&Sky::m_height>("height")
                                  .Set<&Sky::m_lightFromAbove>("light")
                                  .Set<&Sky::m_lightFromBelow>("light_from_below")
                                  .Set<&Sky::m_fog>("fog")
                                  .Set<&Sky::m_fogStart>("fog_start")
                                  .Set<&Sky::m_fogEnd>("fog_end");

}
