#pragma once
// Takes what the window reports: input goes to Input, a new size to the picture, and closing or hiding the window to the world.
union SDL_Event;

namespace engine {

class InputSource {
public:
    static void Poll(); // everything that waits; once before each frame
    static void Take(const SDL_Event& event);
};

}
