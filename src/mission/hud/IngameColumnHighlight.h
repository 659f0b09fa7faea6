#pragma once
// Leaves only some of the board's columns light. Its first two children cover what is left and right of them; the graph on its object moves
// these in and out.
#include "engine/core/Component.h"

class IngameColumnHighlight : public engine::Component {
public:
    void Show(int minColumn, int maxColumn);
    void Hide() { SetShown(false); }

private:
    void SetShown(bool isShown);
    static const bool g_described;
};
