#pragma once
// Shows the text of the label on its object letter by letter, in real time, whenever it is enabled. Lines break from the start where they
// will in the whole text, and markup works while it is still open.
#include "engine/core/Component.h"
#include <string>

namespace engine {
class Label;
}

namespace ZT {

class TypewriterTextReveal : public engine::Component {
public:
    std::string GetText() const;
    void SetText(std::string text);

    void OnEnable() override;
    void OnDisable() override { StopTasks(); }

private:
    engine::Task Reveal();
    std::string Wrapped(const std::string& text) const;

    std::string m_key;              // of the text; none: what the label says
    float m_letterInterval = 0.05f; // seconds
    bool m_init = true;
    std::string m_lastSetText; // as the label showed it
    std::string m_targetString;
    static const bool g_described;
};

}
