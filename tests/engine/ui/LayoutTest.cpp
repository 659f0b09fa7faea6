/*
 * Checks how layout groups share out room among their children and how fitters size an object by
 * its content. Each test builds a small tree on a Screen, lets the layout run through Step or
 * through Layout::Rebuild, and compares the resulting places. Positions count from the lower left
 * corner of a screen 1920 units high, so things hung from the top are expected at 1920 minus
 * something. The sizes of an element are given as minimum, preferred and flexible, where -1 means
 * that nothing is asked.
 */
#include "engine/ui/graphics/Label.h"
#include "engine/ui/layout/AspectRatioFitter.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "engine/ui/layout/GridLayoutGroup.h"
#include "engine/ui/layout/LayoutElement.h"
#include "engine/ui/layout/LinearLayoutGroup.h"
#include "Screen.h"
#include <gtest/gtest.h>

namespace engine {

// The child starts 10 wide, which matters only if no size is asked for: then the group leaves it
// this width.
static SceneObject& AddElement(Screen& screen, SceneObject& parent, LayoutSizes width)
{
    SceneObject& child = screen.Add("child", "centre 0 0 10 50", &parent);
    child.Add<LayoutElement>().SetSizes(eAxis::Horizontal, width);
    return child;
}

// Starts and widths are given in the order of the children, not in the order in which they appear
// on the screen; for a reversed row the first start is therefore the larger one.
struct RowCase {
    const char* m_what;
    float m_width;
    std::vector<LayoutSizes> m_children;
    std::vector<float> m_starts, m_widths;
    eAnchor m_align = eAnchor::TopLeft;
    bool m_isReversed = false, m_isExpanded = false;
};
static void PrintTo(const RowCase& row, std::ostream* out) { *out << row.m_what; }
class Rows : public testing::TestWithParam<RowCase> {};

TEST_P(Rows, ShareTheirRoom)
{
    const RowCase& row = GetParam();
    Screen screen;
    SceneObject& object = screen.Add("row", "bottom-left 0 0 0 100 pivot 0 0");
    // The pivot in the lower left corner keeps the left edge at 0 when the width is set, so places
    // in the row equal places on the screen.
    RectTransform::Of(object).SetSize({row.m_width, 100});
    HorizontalLayoutGroup& group = object.Add<HorizontalLayoutGroup>();
    group.SetSpacing(10);
    // Five units on the left and five on the right; with the gaps of 10 they come off the width
    // before anything is shared.
    group.SetPadding({5, 0, 5, 0});
    group.SetAlignment(row.m_align);
    group.SetReversed(row.m_isReversed);
    group.SetExpands(eAxis::Horizontal, row.m_isExpanded);
    for (const LayoutSizes& sizes : row.m_children) AddElement(screen, object, sizes);
    screen.Step();
    for (size_t i = 0; i < row.m_children.size(); ++i) {
        EXPECT_NEAR(PlaceOnScreen(object.Child(i)).x, row.m_starts[i], 0.01f) << i;
        EXPECT_NEAR(PlaceOnScreen(object.Child(i)).width, row.m_widths[i], 0.01f) << i;
    }
}
// Too narrow: 120 - 10 - 10 leaves 100 between the minimum sum of 50 and the preferred sum of 150,
// so each child gets half of its own span, 75 and 25. Flexible: 400 - 10 - 20 - 200 leaves 170,
// split 3 to 1 into 127.5 and 42.5 on top of the preferred widths. Expanded: the 230 left over are
// shared evenly, 115 for each. To the right: the children and their gap take 160, so the first
// starts at 400 - 5 - 160 = 235.
INSTANTIATE_TEST_SUITE_P(
    , Rows,
    testing::Values(RowCase{"as preferred", 400, {{0, 100, 0}, {0, 50, 0}}, {5, 115}, {100, 50}},
                    RowCase{"to the right", 400, {{0, 100, 0}, {0, 50, 0}}, {235, 345}, {100, 50}, eAnchor::Right},
                    RowCase{"reversed", 400, {{0, 100, 0}, {0, 50, 0}}, {65, 5}, {100, 50}, eAnchor::TopLeft, true},
                    RowCase{"too narrow: halfway to the minimum", 120, {{50, 100, 0}, {0, 50, 0}}, {5, 90}, {75, 25}},
                    RowCase{"flexible takes the rest", 400, {{0, 100, 0}, {0, 50, 3}, {0, 50, 1}}, {5, 115, 302.5f}, {100, 177.5f, 92.5f}},
                    RowCase{"expanded", 400, {{0, 100, 0}, {0, 50, 0}}, {5, 230}, {215, 165}, eAnchor::TopLeft, false, true},
                    RowCase{"own size when none is asked", 400, {{-1, -1, -1}}, {5}, {10}}));

TEST(Layout, FollowsWhatChangesAndWaitsForNobodyOnDemand)
{
    Screen screen;
    // The pivot at the top left keeps the upper edge in place while the fitter changes the height.
    SceneObject& column = screen.Add("column", "top-left 0 0 300 10 pivot 0 1");
    column.Add<VerticalLayoutGroup>().SetSpacing(4);
    column.Add<ContentSizeFitter>().SetFit(eAxis::Vertical, eFit::PreferredSize);
    for (int i = 0; i < 3; ++i) screen.Add("child", "centre 0 0 100 50", &column);
    const RectTransform& rect = RectTransform::Of(column);
    Layout::Rebuild(RectTransform::Of(column));
    // Three children of 50 and two gaps of 4, without any step in between.
    EXPECT_EQ(rect.Size().y, 158) << "at once, for who reads places in the call that filled the list";
    column.Child(1).SetActive(false);
    screen.Step();
    EXPECT_EQ(rect.Size().y, 104) << "inactive children take no room";
    RectTransform::Of(column.Child(0)).SetSize({100, 80});
    screen.Step();
    EXPECT_EQ(rect.Size().y, 134);
    // The child in front is 80 high and followed by a gap of 4; the inactive one adds neither
    // height nor gap.
    EXPECT_EQ(PlaceOnScreen(column.Child(2)).YMax(), 1920 - 84);
    column.Get<VerticalLayoutGroup>()->SetEnabled(false);
    // With the group still on, the child that comes back would push the last one down by 54.
    column.Child(1).SetActive(true);
    screen.Step();
    EXPECT_EQ(PlaceOnScreen(column.Child(2)).YMax(), 1920 - 84) << "switched off it leaves them alone";
}

TEST(Layout, WrapsTextsToTheWidthThatTheyGet)
{
    Screen screen;
    SceneObject& column = screen.Add("column", "top-left 0 0 400 10 pivot 0 1");
    column.Add<VerticalLayoutGroup>();
    column.Add<ContentSizeFitter>().SetFit(eAxis::Vertical, eFit::PreferredSize);
    Label& label = screen.Add("text", "centre 0 0 10 10", &column).Add<Label>();
    label.SetText("one line");
    screen.Step();
    // The height of a single line is measured rather than written down, so the test does not
    // depend on the font.
    const float line = RectTransform::Of(column).Size().y;
    label.SetText("a text that is much longer than the four hundred units that it gets");
    screen.Step();
    // More than two lines high. The width has to be settled before the height is asked for, since
    // a text broken for its old width of 10 would have another height.
    EXPECT_GT(RectTransform::Of(column).Size().y, 2 * line);
    EXPECT_EQ(PlaceOnScreen(label.Owner()).width, 400);
}

TEST(Layout, FillsCellsAndKeepsShapes)
{
    Screen screen;
    SceneObject& grid = screen.Add("grid", "top-left 0 0 330 500");
    // Three cells of 100 with two gaps of 10 take 320 of the 330 units, so the fourth starts a new
    // row at 1920 - 100 - 20 - 100 = 1700. The cells' own size of 1 x 1 is overruled by the group.
    grid.Add<GridLayoutGroup>().SetSpacing({10, 20});
    for (int i = 0; i < 4; ++i) screen.Add("cell", "centre 0 0 1 1", &grid);
    SceneObject& picture = screen.Add("picture", "stretch", &grid.Child(3));
    // The widest shape of 2:1 in a cell of 100 x 100 is 100 x 50; centred, it starts 25 above the
    // cell's lower edge.
    picture.Add<AspectRatioFitter>().SetAspectRatio(2);
    screen.Step();
    EXPECT_EQ(PlaceOnScreen(grid.Child(2)), (Rect{220, 1820, 100, 100}));
    EXPECT_EQ(PlaceOnScreen(grid.Child(3)), (Rect{0, 1700, 100, 100}));
    EXPECT_EQ(PlaceOnScreen(picture), (Rect{0, 1725, 100, 50}));
}

TEST(Layout, TakesTheElementOfTheHighestPriorityThatSetsASize)
{
    Screen screen;
    SceneObject& object = screen.Add("object", "centre 0 0 10 10");
    object.Add<Label>().SetText("some text");
    Layout::Rebuild(RectTransform::Of(object));
    EXPECT_GT(Layout::SizesOf(object, eAxis::Horizontal).m_preferred, 0);
    // The -1 leaves the minimum and the flexible size open, so an element overrides only what it
    // sets and the minimum asked for at the end still comes out as a real size.
    object.Add<LayoutElement>().SetSizes(eAxis::Horizontal, {-1, 200, -1});
    object.Add<LayoutElement>().SetSizes(eAxis::Horizontal, {-1, 250, -1});
    // The elements win over the label on the same object, and the new size is seen without another
    // Rebuild.
    EXPECT_EQ(Layout::SizesOf(object, eAxis::Horizontal).m_preferred, 250) << "the larger of equal ones";
    EXPECT_GE(Layout::SizesOf(object, eAxis::Horizontal).m_min, 0);
}

}
