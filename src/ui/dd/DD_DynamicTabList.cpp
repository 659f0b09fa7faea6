/*
 * Builds a row of tabs by copying a template and keeps their variables, badges and highlight in
 * step with one selected index. Clicks and updates of the bound variable both end in SetTab, which
 * marks the tabs and moves the highlight; unless the variable was the source, it also runs the
 * callbacks and writes the variable. Tab data and scene objects are matched by position alone:
 * entry i of m_tabs belongs to child i of the template's parent, so those children must keep their
 * order.
 */
#include "ui/dd/DD_DynamicTabList.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/maths/CurveUtils.h"
#include "ui/dd/Listeners.h"
#include "ui/dd/Variables.h"
#include "ui/UiUtils.h"

namespace ZT {

using engine::RectTransform, engine::SceneObject, engine::Value, engine::World;

static constexpr float MOVES_PER_SECOND = 2; // of the highlight

static Variables& DataOf(const SceneObject& tab) { return *tab.Get<Variables>(); }

void DD_DynamicTabList::OnEnable()
{
    // Until the next Update, a selection puts the highlight in place at once instead of letting it
    // glide.
    m_firstUpdateSinceEnable = true;
    // The flag has to be set before MakeTabs runs, because ShowPip does nothing while it is false.
    if (std::exchange(m_isPopulated, true))
        SnapHighlight();
    else
        MakeTabs();
}

void DD_DynamicTabList::MakeTabs()
{
    SceneObject& parent = *m_tabTemplate->Parent();
    for (const auto& child : parent.Children()) {
        // Children left over under the template's name go, while those named otherwise, such as a
        // strip, stay.
        if (child.get() == m_tabTemplate || !child->Name().starts_with(m_tabTemplate->Name())) continue;
        child->SetActive(false);
        World::Current().Destroy(*child);
    }
    // With three tabs, the template takes place 0 and two copies take 1 and 2, which pushes other
    // children behind them; TabRoot relies on this.
    m_tabTemplate->SetSiblingIndex(0);
    for (int i = 1; i < int(m_tabs.size()); ++i) World::Current().Instantiate(*m_tabTemplate, &parent).SetSiblingIndex(i);
    for (int i = 0; i < int(m_tabs.size()); ++i) {
        DataOf(TabRoot(i)).SetVariable("name", m_tabs[size_t(i)].m_textId);
        DataOf(TabRoot(i)).SetVariable("selected", i == m_currentTabIndex);
        ShowPip(i);
    }
    PlacePips();
}

void DD_DynamicTabList::Start()
{
    // The layout must be settled first, as the highlight copies the selected tab's x.
    UiUtils::ForceRebuildLayoutImmediate(RectTransform::Of(*m_tabTemplate->Parent()));
    SnapHighlight();
    const auto scroll = Get<engine::ScrollView>();
    if (!scroll || !scroll->Content()) return;
    // Content 900 wide in a viewport of 600 hides 300 and is put at x = 150; content that fits is
    // not moved.
    const float hidden = scroll->Content()->Size().x - scroll->Viewport().Size().x;
    if (hidden <= 0) return;
    const engine::Vector3 place = scroll->Content()->LocalPosition();
    scroll->Content()->SetLocalPosition({hidden / 2, place.y, place.z});
    scroll->StopMovement();
}

void DD_DynamicTabList::Update()
{
    PlacePips();
    MoveHighlight();
    m_firstUpdateSinceEnable = false;
}

void DD_DynamicTabList::MoveHighlight()
{
    if (!m_highlightStrip || m_startHighlightTime == AT_REST) return;
    const double passed = World::Current().GetClock().RealTime() - m_startHighlightTime;
    // A glide lasts half a second: after 0.25 s t is 0.5. The clamp makes t exactly 1 at the end,
    // so the comparison below can be relied on.
    const float t = std::clamp(float(passed) * MOVES_PER_SECOND, 0.0f, 1.0f);
    SetHighlight(engine::Lerp(m_startHighlightPos, m_targetHighlightPos, CurveUtils::SineOut(t)));
    if (t == 1) m_startHighlightTime = AT_REST;
}

void DD_DynamicTabList::SetHighlight(float x)
{
    const engine::Vector3 place = m_highlightStrip->LocalPosition();
    m_highlightStrip->SetLocalPosition({x, place.y, place.z});
}

// Also ends a glide under way, which would otherwise pull the strip off again in the next Update.
void DD_DynamicTabList::SnapHighlight()
{
    if (!m_highlightStrip || m_currentTabIndex < 0) return;
    SetHighlight(TabRoot(m_currentTabIndex).GetTransform().LocalPosition().x);
    m_startHighlightTime = AT_REST;
}

void DD_DynamicTabList::PlacePips()
{
    for (int i = 0; i < int(m_tabs.size()); ++i) {
        const auto& pip = m_tabs[size_t(i)].m_pipWidget;
        if (!pip) continue;
        const RectTransform& root = RectTransform::Of(TabRoot(i));
        const engine::Rect& rect = root.LocalRect();
        // The corner is added to the tab's own position: a tab at (200, 0) with rect.x = -50 and
        // YMax = 20 puts its pip at (150, 20).
        pip->SetLocalPosition(root.LocalPosition() + engine::Vector3(rect.x, rect.YMax()));
    }
}

void DD_DynamicTabList::SetTab(const std::string& name)
{
    const auto found = std::ranges::find(m_tabs, name, &TabData::m_name);
    m_currentTabIndex = found == m_tabs.end() ? -1 : int(found - m_tabs.begin());
    if (m_currentTabIndex < 0) return;
    if (m_isPopulated) { // else they will show it once they are there
        for (int i = 0; i < int(m_tabs.size()); ++i) DataOf(TabRoot(i)).SetVariable("selected", i == m_currentTabIndex);
        m_targetHighlightPos = TabRoot(m_currentTabIndex).GetTransform().LocalPosition().x;
        if (m_highlightStrip && m_firstUpdateSinceEnable) {
            SnapHighlight();
        } else if (m_highlightStrip) {
            // Starting from where the strip is now keeps it from jumping when a tab is chosen in
            // the middle of a glide.
            m_startHighlightPos = m_highlightStrip->LocalPosition().x;
            m_startHighlightTime = World::Current().GetClock().RealTime();
        }
    }
    // The flag is set here when OnVariableUpdated made the call; the variable then holds the name
    // already, and no callback runs.
    if (m_settingVariable) return;
    m_onTabSelected(name);
    CallAll(m_selectedCalls, name);
    // Writing the variable may call this listener back, and the flag makes it ignore its own
    // change.
    m_settingVariable = true;
    m_dataDictionary->SetVariable(m_variableName, name);
    m_settingVariable = false;
}

void DD_DynamicTabList::OnTabClicked(engine::Ref<engine::Transform> tabRoot)
{
    // A child's place is its tab's index; places past the last tab, such as that of a strip, are
    // ignored.
    const size_t index = size_t(tabRoot->Owner().SiblingIndex());
    if (index < m_tabs.size()) SetTab(std::string(m_tabs[index].m_name));
}

void DD_DynamicTabList::OnVariableUpdated(const Value& value)
{
    if (m_settingVariable) return;
    m_settingVariable = true;
    SetTab(value.ToText());
    m_settingVariable = false;
}

void DD_DynamicTabList::ShowPip(int index)
{
    // A badge set too early stays in its TabData, and MakeTabs shows it later.
    if (!m_isPopulated) return;
    const TabData& tab = m_tabs[size_t(index)];
    Variables& data = DataOf(TabRoot(index));
    data.SetVariable("pip_enabled", bool(tab.m_pipSprite));
    data.SetVariable("pip_sprite", Value(tab.m_pipSprite));
    data.SetVariable("pip_num", tab.m_pipCount > 0 ? std::to_string(tab.m_pipCount) : "");
}

void DD_DynamicTabList::SetTabPip(const std::string& tab, const std::shared_ptr<engine::Sprite>& sprite, int count)
{
    for (int i = 0; i < int(m_tabs.size()); ++i) {
        TabData& data = m_tabs[size_t(i)];
        if (data.m_name != tab) continue;
        data.m_pipSprite = sprite;
        data.m_pipCount = count;
        ShowPip(i);
    }
}

void DD_DynamicTabList::OnVariableUpdated(const std::string& variableName, const Value& value)
{
    for (const TabData& tab : m_tabs) {
        if (tab.m_pipVariable != variableName) continue;
        const PipRule* rule = nullptr;
        int count = 0;
        if (!tab.m_isCountVariable) {
            // A count of 3 shows the first rule's sprite with "3", and 0 clears the badge. A state
            // without a rule clears it too, as the sprite is then null.
            rule = FindRow(tab.m_pipRules, value.ToText());
        } else if (!tab.m_pipRules.empty() && value.ToInt32() > 0) {
            rule = &tab.m_pipRules[0];
            count = value.ToInt32();
        }
        SetTabPip(tab.m_name, rule ? rule->m_sprite : nullptr, count);
        if (rule) return;
    }
}

using PipRule = DD_DynamicTabList::PipRule;
using TabData = DD_DynamicTabList::TabData;
const bool PipRule::g_described =
    engine::Describe<PipRule>("ZT.DD_DynamicTabList.PipRule").Set<&PipRule::m_state>("is").Set<&PipRule::m_sprite>("sprite");
const bool TabData::g_described = engine::Describe<TabData>("ZT.DD_DynamicTabList.TabData")
                                      .Set<&TabData::m_name>("name")
                                      .Set<&TabData::m_textId>("text")
                                      .Set<&TabData::m_pipWidget>("pip")
                                      .Set<&TabData::m_pipSprite>("pip_sprite")
                                      .Set<&TabData::m_pipCount>("pip_count")
                                      .Set<&TabData::m_pipVariable>("pip_variable")
                                      .Set<&TabData::m_isCountVariable>("pip_counts")
                                      .Set<&TabData::m_pipRules>("pip_state");
// Marks the tabs of such a list.
class DynamicTab : public engine::Component {
    static const bool g_described;
};
const bool DynamicTab::g_described = engine::Describe<DynamicTab>("DynamicTab");

// The quoted names are the ones the markup uses, so changing one breaks layouts that have it,
// whereas a member can be renamed freely.
const bool DD_DynamicTabList::g_described = engine::Describe<DD_DynamicTabList>("ZT.DD_DynamicTabList")
                                                .Set<&DD_DynamicTabList::m_tabTemplate>("first")
                                                .Set<&DD_DynamicTabList::m_highlightStrip>("strip")
                                                .Set<&DD_DynamicTabList::m_tabs>("tab")
                                                .Set<&DD_DynamicTabList::m_selectedCalls>("selected")
                                                .On<&DD_DynamicTabList::OnTabClicked>("OnTabClicked");

}
