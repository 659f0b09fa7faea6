#pragma once
// Asks the system for what an app may not do without the player's leave. On a desktop all of it is allowed from the start.
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"

class DevicePermissionsController : public ZT::SceneSingleton<DevicePermissionsController> {
public:
    enum class ePermission { LOCATION, CONTACTS, STORAGE, PHONE, NUM_PERMISSIONS };
    using PermissionCallback = engine::Action<bool>; // whether it is granted
    bool HasPermission(ePermission permission) const { return (void)permission, true; }
    void RequestPermission(ePermission permission, bool showExplaination, const PermissionCallback& callback) const
    {
        (void)permission, (void)showExplaination;
        callback(true);
    }

private:
    static const bool g_described;
};
