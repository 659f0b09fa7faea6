#pragma once
// Signs the player in to the games service of his device and ties his account to it, so that another device can find it.
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include "requests/AccountRequests.h"
#include <string>

class TransactionLogic;

class SocialManager : public ZT::SceneSingleton<SocialManager> {
public:
    enum class eSignInMode { Auto, Silent, Manual };
    enum class eLogInState { UNKNOWN, LOGGED_IN, LOGGED_OUT };
    using LogInCallback = engine::Action<bool>;                 // whether he is signed in
    using LinkCallback = engine::Action<bool>;                  // whether that identity belongs to another account
    using RestoreCallback = engine::Action<const std::string&>; // the secret key of the account that belongs to it, or empty

    engine::Event<> OnAccountConflict;

    void LogIn(eSignInMode mode, const LogInCallback& callback);
    void LogOut();
    bool IsLoggedIn() const { return m_logInState == eLogInState::LOGGED_IN; }
    bool IsSigningIn() const; // where the player may have to do something for it
    std::string GetSocialName() const { return SetPlayerNameLogic::OfferedName(); }
    void LinkAccount(bool overwriteExisting, const LinkCallback& callback = {});
    void RestoreAccount(const RestoreCallback& callback);
    bool HasLinkConflict() const { return m_linkConflict; }
    void ResolveAccountConflicts(const engine::Action<>& callback = {}); // asks the player which account counts, if there are two
    bool AutoSignInEnabled() const { return m_autoSignInEnabled; }
    void AutoSignInEnabled(bool enabled); // remembered on this device

    void Awake() override;
    void Start() override;
    void OnDestroy() override;

private:
    using IdentityCallback = engine::Action<bool, const std::string&, const std::string&>; // found, user id, server auth code
    engine::Task SignIn(bool silent, LogInCallback callback);
    void FindIdentity(const IdentityCallback& callback);
    void OnNetworkLogInSuccess(int provider);
    void OnNetworkLogInFail(int provider);
    void OnNetworkLogOut(int provider);

    bool m_socialEnabled = true, m_autoSignInEnabled = true, m_linkConflict = false;
    eLogInState m_logInState = eLogInState::UNKNOWN;
    double m_signInStartTime = -1; // of the clock that nothing stops
    static const bool g_described;
};
ENUM_NAMES(SocialManager::eSignInMode, Auto, Silent, Manual)
ENUM_NAMES(SocialManager::eLogInState, UNKNOWN, LOGGED_IN, LOGGED_OUT)
