#pragma once
// A tile as the rules see it: what lies in it, and where. How it looks, moves and feels a finger is the business of its MatchItemView.
#include "battle/board/TilePoint.h"
#include "engine/core/SceneObject.h"

class Cell;
class MatchItemView;

class MatchItem : public engine::Component {
public:
    Cell* m_cell = nullptr; // of the board, which outlives the tile

    TilePoint Point() const { return m_point; }
    void SetPoint(TilePoint point);                                   // also names the object: "3-0"
    const engine::Ref<MatchItemView>& View() const { return m_view; } // none on a board without pictures

    void Awake() override;

private:
    TilePoint m_point;
    engine::Ref<MatchItemView> m_view;
    static const bool g_described;
};
