#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/pointer/EventSystem.h"

namespace engine {

using enum InputEvent::eKind;

void Pointer::Feed(InputEvent::eKind mouse, InputEvent::eKind touch)
{
    if (m_finger == MOUSE)
        Input::Instance().Feed({mouse, m_place, int(eMouse::Left)});
    else
        Input::Instance().Feed({touch, m_place, m_finger});
}

void Pointer::Press(Vector2 place)
{
    m_place = place;
    Feed(MouseDown, TouchDown);
}

void Pointer::MoveTo(Vector2 place, int frames)
{
    const Vector2 from = m_place;
    for (int i = 1; i <= frames; ++i) {
        m_place = Lerp(from, place, float(i) / float(frames));
        Input::Instance().Feed({FrameEnd});
        Feed(MouseMove, TouchMove);
    }
}

void Pointer::Release()
{
    Input::Instance().Feed({FrameEnd});
    Feed(MouseUp, TouchUp);
}

void Pointer::Click(Vector2 place)
{
    Press(place);
    Release();
}

void Pointer::Drag(Vector2 from, Vector2 to, int frames)
{
    Press(from);
    MoveTo(to, frames);
    Release();
}

void Pointer::Scroll(Vector2 place, Vector2 steps)
{
    Input::Instance().Feed({MouseMove, place});
    Input::Instance().Feed({Wheel, steps});
    Input::Instance().Feed({FrameEnd});
}

void Pointer::PressKey(eKey key)
{
    Input::Instance().Feed({KeyDown, {}, int(key)});
    Input::Instance().Feed({KeyUp, {}, int(key)});
}

void Pointer::Type(std::string text) { Input::Instance().Feed({.m_kind = Text, .m_text = std::move(text)}); }

Vector2 Pointer::PlaceOf(const SceneObject& object)
{
    const Ref<Canvas> canvas = object.GetAbove<Canvas>();
    return RectTransform::WorldToScreen(RectTransform::Of(object).WorldCentre(), canvas ? canvas->GetCamera() : nullptr);
}

Ref<SceneObject> Pointer::ObjectAt(Vector2 place)
{
    const Scratch<RaycastHit> hits = EventSystem::Raycast(place);
    return hits.empty() ? nullptr : hits.front().m_object;
}

bool Pointer::CanReach(const SceneObject& object)
{
    const Ref<SceneObject> hit = ObjectAt(PlaceOf(object));
    return hit && hit->IsBelow(object);
}

}
