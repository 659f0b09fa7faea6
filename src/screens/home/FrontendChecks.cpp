// What is due when the player comes back to the front end. Each sends its event when there is something to show, and else lets the graph go on.
#include "app/boot/SocialManager.h"
#include "app/NotificationsManager.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "gamedata/shop/IapParams.h"
#include "gamedata/shop/OfferParams.h"
#include "mission/MissionController.h"
#include "mission/screens/CutSceneScreen.h"
#include "player/clan/PlayerClanData.h"
#include "player/Lessons.h"
#include "player/PlayerData.h"
#include "player/shop/BlackMarketData.h"
#include "player/shop/PlayerOffers.h"
#include "player/versus/PlayerRaidData.h"
#include "screens/account/RateThisGameManager.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/clan/home/ClanHomeScreen.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "screens/shop/OffersScreen.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/ServerTime.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FEFlowFsm.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/shared/TopBar.h"

using engine::Describe, engine::GraphAction, engine::GraphEvent;

static constexpr double LAST_MINUTES = 600; // seconds in which an event that ends is no longer offered

namespace Match3 {

// After a mission

class CheckCampaignRewards : public GraphAction {
    GraphEvent m_hasRewardsEvent;
    void OnEnter() override
    {
        const auto mission = MissionController::Instance()->CurrentCampaignMission();
        const auto results = ServerDataBucketController::Instance()->GetBucket("mission.results");
        if (mission && mission->m_completionRewardsVisible && results && results->ContainsKey("completion_rewards"))
            SendEvent(m_hasRewardsEvent);
        Finish();
    }
    static const bool g_described;
};
const bool CheckCampaignRewards::g_described =
    Describe<CheckCampaignRewards>("Match3.CheckCampaignRewards").Set<&CheckCampaignRewards::m_hasRewardsEvent>("event");

// The last mission of a district was won for the first time: it says farewell.
class CheckForDistrictOutroCutscene : public GraphAction {
    GraphEvent m_districtOutroEvent;
    void OnEnter() override
    {
        const std::string script = fmt::format("campaign_{}_post", MissionController::Instance()->DistrictIndex);
        if (HasJustEndedDistrict() && CutSceneParams::Instance()->HasCutScene(script)) {
            CutSceneScreen::Instance()->Init(script, [] { ZT::SendFlowEvent("ON_BACK"); });
            SendEvent(m_districtOutroEvent);
        }
        Finish();
    }
    static bool HasJustEndedDistrict()
    {
        const MissionController& mission = *MissionController::Instance();
        const MissionParams& params = *MissionParams::Instance();
        const int district = mission.DistrictIndex, next = mission.MissionIndex() + 1;
        return !mission.WasMissionAlreadyCompleted && district >= 0 && district < params.GetNumDistricts() &&
               params.GetDistrictFirstMissionIndex(district) + params.GetNumMissionsInDistrict(district) == next &&
               PlayerData::GetNextCampaignLevel() == next;
    }
    static const bool g_described;
};
const bool CheckForDistrictOutroCutscene::g_described = Describe<CheckForDistrictOutroCutscene>("Match3.CheckForDistrictOutroCutscene")
                                                            .Set<&CheckForDistrictOutroCutscene::m_districtOutroEvent>("event");

class CheckForMissionFailedTips : public GraphAction {
    GraphEvent m_showTipsEvent;
    void OnEnter() override
    {
        if (std::exchange(MissionController::Instance()->ShowFailedMissionTips, false)) SendEvent(m_showTipsEvent);
        Finish();
    }
    static const bool g_described;
};
const bool CheckForMissionFailedTips::g_described =
    Describe<CheckForMissionFailedTips>("Match3.CheckForMissionFailedTips").Set<&CheckForMissionFailedTips::m_showTipsEvent>("event");

class CheckForNewDistrictUnlocked : public GraphAction {
    GraphEvent m_districtUnlockedEvent;
    void OnEnter() override
    {
        if (MissionController::Instance()->HasUnlockedNewDistrict()) SendEvent(m_districtUnlockedEvent);
        Finish();
    }
    static const bool g_described;
};
const bool CheckForNewDistrictUnlocked::g_described = Describe<CheckForNewDistrictUnlocked>("Match3.CheckForNewDistrictUnlocked")
                                                          .Set<&CheckForNewDistrictUnlocked::m_districtUnlockedEvent>("event");

class CheckForSideMissionOfferIntro : public GraphAction {
    void OnEnter() override
    {
        CampaignScreen::Instance()->UpsellSideOffer();
        Finish();
    }
    static const bool g_described;
};
const bool CheckForSideMissionOfferIntro::g_described = Describe<CheckForSideMissionOfferIntro>("Match3.CheckForSideMissionOfferIntro");

class CheckUnseenRaids : public GraphAction {
    GraphEvent m_hasAttacksEvent;
    void OnEnter() override
    {
        if (PlayerData::GetRaidData()->HasUnseenRaids()) SendEvent(m_hasAttacksEvent);
        Finish();
    }
    static const bool g_described;
};
const bool CheckUnseenRaids::g_described =
    Describe<CheckUnseenRaids>("Match3.CheckUnseenRaids").Set<&CheckUnseenRaids::m_hasAttacksEvent>("event");

// Offers and events

class CheckBlackMarketEvent : public GraphAction {
    void OnEnter() override
    {
        const BlackMarketData& market = *PlayerData::GetBlackMarket();
        const bool isOpen = !Lessons::Current().IsLessonRunning() &&
                            PlayerData::GetLevel() >= ClientTweakParams::Instance()->m_blackMarketUnlockPlayerLevel &&
                            market.IsEventActive() && market.EventStore.IsNew() &&
                            ServerTime::GetCurrentTimeInSeconds() <= market.EventStore.ExpireTs() - LAST_MINUTES;
        if (isOpen && BlackMarketItemParams::Instance()->GetEventDefinition(market.EventId())) SendEvent("ON_BLACKMARKET_EVENT");
        Finish();
    }
    static const bool g_described;
};
const bool CheckBlackMarketEvent::g_described = Describe<CheckBlackMarketEvent>("Match3.CheckBlackMarketEvent");

// In the last hours of a clan's season, but not all the time.
class CheckClanSeasonFinishUpsell : public GraphAction {
    void OnEnter() override
    {
        if (IsDue()) {
            ZT::PerPlayerPrefs::SetDouble(SHOWN, ServerTime::GetCurrentTimeInSeconds());
            ClanHomeScreen::Instance()->OnAlliancesTab();
            SendEvent("ON_ENTER_CLAN");
        }
        Finish();
    }
    static bool IsDue()
    {
        constexpr double HOUR = 3600;
        const PlayerClanData& clan = *PlayerData::GetClanData();
        const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
        const double finish = clan.LeagueData().m_finishTime, now = ServerTime::GetCurrentTimeInSeconds();
        if (!clan.IsPlayerInClan() || finish < 0 || now > finish || now < finish - tweaks.m_showClanSeasonEndUpsellHours * HOUR)
            return false;
        return now >= ZT::PerPlayerPrefs::GetDouble(SHOWN) + tweaks.m_showClanSeasonEndDebounceHours * HOUR;
    }
    static constexpr const char* SHOWN = "clan_season_upsell_ts";
    static const bool g_described;
};
const bool CheckClanSeasonFinishUpsell::g_described = Describe<CheckClanSeasonFinishUpsell>("Match3.CheckClanSeasonFinishUpsell");

class CheckContextualEvent : public GraphAction {
    void OnEnter() override
    {
        PlayerOffers& offers = *PlayerData::GetOffers();
        if (offers.IsContextualEventActive() && offers.ShowContextualEventPopup()) SendEvent("ON_CONTEXTUAL_EVENT");
        Finish();
    }
    static const bool g_described;
};
const bool CheckContextualEvent::g_described = Describe<CheckContextualEvent>("Match3.CheckContextualEvent");

// Once for each player, and whenever a reward waits.
class CheckForDailyReward : public GraphAction {
    GraphEvent m_showRewardEvent;
    void OnEnter() override
    {
        const PlayerOffers& offers = *PlayerData::GetOffers();
        if (offers.IsDailyRewardActive() && (offers.HasDailyRewardToCollect() || IsFirstTime())) SendEvent(m_showRewardEvent);
        Finish();
    }
    static bool IsFirstTime()
    {
        const std::string key = fmt::format("ShownDailyReward:{}", PlayerData::GetPlayerId());
        if (ZT::PerPlayerPrefs::GetInt(key) == 1) return false;
        ZT::PerPlayerPrefs::SetInt(key, 1);
        ZT::PerPlayerPrefs::Save();
        return true;
    }
    static const bool g_described;
};
const bool CheckForDailyReward::g_described =
    Describe<CheckForDailyReward>("Match3.CheckForDailyReward").Set<&CheckForDailyReward::m_showRewardEvent>("event");

// Whether it can be shown; else what it lacks is on its way.
static bool IsThere(const std::shared_ptr<const ShownDefinition>& definition)
{
    if (!definition || definition->HasRequiredTextures()) return true;
    definition->PreloadTextures();
    return false;
}

class CheckForHeroOfTheMonth : public GraphAction {
    void OnEnter() override
    {
        PlayerOffers& offers = *PlayerData::GetOffers();
        const auto* hero = offers.GetHeroOfTheMonth();
        if (hero && hero->IsActive() && IsThere(OfferParams::Instance()->GetHOTMDefinition(hero->m_offerId)) && offers.ShowHeroOfTheMonth())
            SendEvent("ON_SHOW_HOTM");
        Finish();
    }
    static const bool g_described;
};
const bool CheckForHeroOfTheMonth::g_described = Describe<CheckForHeroOfTheMonth>("Match3.CheckForHeroOfTheMonth");

class CheckForSummonEventUpsell : public GraphAction {
    GraphEvent m_onShow, m_onUpsellCooldown;
    void OnEnter() override
    {
        PlayerOffers& offers = *PlayerData::GetOffers();
        const double now = ServerTime::GetCurrentTimeInSeconds();
        if (const auto* event = offers.GetSummonEvent()) {
            if (now > event->m_finishTime - LAST_MINUTES) {
                if (now <= event->m_finishTime) SendEvent(m_onUpsellCooldown);
            } else if (IsThere(OfferParams::Instance()->GetSummonEventDefinition(event->m_defId))) {
                SendEvent(offers.ShowSummonEventUpsell() ? m_onShow : m_onUpsellCooldown);
            }
        }
        Finish();
    }
    static const bool g_described;
};
const bool CheckForSummonEventUpsell::g_described = Describe<CheckForSummonEventUpsell>("Match3.CheckForSummonEventUpsell")
                                                        .Set<&CheckForSummonEventUpsell::m_onShow>("show")
                                                        .Set<&CheckForSummonEventUpsell::m_onUpsellCooldown>("cooldown");

class CheckForOffers : public GraphAction {
    void OnEnter() override
    {
        if (ShowNext())
            SendEvent("ON_SHOW_OFFER");
        else
            Finish();
    }
    static bool ShowNext()
    {
        const IapParams& iaps = *IapParams::Instance();
        const auto offer = iaps.m_enableIAPs ? PlayerData::GetOffers()->GetNextUnseenOffer() : nullptr;
        const auto definition = offer ? OfferParams::Instance()->GetDefinition(offer->m_defId) : nullptr;
        const auto product = definition ? iaps.GetIap(definition->m_productId) : nullptr;
        if (!product || !product->m_available) return false;
        PlayerData::GetOffers()->MarkOfferSeen(offer->m_id);
        OffersScreen::InitScreen(offer, definition, "AUTO_POPUP");
        return true;
    }
    static const bool g_described;
};
const bool CheckForOffers::g_described = Describe<CheckForOffers>("Match3.CheckForOffers");

class ShowOffer : public GraphAction { // stays until the player has left it
    void OnEnter() override
    {
        ZT::FEScreenManager::Instance()->PushScreen(OffersScreen::GetDesiredScreenName(), GetGraph().Get<ZT::FEFlowFsm>()->StackName());
    }
    static const bool g_described;
};
const bool ShowOffer::g_described = Describe<ShowOffer>("Match3.ShowOffer");

class CheckForRateGameMessage : public GraphAction {
    void OnEnter() override
    {
        RateThisGameManager::Instance()->Show(false);
        Finish();
    }
    static const bool g_described;
};
const bool CheckForRateGameMessage::g_described = Describe<CheckForRateGameMessage>("Match3.CheckForRateGameMessage");

// What the player has to agree to or to choose

class CheckForChatTermsOfServiceAgreed : public GraphAction {
    void OnEnter() override
    {
        if (PlayerData::ShouldShowChatTermsOfService())
            SendEvent("ON_SHOW");
        else
            Finish();
    }
    static const bool g_described;
};
const bool CheckForChatTermsOfServiceAgreed::g_described =
    Describe<CheckForChatTermsOfServiceAgreed>("Match3.CheckForChatTermsOfServiceAgreed");

class CheckForTermsOfServiceAgreed : public GraphAction {
    void OnEnter() override
    {
        if (!PlayerData::ShouldShowTermsOfService()) return Finish();
        ConfirmationDialog::Instance()->Init(ConfirmationDialog::eDialogType::TERMS_OF_SERVICE, "TEXT_TermsOfService", "", "TEXT_Confirm",
                                             "", "overlay", {this, [this](bool) { Finish(); }});
    }
    static const bool g_described;
};
const bool CheckForTermsOfServiceAgreed::g_described = Describe<CheckForTermsOfServiceAgreed>("Match3.CheckForTermsOfServiceAgreed");

// Who has never been asked gets them; who has switched them off is asked now and then.
class CheckForNotificationsDisabled : public GraphAction {
    static constexpr const char* LAST_ASKED = "notif_nag_time"; // in hours
    void OnEnter() override
    {
        if (Lessons::Current().IsLessonRunning() || NotificationsManager::Instance()->AreNotificationsEnabled()) return Finish();
        const float hour = float(ServerTime::GetCurrentTimeInSeconds() / 3600);
        const bool isFirst = !ZT::PerPlayerPrefs::HasKey(LAST_ASKED);
        if (!isFirst && hour - ZT::PerPlayerPrefs::GetFloat(LAST_ASKED) <= ClientTweakParams::Instance()->m_notificationNagCooldownHours)
            return Finish();
        ZT::PerPlayerPrefs::SetFloat(LAST_ASKED, hour);
        if (isFirst) return OnAnswered(true);
        ConfirmationDialog::Instance()->Ask("TEXT_EnableNotificationsTitle", "TEXT_EnableNotificationsMsg", "TEXT_EnableNow",
                                            "TEXT_MaybeLater", "overlay", {this, &CheckForNotificationsDisabled::OnAnswered});
    }
    void OnAnswered(bool yes)
    {
        if (yes) NotificationsManager::Instance()->SetNotificationsEnabled(true);
        Finish();
    }
    static const bool g_described;
};
const bool CheckForNotificationsDisabled::g_described = Describe<CheckForNotificationsDisabled>("Match3.CheckForNotificationsDisabled");

class CheckForSocialConflict : public GraphAction {
    void OnEnter() override
    {
        SocialManager::Instance()->ResolveAccountConflicts({this, [this] { Finish(); }});
    }
    static const bool g_described;
};
const bool CheckForSocialConflict::g_described = Describe<CheckForSocialConflict>("Match3.CheckForSocialConflict");

class ForcePlayerToSetName : public GraphAction {
    void OnEnter() override
    {
        if (PlayerData::Instance()->HasSetPlayerName()) return Finish();
        ZT::FEScreenManager::Instance()->PushScreen("InitialPlayerProfileScreen");
    }
    void OnUpdate() override
    {
        if (PlayerData::Instance()->HasSetPlayerName()) Finish();
    }
    static const bool g_described;
};
const bool ForcePlayerToSetName::g_described = Describe<ForcePlayerToSetName>("Match3.ForcePlayerToSetName");

// Screens

class InitEditTeamScreen : public GraphAction {
    void OnEnter() override
    {
        EditTeamScreen::Instance()->Init(EditTeamScreen::eMode::BATTLE, RosterData::eAttackTeam::DEFAULT);
        Finish();
    }
    static const bool g_described;
};
const bool InitEditTeamScreen::g_described = Describe<InitEditTeamScreen>("Match3.InitEditTeamScreen");

class SetTopBarWidgets : public GraphAction {
    bool m_showProfile = true, m_showFuel = true, m_showGems = true, m_showCurrencies = true, m_showSecondaryCurrencies = true;
    bool m_showClose = false;
    void OnEnter() override
    {
        TopBar::Instance()->SetWidgetFlags(m_showProfile, m_showFuel, m_showGems, m_showCurrencies, m_showSecondaryCurrencies, m_showClose);
        Finish();
    }
    static const bool g_described;
};
const bool SetTopBarWidgets::g_described = Describe<SetTopBarWidgets>("Match3.SetTopBarWidgets")
                                               .Set<&SetTopBarWidgets::m_showProfile>("profile")
                                               .Set<&SetTopBarWidgets::m_showFuel>("fuel")
                                               .Set<&SetTopBarWidgets::m_showGems>("gems")
                                               .Set<&SetTopBarWidgets::m_showCurrencies>("currencies")
                                               .Set<&SetTopBarWidgets::m_showSecondaryCurrencies>("more_currencies")
                                               .Set<&SetTopBarWidgets::m_showClose>("close");

}

class HasUnlockedNewDistrict : public GraphAction {
    GraphEvent m_onTrue, m_onFalse;
    void OnEnter() override
    {
        SendEvent(MissionController::Instance()->HasUnlockedNewDistrict() ? m_onTrue : m_onFalse);
        Finish();
    }
    static const bool g_described;
};
const bool HasUnlockedNewDistrict::g_described = Describe<HasUnlockedNewDistrict>("HasUnlockedNewDistrict")
                                                     .Set<&HasUnlockedNewDistrict::m_onTrue>("yes")
                                                     .Set<&HasUnlockedNewDistrict::m_onFalse>("no");
