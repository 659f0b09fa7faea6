#pragma once
// Where a program that was built in the project finds its files: it lies in build/<preset>, beside the content that the build made.
#include <string>

namespace engine {

std::string ProjectFolder();
std::string BuiltContentFolder();

}
