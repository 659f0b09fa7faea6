#pragma once
// One user id for all services of the library that want it. Each adds this component to its object, takes the id if there is one, and hears
// of every later one.
#include "engine/core/Event.h"
#include "foundation/scene/TrackedObject.h"

namespace OrvanePlatform {

class UserDetails : public ZT::TrackedActiveObject<UserDetails> {
public:
    engine::Event<const std::string&> OnUserIdUpdated;

    bool HasUserId() const { return !m_userId->empty(); }
    const std::string& UserId() const { return *m_userId; }
    static void SetId(const std::string& userId);

private:
    static inline const engine::WorldLocal<std::string> m_userId;
    static const bool g_described;
};

}
