/*
 * Supplies UIBasePopulator with objects of a single kind. m_items holds all of them and
 * m_availablePool those that are free; PopulateItem takes from the front and DepopulateItem adds
 * at the back, so the one free longest goes first. Awake fills both, from the template or from the
 * children present.
 */
#include "ui/lists/UIGridPopulator.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/lists/ListExtensions.h"

namespace ZT {

using engine::Ref, engine::SceneObject, engine::World;

void UIGridPopulator::Awake()
{
    UIBasePopulator::Awake();
    if (!m_itemTemplate) {
        // Without a template no more can be made, so data beyond these children gets no item.
        for (const auto& child : Owner().Children()) m_items.emplace_back(child.get());
        m_availablePool = m_items;
        return;
    }
    // Items start where the template stood, so children before it stay in front.
    if (m_itemTemplate->Parent() == &Owner()) m_siblingIndexOffset = m_itemTemplate->SiblingIndex();
    // A recycling list starts with none and makes them as places come into view.
    if (!m_recycleScroll) SetNumItems(m_maxItems);
}

void UIGridPopulator::Start() { HideTemplate(m_itemTemplate); }

void UIGridPopulator::SetNumItems(int num)
{
    while (m_itemTemplate && int(m_items.size()) < num) {
        SceneObject& item = World::Current().InstantiateAsleep(*m_itemTemplate, &Owner());
        item.SetName(std::to_string(m_items.size()));
        m_items.emplace_back(&item);
        m_availablePool.emplace_back(&item);
    }
}

void UIGridPopulator::Clear()
{
    for (const auto& item : m_items) item->SetActive(false);
    m_availablePool = m_items;
}

void UIGridPopulator::PrePopulate()
{
    m_availablePool = m_items;
    // Start may come later than the first fill, so the template is hidden here as well.
    HideTemplate(m_itemTemplate);
    if (m_dynamicSize && !Recycles()) SetNumItems(m_dataCount);
}

Ref<SceneObject> UIGridPopulator::PopulateItem(int, const Value&)
{
    // When recycling, one object is made for each time the pool runs dry, instead of one for each
    // datum.
    if (m_availablePool.empty() && m_dynamicSize && Recycles()) SetNumItems(int(m_items.size()) + 1);
    if (m_availablePool.empty()) return {};
    return ListExtensions::PopFront(m_availablePool);
}

const bool UIGridPopulator::g_described = engine::Describe<UIGridPopulator>("ZT.UIGridPopulator")
                                              .Set<&UIGridPopulator::m_itemTemplate>("item")
                                              .Set<&UIGridPopulator::m_maxItems>("max")
                                              .Set<&UIGridPopulator::m_dynamicSize>("dynamic");

}
