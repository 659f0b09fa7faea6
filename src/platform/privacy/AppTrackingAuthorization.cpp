/*
 * Tells whether a permission prompt is needed, by device kind and system version.
 */
#include "platform/privacy/AppTrackingAuthorization.h"
#include "engine/core/Describe.h"
#include "platform/core/OrvaneCore.h"

namespace OrvanePlatform {

static constexpr float FIRST_VERSION_THAT_ASKS = 14.5f;

bool AppTrackingAuthorization::IsAppTrackingPermissionRequired()
{
    // The version is read only on iOS; 14.5 itself already counts.
    return OrvaneCore::IsDeviceIOS() && *OrvaneCore::g_fOSVersion >= FIRST_VERSION_THAT_ASKS;
}

const bool AppTrackingAuthorization::g_described = engine::Describe<AppTrackingAuthorization>("OrvanePlatform.AppTrackingAuthorization");

}
