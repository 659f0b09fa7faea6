#pragma once
// The base of sign-ins that belong to one account of the game: when another account takes its place, they sign out.
#include "engine/core/Event.h"
#include "foundation/scene/TrackedObject.h"
#include <map>

namespace ZT {

class SocialController : public TrackedObject<SocialController> {
public:
    enum class eState { SIGNED_OUT, AUTHENTICATING, FETCHING_USERDATA, SIGNED_IN };
    using SocialCallback = engine::Action<bool, const std::map<std::string, std::string>&>;
    static const std::vector<engine::Ref<SocialController>>& GetControllers() { return GetInstances(); } // as they woke

    virtual eState GetState() const = 0;
    virtual void SignIn(SocialCallback callback = {}) = 0;
    virtual void SignOut() {}
    virtual bool IsSupportedOnCurrentPlatform() const { return false; }
    virtual void LinkAccount() = 0;
    virtual void SetAchievementProgress(const std::string& achievement, double percentComplete = 100)
    {
        (void)achievement, (void)percentComplete;
    }
    virtual void OnNewSecretKey(const std::string& secretKey);

protected:
    std::string m_lastLinkedSecretKey; // of the account that the sign-in belongs to
};

}
