#pragma once
// Lies over every other screen while a lesson shows something: all is dark but what is to be pressed, somebody says why, and only touches for
// that get through. Should something else come over it, a dialog for instance, this steps aside until it is there again; when it goes away with
// its screen, nothing can be pressed for a moment, so that the lesson can show what comes next.
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/pointer/Handlers.h"
#include "ui/tween/UITweener.h"
#include <string>
#include <vector>

class TutorialMaskTarget;
namespace engine {
class Canvas;
class Image;
class Sprite;
}
namespace ZT {
class FEScreen;
class SimpleStateMachine;
class Variables;
}

class TutorialScreen : public engine::Component,
                       public engine::IPointerDownHandler,
                       public engine::IPointerUpHandler,
                       public engine::IPointerClickHandler,
                       public engine::IBeginDragHandler,
                       public engine::IDragHandler,
                       public engine::IEndDragHandler {
public:
    static constexpr const char *SCREEN_NAME = "TutorialOverlay", *STACK_NAME = "lessons";
    // What a touch does: nothing; press what is lit; the same, and end the lesson; or the same, and end only what is shown.
    enum class eClickMode { Blocking, Tutorial, Normal, NormalDontEndTutorial };
    enum class eIntroMode { None, ZoomIn, FadeIn };
    struct SpriteGlowState { // how what has that picture is lit
        std::shared_ptr<engine::Sprite> m_sprite;
        std::string m_state;
        float m_height = 1; // of the picture, from below, in which it stands: above that is only sky
        static const bool g_described;
    };
    using Target = engine::Ref<engine::SceneObject>;
    using Picture = engine::Ref<engine::Image>;

    static engine::Ref<TutorialScreen> Instance(); // loads it when it is first asked for
    static bool IsShown();                         // or comes with the next frame

    // The message's state names a text; empty: nobody speaks.
    void Init(Target target, Picture targetImage, const std::string& uiState, float highlightScale, bool exitOnPress);
    void Init(std::vector<Target> targets, std::vector<Picture> targetImages, const std::string& uiState, float highlightScale,
              bool exitOnPress);
    void InitWorldArea(Target target, Picture targetImage, const std::string& uiState); // something that stands on the street
    void InitBlocking();                                                                // nothing can be pressed for a moment
    void InitNoTarget(const std::string& uiState, bool darkenBackground);               // a message, until it is tapped away
    void Deactivate(bool checkClickMode);                                               // check: only what a tap may end

    eClickMode ClickMode = eClickMode::Blocking;
    bool DragsForwarded = false;
    void SetVariable(const std::string& variableName, const engine::Value& data);
    void PositionHighlight();
    bool IsTweenActive() const;
    bool IsAside() const { return m_isAside; }
    bool WasTapped() const { return m_wasTapped; } // while nothing could be pressed

    void OnPointerDown(engine::PointerEventData& data) override;
    void OnPointerUp(engine::PointerEventData& data) override;
    void OnPointerClick(engine::PointerEventData& data) override;
    void OnBeginDrag(engine::PointerEventData& data) override;
    void OnDrag(engine::PointerEventData& data) override;
    void OnEndDrag(engine::PointerEventData& data) override;
    void Awake() override;
    void LateUpdate() override;

private:
    struct Area { // pixels from the bottom left
        engine::Vector2 m_centre, m_size;
        engine::Quaternion m_rotation;
        bool operator==(const Area&) const = default;
    };

    void Init(const std::string& uiState, float highlightScale, bool exitOnPress);
    void Block(double mostSeconds);
    void Show();
    void PlayIntro();
    void FadeOut();
    void HideAtOnce();
    void OnTransitionInStarted();
    void OnTransitionOutStarted() { Stop(m_waitForFadeTask); }
    void OnUpdateCurrent();
    void OnBackButton();
    engine::Task ExitScreenAfterFade();

    template <class Handler, class Data> void ExecuteEvent(void (Handler::*event)(Data&), engine::PointerEventData& data) const;
    Target TargetOf(const engine::PointerEventData& data) const;
    bool IsTooEarly(const engine::PointerEventData& data) const;
    void Release();
    template <class Handler, class Data> void ForwardDrag(void (Handler::*event)(Data&), engine::PointerEventData& data) const;

    Area AreaOf(size_t target) const;
    Area WholeArea() const;
    void CopyShape();
    void PointAt(const engine::Ref<engine::RectTransform>& frame, float canvasScale, float height) const;
    bool HasLeft() const;   // with its screen
    bool IsCovered() const; // or can't be pressed now
    void StepAside(bool aside);
    engine::Ref<ZT::FEScreen> InCharge() const; // while it is aside

    std::vector<engine::Ref<engine::Image>> m_highlightGraphics;     // take the target's shape
    std::vector<engine::Ref<engine::RectTransform>> m_highlightRect; // lie over the target
    engine::Ref<engine::SceneObject> m_flipTransform;                // mirrored as the target is
    engine::Ref<ZT::UITweener> m_introTween;
    std::vector<engine::Ref<ZT::UITweener>> m_fadeOutTweens;
    engine::Ref<ZT::SimpleStateMachine> m_glowStateMachine;
    std::vector<SpriteGlowState> m_spriteGlowStates;
    std::string m_defaultGlowState;
    float m_standingHeight = 1; // of the target's picture

    engine::Ref<engine::Canvas> m_canvas;
    engine::Ref<ZT::Variables> m_dd;
    std::vector<Target> m_target;
    std::vector<Picture> m_targetImage; // of each
    Target m_pressed;                   // until it was let go again
    Area m_placed;                      // where the highlight lies
    engine::Vector2 m_side{-1, -1};     // where its lower edge was when words and hand chose their side of it
    bool m_active = false, m_exitOnPress = false;
    bool m_screenSpaceHighlightOfWorldRect = false;
    bool m_isAside = false, m_wasTapped = false;
    bool m_isIgnored = false; // the press that goes on
    double m_shownSince = 0;
    double m_reachedTime = 0;  // when the target could last be pressed
    double m_blockedUntil = 0; // at most
    float m_highlightScale = 1;
    eIntroMode m_introMode = eIntroMode::None;
    engine::TaskHandle m_waitForFadeTask;
    static const bool g_described;
};
