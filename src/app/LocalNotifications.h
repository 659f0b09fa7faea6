#pragma once
// Alarms that the system of a phone rings by itself, and their ids, which are kept for the next start. Other systems have none.
#include <span>
#include <string>
#include <vector>

class LocalNotifications {
public:
    static constexpr const char* ALARM_ACTION = "com.quillmoss.kib.NotificationAlarmReceiver"; // who shows them
    static void Init();                                                                        // reads the ids
    static void SavePrefs();                                                                   // and keeps them
    static int SetupNotification(int typeId, const std::string& tickerText, const std::string& title, const std::string& message,
                                 const std::string& audioClip, int delayInSeconds, bool enableAudio, bool enableVibration); // its id, or -1
    static void CancelAllNotifications(std::span<const int> ids);
    static const std::vector<int>& ActiveIds();
};
