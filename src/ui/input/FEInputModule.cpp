/*
 * Switching input off first sends OnEndDrag to what is still being dragged, then lets the base
 * class shut down.
 */
#include "ui/input/FEInputModule.h"
#include "engine/core/Describe.h"

namespace ZT {

void FEInputModule::DeactivateModule()
{
    // The loop walks a copy, so a handler that changes the pointers can't upset it.
    for (const auto& [id, pointer] : std::map(Pointers()))
        if (pointer->m_dragged && pointer->m_isDragging)
            engine::Events::Send(pointer->m_dragged, &engine::IEndDragHandler::OnEndDrag, *pointer);
    PointerInputModule::DeactivateModule();
}

const bool FEInputModule::g_described = engine::Describe<FEInputModule>("ZT.FEInputModule");

}
