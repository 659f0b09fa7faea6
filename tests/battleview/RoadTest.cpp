#include "battle/actors/Actor.h"
#include "battleview/road/RoadController.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/picture/Camera.h"
#include "engine/sound/AudioClip.h"
#include "engine/storage/Files.h"
#include "sound/SoundManager2D.h"
#include "Stage.h"
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <set>

using namespace engine;

static constexpr double FRAME = 1 / 60.;

class StageNumber : public Component, public BattleMission {
public:
    int m_index = 0;
    int GetCurrentStageIndex() const override { return m_index; }
    void Awake() override { Provide(this); }
    static const bool g_described;
};
const bool StageNumber::g_described = Describe<StageNumber>("StageNumber");

// A road with a camera that looks back along it.
struct Street {
    explicit Street(const std::string& place) : m_world({.content = "content"})
    {
        m_world.LoadScene(place);
        m_camera = &m_world.Create("Camera");
        m_camera->SetTag("MainCamera");
        m_camera->Add<Camera>();
        m_camera->GetTransform().SetLocalEulerAngles({15, 166, 0});
        m_world.Step(FRAME);
    }
    World m_world;
    SceneObject* m_camera;
    RoadController& Road() { return *RoadController::Instance(); }
};

static Vector3 EndOf(const RoadController::Section& section)
{
    return section.Transform->LocalPosition() + section.Transform->LocalRotation() * Vector3(0, 0, section.Length);
}

TEST(Road, RunsWithoutGapsAndNothingPopsUp)
{
    constexpr float SEEN_FROM = -340, SEEN_TO = 20; // what a camera that looks back sees
    std::set<std::string> places;
    const Value missions = ReadJson(ReadFile("content/tables/mission.json"));
    for (const Value& locale : missions["locales"].Items()) places.emplace(locale["environment"].AsText());
    EXPECT_GE(places.size(), 6u);
    for (const std::string& place : places) {
        SCOPED_TRACE(place);
        Street street(place);
        const auto& sections = street.Road().Sections();
        std::map<const Transform*, float> before;
        const Transform* const first = sections.front().Transform.Get();
        bool hasComeRound = false;
        for (int frame = 0; frame < 900; ++frame) {
            if (frame == 600) street.m_camera->GetTransform().SetLocalEulerAngles({15, 14, 0});
            for (const auto& section : sections) before[section.Transform.Get()] = section.Transform->LocalPosition().z;
            street.m_world.Step(FRAME);
            for (size_t i = 1; i < sections.size(); ++i)
                ASSERT_LT((EndOf(sections[i - 1]) - sections[i].Transform->LocalPosition()).Length(), 0.01f) << frame;
            ASSERT_LT(sections.front().Transform->LocalPosition().z, frame < 600 ? SEEN_FROM : 0);
            ASSERT_GT(EndOf(sections.back()).z, frame < 600 ? SEEN_TO : -SEEN_FROM);
            if (frame >= 600) continue;
            for (const auto& section : sections) {
                const float was = before.at(section.Transform.Get()), is = section.Transform->LocalPosition().z;
                if (std::abs(was - is) < 2) continue;
                hasComeRound |= section.Transform == first;
                EXPECT_LT(was + section.Length, SEEN_FROM);
                EXPECT_GT(is, SEEN_TO);
            }
        }
        EXPECT_TRUE(hasComeRound);
        EXPECT_EQ(street.m_world.Errors(), 0);
    }
}

TEST(Road, SinksOnlyFarAway)
{
    Street street("Highway");
    street.m_camera->GetTransform().SetLocalEulerAngles({14, 6, 0}); // as those who hunt look ahead
    for (int i = 0; i < 100; ++i) {
        street.m_world.Step(FRAME);
        for (const auto& section : street.Road().Sections())
            if (section.Transform->Position().z < 200)
                ASSERT_EQ(section.Transform->LocalScale().y, 1) << "a sign would come into the camera";
    }
}

TEST(Road, RunsFasterInLaterStages)
{
    Street street("Docks");
    StageNumber& stage = street.m_world.Create("mission").Add<StageNumber>();
    for (const auto& [index, speed, expected] :
         {std::tuple{0, 65.f, 65.f}, {1, 65.f, 90.f}, {2, 65.f, 115.f}, {7, 65.f, 130.f}, {3, 0.f, 0.f}}) {
        stage.m_index = index;
        street.Road().m_speed = speed;
        const auto anchor = street.Road().Sections()[size_t(street.Road().AnchorIndex())].Transform;
        const float start = anchor->LocalPosition().z;
        for (int i = 0; i < 6; ++i) street.m_world.Step(FRAME);
        EXPECT_NEAR((start - anchor->LocalPosition().z) / 6 / FRAME, expected, 0.1f) << "stage " << index << " at " << speed;
    }
}

TEST(Road, KnowsEachPlaceByItsDistance)
{
    Street street("Docks");
    for (int i = 0; i < 100; ++i) street.m_world.Step(FRAME);
    RoadController& road = street.Road();
    Quaternion rotation = road.GetPositionRotationAtDistance(-400).m_rotation;
    for (float distance = -400; distance < 400; distance += 0.5f) {
        const RoadController::Place place = road.GetPositionRotationAtDistance(distance);
        ASSERT_NEAR(road.GetDistanceTo(place.m_position), distance, 0.05f);
        ASSERT_LT(Quaternion::Angle(rotation, place.m_rotation), 0.1f) << "a car is jerked at " << distance;
        rotation = place.m_rotation;
    }
    EXPECT_NEAR(road.GetStraightDistanceTo(road.GetStraightPosition(-120)), -120, 0.01f);
}

TEST(Road, BringsTheEnemiesIn)
{
    Stage stage;
    stage.Enter("Docks");
    stage.Start({{"DocksMob1_R"}, {"DocksMob1_G"}, {"DocksMob1_B"}});
    Graph& graph = stage.Direct(R"(
        <state name="Start"> <Match3.TransitionRoadSpeed speed="50"/> <Match3.RoadEntrySequence start_offset="-180"/> <on event="FINISHED" to="Faster"/> </state>
        <state name="Faster"> <Match3.TransitionRoadSpeed speed="80" duration="4"/> <on event="FINISHED" to="Done"/> </state>
        <state name="Done"/>)");
    stage.Wait(0.1);
    const auto distance = [&](int enemy) {
        return (stage.Enemy(enemy).GetActor()->GetTransform().Position() - stage.Enemy(enemy).NormalPosition()).Length();
    };
    EXPECT_GT(distance(0), 150);
    EXPECT_EQ(graph.ActiveStateName(), "Faster");
    float last = distance(2);
    for (int frame = 0; frame < 240; ++frame) {
        stage.m_world.Step(FRAME);
        ASSERT_LT(distance(2), last + 0.001f) << frame;
        ASSERT_GT(distance(2), last - 8) << frame;
        last = distance(2);
    }
    for (int enemy = 0; enemy < 3; ++enemy) {
        EXPECT_NEAR(distance(enemy), 0, 0.01f);
        EXPECT_LT(Quaternion::Angle(stage.Enemy(enemy).GetActor()->GetTransform().Rotation(), stage.Enemy(enemy).NormalRotation()), 0.5f);
    }
    EXPECT_EQ(graph.ActiveStateName(), "Done");
    EXPECT_NEAR(RoadController::Instance()->m_speed, 80, 0.5f);
    EXPECT_EQ(stage.Errors(), 0);
}

TEST(Road, IsDrivenThroughTheGears)
{
    World world({.content = "content"});
    world.Step(1);
    world.Instantiate("Management/Audio");
    SceneObject& car = world.Create("Car", nullptr, false);
    car.Add<AudioSource>().SetClip(Assets::Load<AudioClip>("engine"));
    car.Add(*Type::Find("FakeEngine"));
    car.SetActive(true);
    world.Step(FRAME);
    const auto sources = SoundManager2D::Instance()->Owner().GetAll<AudioSource>();
    const auto engine = std::ranges::find_if(sources, [](const auto& source) { return source->IsPlaying(); });
    ASSERT_NE(engine, sources.end());
    double now = 0;
    for (const auto& [time, pitch] : {std::pair{0.1, 0.95f}, {9.9, 1.1f}, {10.2, 1.05f}, {20.2, 1.15f}, {29.9, 1.3f}, {30.3, 1.05f}}) {
        for (; now < time; now += 0.02) world.Step(0.02);
        EXPECT_NEAR((*engine)->Pitch(), pitch, 0.01f) << "after " << time;
    }
    car.SetActive(false);
    EXPECT_FALSE((*engine)->IsPlaying());
}
