/*
 * Draws a section of the panel that leads to one of two plots of the base or splits the main
 * camera's view. It enters itself under SECTION in Start and leaves under the same name in
 * OnDestroy.
 */
#include "devtools/panel/Shortcuts.h"
#include "devtools/diagnostics/CameraSplitGizmo.h"
#include "devtools/panel/DebugGui.h"
#include "devtools/panel/DebugPanelView.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "screens/base/BaseWidgetManager.h"

using engine::Camera, engine::World;

static constexpr const char* SECTION = "Shortcuts";

void Shortcuts::Start() { DebugPanel::RegisterSection(SECTION, 51, {this, &Shortcuts::OnRenderDebugGUI}); }
void Shortcuts::OnDestroy() { DebugPanel::UnregisterSection(SECTION); }

static void SplitView()
{
    const auto camera = Camera::Main();
    if (!camera) return;
    const auto gizmo = camera->Get<CameraSplitGizmo>();
    // A camera without the gizmo counts as not split. The component is added at the first wish for
    // it; later clicks just enable or disable it.
    const bool isSplit = gizmo && gizmo->IsEnabled(), wants = DebugGui::Toggle(isSplit, "Split the camera's view");
    if (wants != isSplit) (gizmo ? *gizmo : camera->Owner().Add<CameraSplitGizmo>()).SetEnabled(wants);
}

void Shortcuts::OnRenderDebugGUI()
{
    if (const auto base = World::Current().Find<BaseWidgetManager>()) {
        DebugGui::BeginHorizontal();
        // Both answers are gathered first, so both buttons are drawn and the row is closed before
        // the base acts.
        const bool first = DebugGui::Button("Go to plot 1"), second = DebugGui::Button("Go to plot 2");
        DebugGui::EndHorizontal();
        if (first) base->TestHighlight();
        if (second) base->TestHighlight2();
        // The panel covers the game and holds its input, so it closes to let the plot be seen.
        if (first || second) DebugPanelView::Close();
    } else {
        DebugGui::Label("There is no base to be seen.");
    }
    SplitView();
}

const bool Shortcuts::g_described = engine::Describe<Shortcuts>("Shortcuts");
