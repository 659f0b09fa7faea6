/*
 * Shows a row of items that come in one after another. Populate starts a task, or keeps the data
 * for OnEnable if the component isn't running; the task adds an item, waits according to its
 * rarity and goes on. AddItem lets MakeRoom set the speed and goals of the slide, and Update moves
 * padding and position towards them each frame. A touch or click clears m_isAnimationEnabled,
 * which the task also reads, so the rest appears without waits.
 */
#include "ui/lists/UIResourceGridPopulator.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/ui/canvas/Mask.h"
#include "engine/ui/layout/GridLayoutGroup.h"
#include "engine/ui/layout/LinearLayoutGroup.h"
#include "foundation/maths/MathUtils.h"
#include "gamedata/base/ResourceParams.h"
#include "gamedata/heroes/EquipmentParams.h"
#include "ui/lists/IGridPopulatorItem.h"
#include "ui/UiUtils.h"

namespace ZT {

using engine::RectTransform, engine::SceneObject, engine::World;

static constexpr float TO_THE_END = 100; // seconds, in which every slide arrives

void UIResourceGridPopulator::Awake() { MakeStartItems(Owner()); }

void UIResourceGridPopulator::OnEnable()
{
    // Null data means that nothing is waiting. Both members are emptied as they are handed over,
    // so enabling it again doesn't repeat the fill.
    if (!m_datasOnEnable.IsNull()) Populate(std::exchange(m_datasOnEnable, {}), std::exchange(m_getTemplateIdOnEnable, {}));
}

void UIResourceGridPopulator::Populate(const Value& datas, GetTemplateIdDelegate getTemplateId)
{
    if (!IsRunning()) {
        // Only the latest call is kept: a second one before OnEnable replaces the first.
        m_datasOnEnable = datas;
        m_getTemplateIdOnEnable = std::move(getTemplateId);
        return;
    }
    // Two tasks at once would both add to m_children, so the earlier fill ends here.
    Stop(m_show);
    StartTask(m_show, Show(datas, std::move(getTemplateId)));
}

// Data and delegate are taken by value because the task runs on after its caller has returned. The
// delegate must be callable.
engine::Task UIResourceGridPopulator::Show(Value datas, GetTemplateIdDelegate getTemplateId)
{
    Clear();
    // This is a copy, so a touch ends the animation of this fill and leaves the setting for the
    // next.
    m_isAnimationEnabled = m_animateInRewards;
    m_visibleItems = MAX_VISIBLE_ITEMS;
    m_layout = GetAbove<engine::GridLayoutGroup>();
    if (m_isAnimationEnabled) co_await engine::Seconds(double(m_animationTimings.m_initialDelay));
    for (size_t i = 0; i < datas.Items().size(); ++i) {
        const Value data = datas[i];
        // A count of 0 is left out without a delay; data that has no count is shown.
        if (const Value* count = data.Find("count"); count && count->ToInt32() == 0) continue;
        if (GridItem* type = Find(getTemplateId(data))) AddItem(*type, data);
        const float delay = m_isAnimationEnabled ? DelayAfter(data) : 0;
        // The flag is tested each frame, so turning the animation off ends a wait that is under
        // way.
        for (float waited = 0; m_isAnimationEnabled && waited < delay; waited += World::Current().DeltaTime()) co_await engine::NextFrame();
    }
    // Listeners are told after the last item, so they find m_children complete.
    Owner().Send("OnGridPopulated");
    m_onPopulated();
    CallAll(m_populatedCalls);
}

void UIResourceGridPopulator::AddItem(GridItem& type, const Value& data)
{
    SceneObject& item = Take(type, Owner());
    // A reused copy may stand anywhere among the children, so it is moved behind those already
    // shown.
    item.SetSiblingIndex(int(m_children.size()));
    item.SetActive(true);
    IGridPopulatorItem::InitAll(item, data);
    item.Send("OnInitItem", data);
    // MakeRoom reads the item's width, which is right only after this layout.
    UiUtils::ForceRebuildLayoutImmediate(RectTransform::Of(*this));
    // The item is added before MakeRoom, which counts it.
    m_children.emplace_back(&item);
    MakeRoom(RectTransform::Of(item));
}

void UIResourceGridPopulator::MakeRoom(const RectTransform& item)
{
    if (const auto row = Get<engine::HorizontalLayoutGroup>(); row && row->Controls(engine::eAxis::Horizontal))
        return;                                      // it fits them all in
    if (m_layout && m_layout->Columns() > 0) return; // they go on in the next row
    const float width = item.Size().x;
    if (m_children.size() == 1) {
        // The first item tells how many fit: a mask 500 wide and items 100 wide give 5. If there
        // is no mask or no width, the default stays.
        if (const auto mask = GetAbove<engine::RectMask>(); mask && width > 0) m_visibleItems = RectTransform::Of(*mask).Size().x / width;
        return;
    }
    // One item's width passes in the time for one item: 100 wide in 0.25 seconds makes 400 a
    // second.
    m_scrollSpeed = width / m_animationTimings.m_scrollTimePerItem;
    if (m_layout) {
        engine::Vector4 padding = m_layout->Padding();
        // The padding starts at minus the item's width, and Slide brings it back to 0 bit by bit.
        padding.z = -std::trunc(width);
        m_layout->SetPadding(padding);
    }
    // Each item too many moves the goal by half a width: with 7 items of 100 and room for 5 it is
    // -100, with 8 it is -150. While all fit it is 0, which Slide takes as no goal.
    m_targetX = width * (std::max(float(m_children.size()) - m_visibleItems, 0.0f) * -0.5f);
    if (!m_isAnimationEnabled) Slide(TO_THE_END);
}

// Longer behind what is rare. Data that names nothing known is common.
float UIResourceGridPopulator::DelayAfter(const Value& data) const
{
    const std::string_view kind = data["item_type"].AsText();
    const std::string id = data["type"].ToText();
    bool isRare = false;
    if (kind == "resource") {
        const auto resource = engine::ParseEnum<eResourceType>(id);
        const auto params = ResourceParams::Instance();
        // An id that isn't a known resource, or parameters that aren't there, end in null and so
        // in the common delay.
        const auto definition = resource && params ? params->GetItemDef(*resource) : nullptr;
        isRare = definition && definition->m_stars >= 3;
    } else if (kind == "equipment") {
        const auto params = EquipmentParams::Instance();
        const auto definition = params ? params->GetItemDef(id) : nullptr;
        isRare = definition && definition->m_rarity >= eRarity::Rare;
    }
    return isRare ? m_animationTimings.m_rareItemDelay : m_animationTimings.m_commonItemDelay;
}

void UIResourceGridPopulator::Update()
{
    const engine::Input& input = engine::Input::Instance();
    // Once the animation is off, further presses change nothing and Slide runs as usual.
    if (m_isAnimationEnabled && (!input.Touches().empty() || input.WentDown(engine::eMouse::Left)))
        TurnOffAnimation();
    else
        Slide(World::Current().DeltaTime());
}

void UIResourceGridPopulator::TurnOffAnimation()
{
    m_isAnimationEnabled = false;
    Slide(TO_THE_END);
}

void UIResourceGridPopulator::Slide(float seconds)
{
    const float way = m_scrollSpeed * seconds;
    if (m_layout && m_layout->Padding().z != 0) {
        engine::Vector4 padding = m_layout->Padding();
        // Cutting off the fraction keeps whole numbers and rounds towards 0, so even a small step
        // gets on: -100 with a way of 6.4 becomes -93, and a way of 0.3 then makes it -92.
        padding.z = std::trunc(MathUtils::MoveTowards(padding.z, 0, way));
        m_layout->SetPadding(padding);
    }
    // 0 stands for no slide under way, which is why the goal is reset to it on arrival.
    if (m_targetX == 0) return;
    engine::Vector3 place = GetTransform().LocalPosition();
    place.x = MathUtils::MoveTowards(place.x, m_targetX, way);
    GetTransform().SetLocalPosition(place);
    if (place.x == m_targetX) m_targetX = 0;
}

void UIResourceGridPopulator::Clear()
{
    m_children.clear();
    // All copies are hidden, which also makes them free for Take.
    for (const GridItem& type : m_itemTypes)
        for (const auto& item : type.m_items)
            if (item) item->SetActive(false);
}

int UIResourceGridPopulator::GetIndexOfSceneObject(const SceneObject& item) const
{
    // The index counts the items shown. It can differ from the index in the data, where entries
    // may have been left out.
    const auto found = std::ranges::find(m_children, &item, &engine::Ref<SceneObject>::Get);
    return found == m_children.end() ? -1 : int(found - m_children.begin());
}

void UIResourceGridPopulator::SendMessageToAll(std::string_view message, const Value& value)
{
    // This reaches the items shown now, not the spare copies.
    for (const auto& item : m_children)
        if (item) item->Send(message, value);
}

using Timings = UIResourceGridPopulator::Timings;
const bool Timings::g_described = engine::Describe<Timings>("ZT.UIResourceGridPopulator.Timings")
                                      .Set<&Timings::m_initialDelay>("initial")
                                      .Set<&Timings::m_commonItemDelay>("common")
                                      .Set<&Timings::m_rareItemDelay>("rare")
                                      .Set<&Timings::m_scrollTimePerItem>("slide");
const bool UIResourceGridPopulator::g_described = engine::Describe<UIResourceGridPopulator>("ZT.UIResourceGridPopulator")
                                                      .Set<&UIResourceGridPopulator::m_animateInRewards>("animate")
                                                      .Set<&UIResourceGridPopulator::m_animationTimings>("timings")
                                                      .Set<&UIResourceGridPopulator::m_typeVariableName>("type_variable")
                                                      .Set<&UIResourceGridPopulator::m_itemTypes>("items")
                                                      .Set<&UIResourceGridPopulator::m_defaultItemTypeIndex>("default")
                                                      .Set<&UIResourceGridPopulator::m_populatedCalls>("populated");

}
