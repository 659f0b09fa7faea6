#include "screens/home/HomeScreen.h"
#include "app/boot/SocialManager.h"
#include "engine/core/Clock.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/debug/UiDebugConfig.h"
#include "foundation/text/Localization.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "mission/MissionController.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/Achievement.h"
#include "player/goals/PlayerEvents.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "player/shop/BlackMarketData.h"
#include "player/versus/PlayerRaidData.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/FixedSizeBuildingWidget.h"
#include "screens/base/resources/ResourceBars.h"
#include "screens/clan/home/ClanHomeScreen.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/shared/PopupDescriptionWidget.h"
#include "ui/shared/TopBar.h"

using engine::World, ZT::Localization;
using eButton = HomeScreen::eButton;

static constexpr double QUIT_PRESS_TIME = 3;            // seconds between the two presses of the back key
static constexpr double FORCED_UPDATE_SOON = 12 * 3600; // seconds

static std::vector<eButton> AllButtons()
{
    std::vector<eButton> buttons;
    for (const auto& entry : engine::EnumTable::Of<eButton>().Entries()) buttons.push_back(eButton(entry.m_number));
    return buttons;
}

static void LeaveDistrict()
{
    if (const auto mission = MissionController::Instance()) mission->DistrictIndex = -1;
}

void HomeScreen::OnTransitionInStarted()
{
    ZT::WhileShown(this, PlayerData::GetBase()->m_baseUpdatedEvents, &HomeScreen::Refresh);
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &HomeScreen::Refresh);
    ZT::WhileShown(this, PlayerData::GetStats()->m_playerStatsUpdatedEvent, &HomeScreen::Refresh);
    TopBar::Instance()->SetWidgetFlags(true, true, true, true, true, false);
    for (const eButton button : AllButtons())
        if (!m_buttonEnabled.contains(button)) SetButtonEnabled(button, true);
    Refresh();
}

void HomeScreen::OnTransitionInFinished()
{
    if (!SocialManager::Instance()) return;
    ZT::WhileShown(this, SocialManager::Instance()->OnAccountConflict, &HomeScreen::HandleSocialAccountConflict);
    HandleSocialAccountConflict();
}

void HomeScreen::HandleSocialAccountConflict() { SocialManager::Instance()->ResolveAccountConflicts(); }

void HomeScreen::OnFocus()
{
    LeaveDistrict();
    Refresh();
}

// Perhaps on another day. Somebody may have come meanwhile.
void HomeScreen::OnApplicationResume()
{
    Refresh();
    if (PlayerData::GetRaidData()->HasUnseenRaids()) ZT::SendFlowEvent("ON_RAID_UPDATE");
}

bool HomeScreen::IsClanUnlocked()
{
    return PlayerData::GetClanData()->IsPlayerInClan() || PlayerData::GetLevel() >= ClientTweakParams::Instance()->m_clanUnlockPlayerLevel;
}

void HomeScreen::Refresh()
{
    const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    const int level = PlayerData::GetLevel();
    const bool isInClan = PlayerData::GetClanData()->IsPlayerInClan();
    m_dd->SetVariable("is_in_clan", isInClan);
    m_dd->SetVariable("alliance_unlocked", IsClanUnlocked());
    m_dd->SetVariable("raid_unlocked", level >= tweaks.m_raidUnlockPlayerLevel);
    m_dd->SetVariable("quests_unlocked", level >= tweaks.m_questUnlockPlayerLevel);
    m_dd->SetVariable("global_chat_unlocked", isInClan || level >= tweaks.m_globalChatUnlockPlayerLevel);
    const bool isMarketOpen = level >= tweaks.m_blackMarketUnlockPlayerLevel;
    m_dd->SetVariable("blackmarket_unlocked", isMarketOpen);
    m_dd->SetVariable("has_unseen_blackmarket", isMarketOpen && PlayerData::GetBlackMarket()->HasUnseenItems());

    const int achievements = PlayerData::GetStats()->GetNumAchievementsToCollect();
    m_dd->SetVariable("has_achievements", achievements > 0);
    m_dd->SetVariable("num_achievements", achievements);
    m_dd->SetVariable("num_goals_to_collect", PlayerData::GetStats()->GetNumToCollect());
    RefreshGoal();
    m_dd->SetVariable("num_new_quests", PlayerData::GetEvents()->GetNewQuestCount());
    m_dd->SetVariable("quest_button_state", GetQuestButtonState());

    Mailbox::Mails inbox;
    PlayerData::Instance()->GetInboxMail(inbox);
    const int unread = int(std::ranges::count_if(inbox, [](const auto& mail) { return !mail->IsRead(); }));
    m_dd->SetVariable("has_inbox_mail", unread > 0);
    m_dd->SetVariable("num_inbox_mail", unread);
    m_dd->SetVariable("has_titan_chest", PlayerData::GetClanData()->HasTitanChest() || PlayerData::GetMailbox()->HasMail("war_chest"));
    RefreshForcedUpdate();
}

void HomeScreen::RefreshGoal()
{
    const auto goal = PlayerData::GetStats()->GetNextGoal();
    m_dd->SetVariable("has_goal", bool(goal));
    if (!goal) return;
    m_dd->SetVariable("goal", goal->GetDescription());
    m_dd->SetVariable("goal_progress", goal->GetProgressString());
    m_dd->SetVariable("goal_percent", std::min(1.0f, goal->GetProgressPercent()));
    m_dd->SetVariable("goal_done", goal->IsComplete());
}

// The last one that is open and has a state of its own.
std::string HomeScreen::GetQuestButtonState() const
{
    const double now = ServerTime::GetCurrentTimeInSeconds();
    std::string state;
    for (const auto& quest : PlayerData::GetEvents()->GetQuests()) {
        if (quest->m_startTime >= now || quest->m_finishTime <= now) continue;
        const auto definition = QuestParams::Instance()->GetQuestDef(quest->m_defId);
        if (definition && !definition->m_buttonState.empty()) state = definition->m_buttonState;
    }
    return state;
}

void HomeScreen::RefreshForcedUpdate()
{
    const double update = ServerController::Instance() ? ServerController::Instance()->GetForcedUpdateTS() : -1;
    if (update <= 0) return m_dd->SetVariable("update_pending_state", "NONE");
    const bool isSoon = update - ServerTime::GetCurrentTimeInSeconds() < FORCED_UPDATE_SOON;
    m_dd->SetVariable("update_pending_state", isSoon ? "ACTIVE" : "URGENT");
    m_dd->SetVariable("forced_update_ts", update);
}

void HomeScreen::SetButtonEnabled(eButton button, bool enabled)
{
    m_buttonEnabled[button] = enabled;
    m_dd->SetVariable(engine::LowerCase(engine::EnumText(button)) + "_enabled", enabled);
}

void HomeScreen::SetButtonsEnabled(const std::vector<eButton>& buttons)
{
    for (const eButton button : AllButtons()) SetButtonEnabled(button, std::ranges::find(buttons, button) != buttons.end());
}

void HomeScreen::SetAllButtonsEnabled() { SetButtonsEnabled(AllButtons()); }

void HomeScreen::ShowResourceFull(eResourceType resourceType)
{
    if (const auto notice = GetBelow<ResourceFullWidget>(true)) notice->Show(resourceType);
}

void HomeScreen::UpdateUiEnabled()
{
    const float alpha = UiDebugConfig::Instance().DisableHomeScreen ? 0.0f : 1.0f;
    const auto screens = ZT::FEScreenManager::Instance();
    const auto home = screens->FindLayer("HomeLayer"), shared = screens->FindLayer("HomeSharedLayer");
    if (!home) return;
    for (const auto& layer : {home, shared})
        if (layer) layer->Owner().GetOrAdd<engine::CanvasGroup>().SetAlpha(alpha);
    const auto background = screens->FindLayer("HomeBackgroundLayer");
    if (!background) return;
    for (const auto& widget : background->Owner().GetAllBelow<FixedSizeBuildingWidget>(true)) {
        if (alpha == 0) widget->Owner().GetOrAdd<engine::CanvasGroup>();
        if (const auto group = widget->Get<engine::CanvasGroup>()) group->SetAlpha(alpha);
    }
}

void HomeScreen::OnCampaignClicked()
{
    LeaveDistrict();
    ZT::SendFlowEvent("ON_CAMPAIGN");
}

// Levels count from 0, and are shown from 1.
static void TellLocked(const std::string& message, int unlockLevel)
{
    ConfirmationDialog::Instance()->Tell(Localization::Format(message + "Title", unlockLevel + 1),
                                         Localization::Format(message, unlockLevel + 1, PlayerData::GetLevel() + 1));
}

static void EnterFromLevel(int unlockLevel, std::string_view event, const std::string& lockedMessage)
{
    if (PlayerData::GetLevel() < unlockLevel) return TellLocked(lockedMessage, unlockLevel);
    ZT::SendFlowEvent(event);
}

void HomeScreen::OnAllianceClicked()
{
    if (!IsClanUnlocked()) return TellLocked("TEXT_ClanLockedByPlayerLevel", ClientTweakParams::Instance()->m_clanUnlockPlayerLevel);
    ClanHomeScreen::Instance()->OnMembersTab();
    ZT::SendFlowEvent("ON_ENTER_CLAN");
}

void HomeScreen::OnRaidClicked()
{
    EnterFromLevel(ClientTweakParams::Instance()->m_raidUnlockPlayerLevel, "ON_ENTER_RAID", "TEXT_RaidsLockedByPlayerLevel");
}

void HomeScreen::OnBlackMarketClicked()
{
    EnterFromLevel(ClientTweakParams::Instance()->m_blackMarketUnlockPlayerLevel, "ON_BLACKMARKET", "TEXT_BlackMarketLockedByPlayerLevel");
}

void HomeScreen::OnQuestsClicked()
{
    EnterFromLevel(ClientTweakParams::Instance()->m_questUnlockPlayerLevel, "ON_ENTER_QUESTS", "TEXT_QuestsLockedByPlayerLevel");
}

void HomeScreen::OnClosedClicked() { engine::Notice::Show(Localization::Get("TEXT_Home_Closed")); }

void HomeScreen::OnBackButton()
{
    if (const auto base = BaseWidgetManager::Instance(); base && base->SelectedPlot() != -1) return base->OnBackgroundClicked();
    const auto shared = ZT::FEScreenManager::Instance()->FindLayer("HomeSharedLayer");
    if (const auto menu = shared ? shared->GetBelow<PopupDescriptionWidget>() : nullptr) return menu->Owner().SetActive(false);
    const auto topBar = ZT::FEScreenManager::Instance()->FindLayer("TopBar");
    if (const auto store = topBar ? topBar->GetBelow<ResourceDescriptionWidget>() : nullptr) return store->Owner().SetActive(false);
    const double now = World::Current().GetClock().RealTime();
    if (m_lastBackButtonTime && now - *m_lastBackButtonTime <= QUIT_PRESS_TIME)
        World::Current().Quit();
    else
        engine::Notice::Show(Localization::Get("TEXT_ConfirmQuitGame"));
    m_lastBackButtonTime = now;
}

const bool HomeScreen::g_described = engine::Describe<HomeScreen>("HomeScreen")
                                         .On<&HomeScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                         .On<&HomeScreen::OnTransitionInFinished>("OnTransitionInFinished")
                                         .On<&HomeScreen::OnFocus>("OnFocus")
                                         .On<&HomeScreen::OnApplicationResume>("OnApplicationResume")
                                         .On<&HomeScreen::OnBackButton>("OnBackButton")
                                         .On<&HomeScreen::OnCampaignClicked>("OnCampaignClicked")
                                         .On<&HomeScreen::OnAllianceClicked>("OnAllianceClicked")
                                         .On<&HomeScreen::OnRaidClicked>("OnRaidClicked")
                                         .On<&HomeScreen::OnBlackMarketClicked>("OnBlackMarketClicked")
                                         .On<&HomeScreen::OnQuestsClicked>("OnQuestsClicked")
                                         .On<&HomeScreen::OnClosedClicked>("OnClosedClicked")
                                         .Requires<ZT::Variables>();
