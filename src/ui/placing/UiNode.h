#pragma once
// A named place that others can be put under, in an order of their own.
#include "engine/core/Component.h"
#include <string>
#include <string_view>
#include <vector>

class UiNode : public engine::Component {
public:
    static void Reparent(std::string_view nodeId, engine::Transform& target, int sortOrder); // nothing without such a node
    void Reparent(engine::Transform& target, int sortOrder); // before those of the same order; it keeps its place in the world

    void Awake() override;
    void OnDestroy() override;

private:
    struct Item {
        engine::Ref<engine::Transform> m_target;
        int m_sortOrder;
    };
    std::string m_id;
    std::vector<Item> m_items;
    static const bool g_described;
};
