#pragma once
// One line of text that the player types. It takes the keys while it is selected; leaving it, or Enter, ends the editing, and Escape takes
// it back.
#include "engine/core/BoundCall.h"
#include "engine/core/Event.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

class Label;
class RectTransform;

class InputField : public Selectable, public IPointerClickHandler, public IUpdateSelectedHandler {
public:
    // Decides about a letter typed at that place among the letters: gives the one to insert, or 0 to refuse it.
    using Filter = std::function<char32_t(const std::string& text, int index, char32_t added)>;

    Event<const std::string&> m_onChanged, m_onEndEdit;
    Event<> m_onEnter; // after the end of the editing
    std::string Text() const;
    void SetText(std::string_view text);  // as typed, without the filter
    int Limit() const { return m_limit; } // in letters; 0: none
    void SetLimit(int limit) { m_limit = limit; }
    void SetFilter(Filter filter) { m_filter = std::move(filter); }
    bool IsEditing() const { return m_isEditing; }

    void OnPointerClick(PointerEventData& data) override;
    void OnUpdateSelected(EventData& data) override;
    void OnSelect(EventData& data) override;
    void OnDeselect(EventData& data) override;
    void OnMove(MoveEventData& data) override; // within the text
    void OnEnable() override;
    void OnDisable() override;

protected:
    bool ShowsFocus() const override { return m_isEditing; }

private:
    void BeginEdit();
    void EndEdit();
    void TakeKeys();
    void Insert(std::string_view typed);
    void Erase(size_t place);
    void Changed();
    void Show();
    void PlaceCaret();

    std::u32string m_letters, m_before; // before this editing
    size_t m_caretPlace = 0;
    bool m_isEditing = false;
    int m_limit = 0;
    Filter m_filter;
    Ref<Label> m_label;
    Ref<SceneObject> m_placeholder; // shows while there is no text
    Ref<RectTransform> m_caret;
    std::vector<BoundCall> m_changedCalls, m_endedCalls;
    static const bool g_described;
};

}
