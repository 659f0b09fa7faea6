/*
 * Stores the user id and passes it to each tracked listener.
 */
#include "platform/privacy/UserDetails.h"
#include "engine/core/Describe.h"

namespace OrvanePlatform {

void UserDetails::SetId(const std::string& userId)
{
    // A copy, so a handler that calls SetId can't change it midway.
    const std::string id = *m_userId = userId;
    const auto listeners = GetInstances();
    for (const engine::Ref<UserDetails>& listener : listeners)
        if (listener) listener->OnUserIdUpdated(id);
}

const bool UserDetails::g_described = engine::Describe<UserDetails>("OrvanePlatform.UserDetails");

}
