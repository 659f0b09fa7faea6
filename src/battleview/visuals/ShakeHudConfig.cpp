#include "battleview/visuals/ShakeHudConfig.h"
#include "engine/content/Documents.h"
#include "engine/core/Describe.h"

namespace AttackVisuals {

std::shared_ptr<SharedShakeHudConfig> SharedShakeHudConfig::FromFile(const std::string& file)
{
    const engine::ElementScope scope = engine::Documents::Open(file);
    auto shake = std::make_shared<SharedShakeHudConfig>();
    engine::Element::Root(scope).ReadInto(engine::Type::Of<ShakeHudConfig>(), &shake->m_config, {});
    return shake;
}

const bool ShakeHudConfig::g_described =
    engine::Describe<ShakeHudConfig>("AttackVisuals.ShakeHudConfig").Set<&ShakeHudConfig::m_x>("x").Set<&ShakeHudConfig::m_y>("y");
const bool SharedShakeHudConfig::g_kind =
    engine::Assets::AddKind<SharedShakeHudConfig>({{"", "shakes/", {".xml"}}}, &SharedShakeHudConfig::FromFile);

}
