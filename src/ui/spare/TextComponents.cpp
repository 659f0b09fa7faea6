// Small helpers of labels and dropdowns.
#include "engine/core/Describe.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/Texts.h"
#include "engine/ui/widgets/Dropdown.h"
#include "foundation/text/Localization.h"

namespace ZT {

using engine::Describe, engine::Label, engine::RectTransform;

// Keeps its object right behind the end of a label's text, or right before its start. Both have the same parent.
class AlignToText : public engine::Component {
    // Right puts the object behind the text's end, Left puts it before the start.
    enum class eAlignment : int32_t { Left, Right };
    friend ENUM_NAMES(eAlignment, Left, Right);
    void Update() override
    {
        if (!m_text) return;
        const RectTransform& label = RectTransform::Of(*m_text);
        // Positions and edges are worked out in the parent's space, so the label's rectangle and
        // text width are multiplied by its scale.
        const float scale = label.LocalScale().x, x = label.LocalPosition().x;
        const float width = TextWidth() * scale;
        const float left = x + label.LocalRect().x * scale, right = x + label.LocalRect().XMax() * scale;
        const float share = Fraction(m_text->Anchor()).x;
        const bool isBehind = m_alignment == eAlignment::Right;
        // Holds for centred text, half of whose width lies on either side of the label's position.
        // The next two lines replace it for text that sticks to one side. With x 0, a rectangle
        // from -100 to 100 and a width of 60, the end is at 30 when centred, at -40 when anchored
        // left and at 100 when anchored right.
        float edge = isBehind ? x + width / 2 : x - width / 2;
        if (share == 0) edge = isBehind ? left + width : left;
        if (share == 1) edge = isBehind ? right : right - width;

        RectTransform& own = RectTransform::Of(*this);
        // Makes the object's near side touch the edge, whatever its pivot. With a size of 20 and a
        // pivot of 0.5 it lands 10 behind the edge, or 10 before it on the other side.
        const float pivot = isBehind ? own.Pivot().x : own.Pivot().x - 1;
        own.SetLocalPosition({edge + pivot * own.Size().x * own.LocalScale().x, own.LocalPosition().y, 0});
    }
    // On one line, in the size that fits. Measured anew only when the label has changed.
    float TextWidth()
    {
        if (const engine::Vector2 size = m_text->GetRect().Size();
            m_measured != m_text->Text() || m_measuredStyle != m_text->Style() || m_measuredSize != size) {
            m_measured = m_text->Text();
            m_measuredStyle = m_text->Style();
            m_measuredSize = size;
            // A label may shrink its text to fit: size 30 fitted to 24 gives 0.8, so a preferred
            // width of 200 counts as 160. A font size of 0 would divide by zero and counts as
            // unshrunk.
            const float fitted = m_text->FontSize() > 0 ? m_text->FittedFontSize() / m_text->FontSize() : 1;
            m_textWidth = m_text->PreferredSize(m_measured).x * fitted;
        }
        return m_textWidth;
    }
    engine::Ref<Label> m_text;
    eAlignment m_alignment = eAlignment::Left;
    std::string m_measured;
    engine::TextStyle m_measuredStyle;
    engine::Vector2 m_measuredSize;
    float m_textWidth = 0;
    static const bool g_described;
};
const bool AlignToText::g_described =
    Describe<AlignToText>("ZT.AlignToText").Set<&AlignToText::m_text>("label").Set<&AlignToText::m_alignment>("side");

class UppercaseText : public engine::Component {
    void LateUpdate() override
    {
        const auto label = Get<Label>();
        // Ends the work while the label still says what was written last, so a text is converted
        // once and not in each frame.
        if (!label || label->Text() == m_upperString) return;
        label->SetText(engine::Texts::ToUpper(label->Text()));
        // Read back from the label, so that the comparison above is with the label's own form of
        // the text.
        m_upperString = label->Text();
    }
    std::string m_upperString;
    static const bool g_described;
};
const bool UppercaseText::g_described = Describe<UppercaseText>("ZT.UppercaseText");

class LocaliseDropdown : public engine::Component {
    void Awake() override
    {
        std::vector<std::string> texts;
        // Options keep the order of the ids, so an option's index is also its id's index. The
        // texts are fetched here once; a later change of language doesn't reach them.
        for (const std::string& id : m_optionIds) texts.push_back(Localization::Get(id));
        const auto dropdown = Get<engine::Dropdown>();
        dropdown->ClearOptions();
        dropdown->AddOptions(texts);
    }
    std::vector<std::string> m_optionIds;
    static const bool g_described;
};
const bool LocaliseDropdown::g_described = Describe<LocaliseDropdown>("ZT.LocaliseDropdown").Set<&LocaliseDropdown::m_optionIds>("texts");

}
