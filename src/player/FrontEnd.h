#pragma once
// The screens, as far as the player's state needs to know of them. Without any, nothing can be shown.
#include "foundation/Around.h"
#include <string>
#include <string_view>

class FrontEnd : public Around<FrontEnd> {
public:
    virtual ~FrontEnd() = default;

    virtual bool HasScreen(const std::string& /*name*/) { return false; }
    virtual void SendFlowEvent(std::string_view /*event*/) {}
};
