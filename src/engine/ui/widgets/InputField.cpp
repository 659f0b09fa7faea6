#include "engine/ui/widgets/InputField.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/pointer/EventSystem.h"

namespace engine {

static std::u32string ToLetters(std::string_view text)
{
    std::u32string letters;
    while (!text.empty()) letters += NextLetter(text);
    return letters;
}

static std::string ToText(std::u32string_view letters)
{
    std::string text;
    for (const char32_t letter : letters) {
        if (letter < 0x80) {
            text += char(letter);
            continue;
        }
        const int more = letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
        text += char(uint8_t(0xFF00 >> (more + 1) | letter >> 6 * more));
        for (int i = more - 1; i >= 0; --i) text += char(0x80 | (letter >> 6 * i & 0x3F));
    }
    return text;
}

std::string InputField::Text() const { return ToText(m_letters); }

void InputField::SetText(std::string_view text)
{
    std::u32string letters = ToLetters(text);
    if (m_limit > 0 && letters.size() > size_t(m_limit)) letters.resize(size_t(m_limit));
    if (letters == m_letters) return;
    m_letters = std::move(letters);
    m_caretPlace = m_letters.size();
    Changed();
}

void InputField::Changed()
{
    Show();
    const Ref<InputField> self = this; // listeners may end it
    const std::string text = Text();
    CallAll(m_changedCalls, text);
    if (self) m_onChanged(text);
}

void InputField::OnPointerClick(PointerEventData&) { BeginEdit(); }

void InputField::OnSelect(EventData& data)
{
    Selectable::OnSelect(data);
    BeginEdit();
}

void InputField::OnDeselect(EventData& data)
{
    Selectable::OnDeselect(data);
    EndEdit();
}

void InputField::BeginEdit()
{
    if (!IsInteractable() || m_isEditing) return;
    m_isEditing = true;
    m_before = m_letters;
    m_caretPlace = m_letters.size();
    Show();
}

void InputField::EndEdit()
{
    if (!std::exchange(m_isEditing, false)) return;
    Show();
    const Ref<InputField> self = this;
    const std::string text = Text();
    CallAll(m_endedCalls, text);
    if (self) m_onEndEdit(text);
}

void InputField::OnUpdateSelected(EventData& data)
{
    if (!m_isEditing) return;
    data.m_isUsed = true;
    TakeKeys();
    if (m_isEditing) PlaceCaret();
}

void InputField::TakeKeys()
{
    Input& input = Input::Instance();
    if (!input.TypedText().empty()) Insert(input.TypedText());
    if (input.WentDown(eKey::Backspace) && m_caretPlace > 0) Erase(--m_caretPlace);
    if (input.WentDown(eKey::Delete) && m_caretPlace < m_letters.size()) Erase(m_caretPlace);
    if (input.WentDown(eKey::Home)) m_caretPlace = 0;
    if (input.WentDown(eKey::End)) m_caretPlace = m_letters.size();
    if (input.WentDown(eKey::Escape) && m_letters != m_before) {
        m_letters = m_before;
        Changed();
    }
    const bool isEntered = input.WentDown(eKey::Enter);
    if (isEntered || input.WentDown(eKey::Escape)) EndEdit();
    input.Take(eKey::Escape); // the screen stays
    if (isEntered) m_onEnter();
}

void InputField::OnMove(MoveEventData& data)
{
    if (!m_isEditing) return Selectable::OnMove(data);
    if (data.m_direction.x < 0 && m_caretPlace > 0) --m_caretPlace;
    if (data.m_direction.x > 0 && m_caretPlace < m_letters.size()) ++m_caretPlace;
}

void InputField::Insert(std::string_view typed)
{
    bool isChanged = false;
    while (!typed.empty() && !(m_limit > 0 && m_letters.size() >= size_t(m_limit))) {
        char32_t letter = NextLetter(typed);
        if (m_filter) letter = m_filter(Text(), int(m_caretPlace), letter);
        if (letter < ' ') continue;
        m_letters.insert(m_letters.begin() + ptrdiff_t(m_caretPlace++), letter);
        isChanged = true;
    }
    if (isChanged) Changed();
}

void InputField::Erase(size_t place)
{
    m_letters.erase(place, 1);
    Changed();
}

void InputField::Show()
{
    if (m_label) m_label->SetText(Text());
    if (m_placeholder) m_placeholder->SetActive(m_letters.empty() && !m_isEditing);
    if (m_caret) m_caret->Owner().SetActive(m_isEditing);
    if (m_isEditing) PlaceCaret();
    RefreshLook();
}

// The caret stands behind the text before it; a text longer than the field is pushed left to keep it in view.
void InputField::PlaceCaret()
{
    if (!m_caret || !m_label) return;
    constexpr double BLINK = 0.5;
    m_caret->Owner().SetActive(int(World::Current().GetClock().UnscaledTime() / BLINK) % 2 == 0);
    const float x = m_label->PreferredSize(ToText(std::u32string_view(m_letters).substr(0, m_caretPlace)) + "\u200B").x;
    RectTransform& text = RectTransform::Of(*m_label);
    const float room = text.ParentRect() ? text.ParentRect()->Size().x : text.Size().x;
    text.SetAnchoredPosition({std::min(0.0f, room - x - m_caret->Size().x), text.AnchoredPosition().y});
    m_caret->SetAnchoredPosition({text.AnchoredPosition().x + x, m_caret->AnchoredPosition().y});
}

void InputField::OnEnable()
{
    Selectable::OnEnable();
    if (m_label && m_letters.empty()) m_letters = ToLetters(m_label->Text());
    Show();
}

void InputField::OnDisable()
{
    EndEdit();
    Selectable::OnDisable();
}

const bool InputField::g_described = Describe<InputField>("InputField")
                                         .Set<&InputField::m_limit>("limit")
                                         .Set<&InputField::m_label>("label")
                                         .Set<&InputField::m_placeholder>("placeholder")
                                         .Set<&InputField::m_caret>("caret")
                                         .Set<&InputField::m_changedCalls>("changed")
                                         .Set<&InputField::m_endedCalls>("ended");

}
