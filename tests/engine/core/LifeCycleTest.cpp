#include "engine/core/BoundCall.h"
#include "engine/core/Describe.h"
#include "engine/core/Layers.h"
#include "Probe.h"
#include <gtest/gtest.h>

namespace engine {

const WorldLocal<std::string> g_notes;
const bool Early::g_described = Describe<Early>("Early").Order(-10).On<&Early::OnPing>("OnPing");

TEST(LifeCycle, WakesStartsUpdatesAndEndsInOrder)
{
    World world;
    SceneObject& a = world.Create("a");
    SceneObject& b = world.Create("b", &a, false);
    b.Add<Probe>();
    a.Add<Probe>();
    world.Create("e").Add<Early>();
    EXPECT_EQ(TakeNotes(), "a.awake a.enable e.awake e.enable");
    world.Step(0.01);
    EXPECT_EQ(TakeNotes(), "e.start a.start e.update a.update");
    b.SetActive(true);
    b.SetActive(false);
    EXPECT_EQ(TakeNotes(), "b.awake b.enable b.disable");
    world.Step(0.01);
    EXPECT_EQ(TakeNotes(), "e.update a.update") << "a start waits for a frame in which the object is active";
    b.SetActive(true);
    world.Step(0.01);
    EXPECT_EQ(TakeNotes(), "b.enable b.start e.update b.update a.update");

    Ref<SceneObject> late;
    a.Get<Probe>()->m_onUpdate = [&](Probe& probe) {
        probe.m_onUpdate = {};
        late = &World::Current().Create("n");
        late->Add<Probe>();
    };
    world.Step(0.01);
    EXPECT_EQ(TakeNotes(), "e.update b.update a.update n.awake n.enable n.start") << "started in the frame that shows it";
    world.DestroyNow(*late.Get());
    EXPECT_EQ(TakeNotes(), "n.disable n.destroy");

    std::string logged;
    world.GetLog().AddSink([&](eLog, std::string_view line) { logged = line; });
    b.Get<Probe>()->m_onUpdate = [](Probe& probe) {
        World::Current().DestroyNow(probe.Owner().Root());
        EXPECT_EQ(probe.Name(), "b") << "the memory of an ended object stays until the frame's end";
        throw std::runtime_error("expected");
    };
    world.Step(0.01);
    EXPECT_EQ(TakeNotes(), "e.update b.update a.disable b.disable a.destroy b.destroy");
    EXPECT_EQ(world.Errors(), 1);
    EXPECT_EQ(logged, "engine.Probe on a/b: expected");
    world.Step(0.01);
    EXPECT_EQ(TakeNotes(), "e.update");
}

TEST(LifeCycle, HandlersMayChangeTheBranchThatTheyAreIn)
{
    struct Case {
        const char* m_call; // to which "b" reacts
        void (*m_reaction)(World&, SceneObject& a, SceneObject& b, SceneObject& pool);
        void (*m_begin)(World&, SceneObject& top);
        const char* m_expected;
    };
    const auto hide = [](World&, SceneObject& top) { top.SetActive(false); };
    const auto end = [](World& world, SceneObject& top) { world.DestroyNow(top); };
    const auto ping = [](World&, SceneObject& top) { top.Broadcast("OnPing"); };
    const auto leave = [](World&, SceneObject&, SceneObject& b, SceneObject& pool) { b.SetParent(&pool); };
    const auto endFirst = [](World& world, SceneObject& a, SceneObject&, SceneObject&) { world.DestroyNow(a); };
    const auto endSelf = [](World& world, SceneObject&, SceneObject& b, SceneObject&) { world.DestroyNow(b); };
    for (const Case& each : {
             Case{"disable", leave, hide, "a.disable b.disable c.disable"},
             Case{"disable", endSelf, hide, "a.disable b.disable b.destroy c.disable"},
             Case{"disable", leave, end, "a.disable b.disable c.disable a.destroy c.destroy"},
             Case{"destroy", endFirst, end, "a.disable b.disable c.disable a.destroy b.destroy c.destroy"},
             Case{"ping", endSelf, ping, "a.ping b.ping b.disable b.destroy c.ping"},
             Case{"ping", leave, ping, "a.ping b.ping b.disable c.ping"},
         }) {
        World world;
        SceneObject& pool = world.Create("pool", nullptr, false);
        SceneObject& top = world.Create("top");
        for (const char* name : {"a", "b", "c"}) world.Create(name, &top).Add<Early>();
        SceneObject &a = top.Child(0), &b = top.Child(1);
        b.Get<Early>()->m_reaction = [&](std::string_view call) {
            if (call == each.m_call) each.m_reaction(world, a, b, pool);
        };
        TakeNotes();
        each.m_begin(world, top);
        EXPECT_EQ(TakeNotes(), each.m_expected);
        EXPECT_EQ(world.Errors(), 0);
        top.SetActive(false);
        TakeNotes();
        world.Step(0.01);
        EXPECT_EQ(TakeNotes(), "") << "nothing is left behind awake";
    }
}

TEST(LifeCycle, WhatHasEndedOrIsAnOriginalStaysOutOfTheTree)
{
    World world({.content = "tests/engine/core/content"});
    SceneObject &ended = world.Create("ended"), &other = world.Create("other"), &original = *world.FindTemplate("UI/Button");
    world.DestroyNow(ended);
    EXPECT_THROW(ended.SetParent(&other), std::logic_error);
    EXPECT_THROW(other.SetParent(&ended), std::logic_error);
    EXPECT_THROW(original.SetParent(&other), std::logic_error);
    EXPECT_THROW(world.Destroy(original), std::logic_error);
    EXPECT_THROW(world.Destroy(other.GetTransform()), std::logic_error);
    world.Step(0.01);
    EXPECT_EQ(world.ActiveScene().Roots().size(), 1u);
}

TEST(LifeCycle, OrderNumbersHoldWithinOneActivation)
{
    World world;
    SceneObject& top = world.Create("top", nullptr, false);
    top.Add<Probe>();
    world.Create("below", &top).Add<Early>();
    top.SetActive(true);
    EXPECT_EQ(TakeNotes(), "below.awake below.enable top.awake top.enable");
}

TEST(LifeCycle, ComponentsAreSwitchedAndDestroyedAlone)
{
    World world;
    SceneObject& object = world.Create("o");
    Probe& first = object.Add<Probe>();
    object.Add<Early>();
    first.SetEnabled(false);
    TakeNotes();
    world.Step(0.01);
    EXPECT_EQ(TakeNotes(), "o.start o.update");
    const Ref<Probe> held = &first;
    world.Destroy(first);
    EXPECT_TRUE(held);
    world.Step(0.01);
    EXPECT_FALSE(held);
    EXPECT_EQ(TakeNotes(), "o.update o.destroy");
    EXPECT_EQ(object.GetAll<Probe>().size(), 1u);
}

TEST(LifeCycle, ObjectsEndAfterSecondsOfGameTime)
{
    World world;
    const Ref<SceneObject> object = &world.Create("o");
    world.Destroy(*object.Get(), 1.0);
    world.GetClock().SetTimeScale(0);
    for (int i = 0; i < 5; ++i) world.Step(1);
    EXPECT_TRUE(object);
    world.GetClock().SetTimeScale(1);
    world.Step(0.5);
    EXPECT_TRUE(object);
    world.Step(0.5);
    EXPECT_FALSE(object);
}

TEST(Objects, AreFoundByNameTagClassAndInterface)
{
    World world;
    SceneObject& a = world.Create("a");
    SceneObject& b = world.Create("b", &a);
    SceneObject& hidden = world.Create("hidden", &b, false);
    hidden.Add<Early>();
    hidden.SetTag("Target");
    EXPECT_FALSE(a.GetBelow<Probe>());
    EXPECT_TRUE(a.GetBelow<Probe>(true));
    EXPECT_FALSE(world.FindObject("a/none"));
    EXPECT_FALSE(world.FindObjectWithTag("Target"));
    hidden.SetActive(true);
    EXPECT_EQ(world.FindObject("b/hidden"), &hidden);
    EXPECT_EQ(world.FindObjectWithTag("Target"), &hidden);
    EXPECT_EQ(world.FindByClassName("Early"), hidden.Get<Early>().Get());
    EXPECT_EQ(hidden.Get<Early>()->GetAbove<Transform>(), &hidden.GetTransform());
    world.Destroy(a);
    EXPECT_FALSE(world.FindObject("hidden"));
    EXPECT_FALSE(world.Find<Probe>()) << "a search of the world skips what is marked";
    Layers::SetName(8, "Enemy");
    EXPECT_EQ(Layers::Mask({"Enemy", "none"}), 256u);
}

TEST(Objects, KeepTheirPlaceWhenTheyChangeParents)
{
    World world;
    SceneObject& car = world.Create("car");
    car.GetTransform().SetPosition({10, 0, 0});
    car.GetTransform().SetEulerAngles({0, 90, 0});
    car.GetTransform().SetLocalScale({2, 2, 2});
    SceneObject& wheel = world.Create("wheel");
    wheel.GetTransform().SetPosition({1, 2, 3});
    wheel.SetParent(&car);
    const Vector3 place = wheel.GetTransform().Position();
    EXPECT_NEAR((place - Vector3(1, 2, 3)).Length(), 0, 1e-4f);
    EXPECT_NEAR(wheel.GetTransform().LossyScale().x, 1, 1e-5f);
    const Vector3 local = wheel.GetTransform().LocalPosition();
    wheel.SetParent(nullptr, false);
    EXPECT_EQ(wheel.GetTransform().Position(), local);
    wheel.SetParent(&car, false);
    car.GetTransform().SetPosition({});
    EXPECT_NEAR((wheel.GetTransform().Position() - (place - Vector3(10, 0, 0))).Length(), 0, 1e-4f) << "children move along";
    EXPECT_THROW(car.SetParent(&wheel), std::logic_error);
}

TEST(Objects, ChangeTheirOrderAmongSiblings)
{
    World world;
    SceneObject& top = world.Create("top");
    for (const char* name : {"a", "b", "c", "d"}) world.Create(name, &top);
    auto order = [&] {
        std::string names;
        for (auto& child : top.Children()) names += child->Name();
        return names;
    };
    top.Child(0).SetSiblingIndex(2);
    EXPECT_EQ(order(), "bcad");
    top.Child(3).SetSiblingIndex(0);
    EXPECT_EQ(order(), "dbca");
    EXPECT_EQ(top.Find("c")->SiblingIndex(), 2);
}

TEST(World, RunsPostedWorkAndKeepsGoingAfterAFailure)
{
    World world;
    int done = 0;
    world.StartThread([&](std::stop_token) {
        World::Current().Post([] { throw std::runtime_error("expected"); });
        World::Current().Post([&] { ++done; });
        throw std::runtime_error("expected");
    });
    world.GetLog().AddSink([](eLog, std::string_view) { throw std::runtime_error("expected"); });
    while (world.Errors() < 2) world.Step(0.01);
    EXPECT_EQ(done, 1);
}

class Guest : public Component {
public:
    void Greet(Ref<Guest> other) { Note("hello " + (other ? other->Name() : "nobody")); }
    static const bool g_described;
};
const bool Guest::g_described = Describe<Guest>("Guest").On<&Guest::Greet>("Greet");

TEST(BoundCall, PassesAnObjectAsItsComponent)
{
    World world;
    SceneObject &ann = world.Create("Ann"), &ben = world.Create("Ben"), &table = world.Create("Table");
    ann.Add<Guest>();
    ben.Add<Guest>();
    BoundCall{&ann, "Guest", "Greet", "", &ben}();
    BoundCall{&ann, "Guest", "Greet", "", &table}();
    EXPECT_EQ(TakeNotes(), "hello Ben hello nobody");
}

TEST(World, TellsOfItsEndWhileAllStands)
{
    World outer;
    std::string notes;
    class Listener : public Component {
    public:
        std::string* m_notes = nullptr;
        void OnApplicationQuit() override { *m_notes = World::Current().FindObject("Ben")->Name(); }
    };
    {
        World world;
        world.Create("Ann").Add<Listener>().m_notes = &notes;
        world.Create("Ben");
    }
    EXPECT_EQ(notes, "Ben");
}

TEST(World, FixedStepsFollowGameTime)
{
    struct Case {
        double m_step, m_scale, m_seconds;
        int m_expected;
    };
    class Counter : public Component {
    public:
        int m_count = 0;
        void FixedUpdate() override { ++m_count; }
    };
    for (const Case& each : {Case{0.032, 1, 0.1, 3}, Case{0.032, 0.5, 0.1, 1}, Case{0.032, 0, 1, 0}, Case{0, 1, 1, 0}, Case{0.05, 1, 10, 5},
                             Case{0.5, 1, 1, 1}}) {
        World world;
        Counter& counter = world.Create("c").Add<Counter>();
        world.GetClock().SetFixedStep(each.m_step);
        world.GetClock().SetTimeScale(each.m_scale);
        world.Step(each.m_seconds);
        EXPECT_EQ(counter.m_count, each.m_expected) << each.m_step << " " << each.m_scale;
        const double ahead = world.Time() - world.GetClock().FixedTime(); // never more than a step, whatever was left out
        EXPECT_GE(ahead, -1e-9);
        EXPECT_LE(ahead, each.m_step);
    }
}

}
