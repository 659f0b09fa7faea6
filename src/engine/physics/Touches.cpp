/*
 * Compares the boxes touched now with those of the last report to choose between Enter, Stay and
 * Exit.
 */
#include "engine/physics/Touches.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Value.h"

namespace engine {

void Touches::Report(SceneObject& object, const std::string& message, const std::vector<Ref<BoxCollider>>& touched)
{
    const std::vector<Ref<BoxCollider>> before = std::exchange(m_touched, touched);
    for (const Ref<BoxCollider>& other : touched) object.Send(message + (std::ranges::count(before, other) ? "Stay" : "Enter"), other);
    // A Ref that is null by now gets no Exit.
    for (const Ref<BoxCollider>& other : before)
        if (other && !std::ranges::count(touched, other)) object.Send(message + "Exit", other);
}

}
