#include "battleview/cameras/behaviours/PerlinNoiseSettings.h"
#include "engine/content/Documents.h"
#include "engine/core/Describe.h"

namespace ZT::CameraManager {

bool ReadText(std::string_view text, PerlinNoiseSettings::NoiseParams& value)
{
    engine::Vector2 numbers;
    if (!engine::ReadText(text, numbers)) return false;
    value = {numbers.x, numbers.y};
    return true;
}

std::shared_ptr<PerlinNoiseSettings> PerlinNoiseSettings::FromFile(const std::string& file)
{
    const engine::ElementScope scope = engine::Documents::Open(file);
    auto settings = std::make_shared<PerlinNoiseSettings>();
    engine::Element::Root(scope).ReadInto(engine::Type::Of<PerlinNoiseSettings>(), settings.get(), {});
    return settings;
}

using Layer = PerlinNoiseSettings::TransformNoiseParams;
const bool PerlinNoiseSettings::TransformNoiseParams::g_described =
    engine::Describe<Layer>("NoiseLayer").Set<&Layer::X>("x").Set<&Layer::Y>("y").Set<&Layer::Z>("z");
const bool PerlinNoiseSettings::g_described = engine::Describe<PerlinNoiseSettings>("PerlinNoiseSettings")
                                                  .Set<&PerlinNoiseSettings::m_position>("position")
                                                  .Set<&PerlinNoiseSettings::m_orientation>("orientation");
const bool PerlinNoiseSettings::g_kind =
    engine::Assets::AddKind<PerlinNoiseSettings>({{"", "noise/", {".xml"}}}, &PerlinNoiseSettings::FromFile);

}
