#pragma once
// How models appear on the map: at once when they are there already, else they fade in.
#include "ui/tween/Tweens.h"

namespace ModelFade {

inline void Hide(const engine::Ref<ZT::TweenAlpha>& fade)
{
    if (!fade) return;
    fade->ResetToBeginning();
    fade->SetEnabled(false);
}

inline void Show(const engine::Ref<ZT::TweenAlpha>& fade, bool atOnce)
{
    if (!fade) return;
    if (!atOnce) return fade->PlayForward();
    fade->ResetToBeginning();
    fade->Sample(1, true);
    fade->SetEnabled(false);
}

}
