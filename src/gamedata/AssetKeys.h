#pragma once
// Names of scenes and templates that must be on the device before they are used.
#include <set>
#include <string>

using AssetKeys = std::set<std::string>;

inline std::string ActorKey(const std::string& templateName) { return "Actors/" + templateName; }
