#pragma once
// Shows something in the world through materials. They are shared with others until a copy of its own is asked for.
#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/picture/Material.h"
#include "engine/picture/Visible.h"

namespace engine {

class Renderer : public Component, public Visible {
public:
    const std::shared_ptr<Material>& SharedMaterial() const { return m_materials[0]; } // may be none
    void SetSharedMaterial(std::shared_ptr<Material> material);
    const std::vector<std::shared_ptr<Material>>& SharedMaterials() const { return m_materials; }
    void SetSharedMaterials(std::vector<std::shared_ptr<Material>> materials);
    const std::shared_ptr<Material>& GetMaterial() { return GetMaterials()[0]; } // a copy of its own from the first call on
    const std::vector<std::shared_ptr<Material>>& GetMaterials();
    void SetMaterial(std::shared_ptr<Material> material) { SetSharedMaterial(std::move(material)); }

    int VisibleLayer() const override { return Owner().Layer(); }
    int SortingOrder() const override { return m_sortingOrder; }
    void SetSortingOrder(int order) { m_sortingOrder = order; }
    void OnSeen(bool isSeen) override { Owner().Send(isSeen ? "OnBecameVisible" : "OnBecameInvisible"); }
    void OnEnable() override { Show(); }
    void OnDisable() override { Hide(); }

protected:
    std::vector<std::shared_ptr<Material>> m_materials{nullptr};
    int m_sortingOrder = 0;

private:
    bool m_hasOwn = false;
    static const bool g_described;
};

}
