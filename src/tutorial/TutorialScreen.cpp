/*
 * Lays an overlay over the interface that lights one or more targets, shows a message, and can
 * pass touches on to what is lit. The Init methods store what to show, and Show pushes the screen
 * or, if it is already up, starts it again; OnTransitionInStarted makes it active. From then on
 * LateUpdate follows the targets, blocks input when the first one goes away and steps aside while
 * it is covered. Deactivate or a press starts the fade, after which a task removes the screen.
 * ClickMode and DragsForwarded are reset by each Init, so callers set them afterwards.
 */
#include "tutorial/TutorialScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/widgets/Selectable.h"
#include "foundation/Debug.h"
#include "tutorial/TutorialManager.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreen.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/widgets/SimpleStateMachine.h"

using engine::PointerEventData, engine::RectTransform, engine::Ref, engine::Vector2, engine::Vector3, engine::World;

static const engine::WorldLocal<Ref<TutorialScreen>> g_instance;

static ZT::FEScreenManager& Screens() { return *ZT::FEScreenManager::Instance(); }

Ref<TutorialScreen> TutorialScreen::Instance()
{
    // Relies on Awake having run by the time the load returns, since that is what fills
    // g_instance.
    if (!*g_instance) Screens().ForceLoadScreenProxy(SCREEN_NAME);
    return *g_instance;
}

// True from the push onwards, before anything can be seen, and still true during the fade.
bool TutorialScreen::IsShown() { return Screens().IsScreenOnDirtyStack(SCREEN_NAME); }

void TutorialScreen::Awake()
{
    *g_instance = this;
    m_dd = Get<ZT::Variables>();
    // The canvas may be inactive when this runs. Its scale is what PositionHighlight later uses to
    // turn pixels into canvas units.
    m_canvas = Owner().Find("TutorialMaskLayer")->GetBelow<engine::Canvas>(true);
}

void TutorialScreen::SetVariable(const std::string& variableName, const engine::Value& data) { m_dd->SetVariable(variableName, data); }

// Showing something

void TutorialScreen::Init(Target target, Picture targetImage, const std::string& uiState, float highlightScale, bool exitOnPress)
{
    Init(std::vector{std::move(target)}, std::vector{std::move(targetImage)}, uiState, highlightScale, exitOnPress);
}

void TutorialScreen::Init(std::vector<Target> targets, std::vector<Picture> targetImages, const std::string& uiState, float highlightScale,
                          bool exitOnPress)
{
    // Set before the common Init, which places the highlight at once and reads this flag in
    // AreaOf.
    m_screenSpaceHighlightOfWorldRect = false;
    m_target = std::move(targets);
    m_targetImage = std::move(targetImages);
    Init(uiState, highlightScale, exitOnPress);
}

void TutorialScreen::InitWorldArea(Target target, Picture targetImage, const std::string& uiState)
{
    // Makes AreaOf go through the camera even for a target on a screen canvas.
    m_screenSpaceHighlightOfWorldRect = true;
    m_target = {std::move(target)};
    m_targetImage = {std::move(targetImage)};
    Init(uiState, 1, false);
}

void TutorialScreen::Init(const std::string& uiState, float highlightScale, bool exitOnPress)
{
    m_dd->SetVariable("message_state", uiState);
    m_highlightScale = highlightScale;
    m_introMode = eIntroMode::ZoomIn;
    DragsForwarded = false;
    m_exitOnPress = exitOnPress;
    ClickMode = eClickMode::Normal;
    // IsTooEarly counts from here, so each new target gets its own moment of grace.
    m_shownSince = World::Current().GetClock().RealTime();
    Show();
    // LateUpdate acts only when the area has changed, so a new target in the same place as the old
    // one would keep the old shape if this were left to it.
    PositionHighlight();
}

void TutorialScreen::InitBlocking()
{
    constexpr double LONGEST = 15; // seconds
    // Comes before Show, which may start the intro right away and needs to find the mode None. If
    // nothing else is shown within 15 seconds, LateUpdate takes the overlay away.
    Block(LONGEST);
    Show();
}

// Makes an overlay that is already up invisible but still catching touches. LateUpdate calls it
// alone when a target goes; InitBlocking adds Show.
void TutorialScreen::Block(double mostSeconds)
{
    ClickMode = eClickMode::Blocking;
    m_wasTapped = false;
    // Real time, so the block also runs out while the world's clock stands still.
    m_blockedUntil = World::Current().GetClock().RealTime() + mostSeconds;
    m_introMode = eIntroMode::None;
    DragsForwarded = false;
    m_dd->SetVariable("message_state", "");
    Release();
    m_target.clear();
    m_targetImage.clear();
    HideAtOnce();
}

void TutorialScreen::InitNoTarget(const std::string& uiState, bool darkenBackground)
{
    m_dd->SetVariable("message_state", uiState);
    m_highlightScale = 0;
    ClickMode = eClickMode::Normal;
    m_target.clear();
    m_targetImage.clear();
    m_exitOnPress = true;
    DragsForwarded = false;
    m_introMode = darkenBackground ? eIntroMode::FadeIn : eIntroMode::None;
    Show();
    // With no target PositionHighlight does nothing, so what is left of the last highlight has to
    // be cleared here.
    for (const Ref<engine::Image>& shape : m_highlightGraphics) shape->SetSprite(nullptr);
    for (const Ref<RectTransform>& frame : m_highlightRect) frame->SetSize({});
    m_glowStateMachine->SetState("");
}

// One that is on its way out stays, and begins anew.
void TutorialScreen::Show()
{
    // Otherwise the exit begun by an earlier fade would remove the screen that has just been asked
    // for again.
    Stop(m_waitForFadeTask);
    StepAside(false);
    m_reachedTime = World::Current().GetClock().RealTime();
    if (!IsShown()) return Screens().PushScreen(SCREEN_NAME, STACK_NAME);
    if (!Screens().IsScreenOnStack(SCREEN_NAME)) return; // it comes with the next frame
    // A screen that is already on the stack goes through no new transition, so the start of one is
    // called by hand.
    OnTransitionInStarted();
}

void TutorialScreen::OnTransitionInStarted()
{
    m_active = true;
    switch (m_introMode) {
    case eIntroMode::None: return HideAtOnce();
    case eIntroMode::ZoomIn: return PlayIntro();
    case eIntroMode::FadeIn:
        // These tweens fade out when played forwards, so played backwards they bring the overlay
        // in. Position 0 is fully shown, as in PlayIntro, and position 1 is gone, as in
        // HideAtOnce.
        for (const Ref<ZT::UITweener>& tween : m_fadeOutTweens) tween->PlayFromStart(false);
    }
}

void TutorialScreen::PlayIntro()
{
    m_introTween->PlayFromStart(true);
    for (const Ref<ZT::UITweener>& tween : m_fadeOutTweens) {
        // Stopped before it is set, or a fade still running would go on from there.
        tween->SetEnabled(false);
        tween->Sample(0, false);
    }
}

void TutorialScreen::HideAtOnce()
{
    for (const Ref<ZT::UITweener>& tween : m_fadeOutTweens) {
        tween->SetEnabled(false);
        tween->Sample(1, false);
    }
}

// Leaving

void TutorialScreen::FadeOut()
{
    // From here on LateUpdate no longer follows and new presses are ignored, although the screen
    // stays on the stack until the task has removed it.
    m_active = false;
    // With the mode None nothing was visible, and fading would make it flash up first.
    if (m_introMode != eIntroMode::None)
        for (const Ref<ZT::UITweener>& tween : m_fadeOutTweens) tween->PlayFromStart(true);
    Release();
    m_target.clear();
    m_targetImage.clear();
}

void TutorialScreen::Deactivate(bool checkClickMode)
{
    // Taps and the back button pass true and so can't close a Tutorial or Blocking overlay.
    // LateUpdate passes false when a block has run out.
    if (checkClickMode && ClickMode != eClickMode::Normal && ClickMode != eClickMode::NormalDontEndTutorial) return;
    // Only Normal takes the lesson down with it.
    if (ClickMode == eClickMode::Normal) TutorialManager::Instance()->Deactivate();
    // A second call during the fade finds m_active false and the screen still on the stack, so it
    // starts nothing.
    if (m_active) {
        FadeOut();
        StartTask(m_waitForFadeTask, ExitScreenAfterFade());
    } else if (IsShown() && !Screens().IsScreenOnStack(SCREEN_NAME)) {
        Screens().RemoveScreen(SCREEN_NAME, STACK_NAME); // it hasn't come yet
    }
}

engine::Task TutorialScreen::ExitScreenAfterFade()
{
    // Waiting for one after the other takes as long as the longest of them, as they all run at the
    // same time.
    for (const Ref<ZT::UITweener>& tween : m_fadeOutTweens) co_await engine::Until([&] { return !tween->IsPlaying(); });
    // Somebody else may have removed the screen during the fade.
    if (IsShown()) Screens().RemoveScreen(SCREEN_NAME, STACK_NAME);
}

bool TutorialScreen::IsTweenActive() const
{
    return std::ranges::any_of(m_fadeOutTweens, [](const auto& tween) { return tween->IsEnabled(); });
}

// Touches. A press stays with what it began on, however far the finger has come until the next frame.

TutorialScreen::Target TutorialScreen::TargetOf(const PointerEventData& data) const
{
    // With several targets, such as the two tiles of a swap, the one under the place of the press
    // is meant. If the press hit none of them, or there is just one target, the first is taken.
    if (m_target.size() > 1)
        for (const engine::RaycastHit& hit : engine::EventSystem::Raycast(data.m_pressPosition))
            for (const Target& target : m_target)
                if (target && hit.m_object && hit.m_object->IsBelow(*target)) return target;
    return m_target.empty() ? Target() : m_target.front();
}

template <class Handler, class Data> void TutorialScreen::ExecuteEvent(void (Handler::*event)(Data&), PointerEventData& data) const
{
    // Without a target the event goes nowhere.
    if (const Target target = TargetOf(data)) engine::Events::SendUp(target.Get(), event, data);
}

template <class Handler, class Data> void TutorialScreen::ForwardDrag(void (Handler::*event)(Data&), PointerEventData& data) const
{
    if (ClickMode != eClickMode::Blocking && DragsForwarded) ExecuteEvent(event, data);
}

// What was pressed is let go at the latest when nothing is shown any more, or it would believe that the finger still rests on it.
void TutorialScreen::Release()
{
    PointerEventData release;
    // Emptied before the event is sent, so the same press is let go once, even if the handler
    // leads back here.
    if (const Target pressed = std::exchange(m_pressed, {}))
        engine::Events::SendUp(pressed.Get(), &IPointerUpHandler::OnPointerUp, release);
}

// A tap beside it that was meant for what was there before
bool TutorialScreen::IsTooEarly(const PointerEventData& data) const
{
    constexpr double UNTIL_SEEN = 1; // seconds
    // Holds for a single target and its first second. With several, their common frame also covers
    // what lies between them, so being beside it says little.
    if (m_target.size() != 1 || World::Current().GetClock().RealTime() > m_shownSince + UNTIL_SEEN) return false;
    const Vector2 beside = data.m_pressPosition - m_placed.m_centre;
    // The distance from the centre is held against half the size: at a width of 200, a press 110
    // to the left is beside it, one 90 to the left is not.
    return std::abs(beside.x) > m_placed.m_size.x / 2 || std::abs(beside.y) > m_placed.m_size.y / 2;
}

void TutorialScreen::OnPointerDown(PointerEventData& data)
{
    // Notes a tap that came during a block; Block clears it when a new one begins.
    m_wasTapped = ClickMode == eClickMode::Blocking;
    // Kept beyond the press, because the click that follows has to be ignored too.
    m_isIgnored = ClickMode != eClickMode::Blocking && IsTooEarly(data);
    if (ClickMode == eClickMode::Blocking || !m_active || m_isIgnored) return;
    if (m_exitOnPress) FadeOut();
    // Remembered so that the release reaches the same object, wherever the finger is by then.
    m_pressed = TargetOf(data);
    ExecuteEvent(&IPointerDownHandler::OnPointerDown, data);
}

void TutorialScreen::OnPointerUp(PointerEventData& data)
{
    // Block has already let go of what was pressed.
    if (ClickMode == eClickMode::Blocking) return;
    if (const Target pressed = std::exchange(m_pressed, {})) engine::Events::SendUp(pressed.Get(), &IPointerUpHandler::OnPointerUp, data);
    // The press has only started the fade. The screen is removed after the finger is up, so that
    // the release still arrives here.
    if (m_exitOnPress && !m_active) StartTask(m_waitForFadeTask, ExitScreenAfterFade());
}

void TutorialScreen::OnPointerClick(PointerEventData& data)
{
    if (ClickMode == eClickMode::Blocking || m_isIgnored) return;
    // After a press that has already started the fade, this can still end the lesson but begins no
    // second fade.
    Deactivate(true);
    ExecuteEvent(&IPointerClickHandler::OnPointerClick, data);
}

void TutorialScreen::OnBeginDrag(PointerEventData& data) { ForwardDrag(&IBeginDragHandler::OnBeginDrag, data); }
void TutorialScreen::OnDrag(PointerEventData& data) { ForwardDrag(&IDragHandler::OnDrag, data); }
void TutorialScreen::OnEndDrag(PointerEventData& data) { ForwardDrag(&IEndDragHandler::OnEndDrag, data); }

// Where it points

TutorialScreen::Area TutorialScreen::AreaOf(size_t target) const
{
    // The picture may be smaller or larger than the object it belongs to, so its rectangle is
    // preferred where there is one.
    const RectTransform& rect = m_targetImage[target] ? RectTransform::Of(*m_targetImage[target]) : RectTransform::Of(*m_target[target]);
    const Ref<engine::Canvas> canvas = m_target[target]->GetAbove<engine::Canvas>();
    if (!m_screenSpaceHighlightOfWorldRect && canvas && canvas->Space() == engine::eCanvasSpace::Screen) { // its units are pixels
        const Vector3 scale = rect.LossyScale();
        // A mirrored object has a negative scale, hence the absolute values: 100 by 50 at a scale
        // of -2 covers 200 by 100 pixels.
        return {Vector2(rect.WorldCentre()), rect.Size() * Vector2(std::abs(scale.x), std::abs(scale.y)), rect.Rotation()};
    }
    // Everything else is projected through its canvas's camera, or the main one if it has no
    // canvas. The bounds are fractions of the screen: a centre of 0.5, 0.25 on 1920 by 1080 lies
    // at 960, 270.
    const engine::Rect bounds = rect.ViewportBounds(canvas ? canvas->GetCamera() : engine::Camera::Main().Get());
    const Vector2 screen(engine::Picture::Instance().Size());
    return {bounds.Centre() * screen, bounds.Size() * screen, {}};
}

TutorialScreen::Area TutorialScreen::WholeArea() const
{
    // The first target has to exist, which both callers check beforehand; later ones that are gone
    // are skipped.
    Area whole = AreaOf(0);
    Vector2 min = whole.m_centre - whole.m_size / 2, max = whole.m_centre + whole.m_size / 2;
    for (size_t i = 1; i < m_target.size(); ++i) {
        if (!m_target[i]) continue;
        const Area area = AreaOf(i);
        const Vector2 low = area.m_centre - area.m_size / 2, high = area.m_centre + area.m_size / 2;
        min = {std::min(min.x, low.x), std::min(min.y, low.y)};
        max = {std::max(max.x, high.x), std::max(max.y, high.y)};
    }
    // Two tiles 80 wide with centres at 100 and 200 reach from 60 to 240, which gives a centre of
    // 150 and a width of 180. A single target comes out as it went in, with its rotation.
    whole.m_centre = (min + max) / 2;
    whole.m_size = max - min;
    return whole;
}

// Of a single picture; several things, or one without a picture, are framed by a plain rectangle.
void TutorialScreen::CopyShape()
{
    const auto* image = m_target.size() == 1 ? m_targetImage.front().Get() : nullptr;
    for (const Ref<engine::Image>& shape : m_highlightGraphics) {
        // Clearing the sprite leaves the plain rectangle; without this the shape of the last
        // target would remain.
        shape->SetSprite(image ? image->GetSprite() : nullptr);
        if (!image) continue;
        shape->SetImageType(image->GetImageType());
        shape->SetKeepsAspect(image->KeepsAspect());
        shape->SetBorderScale(image->BorderScale());
    }
    const auto glow = std::ranges::find_if(
        m_spriteGlowStates, [&](const SpriteGlowState& one) { return image && image->GetSprite() && one.m_sprite == image->GetSprite(); });
    // A sprite that isn't listed, or is listed without a state, gets the default glow.
    m_glowStateMachine->SetState(glow == m_spriteGlowStates.end() || glow->m_state.empty() ? m_defaultGlowState : glow->m_state);
    // The part of the height in which something stands, counted from the bottom; 1 is all of it.
    m_standingHeight = glow == m_spriteGlowStates.end() ? 1 : glow->m_height;
}

// The first frame is what is lit; the hand and the words keep to that part of it in which something stands.
void TutorialScreen::PointAt(const Ref<RectTransform>& frame, float canvasScale, float height) const
{
    const Vector2 size{m_placed.m_size.x, m_placed.m_size.y * height};
    // The area is in pixels and the frame in canvas units: 300 pixels at a canvas scale of 1.5 are
    // 200 units.
    frame->SetSize(size * m_highlightScale / canvasScale);
    // Lowers the centre so that the bottom edge stays where it is. With a height of 100 and a
    // share of 0.6 the frame is 60 high and its centre moves down by 20.
    frame->SetPosition(Vector3(m_placed.m_centre - Vector2(0, (m_placed.m_size.y - size.y) / 2)));
    frame->SetRotation(m_placed.m_rotation);
}

void TutorialScreen::PositionHighlight()
{
    if (m_target.empty() || !m_target.front()) return;
    m_placed = WholeArea();
    // Has to precede the placing of the frames, since it determines m_standingHeight.
    CopyShape();
    const Vector3 scale = m_target.front()->GetTransform().LossyScale();
    // Takes over only the sign of the target's scale, so that a mirrored picture is mirrored in
    // the highlight too.
    m_flipTransform->GetTransform().SetLocalScale({std::copysign(1.f, scale.x), std::copysign(1.f, scale.y), 1});
    const float canvasScale = m_canvas->GetTransform().LossyScale().x;
    if (canvasScale == 0) return;              // it has no size yet
    constexpr float WIDE = 2.2f, FOOT = 0.35f; // the hand touches a wide button at its foot, or it would lie over the price
    // A button of 300 by 100 is wide, as 300 is more than 220; the frames after the first then
    // keep to its lowest 35 pixels.
    const bool isWide = m_placed.m_size.x > WIDE * m_placed.m_size.y;
    for (const Ref<RectTransform>& frame : m_highlightRect)
        PointAt(frame, canvasScale, frame == m_highlightRect.front() ? 1 : isWide ? FOOT : m_standingHeight);
    const Vector2 screen(engine::Picture::Instance().Size());
    // The middle of the bottom edge as a fraction of the screen. An area of 200 by 108 centred on
    // a screen of 1920 by 1080 has its bottom at 0.5, 0.45 and, at full standing height, its top
    // at 0.5, 0.55.
    const Vector2 place = (m_placed.m_centre - Vector2(0, m_placed.m_size.y / 2)) / screen;
    m_dd->SetVariable("highlight_top", place + Vector2(0, m_placed.m_size.y * m_standingHeight / screen.y));
    m_dd->SetVariable("highlight_bottom", place);
    constexpr float BOBBING = 0.03f; // of the screen: words and hand stay on their side of what only breathes
    // Measured against the place last passed on, not that of the last frame, so a slow drift gets
    // through once it adds up to more than 3 percent.
    if (std::abs(place.x - m_side.x) > BOBBING || std::abs(place.y - m_side.y) > BOBBING)
        m_dd->SetVariable("highlight_side", m_side = place);
}

void TutorialScreen::LateUpdate()
{
    constexpr double PATIENCE = 0.7; // seconds: things come and go between two screens
    if (!m_active) return;
    const double now = World::Current().GetClock().RealTime();
    // Nothing has replaced the block in time, so the overlay goes instead of holding up the game.
    if (ClickMode == eClickMode::Blocking && now > m_blockedUntil) return Deactivate(false);
    if (m_target.empty()) return;
    // Block clears the targets, so the next frames stop at the check above. If the lesson shows
    // nothing within 0.7 seconds, the overlay is taken away.
    if (HasLeft()) return Block(PATIENCE); // until the lesson shows what comes next
    // Renewed as long as the target can be reached, so it holds the last moment at which that was
    // so. Being covered for more than 0.7 seconds makes the overlay step aside, and the first free
    // frame brings it back.
    if (!IsCovered()) m_reachedTime = now;
    StepAside(now > m_reachedTime + PATIENCE);
    if (WholeArea() != m_placed) PositionHighlight();
}

// Making way

bool TutorialScreen::HasLeft() const
{
    // The first target speaks for all of them.
    const Target& target = m_target.front();
    if (!target || !target->IsActive()) return true;
    const Ref<ZT::FELayer> layer = target->GetAbove<ZT::FELayer>();
    // A layer on its way out is still active, but pointing at it would lead nowhere.
    return layer && layer->IsTransitioningOut();
}

bool TutorialScreen::IsCovered() const
{
    const Ref<ZT::FELayer> layer = m_target.front()->GetAbove<ZT::FELayer>();
    const Ref<engine::Selectable> control = m_target.front()->GetAbove<engine::Selectable>();
    // A target counts as open when its layer is active and its control can be used; a missing
    // layer or control is no obstacle.
    const bool isOpen = (!layer || Screens().IsLayerActive(layer)) && (!control || control->IsInteractable());
    // During a transition nothing counts as covered, so the patience in LateUpdate starts only
    // after it.
    return !isOpen && !Screens().IsTransitioning();
}

// Meanwhile what lies over the target is in charge: it has to be closed before the lesson can go on.
Ref<ZT::FEScreen> TutorialScreen::InCharge() const
{
    return m_isAside ? Screens().GetScreenBelow(Get<ZT::FEScreen>()) : Ref<ZT::FEScreen>();
}

void TutorialScreen::OnUpdateCurrent()
{
    // The overlay is the current screen, so the one below gets its updates only through here.
    if (const auto screen = InCharge()) screen->UpdateCurrent();
}

void TutorialScreen::OnBackButton()
{
    // Goes to the covering screen, so that it can be closed with the back button while the overlay
    // is aside.
    if (const auto screen = InCharge()) return screen->BackButtonPressed();
    Deactivate(true);
}

void TutorialScreen::StepAside(bool aside)
{
    // Called every frame by LateUpdate, so it does nothing unless the state changes.
    if (std::exchange(m_isAside, aside) == aside) return;
    engine::CanvasGroup& group = m_canvas->Owner().GetOrAdd<engine::CanvasGroup>();
    group.SetAlpha(aside ? 0 : 1);
    // Being invisible isn't enough: touches have to get through to what covers the target.
    group.SetCatchesPointers(!aside);
}

// Members are bound to these strings and not to their C++ names, so a member can be renamed here,
// but a changed string no longer fits data that uses the old one.
const bool TutorialScreen::SpriteGlowState::g_described = engine::Describe<SpriteGlowState>("TutorialScreen.SpriteGlowState")
                                                              .Set<&SpriteGlowState::m_sprite>("sprite")
                                                              .Set<&SpriteGlowState::m_state>("state")
                                                              .Set<&SpriteGlowState::m_height>("height");
// The order within "frames" matters, because PositionHighlight treats the first as the lit area
// and the others as places for the hand and the words.
const bool TutorialScreen::g_described = engine::Describe<TutorialScreen>("TutorialScreen")
                                             .Set<&TutorialScreen::m_highlightGraphics>("shapes")
                                             .Set<&TutorialScreen::m_highlightRect>("frames")
                                             .Set<&TutorialScreen::m_flipTransform>("flip")
                                             .Set<&TutorialScreen::m_introTween>("intro")
                                             .Set<&TutorialScreen::m_fadeOutTweens>("fade_out")
                                             .Set<&TutorialScreen::m_glowStateMachine>("glow")
                                             .Set<&TutorialScreen::m_spriteGlowStates>("glow_of")
                                             .Set<&TutorialScreen::m_defaultGlowState>("default_glow")
                                             .On<&TutorialScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                             .On<&TutorialScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                             .On<&TutorialScreen::OnUpdateCurrent>("OnUpdateCurrent")
                                             .On<&TutorialScreen::OnBackButton>("OnBackButton");
