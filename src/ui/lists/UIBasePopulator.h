#pragma once
// Fills a list or a grid: each item of a collection gets an object, which shows it. Objects come from a pool and go back there, so filling
// the list again costs little.
//
//     m_list->Populate(Value::NewList(heroes));    values, objects of values, or records
//
// It stands on the object that holds the items. With a layout group there, that one works only while the list is filled. Given the scroll
// view whose content the list is, only what can be seen has objects; the places of all others are kept by empty rectangles.
// Each item's components that are an IGridPopulatorItem get its data. After that "OnGridPopulated" goes to the list's own object.
#include "engine/core/SceneObject.h"
#include "engine/core/Value.h"
#include "engine/ui/canvas/RectTransform.h"
#include "ui/lists/ItemTypes.h"
#include <string>
#include <vector>

namespace engine {
class ContentSizeFitter;
class LayoutGroup;
class ScrollView;
}

namespace ZT {

class UIBasePopulator : public engine::Component {
public:
    using Value = engine::Value;
    using Rect = engine::Ref<engine::RectTransform>;
    using GetTemplateIdDelegate = ZT::GetTemplateIdDelegate;

    // On an inactive object it waits until that is activated.
    void Populate(const Value& data) { Populate(data, DefaultDelegate()); }
    void Populate(const Value& data, GetTemplateIdDelegate getTemplateId);
    int DataCount() const { return m_dataCount; }
    engine::SceneObject& GetItem(int index) const { return m_children.at(size_t(index)).m_rect->Owner(); }
    template <class F> void IterateActiveItems(F callback) // with the index and the rectangle of each that has an object now
    {
        for (int i = 0; i < std::min(m_dataCount, int(m_children.size())); ++i)
            if (m_children[size_t(i)].m_showing && m_children[size_t(i)].m_rect) callback(i, *m_children[size_t(i)].m_rect);
    }

    void Awake() override; // a class with one of its own calls this first
    void OnEnable() override;

protected:
    struct Element {
        Value m_data;
        bool m_showing = false; // by an object, else its place is kept at most
        Rect m_rect;
        engine::Vector3 m_localMin, m_localMax; // of its place, in this object's space
    };
    virtual GetTemplateIdDelegate DefaultDelegate() { return {}; }
    virtual void PrePopulate() = 0;                                                          // all items are free again
    virtual void DepopulateItem(engine::SceneObject& item) = 0;                              // is free again
    virtual engine::Ref<engine::SceneObject> PopulateItem(int index, const Value& data) = 0; // a free one, or none
    bool Recycles() const { return m_recycleScroll && m_layout; }

    engine::Ref<engine::ScrollView> m_recycleScroll;
    int m_siblingIndexOffset = 0; // children before the items
    int m_dataCount = 0;
    GetTemplateIdDelegate m_getTemplateIdOnEnable;

private:
    void Populate();
    void PopulateAll();
    void PopulateVisible();
    void MakePlaceholders();
    void MeasureItems();
    void ShowVisible();
    void Show(Element& element, engine::SceneObject& item);
    bool IsInView(const Element& element, const engine::RectTransform::Corners& view) const;
    void OnScroll(engine::Vector2);
    void SwitchItems(engine::RectTransform& current, engine::RectTransform& next);
    Rect FreePlaceholder() const;
    void EmptyPlace(const Element& element);
    void PlaceChildren();
    void HideLateChildren();

    engine::Ref<engine::ContentSizeFitter> m_sizeFitter;
    engine::Ref<engine::LayoutGroup> m_layout;
    bool m_isGridLayout = false, m_populateOnEnable = false, m_isAwake = false;
    Value m_data;
    std::vector<Element> m_children; // one for each item that there ever was
    std::vector<Rect> m_dummyItems;
    std::vector<int> m_dirtyIndices;
    static const bool g_described;
};

}
