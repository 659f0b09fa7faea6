// What is due when the player comes back to the front end. Each sends its event when there is something to show, and else lets the graph go on.
#include "app/boot/SocialManager.h"
#include "app/NotificationsManager.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/ConstText.h"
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

// Each is a name for the graph, a condition, and perhaps an event of its own.
template <ConstText NAME, bool (*IS_DUE)(), ConstText EVENT = ""> class Check : public GraphAction {
    GraphEvent m_event{EVENT.m_text};
    void OnEnter() override
    {
        if (IS_DUE()) SendEvent(m_event);
        Finish();
    }
    static const bool g_described;
};
template <ConstText NAME, bool (*IS_DUE)(), ConstText EVENT>
const bool Check<NAME, IS_DUE, EVENT>::g_described = Describe<Check>(NAME.m_text).template Set<&Check::m_event>("event");

// After a mission

static bool HasCampaignRewards()
{
    const auto mission = MissionController::Instance()->CurrentCampaignMission();
    const auto results = ServerDataBucketController::Instance()->GetBucket("mission.results");
    return mission && mission->m_completionRewardsVisible && results && results->ContainsKey("completion_rewards");
}
template class Check<"Match3.CheckCampaignRewards", HasCampaignRewards>;

static bool HasJustEndedDistrict()
{
    const MissionController& mission = *MissionController::Instance();
    const MissionParams& params = *MissionParams::Instance();
    const int district = mission.DistrictIndex, next = mission.MissionIndex() + 1;
    return !mission.WasMissionAlreadyCompleted && district >= 0 && district < params.GetNumDistricts() &&
           params.GetDistrictFirstMissionIndex(district) + params.GetNumMissionsInDistrict(district) == next &&
           PlayerData::GetNextCampaignLevel() == next;
}

// The last mission of a district was won for the first time: it says farewell.
static bool DistrictSaysFarewell()
{
    const std::string script = fmt::format("campaign_{}_post", MissionController::Instance()->DistrictIndex);
    if (!HasJustEndedDistrict() || !CutSceneParams::Instance()->HasCutScene(script)) return false;
    CutSceneScreen::Instance()->Init(script, [] { ZT::SendFlowEvent("ON_BACK"); });
    return true;
}
template class Check<"Match3.CheckForDistrictOutroCutscene", DistrictSaysFarewell>;

static bool NeedsTips() { return std::exchange(MissionController::Instance()->ShowFailedMissionTips, false); }
template class Check<"Match3.CheckForMissionFailedTips", NeedsTips>;

static bool HasUnlockedDistrict() { return MissionController::Instance()->HasUnlockedNewDistrict(); }
template class Check<"Match3.CheckForNewDistrictUnlocked", HasUnlockedDistrict>;

static bool HasUnseenRaids() { return PlayerData::GetRaidData()->HasUnseenRaids(); }
template class Check<"Match3.CheckUnseenRaids", HasUnseenRaids>;

class CheckForSideMissionOfferIntro : public GraphAction {
    void OnEnter() override
    {
        CampaignScreen::Instance()->UpsellSideOffer();
        Finish();
    }
    static const bool g_described;
};
const bool CheckForSideMissionOfferIntro::g_described = Describe<CheckForSideMissionOfferIntro>("Match3.CheckForSideMissionOfferIntro");

// Offers and events

// Who has won nothing yet, or is being shown something, is left in peace.
static bool IsLeftInPeace() { return PlayerData::GetNextCampaignLevel() == 0 || Lessons::Current().IsLessonRunning(); }
template class Check<"Match3.IsLeftInPeace", IsLeftInPeace>;

static bool IsBlackMarketNew()
{
    const BlackMarketData& market = *PlayerData::GetBlackMarket();
    return !Lessons::Current().IsLessonRunning() &&
           PlayerData::GetLevel() >= ClientTweakParams::Instance()->m_blackMarketUnlockPlayerLevel && market.IsEventActive() &&
           market.EventStore.IsNew() && ServerTime::GetCurrentTimeInSeconds() <= market.EventStore.ExpireTs() - LAST_MINUTES &&
           BlackMarketItemParams::Instance()->GetEventDefinition(market.EventId());
}
template class Check<"Match3.CheckBlackMarketEvent", IsBlackMarketNew, "ON_BLACKMARKET_EVENT">;

// In the last hours of a clan's season, but not all the time.
static bool IsClanSeasonEnding()
{
    constexpr double HOUR = 3600;
    constexpr const char* SHOWN = "clan_season_upsell_ts";
    const PlayerClanData& clan = *PlayerData::GetClanData();
    const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    const double finish = clan.LeagueData().m_finishTime, now = ServerTime::GetCurrentTimeInSeconds();
    if (!clan.IsPlayerInClan() || finish < 0 || now > finish || now < finish - tweaks.m_showClanSeasonEndUpsellHours * HOUR) return false;
    if (now < ZT::PerPlayerPrefs::GetDouble(SHOWN) + tweaks.m_showClanSeasonEndDebounceHours * HOUR) return false;
    ZT::PerPlayerPrefs::SetDouble(SHOWN, now);
    ClanHomeScreen::Instance()->OnAlliancesTab();
    return true;
}
template class Check<"Match3.CheckClanSeasonFinishUpsell", IsClanSeasonEnding, "ON_ENTER_CLAN">;

static bool HasContextualEvent()
{
    PlayerOffers& offers = *PlayerData::GetOffers();
    return offers.IsContextualEventActive() && offers.ShowContextualEventPopup();
}
template class Check<"Match3.CheckContextualEvent", HasContextualEvent, "ON_CONTEXTUAL_EVENT">;

// With nothing to collect it is shown once, to those who have never seen it.
static bool IsDailyRewardDue()
{
    const PlayerOffers& offers = *PlayerData::GetOffers();
    return offers.IsDailyRewardActive() && (offers.HasDailyRewardToCollect() || !PlayerOffers::HasSeenDailyReward());
}
template class Check<"Match3.CheckForDailyReward", IsDailyRewardDue>;

// Whether it can be shown; else what it lacks is on its way.
static bool IsThere(const std::shared_ptr<const ShownDefinition>& definition)
{
    if (!definition || definition->HasRequiredTextures()) return true;
    definition->PreloadTextures();
    return false;
}

static bool HasHeroOfTheMonth()
{
    PlayerOffers& offers = *PlayerData::GetOffers();
    const auto* hero = offers.GetHeroOfTheMonth();
    return hero && hero->IsActive() && IsThere(OfferParams::Instance()->GetHOTMDefinition(hero->m_offerId)) && offers.ShowHeroOfTheMonth();
}
template class Check<"Match3.CheckForHeroOfTheMonth", HasHeroOfTheMonth, "ON_SHOW_HOTM">;

static bool HasOffer()
{
    const IapParams& iaps = *IapParams::Instance();
    const auto offer = iaps.m_enableIAPs ? PlayerData::GetOffers()->GetNextUnseenOffer() : nullptr;
    const auto definition = offer ? OfferParams::Instance()->GetDefinition(offer->m_defId) : nullptr;
    const auto product = definition ? iaps.GetIap(definition->m_productId) : nullptr;
    if (!product || !product->m_available) return false;
    if (PlayerData::GetResources()->GetResource(eResourceType::keys) < product->m_realPrice) return false; // the shop still has it
    PlayerData::GetOffers()->MarkOfferSeen(offer->m_id);
    OffersScreen::InitScreen(offer, definition, "AUTO_POPUP");
    return true;
}
template class Check<"Match3.CheckForOffers", HasOffer, "ON_SHOW_OFFER">;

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

template class Check<"Match3.HasNewTerms", PlayerData::ShouldShowTermsOfService>;
template class Check<"Match3.CheckForChatTermsOfServiceAgreed", PlayerData::ShouldShowChatTermsOfService, "ON_SHOW">;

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

// Everybody has them until he switches them off himself. Who did is asked now and then, but not on his way out of the settings.
class CheckForNotificationsDisabled : public GraphAction {
    static constexpr const char* LAST_ASKED = "notif_nag_time"; // in hours
    void OnEnter() override
    {
        if (Lessons::Current().IsLessonRunning() || !NotificationsManager::CanNotify() ||
            NotificationsManager::Instance()->AreNotificationsEnabled())
            return Finish();
        const float hour = float(ServerTime::GetCurrentTimeInSeconds() / 3600);
        const bool isFirst = !ZT::PerPlayerPrefs::HasKey(LAST_ASKED);
        if (!isFirst && hour - ZT::PerPlayerPrefs::GetFloat(LAST_ASKED) <= ClientTweakParams::Instance()->m_notificationNagCooldownHours)
            return Finish();
        ZT::PerPlayerPrefs::SetFloat(LAST_ASKED, hour);
        if (isFirst) return Finish();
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
