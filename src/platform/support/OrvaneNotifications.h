#pragma once
// Notices that the system shows later, also while the game is closed. What was scheduled is remembered, so that a later start can cancel it.
#include "engine/core/Event.h"
#include "platform/core/OrvaneSingleton.h"
#include "platform/support/OrvaneTileDef.h"
#include <map>
#include <optional>

class OrvaneNotifications : public OrvaneSingleton<OrvaneNotifications> {
public:
    using Texts = std::map<std::string, std::string>;
    using OrvaneTileDef = ::OrvaneTileDef;
    using EWP8TileTemplate = ::EWP8TileTemplate;
    using EMetroTileTemplate = ::EMetroTileTemplate;
    struct OrvaneHashEntryDef {
        std::string m_sKey, m_sValue;
    };
    struct OrvaneNotificationDef {
        std::string m_sNotificationName = "OneDayPrompt", m_sTitle, m_sBody;
        int m_nFireSecondsFromNow = 86400, m_nBadgeNumber = 1;
        std::vector<OrvaneHashEntryDef> m_parameters;
    };

    static void AddLocalNotification(const OrvaneNotificationDef& def);
    // Takes the place of one with the same name. Of the extra data "largeIcon" and "smallIcon" count.
    static void AddLocalNotification(const std::string& sNotificationName, const std::string& sTitle, const std::string& sBody,
                                     int64_t nFireSecondsFromNow, const std::optional<Texts>& extraData = {}, int nBadgeNumber = 0);
    static void RemoveLocalNotification(const std::string& sNotificationName);
    static void RemoveAllLocalNotifications();  // those of earlier starts as well
    static void ProcessReceivedNotifications(); // delivers what came while the game was away, then removes all
    static bool UpdateTile(const std::string&, const std::vector<std::string>&) { return false; }
    static void RegisterForLocalNotifications() {}
    static inline const engine::WorldLocal<engine::Event<const Texts&>> NotificationReceived; // its extra data

    void AndroidNotificationReceivedEvent(const std::string& sExtraData);
    void Awake() override;
    void OnDestroy() override;

private:
    struct OrvaneNotification {
        int m_nAndroidNotificationID = 0;
    };
    std::map<std::string, OrvaneNotification> m_notifications;
    std::vector<OrvaneTileDef> m_tiles;
    bool m_bTileLogging = false;
    static const bool g_described;
};
