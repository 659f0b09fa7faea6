/*
 * Builds the test screens below its own object, draws a button for each and lets the active one
 * draw itself beneath. Switching goes through the activity of the screens' objects, so their own
 * enabling and disabling do the rest.
 */
#include "devtools/platform/MainMenu.h"
#include "devtools/panel/DebugGui.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/debug/DebugPanel.h"

using engine::Ref;

namespace OrvanePlatform::Testing {

static constexpr const char* SECTION = "Platform";
static const engine::WorldLocal<std::vector<Ref<TestAppScreen>>> g_registered;

std::vector<Ref<TestAppScreen>>& TestAppScreen::RegisteredScreens() { return *g_registered; }
void TestAppScreen::OnEnable() { RegisteredScreens().emplace_back(this); }
void TestAppScreen::OnDisable()
{
    std::erase_if(RegisteredScreens(), [this](const auto& one) { return one.Get() == this; });
}

void MainMenu::Start()
{
    // The screens must exist before the next line gathers them.
    AddScreens(Owner());
    m_menuItems = Owner().GetAllBelow<TestAppScreen>(true);
    DebugPanel::RegisterSection(SECTION, 40, {this, &MainMenu::OnGUI});
}
void MainMenu::OnDisable() { m_menuItems.clear(); }
void MainMenu::OnDestroy() { DebugPanel::UnregisterSection(SECTION); }

void MainMenu::OnMenuButtonClicked(size_t index)
{
    // Puts out all screens before waking the new one, so that two aren't active together. The
    // index must be one of m_menuItems.
    for (const auto& item : m_menuItems) item->Owner().SetActive(false);
    m_menuItems[index]->Owner().SetActive(true);
}

void MainMenu::OnGUI()
{
    constexpr DebugGui::Style SHOWN{{40, 140, 70}};
    DebugGui::BeginHorizontal();
    for (size_t i = 0; i < m_menuItems.size(); ++i) {
        const engine::SceneObject& item = m_menuItems[i]->Owner();
        if (DebugGui::Button(std::string(item.Name()), item.IsActive() ? SHOWN : DebugGui::Style())) OnMenuButtonClicked(i);
    }
    // The row is closed before a screen draws, so a failing screen can't leave it open, and a
    // click shows the new screen in this same pass.
    DebugGui::EndHorizontal();
    for (const auto& item : m_menuItems)
        if (item->Owner().IsActive()) item->OnGUI();
}

const bool MainMenu::g_described = engine::Describe<MainMenu>("OrvanePlatform.Testing.MainMenu");

}
