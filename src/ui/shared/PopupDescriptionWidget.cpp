/*
 * Shows a note, remembers what was selected at that moment and has the screen manager close the
 * note once the selection moves to something not allowed. Update compares with what OnShow stored,
 * so OnShow has to run before the first check.
 */
#include "ui/shared/PopupDescriptionWidget.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/Canvas.h"
#include "ui/screens/FEScreenManager.h"

using engine::Canvas;
using engine::Ref;
using engine::SceneObject;

void PopupDescriptionWidget::OnShow()
{
    m_selection = ZT::FEScreenManager::Instance()->currentSelectedSceneObject();
    Owner().SetActive(true);
    if (m_adjustCanvasSortOrder) PutAboveItsCanvas();
}

void PopupDescriptionWidget::PutAboveItsCanvas()
{
    const Ref<Canvas> own = GetBelow<Canvas>();
    const Ref<SceneObject> parent = own ? own->Owner().Parent() : Ref<SceneObject>();
    // The search starts at the parent, to find the canvas beneath and not the note's own. If that
    // one has order 5, the note gets 6; if none is found, the order stays.
    const Ref<Canvas> below = parent ? parent->GetAbove<Canvas>() : Ref<Canvas>();
    if (below) own->SetSortingOrder(below->SortingOrder() + 1);
}

bool PopupDescriptionWidget::IsAllowed(const SceneObject& selected) const
{
    return selected.IsBelow(Owner()) || std::ranges::find(m_allowedObjects, &selected, &Ref<SceneObject>::Get) != m_allowedObjects.end();
}

void PopupDescriptionWidget::Update()
{
    ZT::FEScreenManager& screens = *ZT::FEScreenManager::Instance();
    const Ref<SceneObject> selected = screens.currentSelectedSceneObject();
    // The selection it opened with is accepted even if IsAllowed would refuse it. Losing the
    // selection closes the note, unless nothing was selected at the start.
    if (selected != m_selection && (!selected || !IsAllowed(*selected))) screens.CloseNote(*this);
}

const bool PopupDescriptionWidget::g_described = engine::Describe<PopupDescriptionWidget>("PopupDescriptionWidget")
                                                     .Set<&PopupDescriptionWidget::m_allowedObjects>("allowed")
                                                     .Set<&PopupDescriptionWidget::m_adjustCanvasSortOrder>("above_canvas")
                                                     .On<&PopupDescriptionWidget::OnShow>("OnShow")
                                                     .On<&PopupDescriptionWidget::OnTransitionInStarted>("OnTransitionInStarted");
