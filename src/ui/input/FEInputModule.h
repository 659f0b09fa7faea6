#pragma once
// The usual input module, which ends a drag under way when input is switched off: a list that is being dragged lets go.
#include "engine/ui/pointer/PointerInputModule.h"

namespace ZT {

class FEInputModule : public engine::PointerInputModule {
public:
    void DeactivateModule() override;

private:
    static const bool g_described;
};

}
