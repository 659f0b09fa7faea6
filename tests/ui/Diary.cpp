#include "Diary.h"
#include "ui/screens/FELayerTransition.h"
#include "ui/screens/SingletonFEScreen.h"

namespace ZT {

template <size_t N> struct Word {
    char m_text[N];
    consteval Word(const char (&text)[N]) { std::copy_n(text, N, m_text); }
};

class Diary : public engine::Component {
    template <Word WORD> void Write() { g_diary->m_lines.push_back(fmt::format("{} {}", Name(), WORD.m_text)); }
    void OnUpdateCurrent() { g_diary->m_current = Name(); }
    static const bool g_described;
};
const bool Diary::g_described = engine::Describe<Diary>("Diary")
                                    .On<&Diary::Write<"focus">>("OnFocus")
                                    .On<&Diary::Write<"unfocus">>("OnUnfocus")
                                    .On<&Diary::Write<"comes">>("OnTransitionInStarted")
                                    .On<&Diary::Write<"came">>("OnTransitionInFinished")
                                    .On<&Diary::Write<"goes">>("OnTransitionOutStarted")
                                    .On<&Diary::Write<"gone">>("OnTransitionOutFinished")
                                    .On<&Diary::Write<"back">>("OnBackButton")
                                    .On<&Diary::OnUpdateCurrent>("OnUpdateCurrent");

// Takes three frames each way.
class SlowTransition : public FELayerTransition {
    int m_left = 0;
    void StartTransitionIn() override { m_left = 3; }
    void StartTransitionOut() override { m_left = 3; }
    bool UpdateTransitionIn(float) override { return m_left-- > 0; }
    bool UpdateTransitionOut(float) override { return m_left-- > 0; }
    static const bool g_described;
};
const bool SlowTransition::g_described = engine::Describe<SlowTransition>("SlowTransition");

}
