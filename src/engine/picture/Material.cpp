#include "engine/picture/Material.h"
#include "engine/content/Documents.h"
#include "engine/core/Element.h"
#include "engine/core/Words.h"

namespace engine {

template <class T> static T Read(const auto& properties, std::string_view name, T missing)
{
    const auto found = properties.find(name);
    const T* value = found == properties.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : missing;
}

void Material::Put(std::string_view name, Property value)
{
    const auto found = m_properties.find(name);
    if (found == m_properties.end())
        m_properties.emplace(name, std::move(value));
    else
        found->second = std::move(value);
}

float Material::GetFloat(std::string_view name) const { return Read(m_properties, name, 0.0f); }
Vector4 Material::GetVector(std::string_view name) const { return Read(m_properties, name, Vector4()); }
Color Material::GetColor(std::string_view name) const { return Read(m_properties, name, Color::White()); }
std::shared_ptr<Texture> Material::GetTexture(std::string_view name) const { return Read(m_properties, name, std::shared_ptr<Texture>()); }

const std::shared_ptr<Texture>& Material::MainTexture() const
{
    static const std::shared_ptr<Texture> g_none;
    const auto found = m_properties.find("_MainTex");
    const auto* texture = found == m_properties.end() ? nullptr : std::get_if<std::shared_ptr<Texture>>(&found->second);
    return texture ? *texture : g_none;
}

void Material::SetKeyword(std::string_view keyword, bool enabled)
{
    if (enabled)
        m_keywords.emplace(keyword);
    else if (const auto found = m_keywords.find(keyword); found != m_keywords.end())
        m_keywords.erase(found);
}

std::shared_ptr<Material> Material::FromFile(const std::string& file)
{
    const ElementScope scope = Documents::Open(file);
    const Element top = Element::Root(scope);
    auto material = std::make_shared<Material>(top.Text("shader", "Lit"));
    const std::string keywords = top.Text("keywords");
    std::string_view rest = keywords;
    for (std::string_view word; NextWord(rest, word);) material->SetKeyword(word, true);
    for (const Element& one : top.Children()) {
        const std::string name = one.NeededText("name"), text = one.NeededText("value");
        const auto read = [&]<class T>(T value) {
            if (!ReadText(text, value)) one.Fail("no " + std::string(one.Name()) + ": " + text);
            material->Put(name, value);
        };
        if (one.Name() == "color")
            read(Color());
        else if (one.Name() == "float")
            read(0.0f);
        else if (one.Name() == "vector")
            read(Vector4());
        else if (one.Name() == "texture")
            material->SetTexture(name, Assets::Load<Texture>(text));
        else
            one.Fail("a material has no " + std::string(one.Name()));
    }
    return material;
}

const bool Material::g_kind = Assets::AddKind<Material>({{"", "materials/", {".xml"}}}, &Material::FromFile);

}
