#pragma once
// The panel's section "Platform": tries the services library by hand. It lists a screen for each of its areas and shows one at a time; a screen
// is awake only while it is shown.
#include "engine/core/Component.h"
#include <string>
#include <vector>

namespace OrvanePlatform::Testing {

class TestAppScreen : public engine::Component {
public:
    virtual void OnGUI() = 0;
    static std::vector<engine::Ref<TestAppScreen>>& RegisteredScreens(); // those that are shown
    void OnEnable() override;
    void OnDisable() override;
};

void AddScreens(engine::SceneObject& menu); // one of each, asleep

class MainMenu : public engine::Component {
public:
    const std::vector<engine::Ref<TestAppScreen>>& Items() const { return m_menuItems; }
    void OnMenuButtonClicked(size_t index);
    void Start() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void OnGUI();
    std::vector<engine::Ref<TestAppScreen>> m_menuItems;
    static const bool g_described;
};

}
