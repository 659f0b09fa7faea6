// Components that content wires up, in one small yard.
#include "engine/core/World.h"
#include "engine/picture/MeshRenderer.h"
#include "foundation/scene/MessageRelays.h"
#include "foundation/spare/TemplateProxies.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::SceneObject;
using engine::Value;

// Notes each message it gets as words in m_notes, so the order and number of messages can be
// compared as one text. The handlers are reached by the names given in the description; they can
// be private because the initialiser of g_described has the class's own access.
class YardListener : public engine::Component {
public:
    std::string m_notes;
    static const bool g_described;

private:
    void OnCollisionEnter(Value other) { m_notes += "hit by " + dynamic_cast<Component*>(other.AsReference())->Name() + " "; }
    void OnCollisionExit() { m_notes += "left "; }
    void OnBecameVisible() { m_notes += "seen "; }
    void Miss() { m_notes += "missed "; }
};
const bool YardListener::g_described = engine::Describe<YardListener>("YardTest.Listener")
                                           .On<&YardListener::OnCollisionEnter>("OnCollisionEnter")
                                           .On<&YardListener::OnCollisionExit>("OnCollisionExit")
                                           .On<&YardListener::OnBecameVisible>("OnBecameVisible")
                                           .On<&YardListener::Miss>("Miss");

class Yard : public testing::Test {
protected:
    // A missing name would be dereferenced as null, so a check that something is gone has to ask
    // Find itself.
    SceneObject& At(std::string_view name) { return *m_yard.Find(name); }
    // The step lets the world act on the new place before the caller checks the outcome.
    void MoveCar(float z)
    {
        At("Car").GetTransform().SetPosition({0, 0, z});
        m_world.Step(0.033);
    }
    // The order of these members matters: the yard is made in the world, and the notes belong to a
    // component inside the yard.
    engine::World m_world{{.content = "tests/foundation/content"}};
    SceneObject& m_yard = m_world.Instantiate("Yard");
    std::string& m_notes = At("Listener").Add<YardListener>().m_notes;
};

TEST_F(Yard, GatesSwitchWhatTheyAreToldTo)
{
    std::string notes;
    At("Gate").Get<RelayTriggerMessages>()->m_triggerEnterEvents.Add(
        &m_yard, [&](const Value&, engine::Ref<SceneObject> owner) { notes += owner->Name(); });
    MoveCar(5);
    EXPECT_FALSE(At("Lamp").IsActive());
    MoveCar(0.5f);
    EXPECT_TRUE(At("Lamp").IsActive());
    EXPECT_FALSE(At("Barrier").IsActive());
    EXPECT_EQ(notes, "Lamp");
}

TEST_F(Yard, TouchesAndSightArePassedOn)
{
    MoveCar(9.5f); // where a ghost stands in the wall
    MoveCar(20);
    EXPECT_EQ(m_notes, "hit by Wall left ");
    m_notes.clear();
    engine::MeshRenderer& barrier = *At("Barrier").Get<engine::MeshRenderer>();
    // Only changes are passed on: the second seen round adds nothing, the third adds "missed" and
    // the fourth "seen" again. Disabling the renderer while it is seen then adds the last
    // "missed".
    for (const bool isSeen : {true, true, false, true}) {
        if (isSeen) barrier.MarkSeen();
        engine::Visible::ReportSeen();
    }
    barrier.SetEnabled(false);
    EXPECT_EQ(m_notes, "seen missed seen missed ");
}

TEST_F(Yard, PlaceholdersGiveWayToTheirTemplates)
{
    // Taken first, because the proxy is gone after ApplyTemplate and the copy must stand at the
    // same index.
    const int place = At("Proxy").SiblingIndex();
    At("Proxy").Get<TemplateProxy>()->ApplyTemplate();
    SceneObject& copy = At("Barrier_Proxy");
    EXPECT_EQ(copy.SiblingIndex(), place);
    EXPECT_EQ(copy.GetTransform().Position(), engine::Vector3(3, 0, 0));
    EXPECT_TRUE(copy.Get<TemplateProxy>() && copy.Get<engine::MeshRenderer>());
    EXPECT_FALSE(m_yard.Find("Proxy"));

    SceneObject& copies = At("Copies");
    copies.Get<ReferencedChildren>()->Apply();
    copies.Get<ReferencedModel>()->Apply();
    ASSERT_EQ(copies.ChildCount(), 2u);
    EXPECT_EQ(copies.Find("Wheel")->GetTransform().LocalPosition(), engine::Vector3(1, 0, 0));
    EXPECT_EQ(copies.Get<engine::MeshRenderer>()->SharedMesh(), At("Barrier").Get<engine::MeshRenderer>()->SharedMesh());
}

}
