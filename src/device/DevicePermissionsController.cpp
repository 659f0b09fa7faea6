/*
 * Passes a permission request on to the system and the answer back to whoever asked.
 * RequestPermission answers at once if the permission is there; otherwise it keeps the callback
 * and calls Ask, and OnPermissionResult later hands the outcome to that callback.
 */
#include "device/DevicePermissionsController.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"

struct Permission {
    const char *m_id, *m_description;
};
static constexpr Permission PERMISSIONS[] = {{"android.permission.ACCESS_FINE_LOCATION", "TEXT_PermissionLocation"},
                                             {"android.permission.GET_ACCOUNTS", "TEXT_PermissionContacts"},
                                             {"android.permission.WRITE_EXTERNAL_STORAGE", "TEXT_PermissionStorage"},
                                             {"android.permission.READ_PHONE_STATE", "TEXT_PermissionPhone"}};
// Guards the count but not the order: RequestPermission indexes the table by ePermission, so
// CONTACTS = 1 must stay the second row.
static_assert(std::size(PERMISSIONS) == size_t(DevicePermissionsController::ePermission::NUM_PERMISSIONS));

void DevicePermissionsController::RequestPermission(ePermission permission, bool showExplaination, const PermissionCallback& callback)
{
    if (HasPermission(permission)) return callback(true);
    m_callback = callback;
    const Permission& asked = PERMISSIONS[size_t(permission)];
    Ask(asked.m_id,
        showExplaination ? ZT::Localization::Get("TEXT_AllowPermission") + "\n" + ZT::Localization::Get(asked.m_description) : "");
}

void DevicePermissionsController::OnPermissionResult(const std::string& grantState)
{
    // The member is emptied before the call, so a callback may ask for the next permission without
    // losing its new callback.
    std::exchange(m_callback, {})(grantState == "granted");
}

const bool DevicePermissionsController::g_described = engine::Describe<DevicePermissionsController>("DevicePermissionsController")
                                                          .On<&DevicePermissionsController::OnPermissionResult>("OnPermissionResult");
