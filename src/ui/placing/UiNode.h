#pragma once
// A named place that others can be put under, in an order of their own.
#include "foundation/scene/TrackedObject.h"
#include <string>
#include <string_view>
#include <vector>

class UiNode : public ZT::TrackedObject<UiNode> {
public:
    static void Reparent(std::string_view nodeId, engine::Transform& target, int sortOrder); // nothing without such a node
    void Reparent(engine::Transform& target, int sortOrder); // before those of the same order; it keeps its place in the world

private:
    struct Item {
        engine::Ref<engine::Transform> m_target;
        int m_sortOrder;
    };
    std::string m_id;
    std::vector<Item> m_items;
    static const bool g_described;
};
