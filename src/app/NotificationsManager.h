#pragma once
// Reminds the player of what finishes or fills while he is away. Each pause schedules all of it anew, each return cancels it.
#include "engine/core/Enum.h"
#include "foundation/scene/SceneSingleton.h"
#include "platform/support/OrvaneNotifications.h"
#include <string>

class NotificationsManager : public ZT::SceneSingleton<NotificationsManager> {
public:
    enum class eType {
        LN_DailySummon,
        LN_FuelRefill,
        LN_Upgrade,
        LN_Research,
        LN_Training,
        LN_Titan,
        LN_D1Reward,
        LN_RareQuest,
        LN_War,
        LN_BlackMarket,
        LN_Jailbreak,
        LN_Callback_1,
        LN_Callback_2,
        LN_Callback_3,
        LN_Callback_4
    };
    static bool CanNotify(); // somebody on this machine shows them
    void SetNotificationsEnabled(bool state);
    bool AreNotificationsEnabled() const { return m_notificationsEnabled; }
    // So many seconds from now; none for less than a minute.
    static void AddLocalNotification(eType type, const std::string& body, int remaining, OrvaneNotifications::Texts extraData = {});
    static void CancelLocalNotification(const std::string& tag) { OrvaneNotifications::RemoveLocalNotification(tag); }
    static std::string ConvertSpecialCharacters(std::string text);
    static void SendPushToken(const std::string& token);
    void LocalNotificationReceived(const OrvaneNotifications::Texts&) {} // the game opens, and that is all

    void Start() override;
    void OnApplicationPause(bool paused) override;

private:
    engine::Task Begin();
    engine::Task SendTokenWhenReady();
    void SetupPushNotifications();
    static void ScheduleAll();
    bool m_notificationsEnabled = true, m_pushRegistered = false;
    static const bool g_described;
};
