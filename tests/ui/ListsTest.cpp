// Lists that are filled from collections.
#include "Diary.h"
#include "engine/ui/widgets/ScrollView.h"
#include "ui/lists/IGridPopulatorItem.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/lists/UIMultiGridTypePopulator.h"
#include "ui/lists/UIResourceGridPopulator.h"
#include <gtest/gtest.h>

using engine::Value;

// Shows a number, or a list in the list below it.
class Entry : public engine::Component, public ZT::IGridPopulatorItem {
public:
    Value m_data;
    int m_inits = 0;
    void OnInitItem(const Value& data) override
    {
        // Of an object only its "n" is kept, so what an entry shows can be compared as a short
        // text.
        m_data = data.IsObject() ? data["n"] : data;
        ++m_inits;
        // A list is passed down to the populator below, whose own entries then get the single
        // elements. This ends at the first level whose data are no lists.
        if (data.IsList()) Owner().GetBelow<ZT::UIGridPopulator>()->Populate(data);
    }
    static const bool g_described;
};
const bool Entry::g_described = engine::Describe<Entry>("Entry");

namespace ZT {

using engine::RectTransform, engine::SceneObject;

struct ListWorld : ScreenWorld {
    ListWorld() : ScreenWorld("Lists") {}
    // The path starts below "Board" and must exist, because the result is used without a check.
    SceneObject& Find(std::string_view path) { return *m_world.FindObject("Board")->Find(path); }
    static Value Numbers(int count)
    {
        Value list = Value::NewList();
        for (int i = 0; i < count; ++i) list.Add(i);
        return list;
    }
    // What shows, from the top, with its distance from the first.
    static std::string Shown(SceneObject& list)
    {
        std::string text;
        // Children without an Entry, such as a title, are passed over, and so are items that are
        // asleep.
        for (const auto& child : list.Children())
            if (const auto entry = child->Get<Entry>(); entry && child->IsActive()) text += entry->m_data.ToText() + " ";
        return text;
    }
    // What the player sees: the data of each item in view, and where its middle is below the view's top.
    static std::string Seen(SceneObject& scroll)
    {
        const RectTransform& view = RectTransform::Of(scroll);
        std::vector<std::pair<std::pair<int, int>, std::string>> seen;
        for (const engine::Ref<Entry>& entry : scroll.GetAllBelow<Entry>()) {
            const engine::Vector3 place = view.InverseTransformPoint(RectTransform::Of(*entry).WorldCentre());
            // y grows upwards in the view, so the distance from its top is the upper edge minus
            // the item's y.
            const float half = RectTransform::Of(*entry).Size().y / 2, below = view.LocalRect().YMax() - place.y;
            // An item that only touches an edge still counts: with its middle at 350 and a half
            // height of 50 it begins at 300, the very end of a view 300 high.
            if (below + half < 0 || below - half > view.Size().y) continue;
            // Whole numbers keep small float errors out of the order and the text. Sorting goes by
            // height first and then from left to right, whatever the order of the children.
            seen.push_back({{int(std::round(below)), int(std::round(place.x))}, entry->m_data.ToText()});
        }
        std::ranges::sort(seen);
        std::string text;
        for (const auto& [place, data] : seen) text += fmt::format("{}@{} ", data, place.first);
        return text;
    }
};

TEST(Lists, ShowAsMuchAsTheyCan)
{
    ListWorld world;
    SceneObject& object = world.Find("Plain");
    auto& list = *object.Get<UIGridPopulator>();
    object.SetActive(false);
    // Filling a sleeping list must make nothing visible yet, but the data have to be kept until it
    // wakes.
    list.Populate(world.Numbers(2));
    EXPECT_EQ(world.Shown(object), "");
    object.SetActive(true);
    EXPECT_EQ(world.Shown(object), "0 1 ") << "as soon as it is there";
    list.Populate(world.Numbers(5));
    EXPECT_EQ(world.Shown(object), "0 1 2 ") << "a fixed number of items";
    EXPECT_EQ(&list.GetItem(2), &object.Child(3)) << "behind the title";
    list.Populate(world.Numbers(1));
    EXPECT_EQ(world.Shown(object), "0 ");
    EXPECT_TRUE(world.Find("Plain/Title").IsActive());
}

TEST(Lists, AskTheirItemsForTheirSizesAlsoWhileTheScreenWakes)
{
    ListWorld world;
    SceneObject& object = world.Find("Shared");
    // The items share a width of 600: one gets all of it, three get 200 each. The sizes are read
    // with no frame after waking, so they must be right by then.
    for (const int count : {1, 3}) {
        object.SetActive(false);
        object.Get<UIGridPopulator>()->Populate(world.Numbers(count));
        object.SetActive(true);
        for (int i = 0; i < count; ++i) EXPECT_EQ(RectTransform::Of(object.Child(size_t(i))).Size().x, 600.0f / float(count)) << i;
    }
}

TEST(Lists, HoldLists)
{
    ListWorld world;
    SceneObject& object = world.Find("Outer");
    const Value groups = Value::NewList({world.Numbers(1), world.Numbers(3)});
    // The second round meets items that exist already, and the inner lists must come out the same.
    for (int time = 0; time < 2; ++time) object.Get<UIGridPopulator>()->Populate(groups);
    EXPECT_EQ(world.Shown(*object.Child(0).Find("Inner")), "0 ");
    EXPECT_EQ(world.Shown(*object.Child(1).Find("Inner")), "0 1 2 ");
    // No frame has run since Populate, so the outer item already has the height that its three
    // inner entries need.
    EXPECT_EQ(RectTransform::Of(object.Child(1)).Size().y, 60);
    EXPECT_EQ(object.Child(0).GetTransform().LocalPosition().y - object.Child(1).GetTransform().LocalPosition().y, 40);
}

TEST(Lists, MakeRoomInWhatScrollsThem)
{
    ListWorld world;
    // First long, then short, so the room has to shrink again: 12 * 50 + 30 = 630, then 3 * 50 +
    // 30 = 180.
    for (const int count : {12, 3}) {
        world.Find("Scrolled/Long").Get<UIGridPopulator>()->Populate(world.Numbers(count));
        world.Step();
        EXPECT_EQ(RectTransform::Of(world.Find("Scrolled")).Size().y, float(count * 50 + 30));
    }
}

TEST(Lists, RecycleTheCellsOfAGrid)
{
    ListWorld world;
    SceneObject& object = world.Find("Grid");
    SceneObject& content = world.Find("Grid/Content");
    auto& list = *content.Get<UIGridPopulator>();
    const auto& scroll = object.Get<engine::ScrollView>();
    list.Populate(world.Numbers(100));
    world.Step();
    // Two cells stand side by side in rows 100 high, so 100 items need 50 rows.
    EXPECT_EQ(RectTransform::Of(content).Size().y, 5000);
    EXPECT_EQ(world.Seen(object), "0@50 1@50 2@150 3@150 4@250 5@250 6@350 7@350 ") << "what touches the edge too";
    // Eight cells in view and the one they are copied from, not one for each of the 100 items.
    EXPECT_EQ(content.GetAllBelow<Entry>(true).size(), 9u) << "with the original";

    // Row 20 starts at 2000 and has its middle at 2050, so its items 40 and 41 now lie right on
    // the upper edge, at 0.
    RectTransform::Of(content).SetAnchoredPosition({0, 2050});
    world.Step(2);
    EXPECT_EQ(world.Seen(object), "40@0 41@0 42@100 43@100 44@200 45@200 46@300 47@300 ");
    scroll->SetNormalisedPosition({0, 1});
    world.Step(2);
    EXPECT_EQ(world.Seen(object), "0@50 1@50 2@150 3@150 4@250 5@250 6@350 7@350 ");
    // A far jump may need a second set of eight before the first is free again, but no more: 2 * 8
    // + 1.
    EXPECT_LE(content.GetAllBelow<Entry>(true).size(), 17u) << "they are used again";

    list.Populate(world.Numbers(3));
    world.Step(2);
    EXPECT_EQ(world.Seen(object), "0@50 1@50 2@150 ");
    int told = 0;
    // The numbers in the list equal their places, so an item is counted only when the index it is
    // reported with fits its data.
    list.IterateActiveItems([&](int index, RectTransform& rect) { told += rect.Get<Entry>()->m_data.ToInt32() == index; });
    EXPECT_EQ(told, 3);
}

TEST(Lists, RecycleRowsOfManyKinds)
{
    ListWorld world;
    SceneObject& object = world.Find("Rows");
    SceneObject& content = world.Find("Rows/Content");
    auto& list = *content.Get<UIMultiGridTypePopulator>();
    Value rows = Value::NewList();
    for (int i = 0; i < 40; ++i) {
        const Value row = rows.Add(Value::NewObject());
        row.Set("n", i);
        // Even rows are 50 high and odd ones 150, so each pair takes 200, and 20 pairs make 4000.
        row.Set("item_type", i % 2 ? "high" : "low");
    }
    for (int time = 0; time < 3; ++time) { // other items stand in its places each time
        list.Populate(rows);
        world.Step();
        EXPECT_EQ(RectTransform::Of(content).Size().y, 20 * 200) << time;
        EXPECT_EQ(world.Seen(object), "0@25 1@125 2@225 3@325 ") << time;
        // Far jumps in both directions, with the very end (4000 - 300 = 3700) and the start among
        // them.
        for (const int place : {1000, 1075, 2400, 3700, 600, 0}) {
            RectTransform::Of(content).SetAnchoredPosition({0, float(place)});
            world.Step(2);
            std::string expected;
            for (int i = 0; i < 40; ++i) {
                // A pair starts at i / 2 * 200; the low row has its middle 25 below that, the high
                // one 50 + 75 = 125. At place 1000 row 13 gives 6 * 200 + 125 - 1000 = 325 and
                // reaches up to 250, so it is in view. Row 9 ends exactly at 0 and counts too.
                const int middle = i / 2 * 200 + (i % 2 ? 125 : 25) - place, half = i % 2 ? 75 : 25;
                if (middle + half >= 0 && middle - half <= 300) expected += fmt::format("{}@{} ", i, middle);
            }
            EXPECT_EQ(world.Seen(object), expected) << place;
        }
    }
    EXPECT_LE(content.GetAllBelow<Entry>(true).size(), 16u);

    // The object without a type takes up no room: the high row after it has its middle at 75, half
    // its own height from the top.
    list.Populate(Value::NewList({Value::NewObject(), rows[1]}));
    world.Step();
    EXPECT_EQ(world.Seen(object), "1@75 ") << "nothing shows what has no type";
}

TEST(Rewards, ComeOneAfterAnother)
{
    ListWorld world;
    SceneObject& object = world.Find("Rewards/Row");
    auto& row = *object.Get<UIResourceGridPopulator>();
    int finished = 0;
    row.m_onPopulated.Add(&row, [&] { ++finished; });
    Value rewards = Value::NewList();
    for (const int count : {1, 0, 2, 3, 4}) {
        const Value reward = rewards.Add(Value::NewObject());
        reward.Set("n", count);
        reward.Set("count", count);
    }
    row.Populate(rewards);
    world.Step(10);
    row.Populate(rewards); // the first one gives way
    // 39 frames after the first call but only 29 after the second there is still nothing, so the
    // wait began anew.
    world.Step(29);
    EXPECT_EQ(row.GetItems().size(), 0u);
    world.Step(3);
    EXPECT_EQ(world.Shown(object), "1 ");
    world.Step(30);
    EXPECT_EQ(world.Shown(object), "1 2 ") << "without the one that is none";
    // A press cuts the waiting short, and all that is left appears together.
    engine::Pointer().Press({5, 5});
    world.Step(2);
    EXPECT_EQ(world.Shown(object), "1 2 3 4 ");
    // The call that gave way must not report an end of its own.
    EXPECT_EQ(finished, 1);
    world.Step();
    EXPECT_EQ(object.GetTransform().LocalPosition().x, -100) << "half a card for each that is beyond the view";
}

}
