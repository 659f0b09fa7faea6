#include "screens/base/resources/ResourceBars.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/RectTransform.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"

using engine::Describe, engine::Ref, ZT::Variables;

void ResourceView::OnEnable()
{
    if (!PlayerData::Instance()) return;
    Refresh();
    PlayerData::GetResources()->m_resourcesUpdatedEvent.Add(this, &ResourceView::Refresh);
}

void ResourceView::OnDisable()
{
    if (PlayerData::Instance()) PlayerData::GetResources()->m_resourcesUpdatedEvent.Remove(this, &ResourceView::Refresh);
}

const bool ResourceView::g_described = Describe<ResourceView>("ResourceView").Requires<Variables>();

// A store

eResourceType ResourceBarWidget::GetResourceType() const
{
    switch (m_resource) {
    case eResource::cash: return eResourceType::cash;
    case eResource::metal: return eResourceType::metal;
    default: return eResourceType::recruits;
    }
}

void ResourceBarWidget::RefreshWithOffset(int offset)
{
    const eResourceType type = GetResourceType();
    const int most = PlayerData::GetBase()->GetMaxStorage(type);
    const int owned = PlayerData::GetResources()->GetResource(type); // may be more than the store holds
    const int shown = int(std::clamp<int64_t>(int64_t(owned) + offset, 0, std::max(owned, most)));
    Variables& dd = *Get<Variables>();
    dd.SetVariable("type", type);
    dd.SetVariable("amount", shown);
    dd.SetVariable("max", most);
    dd.SetVariable("percent", most > 0 ? std::min(float(shown) / float(most), 1.0f) : 0.0f);
}

const bool ResourceBarWidget::g_described =
    Describe<ResourceBarWidget>("ResourceBarWidget").Set<&ResourceBarWidget::m_resource>("resource");

// An amount

void ResourceCountWidget::Refresh()
{
    Get<Variables>()->SetVariable("type", m_resource);
    Get<Variables>()->SetVariable("amount", PlayerData::GetResources()->GetResource(m_resource));
}

const bool ResourceCountWidget::g_described =
    Describe<ResourceCountWidget>("ResourceCountWidget").Set<&ResourceCountWidget::m_resource>("resource");

// A store that tells of itself

void ResourceDescriptionWidget::OnShow()
{
    m_selection = ZT::FEScreenManager::Instance()->currentSelectedSceneObject();
    if (m_corner && m_selection) {
        GetTransform().SetLocalScale({1, 1, 1}); // it may still have been coming in
        const engine::Vector3 place = m_corner->Position();
        m_corner->SetPosition({engine::RectTransform::Of(*m_selection).WorldCentre().x, place.y, place.z});
    }
    Owner().SetActive(true);
    Populate();
    const Ref<engine::Canvas> canvas = GetBelow<engine::Canvas>(true);
    const Ref<engine::SceneObject> parent = canvas && canvas->HasOwnOrder() ? canvas->Owner().Parent() : Ref<engine::SceneObject>();
    if (const auto below = parent ? parent->GetAbove<engine::Canvas>() : Ref<engine::Canvas>())
        canvas->SetSortingOrder(below->SortingOrder() + 1);
}

void ResourceDescriptionWidget::Populate()
{
    const std::string name = engine::EnumText(m_resourceType);
    const int amount = PlayerData::GetResources()->GetResource(m_resourceType);
    const int most = PlayerData::GetBase()->GetMaxStorage(m_resourceType);
    Variables& dd = *Get<Variables>();
    dd.SetVariable("resource_type", m_resourceType);
    dd.SetVariable(name, amount);
    dd.SetVariable(name + "_max", most);
    dd.SetVariable(name + "_percent", most > 0 ? float(amount) / float(most) : 0.0f);
}

void ResourceDescriptionWidget::Update()
{
    ZT::FEScreenManager& screens = *ZT::FEScreenManager::Instance();
    if (screens.currentSelectedSceneObject() != m_selection && m_selection != &Owner()) screens.CloseNote(*this);
}

const bool ResourceDescriptionWidget::g_described = Describe<ResourceDescriptionWidget>("ResourceDescriptionWidget")
                                                        .Set<&ResourceDescriptionWidget::m_resourceType>("resource")
                                                        .Set<&ResourceDescriptionWidget::m_corner>("corner")
                                                        .On<&ResourceDescriptionWidget::OnShow>("OnShow")
                                                        .On<&ResourceDescriptionWidget::OnTransitionInStarted>("OnTransitionInStarted")
                                                        .Requires<Variables>();

// A full one

void ResourceFullWidget::Awake()
{
    for (const auto& child : Owner().Children())
        for (const auto& widget : child->GetAllBelow<Variables>(true)) {
            m_widgets.push_back(widget);
            widget->Owner().SetActive(false);
        }
}

void ResourceFullWidget::Show(eResourceType resourceType)
{
    if (m_widgets.empty()) return;
    Variables& widget = *m_widgets[m_child];
    widget.SetVariable("resource_type", resourceType);
    widget.Owner().SetActive(false);
    widget.Owner().SetActive(true); // it comes in anew
    m_child = (m_child + 1) % m_widgets.size();
}

const bool ResourceFullWidget::g_described = Describe<ResourceFullWidget>("ResourceFullWidget");
