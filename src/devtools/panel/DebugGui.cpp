/*
 * Wraps ImGui for the developers' panel and hands its output to the engine's own picture.
 * Screen::BeginPass resets the pass and feeds in size, time and input; then the drawing functions
 * run, and EndPass converts ImGui's triangles into a batch of quads. Open groups are kept on a
 * stack shared by the Begin and End functions, which also tells controls whether they stand in a
 * row. ImGui counts y from the top in scaled units and the engine from the bottom in pixels, so
 * positions are converted on the way in and out.
 */
#include "devtools/panel/DebugGui.h"
#include "engine/input/Input.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Files.h"
#include <fmt/format.h>
#include <imgui.h>
#include <imgui_stdlib.h>

using engine::Color32, engine::eKey, engine::eMouse, engine::Input, engine::Picture, engine::Rect, engine::UiVertex, engine::Vector2;

namespace DebugGui {

enum class eGroup : uint8_t { Area, ScrollView, Vertical, Horizontal };

// Of the pass that runs.
struct Pass {
    // Innermost last. The End functions close whatever is on top, so calls must be nested
    // properly.
    std::vector<eGroup> m_groups;
    std::vector<Color32> m_frames; // of the vertical groups
    // Goes up with each numbered control and restarts with the pass, so a control keeps its
    // identity between frames as long as those before it stay the same.
    int m_controls = 0;
    bool m_isFirstInRow = true;
};
static const engine::WorldLocal<Pass> g_pass;

static constexpr ImGuiWindowFlags PLAIN = ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoSavedSettings;

static ImVec4 ToGui(Color32 color)
{
    const engine::Color parts = color;
    return {parts.r, parts.g, parts.b, parts.a};
}
static Color32 Lighter(Color32 color)
{
    // Added as int and capped at 255, since a byte would wrap: 240 becomes 255, not 12. Alpha
    // stays.
    const auto more = [](uint8_t part) { return uint8_t(std::min(255, part + 28)); };
    return {more(color.r), more(color.g), more(color.b), color.a};
}

// Controls with the same text are told apart by their number.
struct Numbered {
    Numbered() { ImGui::PushID(g_pass->m_controls++); }
    ~Numbered() { ImGui::PopID(); }
};

// Called right before a control is drawn, with the width it will take. In a row it keeps the
// control beside the last one if it fits, and otherwise lets it fall to a new line.
static void Place(float width)
{
    // The exchange is reached only inside a row. It clears the flag, so the first control starts a
    // line and later ones go on to the measurement.
    if (g_pass->m_groups.empty() || g_pass->m_groups.back() != eGroup::Horizontal || std::exchange(g_pass->m_isFirstInRow, false)) return;
    // If the last item ends at 300, a gap of 8 and a control of 100 end at 408. It joins the line
    // when the content's right edge lies beyond that.
    const float end = ImGui::GetItemRectMax().x + ImGui::GetStyle().ItemSpacing.x + width;
    if (end < ImGui::GetWindowPos().x + ImGui::GetWindowContentRegionMax().x) ImGui::SameLine();
}
static float WidthOf(const std::string& text) { return ImGui::CalcTextSize(text.c_str()).x + 2 * ImGui::GetStyle().FramePadding.x; }

static void BeginWindow(const char* name, Rect place, ImGuiWindowFlags flags)
{
    ImGui::SetNextWindowPos({place.x, place.y});
    ImGui::SetNextWindowSize({place.width, place.height});
    ImGui::Begin(name, nullptr, PLAIN | flags);
}

void BeginArea(Rect place, const Style& style)
{
    ImGui::PushStyleColor(ImGuiCol_WindowBg, ToGui(style.m_fill));
    BeginWindow("area", place, ImGuiWindowFlags_NoBringToFrontOnFocus);
    // Begin has already used the colour for the background, so it can be popped before the content
    // and doesn't tint windows opened inside.
    ImGui::PopStyleColor();
    g_pass->m_groups.push_back(eGroup::Area);
}
Vector2 BeginScrollView()
{
    // A size of zero takes all the room left in the area.
    ImGui::BeginChild("scroll", {0, 0}, false, ImGuiWindowFlags_AlwaysUseWindowPadding);
    g_pass->m_groups.push_back(eGroup::ScrollView);
    return {ImGui::GetScrollX(), ImGui::GetScrollY()};
}
void BeginVertical(const Style& style)
{
    ImGui::BeginGroup();
    // The colour waits here because the frame can't be drawn until the group's height is known.
    g_pass->m_frames.push_back(style.m_fill);
    g_pass->m_groups.push_back(eGroup::Vertical);
}
void BeginHorizontal()
{
    // ImGui isn't told about the row. This flag and the entry on the stack are what Place works
    // from.
    g_pass->m_isFirstInRow = true;
    g_pass->m_groups.push_back(eGroup::Horizontal);
}

static void EndFrame()
{
    // Closing the group makes it a single item, whose rectangle then encloses everything drawn in
    // it.
    ImGui::EndGroup();
    const ImVec2 from = ImGui::GetItemRectMin(), to = ImGui::GetItemRectMax();
    // The frame reaches to the content's right edge whatever the width of the group, so frames
    // below each other line up.
    const float right = ImGui::GetWindowPos().x + ImGui::GetWindowContentRegionMax().x;
    ImGui::GetWindowDrawList()->AddRect({from.x - 4, from.y - 3}, {right, to.y + 3}, ImGui::GetColorU32(ToGui(g_pass->m_frames.back())), 4);
    g_pass->m_frames.pop_back();
    ImGui::Spacing();
}
// Needs at least one open group. The kind on the stack, not the name of the function called, picks
// the matching ImGui call.
static void EndGroup()
{
    const eGroup group = g_pass->m_groups.back();
    g_pass->m_groups.pop_back();
    switch (group) {
    case eGroup::Area: return ImGui::End();
    case eGroup::ScrollView: return ImGui::EndChild();
    case eGroup::Vertical: return EndFrame();
    case eGroup::Horizontal: return;
    }
}
void EndArea() { EndGroup(); }
void EndScrollView() { EndGroup(); }
void EndVertical() { EndGroup(); }
void EndHorizontal() { EndGroup(); }
int Depth() { return int(g_pass->m_groups.size()); }
// Closes groups left open beyond a depth noted earlier: with 2 noted and four open, the two
// innermost go. This keeps ImGui's Begin and End calls paired when a section stops halfway.
void CloseTo(int depth)
{
    while (Depth() > depth) EndGroup();
}
void Space(float height) { ImGui::Dummy({0, height}); }

static bool DrawButton(const std::string& text, const Style& style, ImVec2 size)
{
    // Has to live until the button is drawn, as its destructor takes the number off ImGui's stack.
    const Numbered id;
    ImGui::PushStyleColor(ImGuiCol_Button, ToGui(style.m_fill));
    ImGui::PushStyleColor(ImGuiCol_ButtonHovered, ToGui(Lighter(style.m_fill)));
    ImGui::PushStyleColor(ImGuiCol_ButtonActive, ToGui(Lighter(Lighter(style.m_fill))));
    ImGui::PushStyleColor(ImGuiCol_Text, ToGui(style.m_text));
    // ImGui shows nothing from "##" on, so the suffix stays invisible and an empty text still
    // makes a label that isn't empty.
    const bool isPressed = ImGui::Button((text + "##").c_str(), size);
    ImGui::PopStyleColor(4);
    return isPressed;
}
bool Button(const std::string& text, const Style& style)
{
    Place(WidthOf(text));
    // For ImGui a negative width stretches to the right edge, and zero fits the text.
    return DrawButton(text, style, {style.m_isExpanded ? -1.f : 0.f, 0});
}
bool Button(Rect place, const std::string& text, const Style& style)
{
    // Without padding the button can fill the whole rectangle. The window's name contains x, so
    // buttons at different x get windows of their own.
    ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, {0, 0});
    BeginWindow(fmt::format("button at {}", place.x).c_str(), place, ImGuiWindowFlags_NoBackground);
    const bool isPressed = DrawButton(text, style, {place.width, place.height});
    ImGui::End();
    ImGui::PopStyleVar();
    return isPressed;
}

void Label(const std::string& text, Color32 color)
{
    Place(WidthOf(text));
    ImGui::PushStyleColor(ImGuiCol_Text, ToGui(color));
    // Lowers the text by the frame's padding, so that it lines up with buttons in the same row.
    ImGui::AlignTextToFramePadding();
    ImGui::TextUnformatted(text.c_str());
    ImGui::PopStyleColor();
}
void Label(Rect place, const std::string& text, Color32 color)
{
    // Without inputs the label doesn't catch clicks meant for what lies under it.
    BeginWindow(fmt::format("label at {}", place.x).c_str(), place, ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_NoInputs);
    Label(text, color);
    ImGui::End();
}
void Line(Vector2 from, Vector2 to, Color32 color)
{
    // This list is drawn behind all ImGui windows, so lines never cover the panel.
    ImGui::GetBackgroundDrawList()->AddLine({from.x, from.y}, {to.x, to.y}, ImGui::GetColorU32(ToGui(color)), 2);
}

// Keeps no state: the caller passes the present value and has to store the one returned.
bool Toggle(bool isOn, const std::string& text)
{
    const Numbered id;
    Place(WidthOf(text) + ImGui::GetFrameHeight());
    ImGui::Checkbox((text + "##").c_str(), &isOn);
    return isOn;
}
// Returns the index pressed in this pass, or the old one when nothing was pressed. An index beyond
// the options highlights none and comes back unchanged.
size_t Choose(const std::string& title, const std::vector<std::string>& options, size_t chosen)
{
    constexpr Style CHOSEN{{40, 140, 70}};
    size_t now = chosen;
    BeginHorizontal();
    Label(title);
    for (size_t i = 0; i < options.size(); ++i)
        if (Button(options[i], i == chosen ? CHOSEN : Style())) now = i;
    EndHorizontal();
    return now;
}
std::string TextField(const std::string& label, std::string text)
{
    constexpr float WIDTH = 200;
    const Numbered id;
    Place(WidthOf(label) + WIDTH);
    ImGui::SetNextItemWidth(WIDTH);
    // The overload for std::string lets the text grow as it is typed. It works on this function's
    // copy, so the caller has to store the result.
    ImGui::InputText((label + "##").c_str(), &text);
    return text;
}

// The screen

static std::shared_ptr<engine::Texture> DrawLetters(ImFontAtlas& fonts)
{
    constexpr float SIZE = 19;
    constexpr const char* FILE = "/usr/share/fonts/truetype/play/Play-Regular.ttf"; // the game's own
    // When the file is missing no font is added, and ImGui builds the atlas from its built-in one.
    if (engine::FileExists(FILE)) fonts.AddFontFromFileTTF(FILE, SIZE);
    unsigned char* bytes = nullptr;
    int width = 0, height = 0;
    fonts.GetTexDataAsAlpha8(&bytes, &width, &height);
    engine::Pixels pixels(width, height);
    // ImGui's first row is the top one and goes into the last row here, which is why AddTriangles
    // turns v into 1 - v. White pixels with the letter's cover as alpha take on the colour of the
    // corners.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) pixels.At(x, height - 1 - y) = {255, 255, 255, bytes[y * width + x]};
    return engine::Texture::Create(std::move(pixels));
}

// Used twice: the constructor tells ImGui at which index it finds a key, and BeginPass writes the
// key's state to that index. A key needed by text fields has to be listed here.
static constexpr std::pair<ImGuiKey_, eKey> KEYS[] = {{ImGuiKey_Tab, eKey::Tab},
                                                      {ImGuiKey_LeftArrow, eKey::Left},
                                                      {ImGuiKey_RightArrow, eKey::Right},
                                                      {ImGuiKey_UpArrow, eKey::Up},
                                                      {ImGuiKey_DownArrow, eKey::Down},
                                                      {ImGuiKey_Home, eKey::Home},
                                                      {ImGuiKey_End, eKey::End},
                                                      {ImGuiKey_Delete, eKey::Delete},
                                                      {ImGuiKey_Backspace, eKey::Backspace},
                                                      {ImGuiKey_Enter, eKey::Enter},
                                                      {ImGuiKey_Escape, eKey::Escape},
                                                      {ImGuiKey_A, eKey::A},
                                                      {ImGuiKey_C, eKey::C},
                                                      {ImGuiKey_V, eKey::V},
                                                      {ImGuiKey_X, eKey::X}};

Screen::Screen() : m_context(ImGui::CreateContext())
{
    ImGui::SetCurrentContext(m_context);
    ImGuiIO& io = ImGui::GetIO();
    // Without file names ImGui writes neither its settings nor a log to disk.
    io.IniFilename = io.LogFilename = nullptr;
    for (const auto& [theirs, ours] : KEYS) io.KeyMap[theirs] = int(ours);
    // The atlas has to be built before the first NewFrame, which refuses to run without it.
    m_letters = DrawLetters(*io.Fonts);
    ImGuiStyle& style = ImGui::GetStyle();
    style.FramePadding = {10, 6};
    style.ItemSpacing = {8, 7};
    style.FrameRounding = 4;
    style.Colors[ImGuiCol_FrameBg] = ToGui({58, 84, 140});
    style.Colors[ImGuiCol_CheckMark] = ToGui({255, 214, 90});
    style.WindowRounding = style.WindowBorderSize = 0;
    // ImGui's larger default would blow up small windows, such as those made for a single button
    // or label.
    style.WindowMinSize = {1, 1};
    style.ScrollbarSize = 18;
    // Last, when the context and the letters are ready. The destructor goes the other way and
    // leaves the picture before the context is destroyed.
    Picture::Instance().Add(*this);
}
Screen::~Screen()
{
    Picture::Instance().Remove(*this);
    ImGui::DestroyContext(m_context);
}
bool Screen::WantsText() const
{
    // ImGui works on one global context, so it is chosen anew before its state is read.
    ImGui::SetCurrentContext(m_context);
    return ImGui::GetIO().WantTextInput;
}

void Screen::BeginPass(const Input& input, float seconds, float scale)
{
    // EndPass needs the same scale to turn the layout back into pixels.
    m_scale = scale;
    *g_pass = {};
    ImGui::SetCurrentContext(m_context);
    const Vector2 size = Picture::Instance().Size(), mouse = input.MousePosition();
    ImGuiIO& io = ImGui::GetIO();
    // The layout is done in scaled units: 1920 pixels at scale 2 are 960 wide.
    io.DisplaySize = {size.x / scale, size.y / scale};
    // ImGui demands a time above zero, which a paused or very quick frame might not give.
    io.DeltaTime = std::max(seconds, 1e-4f);
    // The mouse is measured from the bottom: at height 1000 and scale 2, a y of 900 becomes 50
    // from the top.
    io.MousePos = {mouse.x / scale, (size.y - mouse.y) / scale};
    io.MouseDown[0] = input.IsDown(eMouse::Left);
    io.MouseWheel = input.Wheel().y;
    io.MouseWheelH = input.Wheel().x;
    io.KeyCtrl = input.IsDown(eKey::Control);
    io.KeyShift = input.IsDown(eKey::Shift);
    for (const auto& [theirs, ours] : KEYS) io.KeysDown[int(ours)] = input.IsDown(ours);
    io.AddInputCharactersUTF8(input.TypedText().c_str());
    ImGui::NewFrame();
}

// Pairs of triangles that share a side are a quad; any other one is a quad with two equal corners.
static void AddTriangles(engine::UiBatch& batch, const ImDrawList& list, const ImDrawCmd& command, const engine::UiState& state,
                         float scale, float height)
{
    std::vector<UiVertex> corners;
    // Index and vertex offsets belong to the command, since several commands share the buffers of
    // one list.
    const ImDrawIdx* index = &list.IdxBuffer[int(command.IdxOffset)];
    const auto add = [&](ImDrawIdx which) {
        const ImDrawVert& from = list.VtxBuffer[int(which + command.VtxOffset)];
        UiVertex& to = corners.emplace_back();
        // Undoes the layout's scale and direction: y 50 at scale 2 and height 1000 lands at 900.
        to.m_position = {from.pos.x * scale, height - from.pos.y * scale, 0};
        to.m_uv = {from.uv.x, 1 - from.uv.y};
        to.m_shape = engine::eUiShape::Picture;
        const auto part = [&](int shift) { return uint8_t(from.col >> shift); };
        to.m_color = {part(IM_COL32_R_SHIFT), part(IM_COL32_G_SHIFT), part(IM_COL32_B_SHIFT), part(IM_COL32_A_SHIFT)};
    };
    for (unsigned at = 0; at < command.ElemCount; at += 3) {
        // Indices 0 1 2 0 2 3 share the side from 0 to 2 and become the quad 0 1 2 3. The first
        // test keeps the look ahead within the command.
        const bool isQuad = at + 6 <= command.ElemCount && index[at + 3] == index[at] && index[at + 4] == index[at + 2];
        for (const unsigned corner : {at, at + 1, at + 2, isQuad ? at + 5 : at + 2}) add(index[corner]);
        // Skips the second triangle, which the quad has already covered, on top of the loop's own
        // step.
        if (isQuad) at += 3;
    }
    batch.Add(corners, state);
}

void Screen::EndPass()
{
    // Completes the draw lists, so no control may be drawn after this in the pass.
    ImGui::Render();
    m_batch.Clear();
    const float height = Picture::Instance().Size().y;
    const ImDrawData& drawn = *ImGui::GetDrawData();
    for (const ImDrawList* list : std::span(drawn.CmdLists, size_t(drawn.CmdListsCount)))
        for (const ImDrawCmd& command : list->CmdBuffer) {
            const ImVec4 clip = command.ClipRect;
            // ImGui gives left, top, right and bottom; the engine's rectangle starts at its lower
            // edge. At scale 2 and height 1000, 10 20 110 70 becomes x 20, y 860, width 200,
            // height 100.
            const Rect shown{clip.x * m_scale, height - clip.w * m_scale, (clip.z - clip.x) * m_scale, (clip.w - clip.y) * m_scale};
            if (command.ElemCount) AddTriangles(m_batch, *list, command, {.m_texture = m_letters, .m_clip = shown}, m_scale, height);
        }
}

}
