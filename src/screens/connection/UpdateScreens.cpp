// What the player is told when there is a newer version of the game, and what version this is.
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/text/Localization.h"
#include "server/http/HttpUtils.h"
#include "server/ServerController.h"
#include "server/ServerSettings.h"
#include "ui/dd/Variables.h"

using engine::Describe, ZT::Localization, ZT::Variables;

// Shared by both screens below. While the server controller has no store address, a click does
// nothing.
static void OpenStorePage()
{
    if (const std::string& url = ServerController::Instance()->GetStoreUrl(); !url.empty()) HttpUtils::OpenWebPage(url);
}

// The old version still works for a while: "forced_update_ts".
class PendingUpdateScreen : public engine::Component {
public:
    void OpenStore() { OpenStorePage(); }

private:
    // Set anew at each transition in, so the screen shows the time the server controller holds at
    // that moment.
    void OnTransitionInStarted() { Get<Variables>()->SetVariable("forced_update_ts", ServerController::Instance()->GetForcedUpdateTS()); }
    static const bool g_described;
};
const bool PendingUpdateScreen::g_described = Describe<PendingUpdateScreen>("PendingUpdateScreen")
                                                  .On<&PendingUpdateScreen::OpenStore>("OpenStore")
                                                  .On<&PendingUpdateScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                  .Requires<Variables>();

// Opens the same store page as the screen above, but gives no time until which the old version
// works.
class UpdateClientScreen : public engine::Component {
public:
    void OnClick() { OpenStorePage(); }

private:
    static const bool g_described;
};
const bool UpdateClientScreen::g_described = Describe<UpdateClientScreen>("UpdateClientScreen").On<&UpdateClientScreen::OnClick>("OnClick");

// From the login on: "show_build_info", "account_info", "build_version".
class BuildInfoWidget : public engine::Component {
public:
    // Called by the manager's login signal. The texts are put together only then, so the account
    // line has the id the server controller holds after the login.
    void ShowBuildInfo()
    {
        Variables& data = *Get<Variables>();
        data.SetVariable("show_build_info", true);
        data.SetVariable("account_info", Localization::Format("TEXT_AccountInfo", ServerController::Instance()->GetPlayerIdSecure()));
        data.SetVariable("build_version", Localization::Format("TEXT_BuildVersion", engine::World::Current().Options().version,
                                                               ServerSettings::ServerAPIVersion()));
    }
    void OnEnable() override
    {
        // Hidden before listening starts, so this can't undo what a login signal shows afterwards.
        Get<Variables>()->SetVariable("show_build_info", false);
        Listen();
    }
    // OnEnable finds nothing to listen to if the game manager doesn't exist yet; this task makes
    // up for it once the manager is there.
    void Start() override { StartTask(WaitForManager()); }
    void OnDisable() override
    {
        // The manager may be gone by now, in which case there is nothing to leave. Otherwise a
        // disabled widget no longer hears of logins.
        if (const auto manager = GameManager::Instance()) manager->m_playerLoggedIn.Remove({this, &BuildInfoWidget::ShowBuildInfo});
    }

private:
    void Listen()
    {
        const auto manager = GameManager::Instance();
        if (!manager) return;
        // Removed before it is added, because both OnEnable and the waiting task come here. With a
        // manager present from the start, Listen runs twice, and without this the handler would be
        // registered twice.
        manager->m_playerLoggedIn.Remove({this, &BuildInfoWidget::ShowBuildInfo});
        manager->m_playerLoggedIn.Add({this, &BuildInfoWidget::ShowBuildInfo});
    }
    engine::Task WaitForManager()
    {
        co_await engine::Until([] { return GameManager::Instance(); });
        // Checked after the wait, since the widget may have stopped running meanwhile. Listening
        // then would register it after OnDisable had already done its removal.
        if (IsRunning()) Listen();
    }
    static const bool g_described;
};
const bool BuildInfoWidget::g_described = Describe<BuildInfoWidget>("BuildInfoWidget").Requires<Variables>();
