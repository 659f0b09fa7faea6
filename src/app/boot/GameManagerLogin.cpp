// How the player gets in: by the key that his device keeps, by the games service, or with a new account.
#include "app/ads/AdvertManager.h"
#include "app/boot/SocialManager.h"
#include "app/GameManager.h"
#include "foundation/Debug.h"
#include "player/Lessons.h"
#include "player/PlayerPreferences.h"
#include "report/Analytics.h"
#include "requests/SessionRequests.h"
#include "requests/UnsentResult.h"
#include "sound/AudioMixerManager.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"

using ZT::FEFlowController;

void GameManager::AttemptLogin()
{
    if (ServerController::Instance()->HasSecretKey())
        std::make_shared<LoginLogic>()->Submit({this, &GameManager::LoginCallback});
    else
        CreateNewAccount();
}

void GameManager::CreateNewAccount()
{
    SocialManager::Instance()->LogIn(SocialManager::eSignInMode::Auto, {this, &GameManager::OnSignedInToRestore});
}

void GameManager::OnSignedInToRestore(bool signedIn)
{
    if (signedIn)
        SocialManager::Instance()->RestoreAccount({this, &GameManager::OnAccountRestored});
    else
        DoAccountCreation();
}

void GameManager::OnAccountRestored(const std::string& secretKey)
{
    if (secretKey.empty()) return DoAccountCreation();
    ServerController::Instance()->SetSecretKey(secretKey);
    std::make_shared<LoginLogic>()->Submit({this, &GameManager::LoginCallback});
}

void GameManager::DoAccountCreation() { std::make_shared<CreateAccountLogic>()->Submit({this, &GameManager::CreateAccountCallback}); }

void GameManager::LoginCallback(TransactionLogic& logic)
{
    using enum LoginLogic::eResult;
    if (!logic.HasSucceded()) return; // an answer without its own item, after which the session starts anew
    switch (static_cast<LoginLogic&>(logic).GetResult()) {
    case BANNED: return LoadBannedClient();
    case INVALID_CLIENT_VERSION: return LoadUpdateClient();
    case INVALID: // an answer without sense says nothing about the key, so the account stays his
        Debug::LogError("The login's answer has no status");
        StartReboot({});
        return;
    case ACCOUNT_NOT_FOUND:
    case INVALID_SECRET_KEY: return AskToBeginAnew();
    case SUCCESS: break;
    }
    m_playerLoggedIn();
    UnsentResult::Send();
    SocialManager::Instance()->LogIn(SocialManager::eSignInMode::Auto, {this, &GameManager::OnSignedInToLink});
    EnterGame();
}

// Whoever has a key has a player somewhere, who isn't given up without his yes.
void GameManager::AskToBeginAnew()
{
    const bool hasOther = ServerController::Instance()->HasFormerSecretKey();
    ConfirmationDialog::Instance()->Ask("TEXT_PlayerNotFound", "TEXT_PlayerNotFoundAsk", "TEXT_BeginAnew",
                                        hasOther ? "TEXT_OtherPlayer" : "TEXT_TryAgain", "loading",
                                        {this, &GameManager::OnBeginAnewAnswered});
    ConfirmationDialog::Instance()->PreferNo();
}

void GameManager::OnBeginAnewAnswered(bool yes)
{
    if (yes) return CreateNewAccount();
    if (ServerController::Instance()->HasFormerSecretKey()) ServerController::Instance()->ReturnToFormerPlayer();
    RebootPlayer();
}

void GameManager::OnSignedInToLink(bool signedIn)
{
    if (signedIn) SocialManager::Instance()->LinkAccount(false);
}

void GameManager::CreateAccountCallback(TransactionLogic& logic)
{
    if (!logic.HasSucceded()) return;
    m_playerLoggedIn();
    SocialManager::Instance()->LinkAccount(false);
    EnterGame();
}

static void SetVolumes()
{
    const auto mixer = AudioMixerManager::Instance();
    if (!mixer) return;
    mixer->SetMusicVolume(PlayerData::GetPreferences()->MusicVolume());
    mixer->SetSFXVolume(PlayerData::GetPreferences()->SfxVolume());
}

void GameManager::EnterGame()
{
    SetVolumes();
    Analytics::DoUserUpdate();
    AdvertManager::Instance()->AskForATT({this, &GameManager::GoToFirstLevel});
}

void GameManager::GoToFirstLevel()
{
    FEFlowController::Instance()->RemoveAllChildFsms();
    if (!Lessons::Current().CheckForLoginTutorial()) ZT::SendFlowEvent("ON_LOAD_FRONTEND");
}
