#include "engine/picture/Renderer.h"
#include "engine/core/Describe.h"

namespace engine {

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material)
{
    m_materials[0] = std::move(material);
    m_hasOwn = false;
}

void Renderer::SetSharedMaterials(std::vector<std::shared_ptr<Material>> materials)
{
    m_materials = std::move(materials);
    if (m_materials.empty()) m_materials.emplace_back();
    m_hasOwn = false;
}

const std::vector<std::shared_ptr<Material>>& Renderer::GetMaterials()
{
    if (!std::exchange(m_hasOwn, true))
        for (std::shared_ptr<Material>& material : m_materials) material = material ? material->Copy() : std::make_shared<Material>();
    return m_materials;
}

const bool Renderer::g_described = Describe<Renderer>("Renderer")
                                       .Property<&Renderer::SharedMaterial, &Renderer::SetSharedMaterial>("material")
                                       .Set<&Renderer::m_sortingOrder>("order");

}
