#pragma once
// Tells a new player what a full hero is for: a hand taps at the glowing portrait until the first special was fired. After that it never
// comes again. Its first child is what is seen; "ready_hero" has the name.
#include "engine/core/SceneObject.h"
#include <vector>

class PlayerHeroWidget;

class SpecialHint : public engine::Component {
public:
    void OnSpecialFired();

    void OnEnable() override;
    void LateUpdate() override;

private:
    bool m_isKnown = true;
    std::vector<engine::Ref<PlayerHeroWidget>> m_portraits;
    engine::Ref<PlayerHeroWidget> m_chosen; // at whom it points
    static const bool g_described;
};
