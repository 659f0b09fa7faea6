#pragma once
// Whether the system wants to ask the player before the game may track what other apps do. Only some phones do; this device doesn't.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"

namespace OrvanePlatform {

class AppTrackingAuthorization : public engine::Component {
public:
    enum class ATTrackingManagerAuthorizationStatus {
        ATTrackingManagerAuthorizationStatusNotDetermined,
        ATTrackingManagerAuthorizationStatusRestricted,
        ATTrackingManagerAuthorizationStatusDenied,
        ATTrackingManagerAuthorizationStatusAuthorized
    };
    static bool IsAppTrackingPermissionRequired();
    static ATTrackingManagerAuthorizationStatus AuthorizationStatus() { return {}; }
    bool HasAppTrackingDecisionBeenMade() const { return false; }
    bool HasAppTrackingAuthorizationBeenGiven() const { return false; }
    void RequestAppTrackingAuthorization(engine::Action<ATTrackingManagerAuthorizationStatus>) {} // only asked for where it is required

private:
    static const bool g_described;
};
ENUM_NAMES(AppTrackingAuthorization::ATTrackingManagerAuthorizationStatus, ATTrackingManagerAuthorizationStatusNotDetermined,
           ATTrackingManagerAuthorizationStatusRestricted, ATTrackingManagerAuthorizationStatusDenied,
           ATTrackingManagerAuthorizationStatusAuthorized)

}
