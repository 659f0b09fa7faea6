#pragma once
// The offers that can be taken now. Each looks as its definition wants.
#include "engine/core/Component.h"

class OfferButtonList : public engine::Component {
public:
    void OnTransitionInStarted();

private:
    static const bool g_described;
};
