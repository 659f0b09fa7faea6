/*
 * Hangs transforms under a node found by id and keeps them in sort order among themselves.
 */
#include "ui/placing/UiNode.h"
#include "engine/core/Describe.h"
#include "engine/core/Transform.h"

void UiNode::Reparent(std::string_view nodeId, engine::Transform& target, int sortOrder)
{
    const auto node = std::ranges::find(GetInstances(), nodeId, [](const auto& one) -> std::string_view { return one->m_id; });
    if (node != GetInstances().end()) (*node)->Reparent(target, sortOrder);
}

void UiNode::Reparent(engine::Transform& target, int sortOrder)
{
    // Drops empty references and any earlier entry for this target, so putting it here again moves
    // it instead of counting it twice.
    std::erase_if(m_items, [&](const Item& item) { return !item.m_target || item.m_target == &target; });
    target.Owner().SetParent(&Owner());
    // With orders 10, 20 and 20 here, a new 20 gets index 1.
    target.Owner().SetSiblingIndex(int(std::ranges::count_if(m_items, [&](const Item& item) { return item.m_sortOrder < sortOrder; })));
    m_items.push_back({&target, sortOrder});
}

const bool UiNode::g_described = engine::Describe<UiNode>("UiNode").Set<&UiNode::m_id>("id");
