#pragma once
// A world with an empty screen of 1080 x 1920 units, one pixel each, and a hand to use it.
#include "engine/core/World.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/pointer/Pointer.h"

namespace engine {

struct Screen {
    World m_world{{.content = "content", .width = 1080, .height = 1920}};
    SceneObject& m_root = m_world.Create("Screen", *Type::Find("RectTransform"));
    EventSystem& m_events = m_world.Create("Events").Add<EventSystem>();
    Screen() { m_root.Add<Canvas>(); }

    SceneObject& Add(std::string name, std::string_view rect, SceneObject* parent = nullptr)
    {
        SceneObject& object = m_world.Create(std::move(name), parent ? parent : &m_root);
        RectPlace place;
        if (!ReadText(rect, place)) throw std::logic_error("no rect: " + std::string(rect));
        RectTransform::Of(object).SetPlace(place);
        return object;
    }
    SceneObject& Use(std::string_view path) { return m_world.Instantiate(path, &m_root); }
    void Step(int frames = 1)
    {
        for (int i = 0; i < frames; ++i) m_world.Step(0.02);
    }
};

// From the screen's lower left corner.
inline Rect PlaceOnScreen(const SceneObject& object)
{
    const RectTransform::Corners corners = RectTransform::Of(object).WorldCorners();
    return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}

}
