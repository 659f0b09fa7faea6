#pragma once
// Whether the player takes part in the coming war: asked once for each, and in the clan's home at any time.
#include <string_view>

namespace WarOptIn {

void Log(bool answer, std::string_view source);
bool ShowHelpOnce(); // how wars work, to who has never seen it; false for everybody else

}
