/*
 * Passes on what a change to a group means for the drawing and the controls below it. A new alpha
 * only raises the canvases' change counter, while enabling or disabling the group has the lists
 * collected again, because a list's scopes take in running groups only.
 */
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

void CanvasGroup::SetAlpha(float alpha)
{
    if (std::exchange(m_alpha, alpha) != alpha) Canvas::NoteChange();
}

void CanvasGroup::SetInteractable(bool isInteractable)
{
    // The exchange stands first so that the value is stored even while the group isn't running;
    // OnEnable then refreshes the controls.
    if (std::exchange(m_isInteractable, isInteractable) != isInteractable && IsRunning()) RefreshControls();
}

void CanvasGroup::RefreshControls()
{
    for (const Ref<Selectable>& control : Owner().GetAllBelow<Selectable>()) control->RefreshLook();
}

void CanvasGroup::OnEnable()
{
    Canvas::NoteOrderChange(Owner());
    if (!m_isInteractable) RefreshControls();
}

void CanvasGroup::OnDisable()
{
    Canvas::NoteOrderChange(Owner());
    if (!m_isInteractable) RefreshControls();
}

const bool CanvasGroup::g_described = Describe<CanvasGroup>("CanvasGroup")
                                          .Property<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>("alpha")
                                          .Property<&CanvasGroup::IsInteractable, &CanvasGroup::SetInteractable>("interactable")
                                          .Set<&CanvasGroup::m_catchesPointers>("catches")
                                          .Set<&CanvasGroup::m_ignoresGroupsAbove>("ignores_groups_above")
                                          .Set<&CanvasGroup::m_keepsDetail>("keeps_detail");

}
