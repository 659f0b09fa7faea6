/*
 * Lets a developer overwrite the score of each of five tile colours by text, and clear them
 * together. The controller holds the scores; this section reads them afresh in each pass and
 * writes back just what was changed.
 */
#include "devtools/panel/TileFrequency.h"
#include "devtools/panel/DebugGui.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "foundation/debug/DebugPanel.h"
#include "mission/MissionController.h"

static constexpr const char* SECTION = "Tile Frequency";

void TileFrequency::Start() { DebugPanel::RegisterSection(SECTION, 50, {this, &TileFrequency::OnRenderDebugGUI}); }
void TileFrequency::OnDestroy() { DebugPanel::UnregisterSection(SECTION); }

void TileFrequency::OnRenderDebugGUI()
{
    // Five colours at this limit make 5,000,000, which an int holds easily.
    constexpr double MOST = 1e6; // all together still have a sum
    const auto mission = MissionController::Instance();
    if (!mission || !MissionParams::Instance()) return DebugGui::Label("Nobody has logged in yet.");
    for (const eElement colour : {eElement::Red, eElement::Green, eElement::Blue, eElement::Purple, eElement::Yellow}) {
        const std::string before = std::to_string(mission->GetTileScore(colour));
        const std::string now = DebugGui::TextField(std::string(engine::EnumText(colour).substr(0, 1)), before);
        if (now == before) continue;
        // Text that is no number leaves the score alone. Clamping comes before the cast, since a
        // double too large for an int has no defined result: "-5" gives 0, "2.7" gives 2 and "5e9"
        // gives 1000000.
        if (const auto score = engine::ParseDouble(now)) mission->SetTileScore(colour, int(std::clamp(*score, 0., MOST)));
    }
    if (DebugGui::Button("Clear")) mission->ClearTileScores();
}

const bool TileFrequency::g_described = engine::Describe<TileFrequency>("TileFrequency");
