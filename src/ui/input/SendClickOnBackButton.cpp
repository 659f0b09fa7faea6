/*
 * Turns the OnBackButton message into a pointer click on the component's own object, with fresh
 * event data; a disabled component lets the message pass.
 */
#include "ui/input/SendClickOnBackButton.h"
#include "engine/core/Describe.h"
#include "engine/ui/pointer/Handlers.h"

void SendClickOnBackButton::OnBackButton()
{
    if (!IsEnabled()) return;
    const auto pointer = std::make_shared<engine::PointerEventData>();
    engine::Events::Send(&Owner(), &engine::IPointerClickHandler::OnPointerClick, *pointer);
}

const bool SendClickOnBackButton::g_described =
    engine::Describe<SendClickOnBackButton>("SendClickOnBackButton").On<&SendClickOnBackButton::OnBackButton>("OnBackButton");
