/*
 * Places boxes by hand and checks what rays hit and which touch events a component hears.
 * TouchNoter writes each event down as text, and the fixture Touching moves a car between a gate
 * and a wall, stepping the world once per place. The boxes are one unit wide, so unturned ones in
 * a row touch when their centres are less than 1 apart.
 */
#include "engine/core/World.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/spare/TriggerBox.h"
#include <gtest/gtest.h>

namespace engine {

TEST(BoxCollider, IsHitWhereItStandsNow)
{
    World world;
    SceneObject &near = world.Create("near"), &far = world.Create("far"), &aside = world.Create("aside"), &other = world.Create("other");
    // Added with the far one first, so the order of the hits has to come from their distance.
    for (SceneObject* object : {&far, &near, &aside, &other}) object->Add<BoxCollider>();
    near.GetTransform().SetPosition({0, 0, 5});
    far.GetTransform().SetPosition({0, 0, 10});
    aside.GetTransform().SetPosition({0.8f, 0, 7});
    other.GetTransform().SetPosition({0, 0, 2});
    other.SetLayer(5);
    const Ray ray{{0, 0, 0}, {0, 0, 1}};
    // "other" stands nearest but on layer 5, so it is left out; "aside" begins at x = 0.8 - 0.5 =
    // 0.3 and is missed.
    std::vector<BoxCollider::Hit> hits = BoxCollider::RaycastAll(ray, 1);
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].m_collider->Name(), "near");
    EXPECT_FLOAT_EQ(hits[0].m_distance, 4.5f);
    EXPECT_EQ(hits[1].m_point, Vector3(0, 0, 9.5f));
    aside.GetTransform().SetEulerAngles({0, 0, 45}); // its corner reaches further
    // Twice the size and turned by 45 degrees, it reaches 1.41 sideways, more than 0.8, and its
    // front is at 7 - 1 = 6.
    aside.GetTransform().SetLocalScale({2, 2, 2});
    near.SetActive(false);
    hits = BoxCollider::RaycastAll(ray, 1);
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].m_collider->Name(), "aside");
    EXPECT_FLOAT_EQ(hits[0].m_distance, 6);
    // The limit of 6.5 keeps the hit at 6 and drops the one at 9.5.
    EXPECT_EQ(BoxCollider::RaycastAll(ray, 1, 6.5f).size(), 1u);
}

class TouchNoter : public Component {
public:
    std::string m_notes;
    void Note(std::string_view what, const Value& other)
    {
        const auto* box = dynamic_cast<Component*>(other.AsReference());
        m_notes += fmt::format("{}{} ", what, box ? box->Name() : "?");
    }
    void OnTriggerEnter(Value other) { Note("in ", other); }
    void OnTriggerStay(Value other) { Note("still ", other); }
    void OnTriggerExit(Value other) { Note("out ", other); }
    void OnCollisionEnter(Value other) { Note("hits ", other); }
    void OnCollisionExit(Value other) { Note("leaves ", other); }
    static const bool g_described;
};
// Runs during static initialisation, so the handlers are bound to their event names before a test
// starts.
const bool TouchNoter::g_described = Describe<TouchNoter>("PhysicsTest.TouchNoter")
                                         .On<&TouchNoter::OnTriggerEnter>("OnTriggerEnter")
                                         .On<&TouchNoter::OnTriggerStay>("OnTriggerStay")
                                         .On<&TouchNoter::OnTriggerExit>("OnTriggerExit")
                                         .On<&TouchNoter::OnCollisionEnter>("OnCollisionEnter")
                                         .On<&TouchNoter::OnCollisionExit>("OnCollisionExit");

class Touching : public testing::Test {
protected:
    Touching()
    {
        m_gate.Add<TriggerBox>();
        m_car.Add<RigidBody>();
        for (SceneObject* object : {&m_car, &m_wall}) object->Add<BoxCollider>();
        m_wall.GetTransform().SetPosition({0, 0, 10});
    }
    // What the gate and the car hear while the car stands there.
    std::string CarAt(float z)
    {
        m_car.GetTransform().SetPosition({0, 0, z});
        m_world.Step(0.033);
        // Takes the notes and empties them, so each call tells of its own step alone.
        return std::exchange(m_gateNotes.m_notes, "") + "| " + std::exchange(m_carNotes.m_notes, "");
    }
    // Declared first, since the references below are initialised from it, and the notes from the
    // objects.
    World m_world;
    SceneObject &m_gate = m_world.Create("gate"), &m_car = m_world.Create("car"), &m_wall = m_world.Create("wall");
    TouchNoter &m_gateNotes = m_gate.Add<TouchNoter>(), &m_carNotes = m_car.Add<TouchNoter>();
};

TEST_F(Touching, IsToldAsItBeginsLastsAndEnds)
{
    EXPECT_EQ(CarAt(-5), "| ");
    EXPECT_EQ(CarAt(-0.9f), "in car | ");
    EXPECT_EQ(CarAt(0.9f), "still car | ");
    // The car now spans 9 to 10 and the wall begins at 9.5; the gate is left in the same step.
    EXPECT_EQ(CarAt(9.5f), "out car | hits wall ");
    EXPECT_EQ(CarAt(20), "| leaves wall ");
    // From here the car may stand right in the wall without an event.
    m_car.Get<BoxCollider>()->Ignore(*m_wall.Get<BoxCollider>());
    EXPECT_EQ(CarAt(10), "| ");
}

TEST_F(Touching, GoesByTheBoxesAsTheyStand)
{
    m_gate.GetTransform().SetEulerAngles({0, 45, 0}); // a corner points at the car
    // The gate's corner reaches 0.707 and the car begins at 1.15 - 0.5 = 0.65, so they overlap.
    EXPECT_EQ(CarAt(1.15f), "in car | ");
    m_car.GetTransform().SetEulerAngles({0, 45, 0}); // now side by side
    // Both turned alike, their centres are 1.45 * 0.707 = 1.03 apart along the sides, just over 1.
    EXPECT_EQ(CarAt(1.45f), "out car | ");
    // The centres are 1.13 apart along the sides, so the boxes are clear, although upright bounds
    // around them would overlap. Touched is asked without a step in between.
    m_car.GetTransform().SetPosition({0.8f, 0, 0.8f});
    EXPECT_EQ(m_gate.Get<BoxCollider>()->Touched().size(), 0u);
}

}
