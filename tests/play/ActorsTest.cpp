// Vehicles as the battle uses them: they stand on the road, have the places that others look for, and hit when the table of enemies says.
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/motion/Animator.h"
#include "engine/motion/TimelinePlayer.h"
#include "engine/physics/BoxCollider.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/storage/Files.h"
#include <gtest/gtest.h>
#include <set>

using namespace engine;

class ContactWatch : public Component {
public:
    double m_heard = -1;
    void Hear() { m_heard = World::Current().Time(); }
    static const bool g_described;
};
const bool ContactWatch::g_described = Describe<ContactWatch>("ContactWatch").On<&ContactWatch::Hear>("AttackContact");

static Value Table(const std::string& name) { return ReadJson(ReadFile("content/tables/" + name + ".json")); }

static void ExpectStandsOnTheRoad(SceneObject& vehicle, std::initializer_list<const char*> places)
{
    for (const char* place : places) EXPECT_TRUE(vehicle.Find(place)) << vehicle.Name() << " has no " << place;
    ASSERT_TRUE(vehicle.Get<BoxCollider>()) << vehicle.Name();
    Bounds all;
    for (const Ref<MeshRenderer>& mesh : vehicle.GetAllBelow<MeshRenderer>()) {
        EXPECT_TRUE(mesh->SharedMaterial()) << vehicle.Name() << ": " << mesh->Name() << " can't flash when it is hit";
        all.Encapsulate(mesh->WorldBounds());
    }
    EXPECT_NEAR(all.Min().y, 0, 0.03f) << vehicle.Name();
    const Vector3 middle = vehicle.Get<BoxCollider>()->Centre(), size = vehicle.Get<BoxCollider>()->Size();
    EXPECT_NEAR(middle.y, size.y / 2, 0.01f) << vehicle.Name();
    EXPECT_NEAR(size.z, all.m_extents.z * 2, 1.3f) << vehicle.Name();
}

TEST(Actors, HeroesHaveTheirCars)
{
    World world({.content = "content"});
    const Value cars = Table("cars")["cars"];
    for (const auto [id, car] : cars.Entries()) {
        SceneObject& vehicle = world.Instantiate("Actors/HeroVehicles/" + std::string(car["vehicle_prefab"].AsText()));
        ExpectStandsOnTheRoad(vehicle, {"Pivot/Chassis/Body/projectile_source", "Pivot/Chassis/FrontWheels", "Pivot/Chassis/RearWheels"});
        const Ref<MeshRenderer> body = vehicle.Find("Pivot/Chassis/Body")->Get<MeshRenderer>();
        EXPECT_EQ(body->SharedMaterial()->Path(), "Actors/" + std::string(car["element"].AsText())) << id;
        world.DestroyNow(vehicle);
    }
    EXPECT_EQ(world.Errors() + world.GetLog().Count(eLog::Error), 0);
}

TEST(Actors, EnemiesHitWhenTheirTableSays)
{
    World world({.content = "content"});
    const Value table = Table("enemy");
    std::set<std::string_view> templates;
    for (const auto [id, enemy] : table["enemies"].Entries()) templates.insert(enemy["vehicle_prefab"].AsText());
    for (const std::string_view name : templates) {
        SceneObject& vehicle = world.Instantiate("Actors/" + std::string(name));
        ExpectStandsOnTheRoad(vehicle, {"Pivot/Chassis/Body/projectile_source", "Pivot/Chassis/FrontWheels", "Pivot/Chassis/RearWheels",
                                        "PlinthRoot/default"});
        const Ref<Animator> animator = vehicle.Get<Animator>();
        for (const char* parameter : {"Mirror", "IdleSpeed", "IdleOffset"}) EXPECT_TRUE(animator->HasParameter(parameter)) << name;

        double contact = -1;
        for (const auto& clip : animator->Controller()->Clips())
            for (const Value& timing : table["anim_timings"].Items())
                if (contact < 0 && timing["clip_name"].AsText() == clip->Name()) contact = timing["contact_delay"].ToDouble();
        ASSERT_GT(contact, 0) << name;
        ContactWatch& watch = vehicle.Add<ContactWatch>();
        const double start = world.Time();
        vehicle.Find("Attack")->Get<TimelinePlayer>()->Play();
        for (int i = 0; i < 100; ++i) world.Step(0.02);
        EXPECT_NEAR(watch.m_heard - start, contact, 0.05) << name;
        for (const char* timeline : {"Special", "Hit", "Death"}) vehicle.Find(timeline)->Get<TimelinePlayer>()->Play();
        for (int i = 0; i < 100; ++i) world.Step(0.02);
        world.DestroyNow(vehicle);
    }
    EXPECT_EQ(templates.size(), 17u);
    EXPECT_EQ(world.Errors() + world.GetLog().Count(eLog::Error), 0);
}
