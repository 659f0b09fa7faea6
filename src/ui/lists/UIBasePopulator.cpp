/*
 * Turns a list of values into child objects and lays them out once. Populate keeps the data and,
 * if the object is awake and active, takes back what was showing, lets the derived class reset its
 * pool in PrePopulate and fills the list; otherwise OnEnable does so later. When recycling,
 * placeholders hold the places, MeasureItems sizes them, ShowVisible records their bounds and
 * fills those in view, and OnScroll goes on from there. m_children ties data to rectangles by
 * index, and SwitchItems keeps it in step.
 */
#include "ui/lists/UIBasePopulator.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "engine/ui/layout/GridLayoutGroup.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/Debug.h"
#include "ui/lists/IGridPopulatorItem.h"
#include "ui/UiUtils.h"

namespace ZT {

using engine::Ref, engine::SceneObject, engine::RectTransform, engine::Vector3;

// Having no children is the sole mark of a placeholder, so an item's template needs at least one
// child to be told apart.
static bool IsPlaceholder(const RectTransform& rect) { return rect.Owner().ChildCount() == 0; }

// An item that fits its own size does so once, when it gets its data.
static void Fit(SceneObject& item)
{
    // Call this after InitAll: the fitter is off afterwards, so a size taken before the data
    // arrived would stay.
    const auto fitter = item.Get<engine::ContentSizeFitter>();
    if (!fitter) return;
    fitter->SetEnabled(true);
    UiUtils::ForceRebuildLayoutImmediate(RectTransform::Of(item));
    fitter->SetEnabled(false);
}

// A list that is filled while its screen wakes is ahead of its items, and an item that sleeps can't say how large it is.
static void Activate(SceneObject& item)
{
    if (!RectTransform::Of(item).IsRunning()) item.SetActive(false);
    item.SetActive(true);
}

// Until this has run, Populate only stores its data, because the layout and the fitter aren't
// known yet.
void UIBasePopulator::Awake()
{
    m_isAwake = true;
    m_sizeFitter = Get<engine::ContentSizeFitter>();
    m_layout = Get<engine::LayoutGroup>();
    m_isGridLayout = bool(Get<engine::GridLayoutGroup>());
    if (!m_recycleScroll) return;
    // Without a layout Recycles() is false, so the list still works but makes an object for all
    // its data.
    if (m_layout)
        m_recycleScroll->m_onChanged.Add(this, &UIBasePopulator::OnScroll);
    else
        Debug::LogError(fmt::format("Populator {} can only use recycleable scroll behaviour if a layout is provided", Name()), this);
}

void UIBasePopulator::OnEnable()
{
    // The flag is cleared before the call, so that a Populate that has to wait again can set it
    // anew.
    if (std::exchange(m_populateOnEnable, false)) Populate(m_data, m_getTemplateIdOnEnable);
}

void UIBasePopulator::Populate(const Value& data, GetTemplateIdDelegate getTemplateId)
{
    m_data = data;
    m_dataCount = int(data.Items().size());
    m_getTemplateIdOnEnable = std::move(getTemplateId);
    // While it waits, m_dataCount is already the new one but m_children still has its old size.
    // OnScroll checks the flag for that reason, as it would index past the end.
    if (!m_isAwake || !Owner().IsActive()) {
        m_populateOnEnable = true;
        return;
    }
    // The vector grows but never shrinks: surplus elements keep their rectangles for a longer list
    // later on.
    if (m_children.size() < size_t(m_dataCount)) m_children.resize(size_t(m_dataCount));
    for (size_t i = 0; i < size_t(m_dataCount); ++i) m_children[i].m_data = data[i];
    Populate();
}

void UIBasePopulator::Populate()
{
    // Elements beyond the new count are visited too: after 10 data and then 4, those at 4 to 9
    // must also give up their objects. PrePopulate comes after this, since it rebuilds the pool as
    // a whole.
    for (Element& element : m_children)
        if (std::exchange(element.m_showing, false) && element.m_rect) DepopulateItem(element.m_rect->Owner());
    PrePopulate();
    if (Recycles())
        PopulateVisible();
    else
        PopulateAll();
    Owner().Send("OnGridPopulated");
}

void UIBasePopulator::PopulateAll()
{
    for (int i = 0; i < m_dataCount; ++i) {
        Element& element = m_children[size_t(i)];
        const Ref<SceneObject> item = PopulateItem(i, element.m_data);
        // The pool has run out or the data has no kind of item; the others still get their turn.
        if (!item) continue;
        element.m_showing = true;
        element.m_rect = &RectTransform::Of(*item);
        item->SetSiblingIndex(i + m_siblingIndexOffset);
        // The item is active before it gets its data, and has its data before it is fitted;
        // PlaceChildren then works with final sizes.
        Activate(*item);
        IGridPopulatorItem::InitAll(*item, Value(element.m_data));
        Fit(*item);
    }
    PlaceChildren();
}

void UIBasePopulator::PopulateVisible()
{
    MakePlaceholders();
    // Cells of a grid are all of one size, so nothing is measured there: the places just have to
    // be active to count in the layout.
    if (m_isGridLayout)
        for (int i = 0; i < m_dataCount; ++i) m_children[size_t(i)].m_rect->Owner().SetActive(true);
    else
        MeasureItems();
    PlaceChildren();
    // This needs the layout done, as it reads the corners of the places.
    ShowVisible();
    HideLateChildren();
}

void UIBasePopulator::MakePlaceholders()
{
    for (size_t i = 0; i < m_children.size(); ++i) {
        // A place that has a rectangle from an earlier fill keeps it, be it a placeholder or an
        // item.
        if (m_children[i].m_rect) continue;
        SceneObject& dummy = engine::World::Current().Create("Dummy", engine::Type::Of<RectTransform>(), &Owner());
        dummy.SetSiblingIndex(m_siblingIndexOffset + int(i));
        m_children[i].m_rect = &RectTransform::Of(dummy);
        m_dummyItems.push_back(m_children[i].m_rect);
    }
}

// Shows each item once, so that its place gets its size.
void UIBasePopulator::MeasureItems()
{
    for (int i = 0; i < m_dataCount; ++i) {
        Element& element = m_children[size_t(i)];
        const Ref<SceneObject> item = PopulateItem(i, element.m_data);
        if (!item) {
            // A place without an item becomes a placeholder of no size, so that it leaves no hole
            // of an old size.
            EmptyPlace(element);
            element.m_rect->SetSize({});
            continue;
        }
        RectTransform& next = RectTransform::Of(*item);
        // One object can measure many places. With five data and a single object, it steps from
        // place 0 to place 4, and at each step the placeholder from the new place goes back to the
        // old one and takes the size the object had there.
        if (item->SiblingIndex() < element.m_rect->Owner().SiblingIndex()) { // it leaves a place that was measured already
            // If another real item stands in the new place, a spare placeholder is put there
            // first, so that a placeholder and not that item fills the place left behind.
            if (const Rect placeholder = FreePlaceholder(); placeholder && !IsPlaceholder(*element.m_rect))
                SwitchItems(*element.m_rect, *placeholder);
            element.m_rect->Owner().SetActive(true);
        }
        SwitchItems(*element.m_rect, next);
        Activate(*item);
        // Without a fitter the size doesn't come from the data, so setting the data can wait until
        // the item is seen.
        if (item->Get<engine::ContentSizeFitter>()) {
            IGridPopulatorItem::InitAll(*item, Value(element.m_data));
            Fit(*item);
        }
        // It is free again at once but stays where it stands, so the next round may take it and
        // m_showing remains false.
        DepopulateItem(*item);
    }
}

UIBasePopulator::Rect UIBasePopulator::FreePlaceholder() const
{
    // An active placeholder is holding some place; an inactive one is spare.
    const auto found = std::ranges::find_if(m_dummyItems, [](const Rect& dummy) { return dummy && !dummy->Owner().IsActiveSelf(); });
    return found == m_dummyItems.end() ? Rect() : *found;
}

// No item is left for it: what stands there shows something else.
void UIBasePopulator::EmptyPlace(const Element& element)
{
    const Rect placeholder = FreePlaceholder();
    if (IsPlaceholder(*element.m_rect) || !placeholder) return;
    SwitchItems(*element.m_rect, *placeholder);
    placeholder->Owner().SetActive(true);
}

void UIBasePopulator::ShowVisible()
{
    // Bounds are kept in the list's own space. Scrolling moves the list, so IsInView can turn them
    // into world space again without asking the layout. All are read before the first switch,
    // which moves rectangles about.
    const engine::Matrix4 toLocal = GetTransform().ToWorld().Inverse();
    for (int i = 0; i < m_dataCount; ++i) {
        Element& element = m_children[size_t(i)];
        const RectTransform::Corners corners = element.m_rect->WorldCorners();
        element.m_localMin = toLocal.Point(corners[0]);
        element.m_localMax = toLocal.Point(corners[2]);
    }
    const RectTransform::Corners view = m_recycleScroll->Viewport().WorldCorners();
    for (int i = 0; i < m_dataCount; ++i) {
        Element& element = m_children[size_t(i)];
        if (!IsInView(element, view)) continue;
        const Ref<SceneObject> item = PopulateItem(i, element.m_data);
        if (!item) {
            EmptyPlace(element);
            continue;
        }
        // Show changes m_rect, so what stood here must be remembered before it.
        const Rect left = element.m_rect;
        Show(element, *item);
        // What stood here now has the item's former place. With an offset of 1 and 50 data, places
        // 1 to 50 count: a placeholder sent to 51 or beyond is hidden, one within stays to keep
        // that place.
        if (left->Owner().SiblingIndex() >= m_siblingIndexOffset + m_dataCount && IsPlaceholder(*left)) left->Owner().SetActive(false);
    }
}

void UIBasePopulator::Show(Element& element, SceneObject& item)
{
    element.m_showing = true;
    // This also sets element.m_rect to the item, through the search in m_children.
    SwitchItems(*element.m_rect, RectTransform::Of(item));
    Activate(item);
    IGridPopulatorItem::InitAll(item, Value(element.m_data));
    Fit(item);
}

// What only touches the edge counts as seen.
bool UIBasePopulator::IsInView(const Element& element, const RectTransform::Corners& view) const
{
    const Vector3 min = GetTransform().TransformPoint(element.m_localMin), max = GetTransform().TransformPoint(element.m_localMax);
    // Boxes overlap unless one ends before the other begins. In a view from y 0 to 400, a place
    // from -80 to 0 is seen and one from -81 to -1 is not.
    return max.x >= view[0].x && min.x <= view[2].x && min.y <= view[2].y && max.y >= view[0].y;
}

void UIBasePopulator::OnScroll(engine::Vector2)
{
    if (!m_isAwake || m_populateOnEnable) return;
    m_dirtyIndices.clear();
    const RectTransform::Corners view = m_recycleScroll->Viewport().WorldCorners();
    for (int i = 0; i < m_dataCount; ++i) {
        Element& element = m_children[size_t(i)];
        if (const bool isInView = IsInView(element, view); isInView && !element.m_showing) {
            // New places are only noted here and filled after the loop, so that objects which
            // leave the view in this same scroll are free by then, wherever they stand in the
            // list.
            m_dirtyIndices.push_back(i);
        } else if (!isInView && element.m_showing) {
            element.m_showing = false;
            DepopulateItem(element.m_rect->Owner()); // it stays where it is until it is needed
        }
    }
    if (m_dirtyIndices.empty()) return;
    for (const int i : m_dirtyIndices) {
        Element& element = m_children[size_t(i)];
        const Ref<SceneObject> item = PopulateItem(i, element.m_data);
        if (!item) {
            EmptyPlace(element);
            continue;
        }
        const Rect left = element.m_rect;
        // An active item was still standing in a place of the list, and the placeholder that goes
        // there must stay visible to the layout. An inactive one came from the spare objects, so
        // the placeholder can be hidden in its stead.
        const bool wasActive = item->IsActiveSelf();
        Show(element, *item);
        if (!wasActive && IsPlaceholder(*left)) left->Owner().SetActive(false);
    }
    HideLateChildren();
}

// Changes the places of two rectangles, among the children and in the layout. Placeholders take the size of the place, real items keep
// their own unless all have one size.
void UIBasePopulator::SwitchItems(RectTransform& current, RectTransform& next)
{
    // A pooled item may still stand in the very place that asks for it; then nothing moves.
    if (&current == &next) return;
    const int place = current.Owner().SiblingIndex(), otherPlace = next.Owner().SiblingIndex();
    // With children A B C D, switching B and D gives A D B C after this line and A D C B after the
    // next: the others are back where they were.
    next.Owner().SetSiblingIndex(place);
    current.Owner().SetSiblingIndex(otherPlace);
    // The other rectangle may belong to an element too, so both references are exchanged and no
    // two elements share one.
    for (Element& element : m_children) {
        if (element.m_rect == &current)
            element.m_rect = &next;
        else if (element.m_rect == &next)
            element.m_rect = &current;
    }
    const auto takePlace = [this](RectTransform& rect, engine::RectPlace taken, engine::Vector2 size, engine::Vector2 pivot) {
        if (!IsPlaceholder(rect) && !m_isGridLayout) size = rect.Size();
        taken.m_pivot = pivot;
        rect.SetPlace(taken);
        rect.SetSize(size);
    };
    // These are read now because the next takePlace overwrites them.
    const engine::RectPlace before = next.Place();
    const engine::Vector2 sizeBefore = next.Size();
    takePlace(next, current.Place(), current.Size(), {0.5f, 0.5f});
    takePlace(current, before, sizeBefore, current.Pivot());
}

// What lies around a list and gives it its size.
static RectTransform& OutermostLayout(const engine::Component& list)
{
    const SceneObject* top = &list.Owner();
    // The climb ends at the first parent without a layout group: for a list in a column in a row
    // in a plain panel, the row is returned.
    for (const SceneObject* parent = top->Parent(); parent && parent->Get<engine::LayoutGroup>(); parent = parent->Parent()) top = parent;
    return RectTransform::Of(*top);
}

// The layout works only now, so that neither scrolling nor changes of an item cost anything later. Those around a list without a size of
// its own are placed with it: later they can't ask how long it is.
void UIBasePopulator::PlaceChildren()
{
    // Children behind the data must be hidden before the layout runs, or they would take up room.
    HideLateChildren();
    if (!m_layout) return;
    m_layout->SetEnabled(true);
    if (m_sizeFitter) m_sizeFitter->SetEnabled(true);
    // Layout and fitter have to be enabled up to here; both are switched off again below, once the
    // sizes stand.
    UiUtils::ForceRebuildLayoutImmediate(m_sizeFitter ? RectTransform::Of(*this) : OutermostLayout(*this));
    if (m_sizeFitter) {
        UiUtils::ManualProcessContentSizeFitter(*m_sizeFitter);
        m_sizeFitter->SetEnabled(false);
    }
    m_layout->SetEnabled(false);
}

void UIBasePopulator::HideLateChildren()
{
    // With an offset of 1 and 3 data, children from index 4 on are hidden: spare items, spare
    // placeholders and a template that was pushed back.
    for (size_t i = size_t(m_siblingIndexOffset + m_dataCount); i < Owner().ChildCount(); ++i) Owner().Child(i).SetActive(false);
}

const bool UIBasePopulator::g_described =
    engine::Describe<UIBasePopulator>("ZT.UIBasePopulator").Set<&UIBasePopulator::m_recycleScroll>("scroll");

}
