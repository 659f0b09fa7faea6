#pragma once
// The offers that can be taken now. Each looks as its definition wants.
#include "engine/core/Component.h"

class OfferButtonList : public engine::Component {
public:
    void OnTransitionInStarted();

private:
    int m_most = 99; // that there is room for
    static const bool g_described;
};
