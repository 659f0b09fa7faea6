#include "app/NotificationsManager.h"
#include "app/LocalNotifications.h"
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "engine/storage/Preferences.h"
#include "foundation/codecs/FNV1a_32.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/Locale.h"
#include "foundation/text/Localization.h"
#include "gamedata/clan/WarParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "platform/clients/ILocalNotifications.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include "platform/support/OrvanePushRegistration.h"
#include "platform/support/OrvaneSupport.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerEvents.h"
#include "player/PlayerResources.h"
#include "player/shop/BlackMarketData.h"
#include "player/shop/PlayerOffers.h"
#include "player/versus/WarData.h"
#include "player/WhoPlays.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include <cmath>

using engine::Until, ZT::Localization;
using eType = NotificationsManager::eType;
using Texts = OrvaneNotifications::Texts;

static constexpr const char* ENABLED = "LocalNotificationsEnabled";
static constexpr double MINUTE = 60, HOUR = 3600, DAY = 86'400;

bool NotificationsManager::CanNotify() { return ILocalNotifications::Current().IsAvailable(); }

void NotificationsManager::Start() { StartTask(Begin()); }

engine::Task NotificationsManager::Begin()
{
    m_notificationsEnabled = OrvanePlayerPrefs::GetInt(ENABLED, 1) == 1;
    OrvaneNotifications::Create();
    OrvaneNotifications::RemoveAllLocalNotifications();
    LocalNotifications::Init();
    co_await Until([] { return ServerController::Instance() && ServerController::Instance()->HasAuth(); });
    SetNotificationsEnabled(m_notificationsEnabled);
}

void NotificationsManager::SetNotificationsEnabled(bool state)
{
    m_notificationsEnabled = state;
    OrvanePlayerPrefs::SetInt(ENABLED, state);
    StopTasks();
    if (!state) return SendPushToken("");
    SetupPushNotifications();
    StartTask(SendTokenWhenReady());
}

void NotificationsManager::SetupPushNotifications()
{
    if (std::exchange(m_pushRegistered, true)) return;
    OrvaneNotifications::NotificationReceived->Add(this, &NotificationsManager::LocalNotificationReceived);
    OrvanePushRegistration::Create()->DeviceRegistrationSucceeded.Add([](const std::string& token) { SendPushToken(token); });
}

engine::Task NotificationsManager::SendTokenWhenReady()
{
    constexpr double PAUSE = 5; // seconds
    const auto token = [] { return OrvaneSupport::Exists() ? OrvaneSupport::Get()->NotificationToken() : std::string(); };
    while (token().empty()) co_await engine::Seconds(PAUSE);
    SendPushToken(token());
}

void NotificationsManager::SendPushToken(const std::string& token)
{
    const auto request = std::make_shared<GenericServerTransactionLogic>("sendPushToken");
    request->AddData("player_id", PlayerData::GetPlayerId());
    request->AddData("lang", ZT::Locale::GetLanguage());
    request->AddData("device_id", Device::Instance().GetDeviceID());
    request->AddData("platform", DeviceBase::PLATFORM);
    request->AddData("token", token);
    request->Submit();
}

void NotificationsManager::OnApplicationPause(bool paused)
{
    if (!m_notificationsEnabled || !OrvaneNotifications::Exists()) return;
    if (!paused)
        OrvaneNotifications::ProcessReceivedNotifications();
    else if (PlayerData::Instance() && ServerController::Instance() && ServerController::Instance()->IsLoggedIn())
        ScheduleAll();
}

std::string NotificationsManager::ConvertSpecialCharacters(std::string text)
{
    static constexpr std::pair<std::string_view, std::string_view> REPLACED[] = {{"<size=\"1\"> </size>", ""}, {"¤", "$"}, {"¦", "G"}};
    for (const auto& [from, to] : REPLACED)
        for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size())) text.replace(at, from.size(), to);
    return text;
}

void NotificationsManager::AddLocalNotification(eType, const std::string& body, int remaining, Texts extraData)
{
    if (remaining < int(MINUTE)) return;
    extraData["largeIcon"] = "app_icon";
    extraData["smallIcon"] = "ic_stat_kib";
    const std::string name = std::to_string(int32_t(uint32_t(remaining) + ZT::FNV1a_32::GetHash(body)));
    OrvaneNotifications::AddLocalNotification(name, ConvertSpecialCharacters(Localization::Get("TEXT_AppName")),
                                              ConvertSpecialCharacters(body), remaining, extraData, 0);
}

// What is ahead

static void AddAt(eType type, const std::string& body, double serverTime)
{
    NotificationsManager::AddLocalNotification(type, body, int(std::lround(serverTime - ServerTime::GetCurrentTimeInSeconds())));
}

static void ScheduleFuels()
{
    using enum PlayerResources::eFuelType;
    const PlayerResources& resources = *PlayerData::GetResources();
    float wait = 0, refill = 0;
    if (resources.GetFuel(daily_summon, wait) == 0)
        NotificationsManager::AddLocalNotification(eType::LN_DailySummon, Localization::Get("TEXT_Notification_DailySummonReady"),
                                                   int(wait));
    int max = 0;
    PlayerResources::GetFuelParams(campaign_fuel, max, refill);
    const int fuel = resources.GetFuel(campaign_fuel, wait);
    if (fuel < max)
        NotificationsManager::AddLocalNotification(eType::LN_FuelRefill, Localization::Get("TEXT_Notification_Refueled"),
                                                   int(std::ceil(refill * float(max - fuel - 1) + wait)));
}

static void ScheduleBase()
{
    const BaseData& base = *PlayerData::GetBase();
    for (const auto& builder : base.GetBuilders())
        AddAt(eType::LN_Upgrade,
              Localization::Format("TEXT_Notification_Upgraded",
                                   Localization::Get(fmt::format("TEXT_{}", engine::EnumText(builder->BuildingType())))),
              builder->FinishTime());
    for (const auto& building : base.GetBuildings(eBuildingType::training_camp)) {
        const auto& camp = static_cast<const TrainingCampData&>(*building);
        if (camp.IsResearching())
            AddAt(eType::LN_Research, Localization::Get("TEXT_Notification_ResearchFinished"), camp.ResearchFinishTime());
        else if (camp.IsTraining())
            AddAt(eType::LN_Training, Localization::Get("TEXT_Notification_TrainingFinished"), camp.GetTrainingFinishTime());
    }
}

static void ScheduleWar(WarData& war)
{
    using enum WarData::eState;
    constexpr double SOON = 4 * HOUR;
    const WarData::WarPlayerPtr player = war.GetLocalWarPlayer();
    if (!player || war.State() == INACTIVE) return;
    const WarParams& params = *WarParams::Instance();
    const double start = war.PlayerWarClan.m_startTs, end = start + double(params.m_warHours) * HOUR;
    const auto add = [](const char* text, double time) { AddAt(eType::LN_War, Localization::Get(text), time); };
    if (war.State() == PREPARE || war.State() == MATCHMAKE) add("TEXT_WarStartedNotification", start);
    if (war.State() == PREPARE)
        add("TEXT_ClanMessage_WarPreparationNearlyEnded", start - double(params.m_matchmakeHours + params.m_setTeamReminderHours) * HOUR);
    if (war.State() > ACTIVE) return;
    add("TEXT_WarFinishedNotification", end);
    add("TEXT_WarFuelRefilledNotification", start + std::round(double(params.m_fuelRefillHours) * HOUR));
    double refresh = 0;
    if (war.PlayerWarClan.GetMaxFuel(refresh) - player->m_numAttacks >= 1) add("TEXT_WarEndingSoonNotification", end - SOON);
}

static void ScheduleClan()
{
    PlayerClanData& clan = *PlayerData::GetClanData();
    if (!clan.IsPlayerInClan()) return;
    const TitanData& titan = clan.GetTitanData();
    if (titan.m_mode == eTitanMode::NONE || titan.m_state == TitanData::eState::NONE)
        AddAt(eType::LN_Titan, Localization::Get("TEXT_Notification_NewTitanAppeared"), titan.m_nextTS);
    ScheduleWar(clan.GetWarData());
}

static void ScheduleNews()
{
    const PlayerOffers& offers = *PlayerData::GetOffers();
    int reward = 0;
    double collectTime = 0;
    offers.GetDailyRewardData(reward, collectTime);
    if (offers.IsDailyRewardActive() && reward == 0)
        AddAt(eType::LN_D1Reward, Localization::Get("TEXT_Notification_D1_Reward"), collectTime);
    const PlayerEvents& events = *PlayerData::GetEvents();
    const double rareQuest = events.GetNextRareQuestTime();
    if (PlayerData::GetLevel() >= ClientTweakParams::Instance()->m_questUnlockPlayerLevel && rareQuest >= 0)
        AddAt(eType::LN_RareQuest, Localization::Get("TEXT_Notification_RareQuest"), rareQuest);
    if (PlayerData::GetLevel() >= ClientTweakParams::Instance()->m_blackMarketUnlockPlayerLevel)
        AddAt(eType::LN_BlackMarket, Localization::Get("TEXT_Notification_BlackMarketRestock"),
              PlayerData::GetBlackMarket()->BlackMarketStore.ExpireTs());
    if (const double jailbreak = events.GetNextQuestTime("jailbreak"); jailbreak > 0)
        AddAt(eType::LN_Jailbreak, Localization::Get("TEXT_Notification_JailbreakStarted"), jailbreak);
}

static void ScheduleCallbacks()
{
    constexpr size_t MOST = 1000, SENT = 4; // one for each of the next days
    const auto keyOf = [](size_t number) { return fmt::format("TEXT_Notification_Callback_{:02}", number); };
    std::vector<std::string> keys;
    for (size_t number = 1; number < MOST && Localization::Exists(keyOf(number)); ++number) keys.push_back(keyOf(number));
    ZT::ListExtensions::Reshuffle(keys);
    for (size_t i = 0; i < std::min(keys.size(), SENT); ++i) {
        const int delay = int(double(i + 1) * DAY);
        NotificationsManager::AddLocalNotification(eType(int(eType::LN_Callback_1) + int(i)), Localization::Get(keys[i]), delay,
                                                   {{"rewarded", "false"}, {"message", keys[i]}, {"delay_secs", std::to_string(delay)}});
    }
}

void NotificationsManager::ScheduleAll()
{
    OrvaneNotifications::RemoveAllLocalNotifications();
    ScheduleFuels();
    ScheduleBase();
    ScheduleClan();
    ScheduleNews();
    ScheduleCallbacks();
    LocalNotifications::SavePrefs();
    OrvanePlayerPrefs::LocalPrefs()->Save(true); // their ids, so that the next start can cancel them
}

const bool NotificationsManager::g_described = engine::Describe<NotificationsManager>("NotificationsManager");
