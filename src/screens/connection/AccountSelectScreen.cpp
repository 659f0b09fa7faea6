/*
 * Leads the player from the choice of an account either to a new one or to a login with a key that
 * was kept. A local account is made only after a confirmation. A key from the cloud goes to the
 * server controller, a login is submitted behind a busy screen, and the result decides between
 * entering the game, updating the client, starting anew and staying here.
 */
#include "screens/connection/AccountSelectScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "requests/SessionRequests.h"
#include "server/ServerController.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"

void AccountSelectScreen::Awake() { m_screen = Get<ZT::FEScreen>(); }

void AccountSelectScreen::OnLocalAccount()
{
    ConfirmationDialog::Instance()->Ask("TEXT_AccountScreen_LocalOption", "TEXT_AccountScreen_LocalConfirmation", "TEXT_Confirm",
                                        "TEXT_Cancel", m_screen->StackName(), {this, &AccountSelectScreen::OnLocalAnswered});
}

void AccountSelectScreen::OnLocalAnswered(bool yes)
{
    // A no changes nothing: the player is still on the screen and can choose again.
    if (yes) GameManager::Instance()->CreateNewAccount();
}

void AccountSelectScreen::OnSyncWithGoogleCloudComplete(bool, const engine::Value& data)
{
    // Data without a text under "secret_key" leads straight to a new account, with neither a login
    // nor a busy screen.
    if (!data["secret_key"].IsText()) return GameManager::Instance()->CreateNewAccount();
    ShowBusy(true);
    // The key has to be in place before the login is submitted, since the login's result tells
    // whether it was accepted.
    ServerController::Instance()->SetSecretKey(std::string(data["secret_key"].AsText()));
    std::make_shared<LoginLogic>()->Submit({this, &AccountSelectScreen::OnLoginFinished});
}

void AccountSelectScreen::GameCenterLoginVerified(TransactionLogic& logic)
{
    if (logic.HasSucceded()) GameManager::Instance()->CreateNewAccount();
}

void AccountSelectScreen::OnLoginFinished(TransactionLogic& logic)
{
    // The cast holds because this handler is only given to the LoginLogic submitted above.
    const LoginLogic::eResult result = static_cast<LoginLogic&>(logic).GetResult();
    switch (result) {
    case LoginLogic::eResult::ACCOUNT_NOT_FOUND:
    // In both cases the kept key leads to no account, so a new one is made without asking.
    case LoginLogic::eResult::INVALID_SECRET_KEY: return GameManager::Instance()->CreateNewAccount();
    case LoginLogic::eResult::INVALID_CLIENT_VERSION: return GameManager::Instance()->LoadUpdateClient();
    case LoginLogic::eResult::SUCCESS: ZT::SendFlowEvent("ON_LOGGED_IN"); return;
    // Any other result is logged and the busy screen removed, so that the player can choose again.
    default: Debug::LogError("Invalid state from login : " + engine::EnumText(result)); ShowBusy(false);
    }
}

void AccountSelectScreen::ShowBusy(bool show)
{
    constexpr const char* SCREEN = "BusyScreen";
    const auto screens = ZT::FEScreenManager::Instance();
    // Does nothing when the busy screen is already as wanted, so repeated calls neither stack it
    // twice nor remove one that isn't there.
    if (!screens || screens->IsScreenOnDirtyStack(SCREEN) == show) return;
    show ? screens->PushScreen(SCREEN) : screens->RemoveScreen(SCREEN);
}

const bool AccountSelectScreen::g_described = engine::Describe<AccountSelectScreen>("AccountSelectScreen")
                                                  .On<&AccountSelectScreen::OnLocalAccount>("OnLocalAccount")
                                                  .On<&AccountSelectScreen::OnGooglePlay>("OnGooglePlay")
                                                  .On<&AccountSelectScreen::OnGameCenterClicked>("OnGameCenterClicked");
