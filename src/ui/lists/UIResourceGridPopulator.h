#pragma once
// A row of rewards that come one after another: each after a short pause, a longer one behind what is rare, and the row slides so that the
// newest stay in view. A touch anywhere shows all the rest at once.
//
// An item's data is an object with "item_type", by which its template is chosen, and for that template "type", "count" and whatever else it
// shows. Items get "OnInitItem" with it; the row gets "OnGridPopulated" at the end.
#include "engine/core/BoundCall.h"
#include "engine/core/Event.h"
#include "ui/lists/ItemTypes.h"

namespace engine {
class GridLayoutGroup;
class RectTransform;
}

namespace ZT {

class UIResourceGridPopulator : public engine::Component, public ItemTypes {
public:
    using Value = engine::Value;
    struct Timings { // seconds
        float m_initialDelay = 0.6f, m_commonItemDelay = 0.6f, m_rareItemDelay = 1.5f, m_scrollTimePerItem = 0.5f;
        static const bool g_described;
    };
    engine::Event<> m_onPopulated;

    // On an inactive object it waits until that is activated. A row that is still coming in gives way.
    void Populate(const Value& datas) { Populate(datas, ByVariable()); }
    void Populate(const Value& datas, GetTemplateIdDelegate getTemplateId);
    void Clear();
    void TurnOffAnimation();

    const std::vector<engine::Ref<engine::SceneObject>>& GetItems() const { return m_children; }
    engine::SceneObject& GetItem(int index) const { return *m_children.at(size_t(index)); }
    int GetIndexOfSceneObject(const engine::SceneObject& item) const; // -1: not shown
    void SendMessageToAll(std::string_view message, const Value& value);
    void SendRefreshMessage() { SendMessageToAll("OnRefresh", {}); }

    void Awake() override;
    void OnEnable() override;
    void Update() override;

private:
    static constexpr float MAX_VISIBLE_ITEMS = 4;
    engine::Task Show(Value datas, GetTemplateIdDelegate getTemplateId);
    void AddItem(GridItem& type, const Value& data);
    void MakeRoom(const engine::RectTransform& item);
    float DelayAfter(const Value& data) const;
    void Slide(float seconds);

    bool m_animateInRewards = true, m_isAnimationEnabled = false;
    Timings m_animationTimings;
    std::vector<engine::BoundCall> m_populatedCalls;
    Value m_datasOnEnable;
    GetTemplateIdDelegate m_getTemplateIdOnEnable;
    std::vector<engine::Ref<engine::SceneObject>> m_children;
    engine::TaskHandle m_show;
    float m_visibleItems = MAX_VISIBLE_ITEMS;
    float m_targetX = 0, m_scrollSpeed = 1; // of the row; 0: it stays
    engine::Ref<engine::GridLayoutGroup> m_layout;
    static const bool g_described;
};

}
