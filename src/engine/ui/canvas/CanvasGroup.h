#pragma once
// Fades everything on its object and below it as one, and decides whether it reacts.
#include "engine/core/Component.h"

namespace engine {

class CanvasGroup : public Component {
public:
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha);
    bool IsInteractable() const { return m_isInteractable; } // else the controls below show themselves disabled
    void SetInteractable(bool isInteractable);
    bool CatchesPointers() const { return m_catchesPointers; } // else they reach what lies below
    void SetCatchesPointers(bool catches) { m_catchesPointers = catches; }
    bool IgnoresGroupsAbove() const { return m_ignoresGroupsAbove; }
    bool KeepsDetail() const { return m_keepsDetail; } // scaled for a moment, pictures and words are stretched and not drawn anew

    void OnEnable() override;
    void OnDisable() override;

private:
    void RefreshControls();
    float m_alpha = 1;
    bool m_isInteractable = true, m_catchesPointers = true, m_ignoresGroupsAbove = false, m_keepsDetail = false;
    static const bool g_described;
};

}
