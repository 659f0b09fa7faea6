#pragma once
// To which flow stack something on a screen sends its events: the one named like the stack of its screen.
#include <string>

namespace engine {
class SceneObject;
}

namespace ZT {

std::string FlowStackOf(const engine::SceneObject& object); // of the nearest screen above, else of the nearest layer

}
