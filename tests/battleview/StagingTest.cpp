/*
 * Stages battles with graphs, timelines and templates written as inline XML, then checks where the
 * actors and cars stand at chosen moments. The fixture starts a battle with three enemies, which
 * the tests reach as ENEMY_0 to ENEMY_2 or through Enemy(index). A test first builds its objects
 * and directs them, then lets time pass by stepping the world, and only then reads transforms and
 * state names. Time moves by simulated frames alone, so an expected position follows from speed
 * times time, with a tolerance of a few frames where something is still moving.
 */
#include "battle/actors/Actor.h"
#include "battle/actors/ActorController.h"
#include "battleview/road/RoadController.h"
#include "battleview/road/RoadVehicleIdleMovement.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Spline.h"
#include "engine/motion/TimelinePlayer.h"
#include "Stage.h"
#include <gtest/gtest.h>

using namespace engine;

static constexpr double FRAME = 1 / 60.;

// The health is fixed so that the tests know what kills: the 5000 damage dealt further down is
// five times these 1000.
static MissionEnemy Gang(const std::string& id)
{
    MissionEnemy enemy{id};
    enemy.m_health = 1000;
    return enemy;
}

struct Staging : testing::Test, Stage {
    Staging() { Start({Gang("DocksMob1_R"), Gang("DocksMob1_G"), Gang("DocksMob1_B")}); }
    // The fixture is destroyed after each test, even one that an ASSERT left early, so every test
    // here also demands that no errors were counted.
    ~Staging() { EXPECT_EQ(Errors(), 0); }
    // Looks the actor up at each call and follows the pointer unchecked, so the name has to belong
    // to an actor of the running battle.
    Transform& PlaceOf(const std::string& actor) { return ActorController::Instance()->GetActor(actor)->GetTransform(); }
};

// Placeholders that move as their clip says, from z = 0 to 20 within a second; the second enemy follows the child of its own.
static SceneObject& MakeArrival(Staging& stage)
{
    // The two placeholders move along different axes, so an actor that follows the wrong one is
    // noticed. Being linear, the clip puts them at 20 * 0.5 = 10 after half a second.
    stage.Write("clips/Arrival.xml", R"(<clip length="1"> <key path="ENEMY_0" set="position.z" ease="linear" at="0 1" to="0 20"/>
        <key path="ENEMY_1" set="position.x" ease="linear" at="0 1" to="0 20"/> </clip>)");
    SceneObject& arrival = stage.m_world.Create("Arrival");
    // NOBODY is a placeholder without an actor and has to be put up with. ENEMY_2 is the opposite
    // case, an actor without a placeholder. The order matters, since Child(0) and Child(1) are
    // used below.
    for (const char* name : {"ENEMY_0", "ENEMY_1", "NOBODY"}) stage.m_world.Create(name, &arrival);
    // The quarter turn shows where an actor's heading comes from: 90 if it is taken from the
    // placeholder, 0 if the actor faces its way along z.
    arrival.Child(0).GetTransform().SetLocalEulerAngles({0, 90, 0});
    // The seat is raised by 3, so a height of 3 proves that the actor follows this child and not
    // the placeholder itself.
    stage.m_world.Create("Seat", &arrival.Child(1)).GetTransform().SetLocalPosition({0, 3, 0});
    ClipPlayer& player = arrival.Add<ClipPlayer>();
    // The clip has to wait for an action or a timeline to play it, or it would have run on before
    // the test begins to count.
    player.SetPlaysAutomatically(false);
    player.AddClip(Assets::Load<Clip>("Arrival"));
    return arrival;
}

TEST_F(Staging, ActorsFollowTheirPlaceholders)
{
    SceneObject& arrival = MakeArrival(*this);
    const Vector3 third = PlaceOf("ENEMY_2").Position();
    // half is the expected place after about half a second, end the one after the clip. Playing
    // gives 10 and then 20. Sampling at 0.25 gives 20 * 0.25 = 5 at once and stays there, and
    // skipping goes straight to 20.
    for (const auto& [action, half, end] :
         {std::tuple{R"(<Match3.ActorGroupAnimation clip="Arrival" faces_way="true"/>)", 10.f, 20.f},
          {R"(<Match3.LayoutActorGroupAnimation clip="Arrival"> <layout is="elsewhere" clip="None"/> </Match3.LayoutActorGroupAnimation>)",
           10, 20},
          {R"(<Match3.SampleActorGroupAnimation clip="Arrival" at="0.25"/>)", 5, 5},
          {R"(<Match3.SkipActorGroupAnimation clip="Arrival"/>)", 20, 20}}) {
        SCOPED_TRACE(action);
        Graph& graph = Direct(
            fmt::format(R"(<state name="Start"> {} <on event="FINISHED" to="Done"/> </state> <state name="Done"/>)", action), &arrival);
        // With the loop below this makes 31 frames, or 0.52 seconds. A frame moves the placeholder
        // by 20 / 60 = 0.33, so the tolerance of 0.7 allows for two frames.
        m_world.Step(FRAME);
        for (int i = 0; i < 30; ++i) m_world.Step(FRAME);
        EXPECT_NEAR(PlaceOf("ENEMY_0").Position().z, half, 0.7f);
        // Equal numbers mark an action that is over at once, so its graph must have moved on
        // already, while a playing clip still holds Start.
        EXPECT_EQ(graph.ActiveStateName(), half == end ? "Done" : "Start");
        // 31 + 35 = 66 frames are 1.1 seconds, just past the clip's length of 1.
        for (int i = 0; i < 35; ++i) m_world.Step(FRAME);
        EXPECT_EQ(graph.ActiveStateName(), "Done");
        EXPECT_NEAR(PlaceOf("ENEMY_0").Position().z, end, 0.001f);
        EXPECT_NEAR(PlaceOf("ENEMY_1").Position().x, end, 0.001f);
        EXPECT_NEAR(PlaceOf("ENEMY_1").Position().y, 3, 0.001f);
        EXPECT_NEAR(PlaceOf("ENEMY_0").EulerAngles().y, std::string_view(action).find("faces_way") == std::string_view::npos ? 90 : 0,
                    0.1f);
        // The four cases share one arrival, so this graph has to go before the next one is
        // directed over the same object.
        m_world.DestroyNow(graph);
    }
    EXPECT_EQ(PlaceOf("ENEMY_2").Position(), third);
}

TEST_F(Staging, GraphsDirectSingleActors)
{
    SceneObject& way = m_world.Create("Way");
    // The two children are the ends of the way, 50 apart, and the "." in the graph means the
    // object it runs on, which is why Direct is given the way.
    way.Add<Spline>();
    m_world.Create("From", &way);
    m_world.Create("To", &way).GetTransform().SetLocalPosition({0, 0, 50});
    Graph& graph = Direct(R"(
        <state name="Start"> <Match3.ActorFollowSpline actor="ENEMY_0" spline="." speed="10"/> <on event="FINISHED" to="Hide"/> </state>
        <state name="Hide"> <Match3.ActivateActorChild actor="ENEMY_1" child="Pivot" active="false"/> <on event="FINISHED" to="Alive"/> </state>
        <state name="Alive"> <Match3.IsActorDead actor="ENEMY_2" event="ON_DEAD" every_frame="true"/> <on event="ON_DEAD" to="Dead"/> </state>
        <state name="Dead"> <Match3.IsActorAlive actor="ENEMY_1" event="ON_ALIVE"/> <on event="ON_ALIVE" to="Done"/> </state>
        <state name="Done"/>)",
                          &way);
    // At speed 10 the way of 50 takes 5 seconds, so after 4.8 the actor is at 48 and still under
    // way.
    Wait(4.8);
    EXPECT_EQ(graph.ActiveStateName(), "Start");
    EXPECT_NEAR(PlaceOf("ENEMY_0").Position().z, 48, 0.6f);
    // At 5.2 seconds the way is done. Hiding the child ends at once, so the graph has already
    // passed through Hide and waits in Alive for a death.
    Wait(0.4);
    EXPECT_EQ(graph.ActiveStateName(), "Alive");
    EXPECT_FALSE(ActorController::Instance()->GetActor("ENEMY_1")->Owner().Find("Pivot")->IsActive());
    Game().InstantDamage(*Enemy(2).GetBattleActor(), nullptr, 5000, eHitType::TILE, eAttackStrength::NORMAL, false);
    // The death is noticed because every_frame keeps looking. ENEMY_1 still lives, so Dead is left
    // again within these few frames.
    Wait(0.1);
    EXPECT_EQ(graph.ActiveStateName(), "Done");
}

TEST_F(Staging, CarsDriftUntilTheyAreToldToStop)
{
    Direct(R"(
        <state name="Start"> <Match3.AddVehicleIdleBehaviour/> <Wait seconds="60"/> <on event="FINISHED" to="Stop"/> </state>
        <state name="Stop"> <Match3.StopVehicleIdleBehaviour centre_time="2"/> </state>)");
    const Transform& car = Game().PlayerActors().at(0)->VehicleRoot()->GetTransform();
    // Both begin at 0, so a car that drifts to one side only leaves the other at 0 and fails the
    // check for 0.3 each way.
    float least = 0, most = 0;
    Vector3 last = car.LocalPosition();
    // 59 seconds end just before the graph's wait of 60, so the car is drifting in all of these
    // frames.
    for (int i = 0; i < 59 * 60; ++i) {
        m_world.Step(FRAME);
        const Vector3 now = car.LocalPosition();
        ASSERT_LE(std::abs(now.x), 0.3f);
        // 0.04 a frame is 2.4 a second. ASSERT ends the test at the first bad frame instead of
        // reporting thousands.
        ASSERT_LT((now - last).Length(), 0.04f) << "it jumps";
        least = std::min(least, now.z);
        most = std::max(most, now.z);
        last = now;
    }
    EXPECT_TRUE(least < -0.3f && least >= -1 && most > 0.3f && most <= 1) << least << " " << most;
    // 59 + 3.2 = 62.2 seconds: 60 of waiting, 2 of centring and a little to spare. The comparison
    // is exact, so the car must end on the centre and not merely near it.
    Wait(3.2);
    EXPECT_EQ(car.LocalPosition(), Vector3());
    // The car must also stay there and not begin to drift again.
    Wait(3);
    EXPECT_EQ(car.LocalPosition(), Vector3());
}

TEST_F(Staging, BeatenBikesSwerveOffTheRoad)
{
    for (const auto& [enemy, roadside] : {std::pair{0, 7.f}, {2, -7.f}}) { // over the columns on the left, and on the right
        // Taken before the sequence starts, because the way back is measured from here, whereas
        // the roadside is a fixed x.
        const Vector3 start = Enemy(enemy).GetActor()->GetTransform().Position();
        Direct(R"(<state name="Start"> <Match3.BikeDeathSequence/> </state>)", &Enemy(enemy).GetActor()->Owner());
        // After 1.3 seconds the bike is roughly at the roadside. After 2.4 it must be there
        // exactly, and 150 behind its start.
        Wait(1.3);
        EXPECT_NEAR(Enemy(enemy).GetActor()->GetTransform().Position().x, roadside, 0.5f);
        Wait(1.1);
        const Vector3 end = Enemy(enemy).GetActor()->GetTransform().Position();
        EXPECT_NEAR(end.x, roadside, 0.01f);
        EXPECT_NEAR(end.z - start.z, -150, 0.01f) << "the camera looks back";
    }
}

TEST_F(Staging, AStageShowsWhatBelongsToItsLayout)
{
    Write("templates/Side.xml", R"(<object name="Side">
        <SetStateByMissionLayout default="front"> <map from="FRONT_4" to="boss"/> <map from="titan" to="Rear_5"/> </SetStateByMissionLayout>
        <ZT.SimpleStateMachine/>
        <object name="front"/> <object name="Rear_5"/> <object name="boss"/> </object>)");
    SceneObject& side = m_world.Instantiate("Side");
    Wait(0.1);
    // "front_4" and "Titan_9" show that a mapping ignores case and that the beginning of a
    // layout's name is enough. "rear_5" and "boss" are names of children themselves, and "other"
    // matches nothing and gets the default.
    for (const auto& [layout, shown] : {std::pair{"front_4", "boss"},
                                        {"front_3", "front"},
                                        {"Titan_9", "Rear_5"},
                                        {"rear_5", "Rear_5"},
                                        {"boss", "boss"},
                                        {"other", "front"}}) {
        Game().m_initStageEvents(layout);
        // Looks at every child, so two shown together fail as surely as none.
        for (const auto& child : side.Children()) EXPECT_EQ(child->IsActive(), child->Name() == shown) << layout << " " << child->Name();
    }
}

TEST_F(Staging, RivalCrewsLeaveTheRoadWhenTheyAreBeaten)
{
    Prepare(2);
    std::vector<M3Game::ActorData> rivals;
    // The rivals are built from the player's own heroes, which saves defining a second crew.
    for (const auto& hero : M3PlayerTeam::Instance()->Heroes)
        rivals.push_back(std::make_shared<BattleHeroData>(hero->Hero, nullptr, hero->VisualType, 1.f, 1.f));
    ASSERT_TRUE(Game().InitRaid(rivals, "rear_5"));
    Wait(0.5);
    // The reference is used again after the defeat, which works because the car is switched off
    // and not destroyed.
    const SceneObject& car = Enemy(0).GetActor()->Owner();
    Game().InstantDamage(*Enemy(0).GetBattleActor(), nullptr, 100'000, eHitType::TILE, eAttackStrength::NORMAL, false);
    Wait(0.5);
    EXPECT_TRUE(car.IsActive()) << "it turns over";
    Wait(1.5);
    EXPECT_FALSE(car.IsActive());
    EXPECT_TRUE(Enemy(1).GetActor()->Owner().IsActive());
}

TEST_F(Staging, TimelinesMoveActorsAndFollowSplines)
{
    MakeArrival(*this);
    // One track plays the clip on the placeholders and a second makes the actors follow them. The
    // plane runs along the whole spline in the first second. In the next its curve holds it at
    // 0.25 of the way.
    Write("timelines/Entry.xml", R"(<timeline length="2">
        <track bind="Arrival"> <PlayClip clip="Arrival" start="0" length="1"/> </track>
        <KX.Actors.UpdateActorGroupTrack bind="Arrival"> <KX.Actors.UpdateActorGroup start="0" length="1"/> </KX.Actors.UpdateActorGroupTrack>
        <ZT.Splines.MoveTransfromOnSplineTrack bind="Plane">
            <ZT.Splines.MoveTransfromOnSpline spline="Flight" start="0" length="1"/>
            <ZT.Splines.MoveTransfromOnSpline spline="Flight" mode="CONTROL_CURVE" start="1" length="1"> <key set="position" at="0 1" to="0.25 0.25"/> </ZT.Splines.MoveTransfromOnSpline>
        </ZT.Splines.MoveTransfromOnSplineTrack> </timeline>)");
    SceneObject &way = m_world.Create("Flight"), &plane = m_world.Create("Plane");
    way.Add<Spline>();
    // The nodes lie 100 apart along x and are both turned by 90, so the plane's heading must be 90
    // wherever it is between them.
    for (const float x : {0.f, 100.f}) {
        Transform& node = m_world.Create("Node", &way).GetTransform();
        node.SetLocalPosition({x, 0, 0});
        node.SetLocalEulerAngles({0, 90, 0});
    }
    TimelinePlayer& player = m_world.Create("Player").Add<TimelinePlayer>();
    // The names in the timeline mean nothing until they are bound, and the spline is bound by name
    // just like the tracks' targets, so this comes before Play.
    player.Bind("Arrival", m_world.FindObject("Arrival").Get());
    player.Bind("Flight", &way);
    player.Bind("Plane", &plane);
    player.SetTimeline(Assets::Load<Timeline>("Entry"));
    player.Play();
    // 0.52 seconds give 20 * 0.52 = 10.4 for the actor and 100 * 0.52 = 52 for the plane, both
    // within the tolerances.
    Wait(0.52);
    EXPECT_NEAR(PlaceOf("ENEMY_0").Position().z, 10, 0.8f);
    EXPECT_NEAR(plane.GetTransform().Position().x, 50, 3);
    EXPECT_NEAR(plane.GetTransform().EulerAngles().y, 90, 0.5f);
    // At 1.52 seconds the actor's clip is over and must have left it at 20, while the plane stands
    // at 100 * 0.25 = 25.
    Wait(1);
    EXPECT_NEAR(PlaceOf("ENEMY_0").Position().z, 20, 0.01f);
    EXPECT_NEAR(plane.GetTransform().Position().x, 25, 0.1f);
}
