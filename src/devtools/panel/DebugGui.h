#pragma once
// Draws the developers' tools in immediate mode: who draws calls these in every pass, and a button answers at once whether it was pressed.
// Places are in the units of the pass, from the top left.
//
//     if (DebugGui::Button("Reset")) m_stages.clear();
#include "engine/core/Vectors.h"
#include "engine/picture/Color32.h"
#include "engine/picture/Picture.h"
#include <memory>
#include <string>
#include <vector>

struct ImGuiContext;

namespace engine {
class Input;
}

namespace DebugGui {

struct Style {
    engine::Color32 m_fill{60, 66, 92}, m_text{235, 238, 250};
    bool m_isExpanded = false; // as wide as there is room
    static Style Nothing() { return {{0, 0, 0, 0}, {0, 0, 0, 0}}; }
};

void BeginArea(engine::Rect place, const Style& style); // fills it
void EndArea();
engine::Vector2 BeginScrollView(); // gives how far it is scrolled, which it keeps itself
void EndScrollView();
void BeginVertical(const Style& style); // framed in the style's colour
void EndVertical();
void BeginHorizontal(); // what doesn't fit goes on below
void EndHorizontal();
void Space(float height);

bool Button(const std::string& text, const Style& style = {});
bool Button(engine::Rect place, const std::string& text, const Style& style); // outside any area
void Label(const std::string& text, engine::Color32 color = Style().m_text);
void Label(engine::Rect place, const std::string& text, engine::Color32 color);                  // outside any area
void Line(engine::Vector2 from, engine::Vector2 to, engine::Color32 color);                      // below all else
bool Toggle(bool isOn, const std::string& text);                                                 // gives its new state
size_t Choose(const std::string& title, const std::vector<std::string>& options, size_t chosen); // a row of buttons; gives the new one
std::string TextField(const std::string& label, std::string text);                               // gives what stands in it now

// How many groups are open, and how to close those that somebody left open when he failed.
int Depth();
void CloseTo(int depth);

// One screen full of it, drawn above everything else. It changes only with the next pass.
class Screen final : public engine::ScreenLayer {
public:
    Screen();
    ~Screen();
    void BeginPass(const engine::Input& input, float seconds, float scale); // all that follows is so many times as large
    void EndPass();
    bool WantsText() const; // somebody types

    float DrawOrder() const override { return 1'000'000; }
    void DrawLayer(engine::Picture& picture) override { picture.Draw(m_batch); }
    engine::UiBatch* Batch() override { return &m_batch; }

private:
    ImGuiContext* m_context;
    std::shared_ptr<engine::Texture> m_letters;
    engine::UiBatch m_batch;
    float m_scale = 1;
};

}
