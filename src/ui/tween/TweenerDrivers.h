#pragma once
// Components that drive tweeners by themselves.
#include "engine/ui/graphics/Image.h"
#include "engine/ui/pointer/Handlers.h"
#include "ui/tween/UITweener.h"
#include <vector>

namespace ZT {

// Plays them while its object is pressed, and back when it is let go.
class UIPressTweeners : public engine::Component,
                        public engine::IPointerDownHandler,
                        public engine::IPointerUpHandler,
                        public engine::IPointerClickHandler {
public:
    void Awake() override;
    void OnEnable() override;
    void OnPointerDown(engine::PointerEventData& data) override;
    void OnPointerUp(engine::PointerEventData& data) override;
    void OnPointerClick(engine::PointerEventData&) override {}

private:
    void Play(UITweener::Direction direction);
    std::vector<engine::Ref<engine::SceneObject>> m_tweenedObjects;
    std::vector<engine::Ref<UITweener>> m_tweeners;
    bool m_pointerDown = true, m_pointerUp = true;
    UITweener::Direction m_pressDirection = UITweener::Direction::Forward, m_releaseDirection = UITweener::Direction::Reverse;
    static const bool g_described;
};

// Starts those of its object anew each time that it shows.
class ResetTweensOnEnable : public engine::Component {
public:
    void Awake() override { m_tweeners = Owner().GetAll<UITweener>(); }
    void OnEnable() override;

private:
    std::vector<engine::Ref<UITweener>> m_tweeners;
    static const bool g_described;
};

// Lets those of its object follow how far an image is filled.
class SetTweensByFillAmount : public engine::Component {
public:
    void Awake() override;
    void Update() override;

private:
    engine::Ref<engine::Image> m_filledImage; // by default the nearest one above
    float m_fill = 0;
    std::vector<engine::Ref<UITweener>> m_tweeners;
    static const bool g_described;
};

}
