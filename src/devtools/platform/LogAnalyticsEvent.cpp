/*
 * Turns a flat list of names and values into pairs and logs them with the event.
 */
#include "devtools/platform/LogAnalyticsEvent.h"

namespace OrvanePlatform::Testing {

OrvaneAnalytics::Texts ToParameters(const std::vector<std::string>& properties)
{
    OrvaneAnalytics::Texts parameters;
    // Testing i + 1 avoids size() - 1, which would wrap round on an empty list.
    for (size_t i = 0; i + 1 < properties.size(); i += 2) parameters.emplace_back(properties[i], properties[i + 1]);
    return parameters;
}

void SendAnalyticEvent(const std::string& eventName, const std::vector<std::string>& properties)
{
    if (properties.empty()) return OrvaneAnalytics::Log(eventName);
    OrvaneAnalytics::Log(eventName, ToParameters(properties));
}

}
