/*
 * Runs the developers' panel as one pass a frame. A callback in the Begin phase reads the clock,
 * the key and the mouse, moves the slide on and draws gizmos, sections, counter and buttons into
 * m_screen. While the panel is open or its closed button is held, the engine's Input is then
 * swapped for an empty one, and a callback in the Draw phase puts it back, so what runs in between
 * feels nothing. When nothing has changed on a closed panel the pass is left out and the old
 * picture stays.
 */
#include "devtools/panel/DebugPanelView.h"
#include "devtools/diagnostics/CameraSplitGizmo.h"
#include "devtools/diagnostics/DebugFpsCounter.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "foundation/Debug.h"

using engine::eMouse, engine::ePhase, engine::Input, engine::Picture, engine::Rect, engine::Vector2, engine::World;

// Null when there is no panel or when it is a DebugPanel of another class, so callers test it
// before use.
static DebugPanelView* Current() { return dynamic_cast<DebugPanelView*>(DebugPanel::Instance().Get()); }

bool DebugPanelView::IsVisible() { return Current() && Current()->m_isVisible; }
void DebugPanelView::Close()
{
    if (IsVisible()) Current()->SetVisible(false);
}

void DebugPanelView::Awake()
{
    DebugPanel::Awake();
    Input::Instance(); // begins each frame before the panel does
    m_screen = std::make_unique<DebugGui::Screen>();
    // OnDestroy doesn't take these two callbacks back. Each holds a Ref and tests it, and so does
    // nothing once the panel is gone.
    World::Current().AddToFrame(ePhase::Begin, [self = engine::Ref<DebugPanelView>(this)] {
        if (self) self->BeginFrame();
    });
    World::Current().AddToFrame(ePhase::Draw, [self = engine::Ref<DebugPanelView>(this)] {
        if (self) self->GiveBackInput();
    });
}
void DebugPanelView::OnDestroy()
{
    // If the panel is destroyed between Begin and Draw, the Draw callback finds no panel, and the
    // game would go on with the empty Input.
    GiveBackInput();
    m_screen.reset();
}

void DebugPanelView::SetVisible(bool isVisible)
{
    // Stored before the event is raised, so a listener that asks IsVisible gets the new state. The
    // slide has yet to follow.
    m_isVisible = isVisible;
    VisibilityChanged(isVisible);
}

float DebugPanelView::Scale(float screenWidth) const
{
    // With m_screenWidth 1024, a screen 2048 wide gives 2. One 512 wide gives 0.5, which becomes 1
    // while m_onlyScaleForBiggerScreens is set.
    const float ratio = screenWidth / float(m_screenWidth);
    return m_scaleDebugPanel && (!m_onlyScaleForBiggerScreens || ratio > 1) ? ratio : 1;
}
Rect DebugPanelView::ToggleButton(float width) const
{
    // A width of 1024 with the defaults puts the left edge at 0.5 * 1024 - 100 = 412. BeginFrame
    // tests the mouse against this same place, so both must get the width already divided by the
    // scale.
    return {m_xPosition * width - m_buttonSize.x / 2, 0, m_buttonSize.x, m_buttonSize.y};
}

void DebugPanelView::BeginFrame()
{
    Input& input = Input::Instance();
    const double now = World::Current().GetClock().RealTime(); // goes on while the game stands still
    // m_oldTime moves on even in frames that return early below; otherwise the first step after a
    // long rest would open the panel in one jump.
    const float seconds = float(now - std::exchange(m_oldTime, now));
    if (input.WentDown(KEY)) {
        input.Take(KEY);
        SetVisible(!m_isVisible);
    }
    const Vector2 size = Picture::Instance().Size();
    const float scale = Scale(size.x);
    // Input counts y from the bottom, the panel from the top, in scaled units: on a screen 1000
    // high, y = 990 at scale 2 becomes 5.
    const Vector2 mouse{input.MousePosition().x / scale, (size.y - input.MousePosition().y) / scale};
    if (!m_isVisible && input.WentDown(eMouse::Left) && ToggleButton(size.x / scale).Contains(mouse)) m_isPressed = true;

    const auto counter = Get<ZT::DebugFpsCounter>();
    // Without a counter this is m_drawnRate itself, so the comparison below finds no change.
    const std::string& rate = counter ? counter->Text() : m_drawnRate;
    if (!m_isVisible && m_transitionScale == 0 && !m_isPressed && size == m_drawnSize && rate == m_drawnRate) return;
    m_drawnSize = size;
    m_drawnRate = rate;
    // At speed 3 a frame of 0.1 seconds moves it by 0.3. The clamp ends the slide at exactly 0 or
    // 1, and the tests for 0 rely on that.
    m_transitionScale = std::clamp(m_transitionScale + (m_isVisible ? 1 : -1) * m_transitionSpeed * seconds, 0.f, 1.f);
    // Settled before Draw, which may close the panel, and before m_isPressed is cleared: the click
    // that closes it and the release of a held button are thus still kept from the game.
    const bool isMine = m_isVisible || m_isPressed;
    m_screen->BeginPass(input, seconds, scale);
    Draw(size.x / scale, size.y / scale, scale);
    m_screen->EndPass();
    if (!input.IsDown(eMouse::Left)) m_isPressed = false;
    if (!isMine) return;
    // Must follow the pass, which itself needs the real input.
    m_taken = std::exchange(input, {});
    m_isInputTaken = true;
}

void DebugPanelView::GiveBackInput()
{
    // Clearing the flag makes a second call harmless; without it a moved-from m_taken would
    // overwrite the live input.
    if (std::exchange(m_isInputTaken, false)) Input::Instance() = std::move(m_taken);
}

void DebugPanelView::Draw(float width, float height, float scale)
{
    // Gizmos and the counter don't depend on m_isVisible: they are drawn over the running game
    // too.
    for (const auto& camera : engine::Camera::All())
        if (const auto gizmo = camera->Get<CameraSplitGizmo>(); gizmo && gizmo->IsEnabled()) gizmo->OnDrawGizmos(scale);
    DisplayDebugPanel(width, height);
    if (const auto counter = Get<ZT::DebugFpsCounter>()) DebugGui::Label(counter->m_position, counter->Text(), counter->TextColor());
    DrawButtons(width);
}

void DebugPanelView::DrawButtons(float width)
{
    const Rect toggle = ToggleButton(width);
    if (!m_isVisible) {
        const bool isSeen = m_shouldDebugButtonBeVisible;
        if (DebugGui::Button(toggle, isSeen ? "Open Debug" : "", isSeen ? TopOpenButtonStyle : DebugGui::Style::Nothing()))
            SetVisible(true);
        return;
    }
    if (DebugGui::Button(toggle, "Close Debug", CloseButtonStyle)) SetVisible(false);
    // Drawing for a wider screen makes everything smaller: 1024 becomes 1365. It shows from the
    // next pass on, as this one's scale is already set, and only while m_scaleDebugPanel is on.
    if (DebugGui::Button({0, 0, m_buttonSize.x, m_buttonSize.y}, "Slimmer", {})) m_screenWidth = m_screenWidth * 4 / 3;
    if (DebugGui::Button({width - m_buttonSize.x, 0, m_buttonSize.x, m_buttonSize.y}, "Chunkier", {}))
        m_screenWidth = m_screenWidth * 3 / 4;
}

void DebugPanelView::DisplayDebugPanel(float width, float height)
{
    if (m_transitionScale == 0) return;
    // The area grows downwards from the upper edge: half open on a height of 600 it is 300 high.
    // At least 1 keeps it from vanishing at the start of the slide.
    DebugGui::BeginArea({0, 0, width, std::max(m_transitionScale * height, 1.f)}, BackgroundStyle);
    // With buttons 50 high this leaves 62.5 free, so the sections begin below the row of buttons.
    DebugGui::Space(m_buttonSize.y * 1.25f);
    DebugGui::BeginScrollView();
    // Goes by index and reads the size anew, because a callback may remove its section while the
    // loop runs.
    for (size_t i = 0; i < m_debugSections.size(); ++i) DrawSection(m_debugSections[i]);
    DebugGui::EndScrollView();
    DebugGui::EndArea();
}

void DebugPanelView::DrawSection(DebugSection& section)
{
    if (!section.bOpened) {
        section.bOpened = DebugGui::Button(section.sName, OpenButtonStyle);
        return;
    }
    DebugGui::BeginVertical(CloseButtonStyle);
    // Counted after BeginVertical, so that CloseTo closes what the callback left open but keeps
    // this frame for the error's labels and the EndVertical below.
    const int depth = DebugGui::Depth();
    // Copied, so that the function outlives its section. For the same reason nothing after the
    // call touches section.
    const auto callback = section.callback; // it may remove its section
    if (DebugGui::Button(section.sName, TitleStyle)) section.bOpened = false;
    try {
        callback();
    } catch (const std::exception& fault) {
        DebugGui::CloseTo(depth);
        DebugGui::Label("Error in the code! See console!");
        DebugGui::Label(fault.what());
        // The exchange gives the message before this one; a fault with the same text is shown
        // again but not logged again.
        if (std::exchange(m_lastFault, fault.what()) != fault.what()) Debug::LogException(fault, this); // it comes with every pass
    }
    DebugGui::EndVertical();
}

const bool DebugPanelView::g_described = engine::Describe<DebugPanelView>("DebugPanelView").Order(-1000);
