#pragma once
// How a surface is drawn: a shader by name, its properties and keywords. Renderers share one, or take a copy of their own.
//     <material shader="Lit" keywords="_EMISSION"> <color name="_Color" value="#FF0000"/> <float name="_Shine" value="0.5"/> </material>
// What the picture draws by; anything else is kept for whoever asks:
//     in the world  "Lit" or "Unlit"; _Color, _MainTex, _HitColor (its alpha is how much of it), _EmissionColor with _EMISSION,
//                   _Shine or ENVMAP (the city's lights roll over it), WET (ground that shows the world above it), ADDITIVE, TRANSPARENT
//     on canvases   _Color, ADDITIVE
//     whole images  _Blur (in pixels), _Saturation, _Tint, ENABLE_RED_CHANNEL and its like (only those show)
#include "engine/core/Asset.h"
#include "engine/picture/Texture.h"
#include <set>
#include <variant>

namespace engine {

class Material : public Asset {
public:
    explicit Material(std::string shader = "Lit") : m_shader(std::move(shader)) {}
    std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }
    const std::string& Shader() const { return m_shader; }
    void SetShader(std::string name) { m_shader = std::move(name); }

    // Properties by name: "_Color", "_MainTex", "_HitColor". Reading a missing one gives zero, white or none.
    bool Has(std::string_view name) const { return m_properties.contains(name); }
    void SetFloat(std::string_view name, float value) { Put(name, value); }
    void SetVector(std::string_view name, Vector4 value) { Put(name, value); }
    void SetColor(std::string_view name, Color value) { Put(name, value); }
    void SetTexture(std::string_view name, std::shared_ptr<Texture> value) { Put(name, std::move(value)); }
    float GetFloat(std::string_view name) const;
    Vector4 GetVector(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    std::shared_ptr<Texture> GetTexture(std::string_view name) const;
    Color MainColor() const { return GetColor("_Color"); }
    void SetMainColor(Color color) { SetColor("_Color", color); }
    const std::shared_ptr<Texture>& MainTexture() const;
    void SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

    // Which part of the main texture shows: uv * scale + offset.
    Vector2 TextureScale() const { return m_textureScale; }
    Vector2 TextureOffset() const { return m_textureOffset; }
    void SetTextureScale(Vector2 scale) { m_textureScale = scale; }
    void SetTextureOffset(Vector2 offset) { m_textureOffset = offset; }

    bool HasKeyword(std::string_view keyword) const { return m_keywords.contains(keyword); }
    void SetKeyword(std::string_view keyword, bool enabled);
    void SetKeywords(const std::vector<std::string>& keywords) { m_keywords = {keywords.begin(), keywords.end()}; }

private:
    using Property = std::variant<float, Vector4, Color, std::shared_ptr<Texture>>;
    void Put(std::string_view name, Property value);
    static std::shared_ptr<Material> FromFile(const std::string& file);
    std::string m_shader;
    std::map<std::string, Property, std::less<>> m_properties;
    std::set<std::string, std::less<>> m_keywords;
    Vector2 m_textureScale{1, 1}, m_textureOffset;
    static const bool g_kind;
};

}
