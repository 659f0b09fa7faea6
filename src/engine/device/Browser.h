#pragma once
// Web pages, shown by the program that the player uses for them.
#include <string>

namespace engine {

bool OpenInBrowser(const std::string& address); // http, https or "file://" and a page of the game's content; else false

}
