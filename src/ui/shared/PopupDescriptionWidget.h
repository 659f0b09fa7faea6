#pragma once
// A small panel in which something on a screen describes itself. It closes when the player selects anything else.
#include "engine/core/SceneObject.h"

class PopupDescriptionWidget : public engine::Component {
public:
    void OnShow();
    bool IsAllowed(const engine::SceneObject& selected) const; // to be selected while it stays open

    void Update() override;

private:
    void OnTransitionInStarted() { Owner().SetActive(false); }
    void PutAboveItsCanvas();
    std::vector<engine::Ref<engine::SceneObject>> m_allowedObjects;
    bool m_adjustCanvasSortOrder = false;
    engine::Ref<engine::SceneObject> m_selection; // when it opened
    static const bool g_described;
};
