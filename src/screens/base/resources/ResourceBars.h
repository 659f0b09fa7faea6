#pragma once
// Small views of what the player owns. Each writes to the dictionary on its object, and follows the player while it is active.
#include "engine/core/SceneObject.h"
#include "gamedata/GameEnums.h"

namespace ZT {
class Variables;
}

class ResourceView : public engine::Component {
public:
    virtual void Refresh() = 0;
    void OnEnable() override;
    void OnDisable() override;

private:
    static const bool g_described;
};

// How full a store is.
class ResourceBarWidget : public ResourceView {
public:
    enum class eResource { cash, metal, recruits };
    void Refresh() override { RefreshWithOffset(0); }
    void RefreshWithOffset(int offset); // as if the player had that much more
    eResourceType GetResourceType() const;

private:
    eResource m_resource = eResource::cash;
    static const bool g_described;
};
ENUM_NAMES(ResourceBarWidget::eResource, cash, metal, recruits)

class ResourceCountWidget : public ResourceView {
public:
    void Refresh() override;

private:
    eResourceType m_resource = eResourceType::NUM;
    static const bool g_described;
};

// A panel that tells how full a store is, until the player selects anything else.
class ResourceDescriptionWidget : public engine::Component {
public:
    void OnShow();
    void Populate();
    void Update() override;

private:
    void OnTransitionInStarted() { Owner().SetActive(false); }
    eResourceType m_resourceType = eResourceType::NUM;
    engine::Ref<engine::Transform> m_corner;      // points at what was selected
    engine::Ref<engine::SceneObject> m_selection; // when it opened
    static const bool g_described;
};

// Tells in short that something found no room. Its children take turns, so that a new one can come while the last still goes.
class ResourceFullWidget : public engine::Component {
public:
    void Show(eResourceType resourceType);
    void Awake() override;

private:
    std::vector<engine::Ref<ZT::Variables>> m_widgets;
    size_t m_child = 0;
    static const bool g_described;
};
