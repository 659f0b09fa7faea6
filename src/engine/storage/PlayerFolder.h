#pragma once
// Where the player's files lie: preferences, secrets, the device's id, downloads.
#include <string>

namespace engine {

std::string UserDataFolder(); // of this user on this machine; what a started game puts into its world's options
// Of the current world, without a slash at its end. A world whose options name none has a passing one. The first call locks the folder for
// this world: while another game uses it, this throws.
std::string PlayerFolder();
std::string WhyNothingIsKept(); // "No space left on device" and the like; empty when files can be written there

}
