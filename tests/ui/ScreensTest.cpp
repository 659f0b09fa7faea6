// Screens on their stacks, and the layers that they share.
#include "Diary.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasRaycaster.h"
#include "engine/ui/pointer/EventSystem.h"
#include "ui/screens/FEScreenProxy.h"
#include "ui/screens/SingletonFEScreen.h"
#include <gtest/gtest.h>

// A screen that isn't loaded when the test world starts. Asking for its Instance(), or pushing it
// by name, brings it in.
class LateScreen : public ZT::SingletonFEScreen<LateScreen> {
    static const bool g_described;
};
const bool LateScreen::g_described = engine::Describe<LateScreen>("LateScreen");

// Has a class but no screen of its name, so Instance() has to come back with errors.
class NoSuchScreen : public ZT::ScreenSceneSingleton<NoSuchScreen> {
    static const bool g_described;
};
const bool NoSuchScreen::g_described = engine::Describe<NoSuchScreen>("NoSuchScreen");

class NewsReader : public engine::Component {
public:
    // A sum of the news. The tests send 1 and then 10, so the total tells which of them arrived: 1
    // for the first alone, 11 for both.
    int m_read = 0;
    void Read(int news) { m_read += news; }

private:
    static const bool g_described;
};
const bool NewsReader::g_described = engine::Describe<NewsReader>("NewsReader");

namespace ZT {

using engine::eKey;
using engine::Pointer;

// These helpers go through the one manager, so they need a living ScreenWorld and the name of a
// layer that exists. A higher order is drawn further in front.
static int OrderOf(const char* layer) { return FEScreenManager::Instance()->FindLayer(layer)->Get<engine::Canvas>()->SortingOrder(); }
// The manager switches the event system off while screens move, so this also tells whether
// anything is still on its way.
static bool IsInputOn() { return FEScreenManager::Instance()->Get<engine::EventSystem>()->IsEnabled(); }
static bool TakesPointers(const char* layer)
{
    return FEScreenManager::Instance()->FindLayer(layer)->Get<engine::CanvasRaycaster>()->IsEnabled();
}

TEST(Screens, ComeAndGoWithTheirLayers)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    EXPECT_EQ(world.Told(), "") << "hidden until somebody pushes them";
    EXPECT_FALSE(screens.GetCurrentScreen());

    screens.PushScreen("Home");
    // A push is only a wish until the next step. With true as the second argument the wish counts
    // as well, without it only what is really on the stack.
    EXPECT_TRUE(screens.IsScreenOnStack("Home", true) && !screens.IsScreenOnStack("Home"));
    EXPECT_FALSE(IsInputOn());
    world.Step();
    // The screen has come only after all of its layers have, so "Home came" is last. Its focus is
    // given before it starts to come, so it has it already while it moves.
    EXPECT_EQ(world.Told(),
              "Bar comes, Bar came, HomeLayer comes, HomeLayer came, Home focus, Home comes, Bar focus, HomeLayer focus, Home came");
    EXPECT_EQ(g_diary->m_current, "Home");
    EXPECT_TRUE(IsInputOn()) << "nothing had to move";
    EXPECT_LT(OrderOf("Bar"), OrderOf("HomeLayer"));

    screens.SetScreenStack({"Home"});
    EXPECT_TRUE(IsInputOn()) << "it is so already";
    screens.RemoveScreen("Home");
    screens.PushScreen("Home");
    // Wishes are compared with what is there once in each step. Removing and pushing again before
    // that cancel out, and nobody is told anything.
    world.Step();
    EXPECT_EQ(world.Told(), "") << "gone and back within a frame";

    screens.SetScreenStack({"Map"});
    world.Step();
    // Bar belongs to both screens and therefore isn't mentioned at all. HomeLayer belongs to Home
    // alone and has to go.
    EXPECT_EQ(world.Told(), "HomeLayer goes, Map focus, Home unfocus, Home goes");
    EXPECT_GT(OrderOf("HomeLayer"), OrderOf("Bar")) << "what goes keeps its place above its neighbour";
    EXPECT_FALSE(IsInputOn());
    world.Step();
    // MapLayer waits until HomeLayer is gone, so the change takes several steps, and Home itself
    // is gone only in the step after this.
    EXPECT_EQ(world.Told(), "HomeLayer gone, MapLayer comes, Map comes") << "one after the other";
    world.Step();
    EXPECT_EQ(world.Told(), "Home gone");
}

TEST(Screens, AreToldNewsWhileTheyShow)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    engine::Event<int> news;
    NewsReader &onScreen = screens.FindScreen("Home")->Owner().Add<NewsReader>(),
               &onLayer = screens.FindLayer("HomeLayer")->Owner().Add<NewsReader>(),
               &onBar = screens.FindLayer("Bar")->Owner().Add<NewsReader>();
    screens.PushScreen("Home");
    world.Step();
    // The readers are signed up while their objects already show, so they must hear the news from
    // now on and not only after the next coming in.
    for (NewsReader* reader : {&onScreen, &onLayer, &onBar}) WhileShown(reader, news, &NewsReader::Read);
    news(1);
    screens.SetScreenStack({"Map"});
    // After one step Home is still on its way out, but it must be deaf to the news already.
    world.Step();
    news(10);
    EXPECT_EQ(onScreen.m_read, 1);
    EXPECT_EQ(onLayer.m_read, 1);
    EXPECT_EQ(onBar.m_read, 11) << "both screens have it";
}

TEST(Screens, ShareTheFocusWithWhatLiesBelow)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    // Gives six characters: first which screens have the focus, then which layers are active and
    // take pointers. "HC-HC-" means that Home and Card have both and Alert has neither.
    const auto focus = [&] {
        std::string who;
        for (const char* name : {"Home", "Card", "Alert"}) who += screens.FindScreen(name)->HasFocus() ? name[0] : '-';
        for (const char* name : {"HomeLayer", "CardLayer", "AlertLayer"})
            who += screens.IsLayerActive(name) && TakesPointers(name) ? name[0] : '-';
        return who;
    };
    screens.PushScreen("Card", "overlay");
    // Without a name a screen goes onto the stack "frontend". That lies below "game", and "game"
    // below "overlay", so Card stays on top although it was pushed first.
    screens.PushScreen("Home");
    world.Step();
    EXPECT_EQ(focus(), "HC-HC-") << "a later stack lies above, whatever was pushed first";
    EXPECT_TRUE(screens.IsAtScreen("Card"));
    screens.PushScreen("Alert", "game");
    world.Step();
    EXPECT_EQ(focus(), "-CA-CA") << "the alert lies between them, and does not share";
    EXPECT_EQ(screens.FindScreen("Alert")->StackName(), "game");
    EXPECT_EQ(screens.FindLayer("HomeLayer")->StackName(), "frontend");
    EXPECT_EQ(screens.GetStackSize(), 3);
}

TEST(Screens, GetTheBackKeyInQuietFrames)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    // Empties the diary before the key is pressed, so it gives only what that one step has
    // written.
    const auto press = [&] {
        world.Told();
        Pointer::PressKey(eKey::Escape);
        world.Step();
        return world.Told();
    };
    EXPECT_EQ(press(), "") << "nobody is there";
    screens.PushScreen("Home");
    world.Step(2);
    // The screen hears of the key first and its layers after it.
    EXPECT_EQ(press(), "Home back, Bar back, HomeLayer back");
    world.Step(2);
    // Feeds the key by hand, because PressKey would let it go again. What this first press writes
    // is thrown away below, and the second KeyDown without a KeyUp between must not count as a new
    // press.
    engine::Input::Instance().Feed({.m_kind = engine::InputEvent::eKind::KeyDown, .m_number = int(eKey::Escape)});
    world.Step();
    engine::Input::Instance().Feed({.m_kind = engine::InputEvent::eKind::KeyDown, .m_number = int(eKey::Escape)});
    world.Told();
    world.Step();
    EXPECT_EQ(world.Told(), "") << "held down";
    // Without letting go here, the press that follows would count as held down, and the last check
    // would prove nothing.
    engine::Input::Instance().Feed({.m_kind = engine::InputEvent::eKind::KeyUp, .m_number = int(eKey::Escape)});
    world.Step();
    screens.SetScreenStack({"Map"});
    // The diary tells only of the change and has no "back", since the key is ignored while screens
    // move.
    EXPECT_EQ(press(), "HomeLayer goes, Map focus, Home unfocus, Home goes") << "something moves";
}

TEST(Screens, MoveByTweenersAndGraphs)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    const engine::Ref<FELayer> layer = screens.FindLayer("ShowLayer");
    const engine::Transform& grown = layer->Owner().Find("Grow")->GetTransform();
    // Counts the steps until the layer reaches the state. The limit of 100 lets a layer that is
    // stuck fail the test instead of hanging it.
    const auto frames = [&](FELayer::eState state) {
        int count = 0;
        for (; layer->State() != state && count < 100; ++count) world.Step();
        return count;
    };
    screens.PushScreen("Show");
    // 0.4 s are 20 steps of 0.02 s, and one more notices the end. On the way out 0.2 s give 10 and
    // one in the same way.
    EXPECT_NEAR(frames(FELayer::eState::IN), 21, 2) << "the graph takes longest, 0.4 s";
    EXPECT_EQ(grown.LocalScale().x, 1);
    screens.RemoveScreen("Show");
    EXPECT_NEAR(frames(FELayer::eState::OUT), 11, 2) << "the tweener goes back for 0.2 s";
    EXPECT_EQ(grown.LocalScale().x, 0);
    EXPECT_EQ(world.Errors(), "");
}

TEST(Screens, StayUntilWhateverLiesOverThemIsGone)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    screens.PushScreen("Home");
    screens.PushScreen("Show", "overlay");
    world.Step(30);
    screens.RemoveScreen("Show", "overlay");
    // Show needs about 11 steps to fade. Three of them pass here, so about 8 are left when the
    // next stack is set.
    world.Step(3); // the answer to a question leads on while the question fades
    screens.SetScreenStack({"Alert"});
    const auto isSeen = [&](const char* layer) { return screens.FindLayer(layer)->Get<engine::Canvas>()->IsEnabled(); };
    int frames = 0;
    for (; !isSeen("AlertLayer") && frames < 100; ++frames) {
        // Home is off the stack by now, but its layer must be drawn until AlertLayer takes over.
        // Otherwise the screen would be empty while Show fades.
        EXPECT_TRUE(isSeen("HomeLayer")) << "nothing but darkness after frame " << frames;
        world.Step();
    }
    EXPECT_NEAR(frames, 8, 2) << "as long as the rest of the fading takes";
    EXPECT_FALSE(isSeen("HomeLayer") || isSeen("ShowLayer"));
}

TEST(Screens, TurnRoundOnTheirWay)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    screens.PushScreen("Map");
    world.Step(2);
    EXPECT_TRUE(screens.IsTransitioning("Map"));
    EXPECT_EQ(screens.FindLayer("MapLayer")->State(), FELayer::eState::TRANSITIONING_IN);
    world.Told();
    // Removed while it is still coming in. Everything that had begun to come must turn back
    // without first finishing.
    screens.RemoveScreen("Map");
    world.Step();
    EXPECT_EQ(world.Told(), "Bar goes, MapLayer goes, Map unfocus, Map goes");
    screens.PushScreen("Map");
    world.Step(6);
    // Pushed again before it was gone, so no "gone" appears, and a transition that was broken off
    // must not report its end later.
    EXPECT_EQ(world.Told(), "Bar comes, Bar came, Map focus, Map comes, MapLayer comes, MapLayer came, Map came") << "each thing once";
}

TEST(Screens, AreLoadedWhenTheyAreNeeded)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    // A proxy holds the place of a screen that isn't loaded yet and goes away when the real one
    // takes over.
    const auto countProxies = [&] { return world.m_world.FindAll<FEScreenProxy>(true).size(); };
    const size_t before = countProxies();
    EXPECT_FALSE(LateScreen::Loaded());
    const engine::Ref<LateScreen> first = LateScreen::Instance();
    ASSERT_TRUE(first);
    EXPECT_EQ(LateScreen::Instance(), first);
    EXPECT_EQ(&screens.FindScreen("LateScreen")->Owner(), &first->Owner());
    // OtherScreen was loaded along with LateScreen, so it has no proxy any more either. That makes
    // the two that are missing from the count below.
    EXPECT_FALSE(screens.FindScreen("OtherScreen")->Get<FEScreenProxy>()) << "needed by the first";
    screens.PushScreen("LateScreen");
    world.Step();
    EXPECT_EQ(world.Told(), "LateScreen focus");
    world.Step(2);
    EXPECT_EQ(world.Told(), "LateLayer comes, LateLayer came, LateScreen comes, LateScreen came");
    EXPECT_EQ(countProxies(), before - 2) << "those of both screens are gone";

    screens.RemoveScreen("LateScreen");
    world.Step(3);
    // The message that tells the screen that leaving it is finished, sent by hand. The screen is
    // unloaded within the next two steps, and first becomes empty.
    first->Owner().Send("OnTransitionAwayFromScreenFinished");
    world.Step(2);
    EXPECT_FALSE(LateScreen::Loaded());
    screens.PushScreen("LateScreen");
    EXPECT_TRUE(LateScreen::Loaded());
    // Pushing loads the screen at once, but it becomes the current one only in a step.
    EXPECT_EQ(screens.GetCurrentScreen(), nullptr);
    EXPECT_EQ(world.Errors(), "");
}

TEST(Screens, SurviveWhatIsNotThere)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    // The cases run in this order in one world, and the last two need the Home that the third from
    // last has pushed. Errors() empties its text with each call, so a case sees only its own.
    const struct {
        std::function<void()> m_do;
        std::string m_error;
    } cases[] = {
        {[&] { screens.PushScreen("Nobody"); }, "Screen not found. screen=Nobody"},
        {[&] { screens.PushScreen("Home", "attic"); }, "Unable to find stack attic"},
        {[&] { screens.RemoveScreen("Home"); }, "Couldn't find screen to remove Home"},
        {[&] { screens.PushScreen("MissingScreen"); }, "Couldn't load screen Frontend/Screens/MissingScreen"},
        {[&] { NoSuchScreen::Instance(); }, "Screen not found. screen=NoSuchScreen, No NoSuchScreen instance"},
        {[&] { screens.FindLayer("Attic"); }, "Layer not found. layer=Attic"},
        {[&] { screens.PushScreen("Home"); }, ""},
        {[&] { screens.PushScreen("Home"); }, "Screen Home added to stack twice"},
        {[&] { screens.PushScreen("Home", "overlay"); }, "Screen Home already on other stack frontend"},
    };
    for (const auto& one : cases) {
        one.m_do();
        EXPECT_EQ(world.Errors(), one.m_error);
    }
    screens.PushScreen("Broken");
    world.Step();
    EXPECT_EQ(screens.GetCurrentScreen()->Name(), "Broken") << "it goes without its layer";
    EXPECT_EQ(world.m_world.Errors(), 0);
}

// A list that looks at another screen while its own comes in.
class Curious : public engine::Component {
    // The call is made only for what it sets off: a screen is loaded in the middle of the
    // transition that sent this message.
    void OnTransitionInStarted() { LateScreen::Instance(); }
    static const bool g_described;
};
const bool Curious::g_described = engine::Describe<Curious>("Curious").On<&Curious::OnTransitionInStarted>("OnTransitionInStarted");

TEST(Screens, ComeInOneFrameWithTheirLayersWhateverThoseLoad)
{
    ScreenWorld world;
    world.Manager().FindLayer("HomeLayer")->Owner().Add<Curious>();
    world.Manager().PushScreen("Home");
    // One step has to be enough for Home to come, even though another screen is loaded within it.
    world.Step();
    EXPECT_TRUE(LateScreen::Loaded());
    EXPECT_NE(world.Told().find("Home comes"), std::string::npos) << "else its layers are drawn without its values";
}

// Pushes a screen as soon as its own is on its way.
class Eager : public engine::Component {
    // Pushes from inside a message of the manager, so its stacks change while it is still busy
    // with the screens that go.
    void OnTransitionOutStarted() { FEScreenManager::Instance()->PushScreen("Alert"); }
    static const bool g_described;
};
const bool Eager::g_described = engine::Describe<Eager>("Eager").On<&Eager::OnTransitionOutStarted>("OnTransitionOutStarted");

TEST(Screens, MayBePushedWhileOthersGo)
{
    ScreenWorld world;
    FEScreenManager& screens = world.Manager();
    screens.FindScreen("Home")->Owner().Add<Eager>();
    screens.PushScreen("Home");
    world.Step();
    screens.RemoveScreen("Home");
    world.Step(4);
    EXPECT_TRUE(screens.IsAtScreen("Alert"));
    // Input would stay off if the manager lost count of what is moving when the push came in
    // between.
    EXPECT_TRUE(IsInputOn());
}

}
