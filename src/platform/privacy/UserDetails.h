#pragma once
// One user id for all services of the library that want it. Each adds this component to its object, takes the id if there is one, and hears
// of every later one.
#include "engine/core/Event.h"
#include "engine/core/World.h"

namespace OrvanePlatform {

class UserDetails : public engine::Component {
public:
    engine::Event<const std::string&> OnUserIdUpdated;

    bool HasUserId() const { return !m_userId->empty(); }
    const std::string& UserId() const { return *m_userId; }
    static void SetId(const std::string& userId);

    void OnEnable() override;
    void OnDisable() override;

private:
    static inline const engine::WorldLocal<std::string> m_userId;
    static inline const engine::WorldLocal<std::vector<engine::Ref<UserDetails>>> m_userDetailsListeners; // as they were enabled
    static const bool g_described;
};

}
