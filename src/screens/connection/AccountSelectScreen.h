#pragma once
// Lets a player without an account on this device begin anew, or go on with one that was kept elsewhere.
#include "engine/core/Component.h"
#include "engine/core/Value.h"

class TransactionLogic;
namespace ZT {
class FEScreen;
}

class AccountSelectScreen : public engine::Component {
public:
    void OnLocalAccount();
    void OnGooglePlay() {} // services that nobody has here
    void OnGameCenterClicked() {}
    // What the cloud holds for the player: the account's key as "secret_key".
    void OnSyncWithGoogleCloudComplete(bool success, const engine::Value& data);
    void GameCenterLoginVerified(TransactionLogic& logic);

    void Awake() override;

private:
    void OnLocalAnswered(bool yes);
    void OnLoginFinished(TransactionLogic& logic);
    static void ShowBusy(bool show);
    engine::Ref<ZT::FEScreen> m_screen;
    static const bool g_described;
};
