#include "engine/ui/widgets/Dropdown.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/widgets/Toggle.h"

namespace engine {

static void Show(Label& label, const DropdownOption& option)
{
    if (option.m_isPlain)
        label.SetText(option.m_text);
    else
        label.SetKey(option.m_text);
}

void Dropdown::ShowValue()
{
    if (!m_label) return;
    if (m_value >= 0 && size_t(m_value) < m_options.size())
        Show(*m_label, m_options[size_t(m_value)]);
    else
        m_label->SetText("");
}

void Dropdown::SetValue(int index)
{
    index = std::clamp(index, 0, std::max(0, int(m_options.size()) - 1));
    if (std::exchange(m_value, index) == index) return;
    ShowValue();
    const Ref<Dropdown> self = this; // listeners may end it
    CallAll(m_calls, index);
    if (self) m_onChanged(index);
}

void Dropdown::AddOptions(const std::vector<std::string>& texts)
{
    for (const std::string& text : texts) m_options.push_back({text, true});
    ShowValue();
}

void Dropdown::ClearOptions()
{
    m_options.clear();
    m_value = 0;
    ShowValue();
}

bool Dropdown::IsOpen() const { return m_list && m_list->IsActive(); }

void Dropdown::Open()
{
    if (!m_list || !m_item || !IsInteractable() || IsOpen()) return;
    m_item->SetActive(false);
    for (const DropdownOption& option : m_options) {
        SceneObject& item = World::Current().Instantiate(*m_item, m_item->Parent());
        const int index = int(m_items.size());
        m_items.push_back(&item);
        if (const Ref<Label> label = item.GetBelow<Label>(true)) Show(*label, option);
        if (const Ref<Toggle> toggle = item.Get<Toggle>()) {
            toggle->SetOnSilently(index == m_value);
            toggle->m_onChanged.Add(this, [this, index](bool) {
                Close();
                SetValue(index);
            });
        }
        item.SetActive(true);
    }
    m_list->SetActive(true);
    LiftOntoScreen();
    Select(); // it stays open until something else is selected
}

void Dropdown::LiftOntoScreen()
{
    RectTransform &list = RectTransform::Of(*m_list), &items = RectTransform::Of(*m_item->Parent());
    list.SetAnchoredPosition(list.AnchoredPosition() - Vector2{0, m_lift});
    Layout::Rebuild(items);
    const RectTransform& screen = m_list->GetAbove<Canvas>()->Root().GetRect();
    const RectTransform::Corners corners = items.WorldCorners();
    const float below = screen.LocalRect().y - screen.InverseTransformPoint(corners[0]).y;
    const float above = screen.LocalRect().YMax() - screen.InverseTransformPoint(corners[1]).y;
    m_lift = std::max(0.0f, std::min(below, above)); // the first ones matter most
    list.SetAnchoredPosition(list.AnchoredPosition() + Vector2{0, m_lift});
}

void Dropdown::Close()
{
    if (m_list) m_list->SetActive(false);
    for (const Ref<SceneObject>& item : std::exchange(m_items, {}))
        if (item) World::Current().Destroy(*item);
}

void Dropdown::OnPointerClick(PointerEventData&)
{
    if (IsOpen())
        Close();
    else
        Open();
}

void Dropdown::OnSubmit(EventData& data)
{
    data.m_isUsed = true;
    Open();
}

void Dropdown::OnCancel(EventData& data)
{
    data.m_isUsed = IsOpen();
    Close();
}

void Dropdown::Update()
{
    const EventSystem* system = IsOpen() ? EventSystem::Current() : nullptr;
    if (system && !(system->Selected() && system->Selected()->IsBelow(Owner()))) Close();
}

void Dropdown::OnEnable()
{
    Selectable::OnEnable();
    if (m_list) m_list->SetActive(false);
    ShowValue();
}

void Dropdown::OnDisable()
{
    Close();
    Selectable::OnDisable();
}

const bool DropdownOption::g_described =
    Describe<DropdownOption>("DropdownOption").Set<&DropdownOption::m_text>("text").Set<&DropdownOption::m_isPlain>("plain");
const bool Dropdown::g_described = Describe<Dropdown>("Dropdown")
                                       .Set<&Dropdown::m_options>("option")
                                       .Set<&Dropdown::m_value>("value")
                                       .Set<&Dropdown::m_label>("label")
                                       .Set<&Dropdown::m_list>("list")
                                       .Set<&Dropdown::m_item>("item")
                                       .Set<&Dropdown::m_calls>("changed");

}
