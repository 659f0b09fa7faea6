#pragma once
// A tile as the rules see it: what lies in it, and where. How it looks and feels a finger is the business of its MatchItemView.
#include "battle/board/Cell.h"
#include "battle/board/TilePoint.h"
#include "engine/core/SceneObject.h"

class MatchItemView;
class TutorialMaskTarget;

class MatchItem : public engine::Component {
public:
    Cell m_cell;

    TilePoint Point() const { return m_point; }
    void SetPoint(TilePoint point);                                   // also names the object and what lessons point at: "3-0"
    const engine::Ref<MatchItemView>& View() const { return m_view; } // none on a board without pictures

    void Awake() override;

private:
    TilePoint m_point;
    engine::Ref<MatchItemView> m_view;
    engine::Ref<TutorialMaskTarget> m_tutorialTarget;
    static const bool g_described;
};
