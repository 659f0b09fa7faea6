#include "mission/hud/IngameColumnHighlight.h"
#include "battle/around/BattleCamera.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphVariable.h"
#include "engine/ui/canvas/RectTransform.h"

using engine::RectTransform;

static constexpr int COLUMNS = BattleCamera::COLUMNS;
static constexpr float LEFT = 0.02f, RIGHT = 0.98f; // edges of the board

void IngameColumnHighlight::Show(int minColumn, int maxColumn)
{
    SetShown(true);
    RectTransform &left = RectTransform::Of(Owner().Child(0)), &right = RectTransform::Of(Owner().Child(1));
    left.SetAnchors(left.AnchorMin(), {engine::Lerp(LEFT, RIGHT, float(minColumn) / COLUMNS), left.AnchorMax().y});
    right.SetAnchors({engine::Lerp(LEFT, RIGHT, float(maxColumn + 1) / COLUMNS), right.AnchorMin().y}, right.AnchorMax());
}

void IngameColumnHighlight::SetShown(bool isShown)
{
    const auto graph = Get<engine::Graph>();
    if (engine::GraphVariable* show = graph ? graph->FindVariable("show") : nullptr) show->Set(isShown);
}

const bool IngameColumnHighlight::g_described = engine::Describe<IngameColumnHighlight>("IngameColumnHighlight");
