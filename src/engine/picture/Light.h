#pragma once
// Lights what cameras see: one sun, and lamps around a point.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Vectors.h"
#include <vector>

namespace engine {

enum class eLight : uint8_t { Sun, Point };
ENUM_NAMES(eLight, Sun, Point);

class Light : public Component {
public:
    eLight Kind() const { return m_kind; }
    void SetKind(eLight kind) { m_kind = kind; }
    Color GetColor() const { return m_color; }
    void SetColor(Color color) { m_color = color; }
    float Intensity() const { return m_intensity; }
    void SetIntensity(float intensity) { m_intensity = intensity; }
    float Range() const { return m_range; }
    void SetRange(float range) { m_range = range; }
    static const std::vector<Light*>& Shining(); // enabled and active, in the order in which they became so
    void OnEnable() override;
    void OnDisable() override;

private:
    eLight m_kind = eLight::Point;
    Color m_color = Color::White();
    float m_intensity = 1, m_range = 10;
    static const bool g_described;
};

}
