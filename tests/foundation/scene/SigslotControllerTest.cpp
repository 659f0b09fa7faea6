/*
 * Sends numbered signals to five listeners and compares the order in which they answer, gathered
 * in one shared string. A slot is registered as a component plus a method name, so the method has
 * to be described under that name first. The later sends build on the registrations that the
 * earlier ones left behind.
 */
#include "foundation/scene/SigslotController.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include <gtest/gtest.h>

namespace ZT {

class Listener : public engine::Component {
public:
    static inline std::string g_calls;
    std::function<void()> m_act;
    void OnBucketUpdated(int number)
    {
        g_calls += Name() + std::to_string(number) + " ";
        if (m_act) m_act();
    }
    static const bool g_described;
};
const bool Listener::g_described =
    engine::Describe<Listener>("SigslotControllerTest.Listener").On<&Listener::OnBucketUpdated>("OnBucketUpdated");

TEST(SigslotController, ReachesEverySlotThatIsStillThere)
{
    engine::World world;
    std::vector<std::string> reports;
    Assert::SetReporter([&](Assert::Parameters parameters) { reports.push_back(parameters[1].second); });
    SigslotController& controller = world.Create("controller").Add<SigslotController>();
    std::vector<Listener*> slots;
    for (const char* name : {"a", "b", "c", "d", "e"}) {
        slots.push_back(&world.Create(name).Add<Listener>());
        SigslotController::RegisterSlot(*slots.back(), "OnBucketUpdated");
    }
    // The string is shared by the listeners, so it is emptied before the signal and holds just
    // this send afterwards.
    const auto sent = [&](int number) {
        Listener::g_calls.clear();
        controller.SendSignal("OnBucketUpdated", number);
        return Listener::g_calls;
    };
    controller.SendSignal("OnNothing");
    EXPECT_EQ(sent(1), "a1 b1 c1 d1 e1 ");
    // Runs in the middle of send 2. c is destroyed before its turn and is skipped, while a, taken
    // out and added again, now stands at the end and is reached a second time: "a2 b2 d2 e2 a2 ".
    slots[1]->m_act = [&] { // itself, one before it, and the next one's end
        SigslotController::UnRegisterSlot(*slots[1], "OnBucketUpdated");
        SigslotController::UnRegisterSlot(*slots[0], "OnBucketUpdated");
        world.DestroyNow(slots[2]->Owner());
        SigslotController::RegisterSlot(*slots[0], "OnBucketUpdated");
    };
    EXPECT_EQ(sent(2), "a2 b2 d2 e2 a2 ");
    EXPECT_EQ(sent(3), "d3 e3 a3 ");
    EXPECT_TRUE(reports.empty());

    // A second registration is reported but still takes effect, so d answers twice.
    SigslotController::RegisterSlot(*slots[3], "OnBucketUpdated");
    EXPECT_EQ(sent(4), "d4 e4 a4 d4 ");
    SigslotController::UnRegisterSlot(*slots[1], "OnBucketUpdated");
    SigslotController::RegisterSlot(controller, "OnBucketUpdated");
    EXPECT_EQ(sent(5), "d5 e5 a5 d5 ");
    EXPECT_EQ(reports, (std::vector<std::string>{"Object already added to signal SigslotControllerTest.Listener OnBucketUpdated",
                                                 "Object not added to signal SigslotControllerTest.Listener OnBucketUpdated 4",
                                                 "Cant find method OnBucketUpdated on ZT.SigslotController"}));
}

}
