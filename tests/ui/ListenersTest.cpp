// What the ready listeners make of values.
#include "Diary.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/Box.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/graphics/RawImage.h"
#include "foundation/text/Localization.h"
#include "server/ServerTime.h"
#include "ui/dd/DD_DynamicTabList.h"
#include "ui/dd/Variables.h"
#include "ui/textures/TextureManager.h"
#include "ui/tween/UITweener.h"
#include "ui/widgets/SimpleStateMachine.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::Image, engine::RectTransform, engine::SceneObject, engine::Value, engine::Vector2, engine::Vector3;

// Sets variables on the "Board" object and checks what the listeners on its named children make of
// them: texts, fill amounts, colours, places, states and child objects. A variable often has the
// same name as the widget that listens to it, so one string in a table serves for both. Many
// effects can be read straight after SetVariable, while counting numbers, textures, tweens and the
// tab strip need frames from Step. The texts are set through a static call in the constructor, so
// each new world puts them in place again.
struct ListenerWorld : ScreenWorld {
    ListenerWorld() : ScreenWorld("Listeners")
    {
        // TEXT_12_X and TEXT_iron are left out on purpose of the checks below: a key without a
        // text has to show as the key itself.
        Localization::Set("en",
                          Localization::Texts{{"TEXT_a_X", "Ay"},
                                              {"TEXT_Rank", "{0} in {1}"},
                                              {"TEXT_gold", "Gold"},
                                              {"TEXT_Won", "Won"},
                                              {"TEXT_Lost", "Lost"},
                                              {"TEXT_DefaultPlayerName", "Player"},
                                              {"TEXT_NiceNumberSeperator", ","},
                                              {"TEXT_In", "in {0}"},
                                              {"TEXT_Over", "over"},
                                              {"TEXT_Time_Postfix_Minutes", "m"},
                                              {"TEXT_Time_Postfix_Seconds", "s"}},
                          false);
    }
    SceneObject& Widget(const char* name) { return *m_board.Find(name); }
    template <class T> T& On(const char* name) { return *Widget(name).Get<T>(); }
    std::string TextOf(const char* name) { return On<engine::Label>(name).Text(); }
    // Members are initialised in the order of their declaration, so this one must stay above
    // m_values, which reads it.
    SceneObject& m_board = *m_world.FindObject("Board");
    Variables& m_values = *m_board.Get<Variables>();
};

TEST(Listeners, WriteTexts)
{
    ListenerWorld world;
    world.m_values.SetVariable("league", "gold");
    // "a" becomes the key TEXT_a_X and so "Ay". In a list the first entry is the pattern and the
    // others fill it: {0} is 5, {1} is the text of TEXT_gold. Format turns "2" into "3rd",
    // counting from one, and takes its second part from "league". Number also adds one, so "1233"
    // gives 1,234 between "+" and "!", while "abc" passes unchanged. Clock splits 125 into 2 * 60
    // + 5. Time rounds 89.5 up to 90 seconds, which is 1 m 30 s, and has a text of its own for 0.
    const std::tuple<const char*, Value, std::string> cases[] = {
        {"Label", "a", "Ay"},
        {"Label", 12, "TEXT_12_X"},
        {"Label", {}, ""},
        {"Hidden", "TEXT_gold", "Gold"}, // its dictionary names it
        {"List", Value::NewList({"TEXT_Rank", 5, "TEXT_gold"}), "5 in Gold"},
        {"Format", "2", "3rd in Gold"},
        {"State", 1, "Won"},
        {"State", {}, "Lost"},
        {"Name", "", "Player"},
        {"Name", "Ada", "Ada"},
        {"Number", 0, "+1!"},
        {"Number", "1233", "+1,234!"},
        {"Number", "abc", "+abc!"},
        {"Metric", 2'000'000, "2M"},
        {"Percent", 0.125f, "12%"},
        {"Percent", 0.256, "26%"},
        {"Clock", 125, "2 : 05"},
        {"Time", 89.5, "in <color=#FFFFFF>1</color><color=#FFBF00>m</color> <color=#FFFFFF>30</color><color=#FFBF00>s</color>"},
        {"Time", 0, "over"},
    };
    for (const auto& [name, value, text] : cases) {
        // Rows with the same name follow each other on one widget, so a later value must fully
        // replace what the earlier one wrote.
        world.m_values.SetVariable(name, value);
        EXPECT_EQ(world.TextOf(name), text) << name << " " << value.ToText();
    }
    // Only "league" changes here. Format still has the "2" from the table and must write itself
    // again.
    world.m_values.SetVariable("league", "iron");
    EXPECT_EQ(world.TextOf("Format"), "3rd in TEXT_iron") << "the other variables count too";
}

TEST(Listeners, CountToNewNumbers)
{
    ListenerWorld world;
    // Above 16,777,216 a float no longer holds every whole number and would turn this one into
    // 20,000,000, so the last digit shows that no float is in the way.
    world.m_values.SetVariable("Count", 20'000'001);
    EXPECT_EQ(world.TextOf("Count"), "20,000,001") << "the first one at once, to the last digit";
    world.m_values.SetVariable("Count", 0);
    // 23 frames are 0.46 s, just short of the end; the next two make up the half second.
    world.Step(23);
    EXPECT_NE(world.TextOf("Count"), "0");
    world.Step(2);
    EXPECT_EQ(world.TextOf("Count"), "0") << "half a second for any way";
    world.m_values.SetVariable("Count", 1000);
    // Hiding the widget in the middle of a count must bring it to its final number at once.
    world.Widget("Count").SetActive(false);
    EXPECT_EQ(world.TextOf("Count"), "1,000");

    world.m_values.SetVariable("Slow", 1);
    world.m_values.SetVariable("Slow", 0.5);
    // After 25 frames, or 0.5 s, the fill has gone about half of the way from 1 to 0.5. It is
    // slower than Count, which would have arrived by now.
    world.Step(25);
    EXPECT_NEAR(world.On<Image>("Slow").FillAmount(), 0.74f, 0.011f);
    world.Widget("Slow").SetActive(false);
    EXPECT_EQ(world.On<Image>("Slow").FillAmount(), 0.5f) << "it is there when it shows again";
}

TEST(Listeners, ShowPicturesAndColours)
{
    ListenerWorld world;
    world.m_world.Create("Clock").Add<ServerTime>();
    world.m_values.SetVariable("max_time", 3600);
    // 900 of 3600 seconds are left, so 2700 have passed and the picture is filled to 2700 / 3600 =
    // 0.75.
    world.m_values.SetVariable("Due", ServerTime::GetCurrentTimeInSecondsUnsafe() + 900);
    EXPECT_NEAR(world.On<Image>("Due").FillAmount(), 0.75f, 1e-3f);
    world.m_values.SetVariable("Fill", 50);
    EXPECT_FLOAT_EQ(world.On<Image>("Fill").FillAmount(), 0.25f);
    world.m_values.SetVariable("Element", "Blue");
    EXPECT_EQ(world.On<Image>("Element").GetColor(), engine::Color(0, 0, 1, 1));
    EXPECT_EQ(world.On<engine::Box>("Shaded").BottomColor(), engine::Color(0, 0, 0, 1));
    world.m_values.SetVariable("Element", 2);
    EXPECT_NEAR(world.On<Image>("Element").GetColor().b, 3 / 255.0f, 1e-5f);
    world.m_values.SetVariable("Colour", true);
    EXPECT_EQ(world.On<Image>("Colour").GetColor(), engine::Color(0, 1, 0, 1));
    // An empty value must take the earlier green away again.
    world.m_values.SetVariable("Colour", {});
    EXPECT_EQ(world.On<Image>("Colour").GetColor(), engine::Color::White());

    world.m_values.SetVariable("Picture", "avatar_02");
    EXPECT_TRUE(world.On<Image>("Picture").GetSprite() && world.On<Image>("Picture").IsEnabled());
    for (const char* missing : {"", "nobody"}) {
        // The good picture is set anew in each round. Otherwise the second missing name would find
        // the frame hidden already and prove nothing.
        world.m_values.SetVariable("Picture", "avatar_02");
        EXPECT_TRUE(world.Widget("Frame").IsActiveSelf());
        world.m_values.SetVariable("Picture", missing);
        EXPECT_FALSE(world.Widget("Frame").IsActiveSelf() || world.On<Image>("Picture").IsEnabled()) << missing;
    }

    auto& textures = world.m_world.Create("Textures").Add<TextureManager>();
    // The second name follows before a frame has run, so the wish for the first is out of date by
    // the time anything can load.
    for (const char* name : {"late", "avatar_02"}) world.m_values.SetVariable("Download", name);
    world.Step(2);
    const auto shown = world.On<engine::RawImage>("Download").GetTexture();
    // Stops the test here if no texture came, because the lines below hand it on.
    ASSERT_TRUE(shown);
    textures.AddTexture("Avatars/late", shown);
    world.Step(2);
    EXPECT_EQ(world.On<engine::RawImage>("Download").GetTexture(), shown) << "not what was wanted before";
}

TEST(Listeners, PlaceThings)
{
    ListenerWorld world;
    world.m_values.SetVariable("Place", "1, 2");
    // The 3 can be read and the x can't. The whole text must be dropped, not just its second half,
    // so the position stays at 1, 2.
    world.m_values.SetVariable("Place", "3, x");
    EXPECT_EQ(world.Widget("Place").GetTransform().LocalPosition(), Vector3(1, 2, 0)) << "what can't be read changes nothing";
    // The x of 1.2 is held back to 0.9, while the y of 0.5 lies within its limits and goes through
    // as it is.
    world.m_values.SetVariable("Anchor", Vector2{1.2f, 0.5f});
    EXPECT_EQ(world.On<RectTransform>("Anchor").AnchorMax(), Vector2(0.9f, 0.5f));
    world.m_values.SetVariable("Order", 3);
    EXPECT_EQ(world.On<engine::Canvas>("Order").SortingOrder(), 7);
    world.m_values.SetVariable("Size", "big");
    EXPECT_EQ(world.On<RectTransform>("Size").SizeDelta(), Vector2(50, 100));
    world.m_values.SetVariable("Square", 0.5);
    EXPECT_EQ(world.On<RectTransform>("Square").Size(), Vector2(100, 100));
    world.m_values.SetVariable("Turn", 5);
    EXPECT_NEAR(world.Widget("Turn").GetTransform().LocalEulerAngles().z, 45, 1e-3f);
    EXPECT_EQ(world.Errors(), "");
}

TEST(Listeners, SwitchStatesAndChildren)
{
    ListenerWorld world;
    // Test has its bound at 10, which itself still counts as low. Range numbers nine fields row by
    // row from the top left: the column is 0, 1 or 2 for x below, within or above its range, the
    // row 0, 1 or 2 for y above, within or below. So 1.5, 0.5 is row 1, column 2, and 1 * 3 + 2 =
    // 5; 0.5, -0.1 is 2 * 3 + 1 = 7. A y of exactly 1 counts as above and gives 1.
    const std::tuple<const char*, Value, const char*> states[] = {
        {"Machine", "gold", "rich"},
        {"Machine", "poor", "poor"},
        {"Machine", "odd", "none"},
        {"Test", 11, "high"},
        {"Test", 10, "low"},
        {"Test", -1, "none"},
        {"Range", Vector2{0.5f, 0.5f}, "4"},
        {"Range", Vector2{1.5f, 0.5f}, "5"},
        {"Range", Vector2{-0.2f, 1.2f}, "0"},
        {"Range", Vector2{0.5f, -0.1f}, "7"},
        {"Range", Vector2{0.5f, 1}, "1"},
    };
    for (const auto& [name, value, state] : states) {
        world.m_values.SetVariable(name, value);
        EXPECT_EQ(world.On<SimpleStateMachine>(name).GetState(), state) << name << " " << value.ToText();
    }
    // Numbers other than 0 show the widget, whichever integer type they come in. An empty list
    // hides it, and so does a text, even "yes".
    const std::tuple<const char*, Value, bool> shown[] = {
        {"Shown", 2, true},      {"Shown", 0, false},  {"Shown", int64_t(5), true}, {"Shown", Value::NewList(), false},
        {"Shown", "yes", false}, {"Equal", "b", true}, {"Equal", {}, false},
    };
    for (const auto& [name, value, isShown] : shown) {
        world.m_values.SetVariable(name, value);
        EXPECT_EQ(world.Widget(name).IsActiveSelf(), isShown) << name << " " << value.ToText();
    }
    world.m_values.SetVariable("Children", Value::NewList({7, 8}));
    EXPECT_TRUE(world.Widget("Children/1").IsActiveSelf() && !world.Widget("Children/2").IsActiveSelf());
    // The same state twice must not leave two children.
    for (const char* state : {"new", "new"}) world.m_values.SetVariable("Child", state);
    EXPECT_EQ(world.Widget("Child").ChildCount(), 1u);
    world.m_values.SetVariable("Child", "old");
    // The old child may be taken away only with the next frame, so it is counted after one.
    world.Step();
    EXPECT_EQ(world.Widget("Child").ChildCount(), 0u);

    Value slots = Value::NewList();
    // Each entry carries its own index, which tells later which slot received it.
    for (int i = 0; i < 3; ++i) slots.Add(Value::NewObject()).Set("n", i);
    world.m_values.SetVariable("Slots", slots);
    // Texts are compared sign by sign, and "1" comes before "2", so Slot10 is ahead of Slot2 and
    // gets entry 1.
    EXPECT_EQ(world.On<Variables>("Slots/Slot10").GetInt("n"), 1) << "in the order of texts";
    EXPECT_EQ(world.On<Variables>("Slots/Slot2").GetInt("n"), 2);
}

TEST(Listeners, EndTweensInTime)
{
    ListenerWorld world;
    // The value is the moment of the end, not a length: 3 s from now, or 150 frames.
    world.m_values.SetVariable("Tween", world.m_world.Time() + 3);
    world.Step(50);
    SceneObject& object = world.Widget("Tween");
    object.SetActive(false);
    world.Step(25);
    object.SetActive(true);
    // 50 + 25 + 74 = 149 frames, one short of the end. The 25 hidden frames count as well; without
    // them the scale would be well below 0.98.
    world.Step(74);
    EXPECT_NEAR(object.GetTransform().LocalScale().x, 0.98f, 0.02f) << "it still ends at the same moment";
    EXPECT_TRUE(object.Get<UITweener>()->IsEnabled());
    // Now 152 frames have passed, and the tweener must have switched itself off.
    world.Step(3);
    EXPECT_FALSE(object.Get<UITweener>()->IsEnabled());
}

TEST(Listeners, OneThatFailsKeepsNobodyElseWaiting)
{
    ListenerWorld world;
    // It is created asleep so that the variable name can be set before the listener wakes.
    SceneObject& broken = world.m_world.Create("Broken", &world.m_board, false);
    // The type is found by its name, so Add can't return the exact class. The cast holds only as
    // long as that type derives from UIDataDictionaryListener.
    auto& listener = static_cast<UIDataDictionaryListener&>(broken.Add(*engine::Type::Find("ZT.DD_SetPercentageLabel")));
    listener.m_variableName = "Clock";
    broken.SetActive(true); // without a label
    // The copy is made after the broken listener woke, and it has to hear of the value even though
    // that one fails.
    SceneObject& late = world.m_world.Instantiate(world.Widget("Clock"), &world.m_board);
    world.m_values.SetVariable("Clock", 59);
    EXPECT_EQ(late.Get<engine::Label>()->Text(), "0 : 59");
    // The failure must not vanish either: it is written to the log as an error.
    EXPECT_NE(world.Errors(), "");
}

TEST(TabList, SelectsByClickAndByVariable)
{
    ListenerWorld world;
    auto& tabs = world.On<DD_DynamicTabList>("Tabs");
    SceneObject& row = world.Widget("Tabs/Row");
    const engine::Transform& strip = world.Widget("Tabs/Strip").GetTransform();
    std::string chosen;
    // Names are appended, so a tab that was reported twice would read "shopshop".
    tabs.m_onTabSelected.Add(&tabs, [&](const std::string& name) { chosen += name; });
    const auto isSelected = [&](size_t tab) { return row.Child(tab).Get<Variables>()->GetBool("selected"); };
    // The lines below reach for child 2, so the test must not go on with fewer.
    ASSERT_EQ(row.ChildCount(), 3u);
    EXPECT_TRUE(isSelected(0));
    EXPECT_EQ(row.Child(2).Get<Variables>()->GetString("name"), "TEXT_Shop");

    const float first = row.Child(0).GetTransform().LocalPosition().x, last = row.Child(2).GetTransform().LocalPosition().x;
    EXPECT_LT(first, last);
    tabs.Call("OnTabClicked", Value(&row.Child(2)));
    // A click also writes the name of the tab back into the board's variable.
    EXPECT_EQ(world.m_values.GetString("Tabs"), "shop");
    EXPECT_EQ(chosen, "shop");
    EXPECT_TRUE(isSelected(2) && !isSelected(0));
    // 12 frames are 0.24 s, and the strip is still between the tabs. After 14 more, at 0.52 s, it
    // stands exactly on the last one.
    world.Step(12);
    EXPECT_GT(strip.LocalPosition().x, first);
    EXPECT_LT(strip.LocalPosition().x, last);
    world.Step(14);
    EXPECT_EQ(strip.LocalPosition().x, last);
    // The way back: the variable selects the tab, but the event for clicks stays silent.
    world.m_values.SetVariable("Tabs", "heroes");
    EXPECT_TRUE(isSelected(0));
    EXPECT_EQ(chosen, "shop") << "nobody clicked";

    const Variables& cars = *row.Child(1).Get<Variables>();
    world.m_values.SetVariable("new", 3);
    EXPECT_TRUE(cars.GetBool("pip_enabled"));
    EXPECT_EQ(cars.GetString("pip_num"), "3");
    // At 0 the number is emptied too, not only hidden.
    world.m_values.SetVariable("new", 0);
    EXPECT_FALSE(cars.GetBool("pip_enabled"));
    EXPECT_EQ(cars.GetString("pip_num"), "");
    const Variables& shop = *row.Child(2).Get<Variables>();
    // This pip hangs on two variables: "letters" gives the number, and "letter" must be "new" for
    // it to show. With "read" it goes out although the number is still 4.
    world.m_values.SetVariable("letters", 4);
    world.m_values.SetVariable("letter", "new");
    EXPECT_EQ(shop.GetString("pip_num"), "4");
    world.m_values.SetVariable("letter", "read");
    EXPECT_FALSE(shop.GetBool("pip_enabled"));
    EXPECT_EQ(world.Errors(), "");
}

}
