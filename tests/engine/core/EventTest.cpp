#include "engine/core/Event.h"
#include "Probe.h"
#include <gtest/gtest.h>

namespace engine {

class Listener : public Component {
public:
    std::string m_heard;
    void OnNumber(int number) { m_heard += std::to_string(number); }
};

TEST(Event, CallsInOrderAndSkipsEndedOwners)
{
    World world;
    Listener& listener = world.Create("l").Add<Listener>();
    Event<int> event;
    event.Add(&listener, &Listener::OnNumber);
    event.Add(&listener, [&](int number) { listener.m_heard += char('a' + number); });
    event(1);
    EXPECT_EQ(listener.m_heard, "1b");
    event.Remove(&listener, &Listener::OnNumber);
    event(2);
    EXPECT_EQ(listener.m_heard, "1bc");
    world.DestroyNow(listener.Owner());
    event(3);
    EXPECT_EQ(listener.m_heard, "1bc");
    EXPECT_TRUE(event.IsEmpty());
}

TEST(Event, MayChangeWhileItRuns)
{
    Event<> event;
    std::string calls;
    const Action<> last = [&] { calls += "c"; };
    Action<> once;
    once = [&] {
        calls += "a";
        event.Remove(once);
        event.Remove(last);
        event.Add([&] { calls += "n"; });
    };
    event.Add(once);
    event.Add([&] { calls += "b"; });
    event.Add(last);
    event();
    EXPECT_EQ(calls, "ab");
    event();
    EXPECT_EQ(calls, "abbn");
}

TEST(Event, MayEndWhileItRuns)
{
    auto event = std::make_unique<Event<>>();
    std::string calls;
    event->Add([&] { event.reset(); });
    event->Add([&] { calls += "b"; });
    (*event)();
    EXPECT_EQ(calls, "b");
}

TEST(Event, ForgetsEndedOwnersThoughItIsNeverRaised)
{
    constexpr int VISITS = 1000;
    World world;
    const auto held = std::make_shared<int>();
    Event<> event;
    for (int visit = 0; visit < VISITS; ++visit) {
        const Object owner;
        event.Add(&owner, [held] {});
    }
    EXPECT_LT(held.use_count(), 10);
}

TEST(Action, IsEqualWhenTargetAndMethodAre)
{
    World world;
    Listener& a = world.Create("a").Add<Listener>();
    Listener& b = world.Create("b").Add<Listener>();
    EXPECT_EQ(Action<int>(&a, &Listener::OnNumber), Action<int>(&a, &Listener::OnNumber));
    EXPECT_NE(Action<int>(&a, &Listener::OnNumber), Action<int>(&b, &Listener::OnNumber));
    const Action<int> none;
    none(1);
    EXPECT_FALSE(none);
}

}
