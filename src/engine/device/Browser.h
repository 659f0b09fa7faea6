#pragma once
// Web pages, shown by the program that the player uses for them.
#include <string>

namespace engine {

bool OpenInBrowser(const std::string& address); // false for anything but http and https, and when there is no such program

}
