#pragma once
// Sends an event whose properties stand in pairs: a name, then its value.
#include "platform/analytics/OrvaneAnalytics.h"
#include <string>
#include <vector>

namespace OrvanePlatform::Testing {

OrvaneAnalytics::Texts ToParameters(const std::vector<std::string>& properties); // a last name without a value is left out
void SendAnalyticEvent(const std::string& eventName, const std::vector<std::string>& properties);

}
