#pragma once
// A short text over everything for a moment, which nobody has to answer. The next press ends it once it can have been seen, and a new one takes
// its place.
#include "engine/core/Component.h"

namespace engine {

class Label;

class Notice : public Component {
public:
    static void Show(std::string text, const std::string& look = "UI/Notice"); // as it stands
    static bool IsShown();
    void Update() override;

private:
    Ref<Label> m_label;
    double m_start = 0;
    float m_late = 0; // seconds after it went by itself in which it still catches a press that was meant for it
    bool m_isAnswered = false;
    float m_length = 2.5f; // at least; long enough to read it
    static const bool g_described;
};

}
