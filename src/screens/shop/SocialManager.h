#pragma once
// Signs the player in to the games service and ties his account to it. So far nobody is ever signed in.
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>

class SocialManager : public ZT::SceneSingleton<SocialManager> {
public:
    enum class eSignInMode { Auto, Silent, Manual };
    using LogInCallback = engine::Action<bool>;                 // whether he is signed in
    using LinkCallback = engine::Action<bool>;                  // whether that identity belongs to another account
    using RestoreCallback = engine::Action<const std::string&>; // the secret key of the account that belongs to it, or empty

    void LogIn(eSignInMode mode, const LogInCallback& callback);
    bool IsLoggedIn() const { return false; }
    bool IsSigningIn() const { return false; }
    void LinkAccount(bool overwriteExisting, const LinkCallback& callback = {});
    void RestoreAccount(const RestoreCallback& callback);
    engine::Event<> OnAccountConflict; // the identity belongs to another account
    void ResolveAccountConflicts(const engine::Action<>& callback = {}); // asks the player, if there are any

private:
    static const bool g_described;
};
ENUM_NAMES(SocialManager::eSignInMode, Auto, Silent, Manual)
