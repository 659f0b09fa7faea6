/*
 * Reveals a label's text by writing ever longer beginnings of it into the label. Enabling picks
 * the target, from the key or from the label itself, and starts the task that does the writing.
 * What was written last is remembered, so that the next enabling can tell a half-shown text from a
 * new one set by others.
 */
#include "ui/spare/TypewriterTextReveal.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/ui/graphics/Label.h"
#include "foundation/text/Localization.h"

namespace ZT {

std::string TypewriterTextReveal::GetText() const { return Get<engine::Label>()->Text(); }

void TypewriterTextReveal::SetText(std::string text)
{
    Get<engine::Label>()->SetText(std::move(text));
    m_lastSetText = GetText();
}

void TypewriterTextReveal::OnEnable()
{
    // If the reveal was cut short, the label still holds the last written part, and the former
    // target is kept. The first enabling takes the label's text in any case.
    if (!m_key.empty())
        m_targetString = Localization::Get(m_key);
    else if (std::string text = GetText(); m_init || text != m_lastSetText)
        m_targetString = std::move(text);
    m_init = false;
    StartTask(Reveal());
}

std::string TypewriterTextReveal::Wrapped(const std::string& text) const
{
    std::vector<uint32_t> starts = Get<engine::Label>()->LineStarts(text);
    if (starts.empty()) return text;
    starts.front() = 0;
    // The end of the text serves as one more start, so the last line has a length too.
    starts.push_back(uint32_t(text.size()));
    std::string wrapped;
    for (size_t i = 0; i + 1 < starts.size(); ++i) {
        // A break is added where the label would wrap by itself: "one two three" with starts 0 and
        // 8 becomes "one two ", a break and "three". A line that has its own break gets no second
        // one.
        if (i > 0 && text.substr(starts[i - 1], starts[i] - starts[i - 1]).find('\n') == std::string::npos) wrapped += '\n';
        wrapped.append(text, starts[i], starts[i + 1] - starts[i]);
    }
    return wrapped;
}

// Moves past the tag that begins there. Gives what will close it; nothing for a closing one.
static std::string SkipTag(const std::string& text, size_t& place)
{
    const size_t name = place + 1, end = std::min(text.find('>', name), text.size());
    const bool isClosing = name < text.size() && text[name] == '/';
    place = std::min(end + 1, text.size());
    // "<color=#fff>" gives "</color>" and "<b>" gives "</b>".
    return isClosing ? "" : "</" + text.substr(name, std::min(text.find('=', name), end) - name) + ">";
}

engine::Task TypewriterTextReveal::Reveal()
{
    SetText("");
    co_await engine::NextFrame();
    const std::string text = Wrapped(m_targetString);
    const engine::Clock& clock = engine::World::Current().GetClock();
    double due = clock.RealTime();
    std::string closingTag;
    for (size_t place = 0; place < text.size();) {
        // Counted on from the last due time and not from now, so slow frames don't slow the
        // reveal: at 0.05 seconds a letter, a frame of 0.2 seconds brings about four letters at
        // once.
        due += double(m_letterInterval);
        while (place < text.size() && text[place] == '<') closingTag = SkipTag(text, place);
        if (due > clock.RealTime()) {
            SetText(text.substr(0, place) + closingTag);
            co_await engine::Until([&] { return clock.RealTime() >= due; });
        }
        std::string_view rest = std::string_view(text).substr(place);
        // Steps over a whole letter, as cutting within its bytes would show broken text. Nothing
        // is left when the text ends with a tag.
        if (!rest.empty()) engine::NextLetter(rest);
        place = text.size() - rest.size();
    }
    SetText(text);
}

const bool TypewriterTextReveal::g_described = engine::Describe<TypewriterTextReveal>("ZT.TypewriterTextReveal")
                                                   .Set<&TypewriterTextReveal::m_key>("text")
                                                   .Set<&TypewriterTextReveal::m_letterInterval>("interval");

}
