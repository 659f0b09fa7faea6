#pragma once
// The XML files that are open: each is read once in a world.
#include "engine/core/Element.h"
#include <string>

namespace engine::Documents {

const pugi::xml_document& Load(const std::string& file); // a fault in it throws a ContentError
ElementScope Open(const std::string& file);              // for files without parameters
void Release();                                          // whoever needs one again reads it again

}
