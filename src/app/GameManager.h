#pragma once
// Leads the game: logs the player in, goes from one level to the next, begins anew after a request has failed for good, and goes on after a
// pause. A level is a set of scenes beside the three that stay for the whole run.
//
// Its code is in GameManagerSpending.cpp, boot/GameManagerLogin.cpp, levels/GameManagerLevels.cpp and levels/GameManagerReboot.cpp.
#include "app/boot/LoadTimeTracker.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "foundation/scene/SceneSingleton.h"
#include "player/Whereabouts.h"
#include "server/ServerController.h"
#include <memory>
#include <string>
#include <string_view>

class ResourceCollection;
class ResumeGameLogic;
class TransactionLogic;

class GameManager : public ZT::SceneSingleton<GameManager>, public Whereabouts {
public:
    enum class eLevel { NONE, LOGIN, FRONTEND, MISSION, UPDATE_CLIENT, CONNECTION_ISSUES, BANNED_CLIENT };
    static bool IsManagementScene(std::string_view sceneName); // no change of level unloads it

    engine::Event<> m_playerLoggedIn; // or a new account was made

    // The login
    void AttemptLogin();
    void CreateNewAccount(); // or restores one by the games service
    void LoadAccountCreation() { CreateNewAccount(); }

    // Levels
    eLevel CurrentLevel() const { return m_level; } // or the one that is being loaded
    bool IsInFrontend() const override { return m_level == eLevel::FRONTEND; }
    bool IsInMission() const override { return m_level == eLevel::MISSION; }
    void SetLevel(eLevel level) { m_level = level; }
    bool IsLoading() const { return m_isLoading; } // true at once when a load begins
    void LoadFrontend();
    void LoadMission();
    void LoadCutScene();
    void LoadUpdateClient();
    void TrackTime(std::string_view id) { m_timeTracker.Track(id); } // a step of the load under way
    static float GetLastLoadTime();                                  // seconds

    // Begins anew: everything that is known of the player is dropped and asked for again.
    void RebootPlayer();
    void TransactionFailedCallback(TransactionLogic& logic, const std::string& response);

    // Why somebody wants to spend; the names are told to the analytics.
    enum class eCantAffordReasons {
        BUY_SUMMON,
        TRAIN_HERO,
        LEVELUP_HERO,
        ASCEND_HERO,
        LEVELUP_EQUIPMENT,
        ASCEND_EQUIPMENT,
        CREATE_BUILDING,
        UPGRADE_BUILDING,
        RAID_REROLL,
        ROSTER_CAPACITY,
        SKIP_CHEST_COOLDOWN,
        SKIP_RESEARCH,
        SKIP_TRAINING,
        BONUS_XP_REROLL,
        BLACKMARKET_REFRESH,
        LEVELUP_CAR,
        INSTALL_CAR_COMPONENT
    };
    // Answers true at once when the player can pay. Else he is told what he lacks or offered to buy it, and the answer comes later or never.
    static void CanAffordFlow(eCantAffordReasons reason, const ResourceCollection& cost, const engine::Action<bool>& callback,
                              bool waitForBusyDialog = true);

    void SimulateUnpause(); // as if the game had been away since its start
    void Awake() override;
    void Start() override;
    void OnApplicationPause(bool paused) override;

private:
    engine::Task Register();
    void DoAccountCreation();
    void OnSignedInToRestore(bool signedIn);
    void OnAccountRestored(const std::string& secretKey);
    void LoginCallback(TransactionLogic& logic);
    void AskToBeginAnew();
    void OnBeginAnewAnswered(bool yes);
    void CreateAccountCallback(TransactionLogic& logic);
    void OnSignedInToLink(bool signedIn);
    void EnterGame();
    void GoToFirstLevel();

    engine::Task PrepareToLoadLevel(eLevel level);
    engine::Task LoadSceneOf(std::string name);
    engine::Task LoadFrontendCo();
    engine::Task LoadMissionCo();
    engine::Task LoadCutSceneCo();
    engine::Task LoadClientScreenCo(eLevel level, std::string scene);
    void LoadBannedClient();
    void FinishLoading();
    void OnStagePrepared() { m_hasPreparedStage = true; }
    static void QueueCampaignBundles();
    static void ShowLoadingScreen();

    void ConnectionStateChanged(ServerController::eConnectivityState state, const engine::Value& response);
    void StartReboot(const std::string& response); // which may name the transaction
    engine::Task TransactionFailedCo(std::string transactionId);
    engine::Task ClearGameState();
    engine::Task DelayedLogin();
    void Pause();
    void Resume();
    void OnResumed(TransactionLogic& logic);

    // Pushed commands
    void RebootPlayerHandler(const std::string& json, TransactionLogic* logic);
    void ClearAuthToken(const std::string& json, TransactionLogic* logic);
    void OpenURL(const std::string& json, TransactionLogic* logic);

    eLevel m_level = eLevel::NONE;
    bool m_isLoading = false, m_showingAdvertOrIap = false, m_hasPreparedStage = false;
    double m_loadStartTime = 0, m_loadEndTime = 0;
    double m_lastTransactionFailedTime = -1000, m_pauseStartTime = 0; // of the clock that nothing stops
    LoadTimeTracker m_timeTracker;
    std::weak_ptr<ResumeGameLogic> m_resumeLogic; // until it is answered or dropped
    static const bool g_described;
};
ENUM_NAMES(GameManager::eLevel, NONE, LOGIN, FRONTEND, MISSION, UPDATE_CLIENT, CONNECTION_ISSUES, BANNED_CLIENT)
ENUM_NAMES(GameManager::eCantAffordReasons, BUY_SUMMON, TRAIN_HERO, LEVELUP_HERO, ASCEND_HERO, LEVELUP_EQUIPMENT, ASCEND_EQUIPMENT,
           CREATE_BUILDING, UPGRADE_BUILDING, RAID_REROLL, ROSTER_CAPACITY, SKIP_CHEST_COOLDOWN, SKIP_RESEARCH, SKIP_TRAINING,
           BONUS_XP_REROLL, BLACKMARKET_REFRESH, LEVELUP_CAR, INSTALL_CAR_COMPONENT)
