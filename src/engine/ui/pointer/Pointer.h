#pragma once
// A hand that uses the screen in place of a player: the mouse, or a finger. What it does waits in the input and happens within the next
// frames, one step in each.
//     Pointer().Click(*world.FindObject("HomeScreen/HomeLayer/Campaign"));
//     world.Step(1 / 30.0), world.Step(1 / 30.0); // down, up
#include "engine/core/Object.h"
#include "engine/core/Vectors.h"
#include "engine/input/Input.h"

namespace engine {

class SceneObject;

class Pointer {
public:
    static constexpr int MOUSE = -1;
    explicit Pointer(int finger = MOUSE) : m_finger(finger) {}

    void Press(Vector2 place); // screen pixels from the bottom left
    void MoveTo(Vector2 place, int frames = 1);
    void Release();
    void Click(Vector2 place);
    void Click(const SceneObject& object) { Click(PlaceOf(object)); }
    void Drag(Vector2 from, Vector2 to, int frames = 5);
    void Scroll(Vector2 place, Vector2 steps); // the mouse wheel: up and right

    static void PressKey(eKey key); // down and up
    static void Type(std::string text);

    static Vector2 PlaceOf(const SceneObject& object); // its centre on the screen
    static Ref<SceneObject> ObjectAt(Vector2 place);   // what would take the press
    static bool CanReach(const SceneObject& object);   // nothing covers its centre

private:
    void Feed(InputEvent::eKind mouse, InputEvent::eKind touch);
    int m_finger;
    Vector2 m_place;
};

}
