#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/picture/MeshRenderer.h"
#include "foundation/scene/AnimationEvents.h"
#include "foundation/scene/AnimationHelper.h"
#include "foundation/scene/GlobalSceneObjectDictionary.h"
#include "foundation/scene/MessageRelays.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "foundation/scene/TrackedObject.h"
#include "foundation/spare/PhysicsUtils.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::Component;
using engine::Ref;
using engine::SceneObject;
using engine::World;
using namespace SceneObjectUtils;

class Key : public TrackedObject<Key> {};
class Lamp : public TrackedActiveObject<Lamp> {};

TEST(TrackedObjects, AreListedWhileTheyLiveOrShine)
{
    World world;
    std::vector<Key*> keys;
    std::vector<Lamp*> lamps;
    for (int i = 0; i < 3; ++i) {
        keys.push_back(&world.Create("key").Add<Key>());
        lamps.push_back(&world.Create("lamp").Add<Lamp>());
    }
    const auto& all = Key::GetInstances();
    world.DestroyNow(keys[1]->Owner());
    EXPECT_EQ(all, (std::vector<Ref<Key>>{keys[0], keys[2]}));
    lamps[0]->SetEnabled(false);
    EXPECT_EQ(Lamp::GetInstances(), (std::vector<Ref<Lamp>>{lamps[1], lamps[2]}));
    lamps[0]->SetEnabled(true);
    EXPECT_EQ(Lamp::GetInstances(), (std::vector<Ref<Lamp>>{lamps[1], lamps[2], lamps[0]}));
}

// Sets fields as content would.
static Component& Add(SceneObject& object, std::string_view type, std::initializer_list<std::pair<std::string_view, engine::Value>> fields)
{
    const bool wasActive = object.IsActiveSelf();
    object.SetActive(false);
    Component& component = object.Add(*engine::Type::Find(type));
    for (const auto& [name, value] : fields) component.GetType().FindField(name)->Set(&component, value);
    object.SetActive(wasActive);
    return component;
}

TEST(GlobalObjects, AreFoundByTheirKey)
{
    World world;
    world.GetLog().RemoveSinks();
    std::vector<std::string> lines;
    world.GetLog().AddSink([&](engine::eLog, std::string_view line) { lines.emplace_back(line); });
    SceneObject &early = world.Create("early"), &late = world.Create("late");
    Add(early, "ZT.GlobalSceneObject", {{"id", "button"}});
    world.Step(0.1);
    GlobalSceneObjectDictionary& dictionary = world.Create("registry").Add<GlobalSceneObjectDictionary>();
    EXPECT_FALSE(dictionary.Get("button"));
    EXPECT_TRUE(lines.empty());
    world.Step(0.1);
    EXPECT_EQ(dictionary.Get("button"), &early);
    Add(late, "ZT.GlobalSceneObject", {{"id", "button"}});
    world.Step(0.1);
    EXPECT_EQ(dictionary.Get("button"), &late);
    EXPECT_EQ(dictionary.GetComponent<GlobalSceneObject>("button"), late.Get<GlobalSceneObject>());
    world.DestroyNow(early);
    EXPECT_FALSE(dictionary.Get("button")) << "the key goes with whoever had it";
    EXPECT_FALSE(dictionary.GetComponent<Key>("button"));
    EXPECT_EQ(lines, (std::vector<std::string>{"Duplicate registration for global data dictionary key: button",
                                               "Failed to find global sceneobject button"}));
}

// root / (A / (1, 0, 3), " B " off / B, B)
class SceneWalks : public testing::Test {
protected:
    World m_world;
    SceneObject& m_root = m_world.Create("root");
    SceneObject& m_a = m_world.Create("A", &m_root);
    SceneObject& m_off = m_world.Create(" B ", &m_root, false);
    SceneObject& m_last = m_world.Create("B", &m_root);
};

TEST_F(SceneWalks, FindChildren)
{
    SceneObject& hidden = m_world.Create("B", &m_off);
    for (const char* name : {"1", "0", "3"}) m_world.Create(name, &m_a).Add<Key>();
    EXPECT_EQ(FindChildSceneObject(m_root, "B "), &m_off) << "blanks don't count";
    EXPECT_EQ(FindChildSceneObject(m_root, "B", false), &m_last);
    EXPECT_FALSE(FindChildSceneObject(m_root, "root")) << "never the parent itself";
    EXPECT_EQ(FindChildTransformContainingString(m_root, "B "), &m_off.GetTransform());
    const auto numbered = GetNumberedChildren<Key>(m_root);
    ASSERT_EQ(numbered.size(), 2u) << "a gap ends the list";
    EXPECT_EQ(numbered[0]->Name(), "0");

    Key& key = hidden.Add<Key>();
    EXPECT_EQ(GetChildComponent<Key>(m_root, " B"), &key);
    EXPECT_EQ(GetComponentInChildren<Key>(m_off, false), nullptr);
    EXPECT_EQ(FindComponentInParents(hidden, engine::Type::Of<Key>()), &key);
    EXPECT_TRUE(IsChildOf(hidden, m_root) && IsChildOf(m_root, m_root) && !IsChildOf(m_root, hidden));
    EXPECT_EQ(GetScenePath(hidden), "root/ B /B");
    EXPECT_LT(SortByName(m_a, m_last), 0);
    EXPECT_EQ(GetNumActiveChildren(m_root), 2);
    m_root.SetActive(false);
    EXPECT_EQ(GetNumActiveChildren(m_root), 0);
    EXPECT_EQ(GetNumActiveChildren(m_root, true), 2);
}

TEST_F(SceneWalks, ChangeWholeBranches)
{
    m_a.SetLayer(5);
    SetDefaultLayersRecursive(m_root, 3);
    EXPECT_EQ(m_a.Layer(), 5);
    EXPECT_EQ(m_off.Layer(), 3);
    ReplaceLayersRecursive(m_root, 5, 6);
    EXPECT_EQ(FindSceneObjectOnLayer(m_root, 6), &m_a);
    m_off.SetTag("car");
    m_root.SetTag("car");
    EXPECT_EQ(FindSceneObjectsWithTag(m_root, "car", true), (std::vector<Ref<SceneObject>>{&m_root, &m_off}));
    EXPECT_EQ(FindSceneObjectsWithTag(m_root, "car", false).size(), 1u);

    m_root.GetTransform().SetPosition({4, 0, 0});
    SceneObject& made = CreateChildAtOrgin(m_a, "made");
    EXPECT_EQ(made.GetTransform().Position(), engine::Vector3(4, 0, 0));

    SceneObject& source = m_world.Create("source");
    SceneObject &replacing = m_world.Create("made", &source), &added = m_world.Create("added", &source);
    replacing.GetTransform().SetLocalPosition({1, 1, 1});
    MoveAndReplaceChildSceneObjects(m_root, "A", &source);
    m_world.Step(0.1);
    ASSERT_EQ(m_a.ChildCount(), 2u);
    EXPECT_EQ(m_a.Find("made"), &replacing);
    EXPECT_EQ(replacing.GetTransform().LocalPosition(), engine::Vector3(1, 1, 1));
    EXPECT_EQ(added.Parent(), &m_a);
    MoveAndReplaceChildSceneObjects(m_root, "nowhere", &source);
    ActivateChildren(m_root, true);
    EXPECT_TRUE(m_off.IsActive());
}

TEST(SmallComponents, DoTheirOneThing)
{
    World world;
    SceneObject &object = world.Create("object"), &other = world.Create("other", nullptr, false);
    Add(object, "ZT.DisableAfterTime", {{"seconds", 1}});
    for (int i = 0; i < 8; ++i) world.Step(0.1);
    object.SetActive(false);
    object.SetActive(true);
    for (int i = 0; i < 8; ++i) world.Step(0.1);
    EXPECT_TRUE(object.IsActive()) << "waits anew";
    for (int i = 0; i < 3; ++i) world.Step(0.1);
    EXPECT_FALSE(object.IsActive());

    Add(other, "ZT.EnableOnPlatforms", {{"android", false}});
    for (int i = 0; i < 2; ++i) {
        other.SetActive(true);
        EXPECT_FALSE(other.IsActive());
    }

    SceneObject& locked = world.Create("locked");
    Add(locked, "ZT.LockPosition", {{"y", true}, {"position", engine::Vector3(9, 2, 9)}});
    locked.GetTransform().SetPosition({5, 5, 5});
    world.Step(0.1);
    EXPECT_EQ(locked.GetTransform().Position(), engine::Vector3(5, 2, 5));

    SceneObject& doomed = world.Create("doomed", nullptr, false);
    doomed.Add(*engine::Type::Find("ZT.DestroyOnAwake"));
    const Ref<SceneObject> end = &doomed;
    doomed.SetActive(true);
    world.Step(0.1);
    EXPECT_FALSE(end);
}

TEST(Relays, PassOnWhatTouchesThem)
{
    World world;
    SceneObject& car = world.Create("car");
    car.Add<engine::RigidBody>();
    auto& relay = car.Add<RelayCollisionMessages>();
    auto& triggers = car.Add<RelayTriggerMessages>();
    std::string notes;
    relay.m_collisionEnterEvents.Add(&relay,
                                     [&](const engine::Value& with, Ref<SceneObject> owner) { notes += with.ToText() + owner->Name(); });
    triggers.m_triggerExitEvents.Add(&relay, [&](const engine::Value&, Ref<SceneObject> owner) { notes += " exit" + owner->Name(); });
    world.Step(0.1);
    car.Send("OnCollisionEnter", "wall");
    car.Send("OnCollisionExit", "wall");
    car.Send("OnTriggerExit", "wall");
    EXPECT_EQ(notes, "wallcar exitcar");
}

TEST(Physics, BoxesAndTheirInertia)
{
    World world;
    engine::RigidBody& body = world.Create("car").Add<engine::RigidBody>();
    body.m_mass = 12;
    const engine::Vector3 inertia = PhysicsUtils::DimensionsToInertia(body, {1, 2, 3});
    EXPECT_EQ(inertia, engine::Vector3(13, 10, 5));
    EXPECT_EQ(PhysicsUtils::InertiaToDimensions(body, inertia), engine::Vector3(1, 2, 3));
    body.m_shapeInertia = inertia;
    PhysicsUtils::ScaleInertia(body, {2, 1, 1});
    EXPECT_EQ(body.m_inertiaTensor, engine::Vector3(13, 13, 8));
}

TEST(Animations, ArePosedByNameOrNumber)
{
    World world({.content = "tests/foundation/content"});
    SceneObject& object = *world.Instantiate("Riser").Find("Moved");
    AnimationHelper& helper = *object.Get<AnimationHelper>();
    engine::ClipPlayer& player = *object.Get<engine::ClipPlayer>();
    auto place = [&] { return object.GetTransform().LocalPosition(); };
    ASSERT_EQ(helper.AnimationClips.size(), 2u);
    helper.SampleClip("rise", 0.25f, false);
    EXPECT_NEAR(place().y, 2.5f, 1e-5);
    helper.SampleClipByIndex(1, 0.5f);
    EXPECT_EQ(place(), engine::Vector3(2, place().y, 0));
    helper.SampleClip("nothing", 1, true);
    EXPECT_NEAR(place().y, 2.5f, 1e-5);
    EXPECT_FALSE(player.IsPlaying());
    helper.SampleClip("rise", 0.5f, true);
    EXPECT_FALSE(helper.UpdateAndSample("rise", 0.25f));
    EXPECT_TRUE(helper.UpdateAndSample(0, 0.25f));
    EXPECT_NEAR(place().y, 10, 1e-5);
    helper.PlayClip("rise");
    helper.PlayClipByIndex(1);
    EXPECT_TRUE(player.IsPlaying("slide") && !player.IsPlaying("rise"));
    SetAnimationTime(object, 0.5f);
    EXPECT_EQ(player.Find("slide")->Time(), 0.5f);
}

TEST(Animations, SendEventsToGraphsAndSounds)
{
    World world({.content = "tests/foundation/content"});
    SceneObject& object = world.Instantiate("Riser");
    std::vector<std::string> sounds;
    AnimationEventSoundPlayer::SetPlayer([&](const std::string& id) { sounds.push_back(id); });
    object.Find("Moved")->Get<engine::ClipPlayer>()->Play();
    for (int i = 0; i < 7; ++i) world.Step(0.1);
    object.Find("Moved")->Send("SendEngineEvent", "boom");
    object.Find("Moved")->Send("SendEngineEvent", "nobody");
    EXPECT_EQ(sounds, (std::vector<std::string>{"pop", "boom"}));
    EXPECT_EQ(object.Get<engine::Graph>()->ActiveStateName(), "Twice") << "both receivers were told";
}

TEST_F(SceneWalks, ChangeWhatIsSeen)
{
    EXPECT_EQ(GetMeshBounds(m_root).m_extents, engine::Vector3());
    for (SceneObject* object : {&m_root, &m_a, &m_off}) {
        engine::MeshRenderer& renderer = object->Add<engine::MeshRenderer>();
        const engine::Field& size = *renderer.GetType().FindField("size");
        size.m_read(reinterpret_cast<char*>(&renderer) + size.m_offset, "2", {});
    }
    m_a.GetTransform().SetPosition({3, 0, 0});
    m_off.GetTransform().SetPosition({0, 8, 0});
    EXPECT_EQ(GetMeshBounds(m_root).Max(), engine::Vector3(4, 1, 1));
    EXPECT_EQ(GetMeshBounds(m_root, true).Max(), engine::Vector3(4, 9, 1));
    EXPECT_EQ(FindFirstChildRenderer(m_off), m_off.Get<engine::Renderer>());
    SwitchShader(m_root, "Paint");
    SetMaterialAlpha(m_root, 0.5f);
    EXPECT_EQ(m_a.Get<engine::Renderer>()->GetMaterial()->Shader(), "Paint");
    EXPECT_EQ(m_off.Get<engine::Renderer>()->GetMaterial()->MainColor().a, 0.5f);
    EXPECT_NE(m_root.Get<engine::Renderer>()->GetMaterial()->Shader(), "Paint");
    ToggleRendering(m_root, false);
    EXPECT_FALSE(m_root.Get<engine::Renderer>()->IsEnabled() || m_off.Get<engine::Renderer>()->IsEnabled());
    RelayVisibilityMessages& relay = AddRelayVisibilityComponent(m_root);
    EXPECT_EQ(&relay, &AddRelayVisibilityComponent(m_root));

    EXPECT_FALSE(FindCameraForLayer(5));
    m_world.Create("first").Add<engine::Camera>().SetCullingMask(1);
    engine::Camera& second = m_world.Create("second").Add<engine::Camera>();
    second.SetCullingMask(1 << 5);
    EXPECT_EQ(FindCameraForLayer(37), &second);
}

}
