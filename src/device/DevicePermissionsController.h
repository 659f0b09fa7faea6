#pragma once
// Asks the system for what an app may not do without the player's leave. On a desktop all of it is allowed from the start; a system that asks
// is a class of its own, derived from this one.
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>

class DevicePermissionsController : public ZT::SceneSingleton<DevicePermissionsController> {
public:
    enum class ePermission { LOCATION, CONTACTS, STORAGE, PHONE, NUM_PERMISSIONS };
    using PermissionCallback = engine::Action<bool>; // whether it is granted

    virtual bool HasPermission(ePermission permission) const { return (void)permission, true; }
    // One at a time: who asks meanwhile gets the answer, and who asked before none.
    void RequestPermission(ePermission permission, bool showExplaination, const PermissionCallback& callback);
    void OnPermissionResult(const std::string& grantState); // "granted", or anything else

protected:
    // Shows the system's question, after the explanation unless that is empty. OnPermissionResult is told what came of it.
    virtual void Ask(const std::string& permissionId, const std::string& explanation) { (void)permissionId, (void)explanation; }

private:
    PermissionCallback m_callback;
    static const bool g_described;
};
