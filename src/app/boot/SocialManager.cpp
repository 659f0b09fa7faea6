#include "app/boot/SocialManager.h"
#include "app/GameManager.h"
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/storage/Preferences.h"
#include "platform/clients/IGamesService.h"
#include "platform/social/OrvaneSocial.h"
#include "player/PlayerData.h"
#include "report/Analytics.h"
#include "requests/SessionRequests.h"
#include "server/ServerController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Preferences, engine::Value, engine::World;

static constexpr const char* AUTO_SIGN_IN = "social_auto_signin";

static double Now() { return World::Current().GetClock().RealTime(); }

void SocialManager::Awake()
{
    SceneSingleton::Awake();
    m_autoSignInEnabled = Preferences::Current().GetInt(AUTO_SIGN_IN, 1) > 0;
    OrvaneSocial::NetworkLogInSuccess->Add({this, &SocialManager::OnNetworkLogInSuccess});
    OrvaneSocial::NetworkLogInFail->Add({this, &SocialManager::OnNetworkLogInFail});
    OrvaneSocial::NetworkLogOut->Add({this, &SocialManager::OnNetworkLogOut});
}

void SocialManager::Start() { OrvaneSocial::Create()->Init(); }

void SocialManager::OnDestroy()
{
    OrvaneSocial::NetworkLogInSuccess->Remove({this, &SocialManager::OnNetworkLogInSuccess});
    OrvaneSocial::NetworkLogInFail->Remove({this, &SocialManager::OnNetworkLogInFail});
    OrvaneSocial::NetworkLogOut->Remove({this, &SocialManager::OnNetworkLogOut});
}

void SocialManager::AutoSignInEnabled(bool enabled)
{
    m_autoSignInEnabled = enabled;
    Preferences::Current().SetInt(AUTO_SIGN_IN, enabled);
    Preferences::Current().Save();
}

// Signing in

void SocialManager::OnNetworkLogInSuccess(int) { m_logInState = eLogInState::LOGGED_IN; }
void SocialManager::OnNetworkLogOut(int) { m_logInState = eLogInState::LOGGED_OUT; }

void SocialManager::OnNetworkLogInFail(int provider)
{
    m_logInState = eLogInState::LOGGED_OUT;
    if (provider == OrvaneSocial::k_eGamesService) AutoSignInEnabled(false);
}

void SocialManager::LogIn(eSignInMode mode, const LogInCallback& callback)
{
    if (!m_socialEnabled) return callback(false);
    if (IsLoggedIn()) return callback(true);
    if (mode == eSignInMode::Manual) AutoSignInEnabled(true);
    if (!m_autoSignInEnabled) return callback(false);
    StartTask(SignIn(mode == eSignInMode::Silent, callback));
}

engine::Task SocialManager::SignIn(bool silent, LogInCallback callback)
{
    if (!silent) m_signInStartTime = Now();
    m_logInState = eLogInState::UNKNOWN;
    OrvaneSocial::Get()->LogIn(OrvaneSocial::k_eGamesService, silent);
    co_await engine::Until([this] { return m_logInState != eLogInState::UNKNOWN; });
    const std::string name = GetSocialName();
    if (!name.empty() && ServerController::Instance()->HasAuth() && !PlayerData::Instance()->HasSetPlayerName())
        std::make_shared<SetPlayerNameLogic>(name, true)->Submit();
    m_signInStartTime = -1;
    callback(IsLoggedIn());
}

void SocialManager::LogOut()
{
    if (!IsLoggedIn()) return;
    AutoSignInEnabled(false);
    OrvaneSocial::Get()->LogOut();
    m_logInState = eLogInState::LOGGED_OUT;
}

bool SocialManager::IsSigningIn() const
{
    constexpr double LONGEST = 30; // seconds, after which the service has forgotten it
    if (m_signInStartTime < 0) return false;
    const double duration = Now() - m_signInStartTime;
    if (duration < LONGEST) return true;
    Analytics::Log("social_login_timeout", Value::NewObject({{"start_time", float(m_signInStartTime)}, {"duration", float(duration)}}),
                   Analytics::k_eNone);
    return false;
}

// The account

// By what the game server can ask the games service who the player is. One who is signed in may have to prove it again first.
void SocialManager::FindIdentity(const IdentityCallback& callback)
{
    IGamesService& service = IGamesService::Current();
    if (!IsLoggedIn()) return callback(false, "", "");
    if (service.IsAuthenticated()) {
        const auto user = service.LocalUser();
        const std::string id = user ? user->m_id : "", code = service.ServerAuthCode();
        return callback(!id.empty() && !code.empty(), id, code);
    }
    service.Authenticate(false, {this, [=, this](bool succeeded) {
                                     if (!succeeded) return callback(false, "", "");
                                     m_logInState = eLogInState::UNKNOWN;
                                     LogIn(eSignInMode::Silent, {this, [=, this](bool signedIn) {
                                                                     signedIn ? FindIdentity(callback) : callback(false, "", "");
                                                                 }});
                                 }});
}

void SocialManager::LinkAccount(bool overwriteExisting, const LinkCallback& callback)
{
    FindIdentity({this, [=, this](bool found, const std::string& id, const std::string& code) {
                      if (!found) return callback(false);
                      std::make_shared<LinkSocialAccountLogic>(id, code, "", Device::Instance().GetAccountName(), overwriteExisting)
                          ->Submit({this, [=, this](TransactionLogic& logic) {
                                        m_linkConflict = static_cast<LinkSocialAccountLogic&>(logic).Result() ==
                                                         LinkSocialAccountLogic::eResult::LINK_CONFLICT;
                                        callback(m_linkConflict);
                                        if (m_linkConflict) OnAccountConflict();
                                    }});
                  }});
}

void SocialManager::RestoreAccount(const RestoreCallback& callback)
{
    FindIdentity({this, [=, this](bool found, const std::string& id, const std::string& code) {
                      if (!found) return callback("");
                      std::make_shared<RestoreSocialAccountLogic>(id, code, "")
                          ->Submit({this, [=, this](TransactionLogic& logic) {
                                        m_linkConflict = false;
                                        callback(static_cast<RestoreSocialAccountLogic&>(logic).SecretKey());
                                    }});
                  }});
}

void SocialManager::ResolveAccountConflicts(const engine::Action<>& callback)
{
    if (!m_linkConflict) return callback();
    const auto screens = ZT::FEScreenManager::Instance();
    if (screens->IsScreenOnStack("ConfirmationScreen", true) || screens->IsTransitioning()) return; // whoever shows it asks again
    const auto answer = [=, this](bool usesThisOne) {
        if (usesThisOne) {
            LinkAccount(true);
            return callback();
        }
        RestoreAccount({this, [=](const std::string& secretKey) {
                            if (!secretKey.empty()) ServerController::Instance()->SetSecretKey(secretKey);
                            GameManager::Instance()->RebootPlayer();
                            callback();
                        }});
    };
    ConfirmationDialog::Instance()->Ask("TEXT_GamesService", "TEXT_LinkConflictGP", "TEXT_LinkConflictUseLocal",
                                        "TEXT_LinkConflictUseRemote", "overlay", {this, answer});
}

const bool SocialManager::g_described = engine::Describe<SocialManager>("SocialManager").Set<&SocialManager::m_socialEnabled>("is_on");
