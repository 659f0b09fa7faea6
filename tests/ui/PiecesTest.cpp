// The small components that screens are made of: lists that scroll by themselves, passed on events, clips, pictures and places.
#include "Diary.h"
#include "engine/graph/Graph.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/picture/Camera.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/canvas/MeshEffect.h"
#include "engine/ui/effects/ShadowEffect.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/graphics/RawImage.h"
#include "engine/ui/widgets/ScrollView.h"
#include "engine/ui/widgets/Toggle.h"
#include "ui/dd/Variables.h"
#include "ui/widgets/SimpleStateMachine.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::Image, engine::PointerEventData, engine::RectTransform, engine::SceneObject, engine::Vector2, engine::Vector3;

// Writes down which events reach it.
class Noter : public engine::Component,
              public engine::IPointerDownHandler,
              public engine::IPointerUpHandler,
              public engine::IPointerClickHandler,
              public engine::IPointerEnterHandler {
public:
    // Every handler of this class ends here, so the diary keeps the order in which the events
    // arrived. Told() reads it back and empties it, which is why each expectation lists only what
    // is new.
    void Note(const std::string& what) { g_diary->m_lines.push_back(what); }
    // A "begin" in the diary also shows that the event data came with a dragged object. Without
    // one the line reads "nothing" and the expected story no longer matches.
    void Begin(std::shared_ptr<PointerEventData> data) { Note(data->m_dragged ? "begin" : "nothing"); }
    void End(std::shared_ptr<PointerEventData>) { Note("end"); }
    void OnPointerDown(PointerEventData&) override { Note("down"); }
    void OnPointerUp(PointerEventData&) override { Note("up"); }
    void OnPointerClick(PointerEventData&) override { Note("click"); }
    void OnPointerEnter(PointerEventData&) override { Note("enter"); }

private:
    static const bool g_described;
};
const bool Noter::g_described = engine::Describe<Noter>("Noter").On<&Noter::Note>("Note").On<&Noter::Begin>("Begin").On<&Noter::End>("End");

// Each test builds its own world from this scene, so nothing carries over between tests. The
// members are bound in the order of their declaration: m_board needs the world of the base, and
// m_values needs m_board. Find and On follow pointers without a check, so a wrong path or a
// component that isn't there breaks the run instead of failing an expectation.
struct Pieces : ScreenWorld {
    Pieces() : ScreenWorld("Pieces") {}
    SceneObject& Find(std::string_view path) { return *m_board.Find(path); }
    template <class T> T& On(std::string_view path) { return *Find(path).Get<T>(); }
    // Runs from 1 at the start of a list to 0 at its end, as the first test below shows.
    float Scrolled(std::string_view path) { return On<engine::ScrollView>(path).NormalisedPosition().y; }
    float Height(std::string_view path) { return Find(path).GetTransform().LocalPosition().y; }
    SceneObject& m_board = *m_world.FindObject("Board");
    Variables& m_values = *m_board.Get<Variables>();
};

TEST(ScrollListeners, RunOverTheListUntilSomebodyPresses)
{
    Pieces world;
    world.m_values.SetVariable("run", 1);
    world.Step();
    EXPECT_FLOAT_EQ(world.Scrolled("Run"), 1);
    // 200 units at 0.01 s each take 2 s, which are 100 steps of 0.02 s. After 50 of them half the
    // way is done, and the tolerance of 0.03 allows for about three steps.
    world.Step(50); // of 100: 0.01 s for each of 200 units
    EXPECT_NEAR(world.Scrolled("Run"), 0.5f, 0.03f);
    PointerEventData press;
    engine::Events::Send(&world.Find("Run"), &engine::IPointerDownHandler::OnPointerDown, press);
    // Read right after the press and compared exactly below, so even one more step of movement
    // would show.
    const float stopped = world.Scrolled("Run");
    world.Step(50);
    EXPECT_EQ(world.Scrolled("Run"), stopped);
    // The variable holds 1 already. Setting it again must still start the list, so a listener
    // can't wait for a different value. 110 steps are more than the 100 that the whole way needs,
    // so the list stands exactly at its end.
    world.m_values.SetVariable("run", 1);
    world.Step(110);
    EXPECT_FLOAT_EQ(world.Scrolled("Run"), 0);
}

TEST(ScrollListeners, BringWhatIsMeantIntoView)
{
    Pieces world;
    // Sets one variable, lets two steps pass and gives the height at which the rows then stand.
    // The list is not put back in between, so each call starts from where the one before left it.
    const auto place = [&](const char* variable, const engine::Value& value) {
        world.m_values.SetVariable(variable, value);
        world.Step(2);
        return world.Height("List/Rows");
    };
    EXPECT_FLOAT_EQ(place("high", true), -50) << "in the middle";
    EXPECT_FLOAT_EQ(place("low", true), 200) << "as far as the list reaches";
    // Switching the variable off must not move anything: 200 is still the place from the call
    // before.
    EXPECT_FLOAT_EQ(place("high", false), 200);
    world.On<engine::ScrollView>("List").SetEnabled(false); // which would hold it at its end
    // 245 lies beyond the 200 at which the list ends, so it can only be reached while the scroll
    // view is off.
    EXPECT_FLOAT_EQ(place("shown", "low"), 245) << "on the mark";
    // A name without a mark leaves the list where it was.
    EXPECT_FLOAT_EQ(place("shown", "unknown"), 245);
}

TEST(ScrollPieces, MoveAListFromBesideIt)
{
    Pieces world;
    // Puts the states of both arrows into one text, Up first. "False True" means that there is
    // nothing more above but something below, as at the top of a list.
    const auto more = [&] { return world.On<SimpleStateMachine>("Up").GetState() + " " + world.On<SimpleStateMachine>("Down").GetState(); };
    // The message is sent by hand, because Menu is not brought in by a screen here.
    world.Find("Menu").Send("OnTransitionInStarted");
    world.Step();
    EXPECT_EQ(more(), "False True");
    const Vector2 place = engine::Pointer::PlaceOf(world.Find("Beside"));
    engine::Pointer().Drag(place, place + Vector2(0, 60));
    const float start = world.Height("Menu/Rows");
    world.Step(10);
    // 96 units are 48 pixels at two units each. The other 12 of the 60 pixels go by in the step
    // that begins the drag.
    EXPECT_FLOAT_EQ(world.Height("Menu/Rows") - start, 96) << "two units for each pixel, after the step that begins it";
    EXPECT_EQ(more(), "True True");
}

TEST(PointerPieces, LetWhatLiesBehindHaveTheEvents)
{
    Pieces world;
    engine::Pointer pointer;
    const Vector2 place = engine::Pointer::PlaceOf(world.Find("Front"));
    pointer.Click(place);
    world.Step(3);
    // OnPointerUp of the Noter would write "up", so "rose" shows that the release arrived by
    // another way, under a word of its own.
    EXPECT_EQ(world.Told(), "enter, down, rose, click") << "but not what isn't asked for";
    pointer.Drag(place, place + Vector2(0, 60));
    world.Step(10);
    // The drag ends without a "click", and there is no second "enter" because the pointer was over
    // the row already.
    EXPECT_EQ(world.Told(), "down, begin, rose, end");
    const float dragged = world.Height("Behind/Rows");
    EXPECT_GT(dragged, 30);
    pointer.Scroll(place, {0, 1});
    world.Step(3);
    EXPECT_NE(world.Height("Behind/Rows"), dragged) << "the row has no use for the wheel, its list has";
}

TEST(PointerPieces, ActAndShineWhilePressed)
{
    Pieces world;
    engine::Pointer pointer;
    // The second round shows that the mask of the first is used again: there is still one child,
    // not two.
    for (int time = 0; time < 2; ++time) {
        pointer.Press(engine::Pointer::PlaceOf(world.Find("Press")));
        world.Step(2);
        EXPECT_EQ(world.Told(), "pressed");
        ASSERT_EQ(world.Find("Press").Children().size(), 1u) << "made once";
        EXPECT_TRUE(world.Find("Press/Mask").IsActive());
        EXPECT_EQ(world.On<RectTransform>("Press/Mask/Highlight").Size(), Vector2(100, 100));
        pointer.Release();
        world.Step(2);
        EXPECT_EQ(world.Told(), "clicked");
        EXPECT_FALSE(world.Find("Press/Mask").IsActive());
    }
}

TEST(ClipPieces, KeepClipsGoingInRealTime)
{
    Pieces world;
    // Both heights are taken before the clock is changed, since the clips move from wherever they
    // stand.
    const float real = world.Height("Real"), paused = world.Height("Paused");
    world.m_world.GetClock().SetTimeScale(0.5);
    world.Step(10);
    // Ten steps are 0.2 s of real time and, at half speed, 0.1 s of game time. Real covers 20
    // units, 2 for each step, while Paused follows the game and covers 10. The tolerances leave
    // room for about one step.
    EXPECT_NEAR(world.Height("Real") - real, 20, 2.1f);
    EXPECT_NEAR(world.Height("Paused") - paused, 10, 1.1f) << "only waits for time to stand still";
    world.m_world.GetClock().SetTimeScale(0);
    world.Step(1); // makes up for what it hasn't watched
    // Taken only after the step above, so that the jump with which the clip catches up isn't
    // counted as movement.
    const float before = world.Height("Paused");
    world.Step(10);
    EXPECT_NEAR(world.Height("Paused") - before, 20, 2.1f);
}

TEST(ClipPieces, PoseAndPlay)
{
    Pieces world;
    EXPECT_NEAR(world.Height("Posed"), 25, 1e-3f);
    EXPECT_FALSE(world.On<engine::ClipPlayer>("Posed").IsPlaying());

    engine::Graph& graph = world.On<engine::Graph>("Played");
    graph.SendEvent("PLAY");
    // 40 steps are 0.8 s and bring the object to about 80. The 15 steps further down make it 1.1
    // s, by which time the clip has ended and the graph has moved on by itself.
    world.Step(40);
    EXPECT_EQ(graph.ActiveStateName(), "Play");
    EXPECT_NEAR(world.Height("Played"), 80, 5);
    world.Step(15);
    EXPECT_EQ(graph.ActiveStateName(), "Waiting");
    graph.SendEvent("HIDE");
    // No step lies between the event and this check, so the graph has to act on HIDE at once, and
    // for both children.
    EXPECT_FALSE(world.Find("Played/a").IsActive() || world.Find("Played/b").IsActive());

    engine::Animator& lamp = world.On<engine::Animator>("Lamp");
    // This trigger is set while the lamp is still off. It must be used up or dropped on the way to
    // On, or the lamp would go straight on to Hit. The second trigger, set while it is on, does
    // count.
    lamp.SetTrigger("hit");
    lamp.SetBool("on", true);
    world.Step(2);
    EXPECT_EQ(lamp.StateName(), "On") << "a hit from before doesn't count";
    lamp.SetTrigger("hit");
    world.Step(2);
    EXPECT_EQ(lamp.StateName(), "Hit");
}

TEST(PicturePieces, ShowWhatACameraSees)
{
    Pieces world;
    const engine::Camera& camera = *world.m_world.FindObject("Eye")->Get<engine::Camera>();
    const engine::RawImage& image = world.On<engine::RawImage>("Screen");
    EXPECT_EQ(camera.OrthographicSize(), 50);
    world.On<RectTransform>("Screen").SetSizeDelta({300, 80});
    world.Step();
    EXPECT_EQ(image.GetTexture()->Size(), Vector2(300, 80));
    EXPECT_EQ(camera.Target(), image.GetTexture());
    // The camera shows half the height of the picture to each side of its middle: 80 / 2 = 40. The
    // texture has to be made anew in the new size, and camera and image must hold the same one.
    EXPECT_EQ(camera.OrthographicSize(), 40);
}

TEST(PicturePieces, ChangeHowGraphicsAreDrawn)
{
    Pieces world;
    // Reading the errors also empties them. What Neither complained about on loading is taken away
    // here, so the check after switching it off and on would show a second complaint.
    EXPECT_EQ(world.Errors().find("Portrait"), std::string::npos);
    EXPECT_TRUE(world.On<Image>("Portrait").GetSprite());
    world.Find("Portrait").SetActive(false);
    EXPECT_FALSE(world.On<Image>("Portrait").GetSprite()) << "takes no memory while nobody sees it";
    for (const bool active : {false, true}) world.Find("Neither").SetActive(active);
    EXPECT_EQ(world.Errors(), "") << "it has complained once";
    for (const char* path : {"Lit/a", "Lit/b"}) EXPECT_TRUE(world.On<Image>(path).GetMaterial()) << path;

    world.Find("Shaded").GetTransform().SetLocalEulerAngles({0, 0, 90});
    world.Step();
    // The distance is measured along the object's own axes. A turn by 90 degrees takes (x, y) to
    // (-y, x), so (-4, -3) comes out as (3, -4) beside it.
    const Vector2 distance = world.On<engine::ShadowEffect>("Shaded").Distance();
    EXPECT_NEAR(distance.x, -4, 1e-4f);
    EXPECT_NEAR(distance.y, -3, 1e-4f);
    EXPECT_EQ(world.On<engine::CanvasGroup>("Faint").Alpha(), 0.5f);

    engine::UiMesh corners;
    for (const Vector3 corner : {Vector3(-540, -960, 0), Vector3(-540, 960, 0), Vector3(540, -960, 0)})
        corners.m_vertices.emplace_back().m_position = corner;
    world.On<engine::MeshEffect>("Skewed").Modify(corners);
    // pi / 18 is 10 degrees, so the inset is 1920 * 0.1763, about 338.6. The lower corners move
    // inwards from -540 to about -201.4 and from 540 to 201.4, while the upper one stays.
    const float inset = 1920 * std::tan(std::numbers::pi_v<float> / 18);
    EXPECT_NEAR(corners.m_vertices[0].m_position.x, -540 + inset, 0.1f);
    EXPECT_NEAR(corners.m_vertices[1].m_position.x, -540, 0.1f) << "nothing at the top";
    EXPECT_NEAR(corners.m_vertices[2].m_position.x, 540 - inset, 0.1f);

    world.Step(24); // the 27th step
    const auto offset = [&](const char* name) {
        return world.m_world.FindObject(name)->Get<engine::MeshRenderer>()->GetMaterial()->TextureOffset();
    };
    // The expected offsets follow from the time of the world and not from a count of steps. At 0.5
    // s Water would stand at 0.65 and Belt at (1, 0.5).
    const float seconds = float(world.m_world.Time());
    EXPECT_NEAR(offset("Water").y, 1 - seconds * 0.7f, 0.02f);
    EXPECT_NEAR(offset("Belt").x, seconds * 2, 0.05f);
    EXPECT_NEAR(offset("Belt").y, seconds, 0.03f);
}

TEST(PlacingPieces, PutThingsWhereTheyBelong)
{
    Pieces world;
    EXPECT_FLOAT_EQ(world.On<RectTransform>("Bar/Thumb").AnchorMin().x, 0.6f) << "the most";
    EXPECT_EQ(world.Find("Placed").GetTransform().LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(world.Find("Placed/Flat").GetTransform().LocalScale(), Vector3(0, 0, 0));

    // Moved lies below Anchor but lives with Owner: it is switched off with it and destroyed after
    // it.
    SceneObject& moved = world.Find("Anchor/Moved");
    world.Find("Owner").SetActive(false);
    EXPECT_FALSE(moved.IsActive());
    // The reference becomes empty when its object is destroyed. The plain reference moved must not
    // be used after that.
    const engine::Ref<SceneObject> kept = &moved;
    world.m_world.DestroyNow(world.Find("Owner"));
    world.Step();
    EXPECT_FALSE(kept);

    const auto& text = world.On<engine::Label>("Text");
    EXPECT_EQ(text.Text(), "HELLO");
    EXPECT_NEAR(world.Find("Icon").GetTransform().LocalPosition().x, -50 + text.PreferredSize(text.Text()).x + 10, 0.01f) << "behind it";

    const Vector3 start = world.Find("Tilted").GetTransform().LocalPosition();
    engine::Input::Instance().Feed({.m_kind = engine::InputEvent::eKind::Turn, .m_position = {1, -30}});
    // 200 steps are 4 s, enough for the object to come to rest before its way is measured.
    world.Step(200);
    const Vector3 way = world.Find("Tilted").GetTransform().LocalPosition() - start;
    EXPECT_NEAR(way.x, 10, 0.1f) << "and no further";
    EXPECT_NEAR(way.y, 5, 0.1f);
}

TEST(PlacingPieces, ShowAndSwitchOff)
{
    Pieces world;
    const SceneObject& shown = world.Find("Shown");
    std::string story;
    world.Find("Timer").SetActive(true);
    // Looks every 25 steps, which is every 0.5 s, from 0 to 3 s. "..####." means hidden at 0 and
    // 0.5 s, shown from 1 to 2.5 s, and hidden again at 3 s.
    for (int half = 0; half < 7; ++half) {
        story += shown.IsActive() ? '#' : '.';
        world.Step(25);
    }
    EXPECT_EQ(story, "..####.");
    EXPECT_FALSE(world.On<engine::Toggle>("Group/in").IsOn());
    EXPECT_TRUE(world.On<engine::Toggle>("Group/out").IsOn());
}

}
