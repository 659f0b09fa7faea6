#pragma once
// The developers' panel as it is seen: a key or the button at the upper edge lets it slide down over the running game. While it is open, the
// game feels no pointer and no key. Closed, it costs nothing.
#include "devtools/panel/DebugGui.h"
#include "engine/input/Input.h"
#include "foundation/debug/DebugPanel.h"

class DebugPanelView : public DebugPanel {
public:
    static constexpr engine::eKey KEY = engine::eKey::F1; // opens and closes it
    static constexpr DebugGui::Style TopOpenButtonStyle{{24, 28, 44, 200}, {200, 208, 235}},
        OpenButtonStyle{{44, 62, 104}, {235, 238, 250}}, CloseButtonStyle{{122, 52, 66}, {255, 240, 240}},
        BackgroundStyle{{14, 17, 30, 235}, {235, 238, 250}}, TitleStyle{{72, 98, 160}, {255, 255, 255}, true};

    bool m_shouldDebugButtonBeVisible = true; // else one that can't be seen opens it
    engine::Vector2 m_buttonSize{200, 50};
    float m_xPosition = 0.5f;    // of that button's centre, in widths of the screen
    float m_transitionSpeed = 3; // in heights a second
    bool m_scaleDebugPanel = false;
    int m_screenWidth = 1024; // that it is drawn for when it is scaled
    bool m_onlyScaleForBiggerScreens = true;
    engine::Event<bool> VisibilityChanged;

    static bool IsVisible();
    static void Close(); // as its button does
    float TransitionScale() const { return m_transitionScale; }
    float Scale(float screenWidth) const;

    void Awake() override;
    void OnDestroy() override;

private:
    void BeginFrame();
    void GiveBackInput();
    void SetVisible(bool isVisible);
    void Draw(float width, float height, float scale);
    void DrawButtons(float width);
    void DisplayDebugPanel(float width, float height);
    void DrawSection(DebugSection& section);
    engine::Rect ToggleButton(float width) const;

    std::unique_ptr<DebugGui::Screen> m_screen;
    bool m_isVisible = false, m_isPressed = false; // the button, while it is closed
    float m_transitionScale = 0;                   // how far it is open
    double m_oldTime = 0;
    engine::Vector2 m_drawnSize; // of the game's screen
    std::string m_drawnRate, m_lastFault;
    engine::Input m_taken; // what the game doesn't feel in this frame
    bool m_isInputTaken = false;
    static const bool g_described;
};
