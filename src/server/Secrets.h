#pragma once
#include <string>

// The text of a request or reply as it may be logged: keys and tokens of the player's account are left out.
std::string WithoutSecrets(std::string json);
