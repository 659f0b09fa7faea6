#include "engine/picture/Light.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"

namespace engine {

static const WorldLocal<std::vector<Light*>> g_shining;

const std::vector<Light*>& Light::Shining() { return *g_shining; }
void Light::OnEnable() { g_shining->push_back(this); }
void Light::OnDisable() { std::erase(*g_shining, this); }

const bool Light::g_described = Describe<Light>("Light")
                                    .Set<&Light::m_kind>("kind")
                                    .Set<&Light::m_color>("color")
                                    .Set<&Light::m_intensity>("intensity")
                                    .Set<&Light::m_range>("range");

}
