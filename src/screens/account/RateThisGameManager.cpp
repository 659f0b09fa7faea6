#include "screens/account/RateThisGameManager.h"
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "platform/core/OrvaneCore.h"
#include "player/WhoPlays.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include "ui/shared/ConfirmationDialog.h"

using ZT::PerPlayerPrefs;

static const char *const RATED = "rategame_rated", *const SKIPS = "rategame_skips", *const NEXT_TIME = "rategame_dialog_time";

void RateThisGameManager::Start() { StartTask(Load()); }

engine::Task RateThisGameManager::Load()
{
    co_await engine::Until([] { return ServerController::Instance() && ServerController::Instance()->HasAuth(); });
    m_gameRated = PerPlayerPrefs::GetInt(RATED) == 1;
    m_skipCount = PerPlayerPrefs::GetInt(SKIPS);
    m_timeForNextDialog = PerPlayerPrefs::GetFloat(NEXT_TIME);
}

bool RateThisGameManager::IsTime() const
{
    const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    return !m_gameRated && m_skipCount < tweaks.m_rateGameMaxSkips && ServerTime::GetCurrentTimeInSeconds() > m_timeForNextDialog &&
           PlayerData::GetLevel() >= tweaks.m_rateGamePlayerLevelBeforeDialog;
}

bool RateThisGameManager::Show(bool force)
{
    if (!ClientTweakParams::Instance()->m_enableRateGameAndroid || !(force || Instance()->IsTime())) return false;
    ConfirmationDialog::Instance()->Ask("TEXT_RateTheGame_Title", "TEXT_RateTheGame_Message", "TEXT_Rate", "TEXT_Cancel", "overlay",
                                        {[](bool yes) { RateGameConfirmation(yes); }});
    return true;
}

void RateThisGameManager::RateGameConfirmation(bool confirmed)
{
    RateThisGameManager& manager = *Instance();
    if (confirmed) {
        Device::Instance().ShowRateAppDialog(OrvaneCore::GetBundleIdentifier());
        manager.m_gameRated = true;
        return PerPlayerPrefs::SetInt(RATED, 1);
    }
    manager.m_timeForNextDialog = ServerTime::GetCurrentTimeInSeconds() + ClientTweakParams::Instance()->m_rateGameTimeBetweenSkips;
    PerPlayerPrefs::SetInt(SKIPS, ++manager.m_skipCount);
    PerPlayerPrefs::SetFloat(NEXT_TIME, float(manager.m_timeForNextDialog));
}

const bool RateThisGameManager::g_described = engine::Describe<RateThisGameManager>("RateThisGameManager");
