#pragma once
// Finds out what would help the player most now; an arrow on the home screen points at it.
#include "engine/core/Component.h"
#include <string>

class HintArrowWidget : public engine::Component {
public:
    void Refresh();
    void OnEnable() override;

private:
    static std::string FindHint();
    static const bool g_described;
};
