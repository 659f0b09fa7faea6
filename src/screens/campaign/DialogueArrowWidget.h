#pragma once
// A speech box with an arrow that points at something on the map, above or below it, and follows it.
#include "engine/ui/canvas/RectTransform.h"
#include <string>

namespace ZT {
class Variables;
}

class DialogueArrowWidget : public engine::Component {
public:
    void Show(engine::Ref<engine::RectTransform> target, const std::string& character, const std::string& text, bool showBelow);
    void Refresh();
    void Hide();
    bool IsShowing() const;

    void LateUpdate() override;

private:
    engine::Ref<engine::RectTransform> m_arrow, m_target;
    bool m_showBelow = false;
    engine::Vector3 m_lastWorldPos{}, m_lastWorldScale{};
    static const bool g_described;
};
