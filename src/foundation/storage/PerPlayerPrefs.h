#pragma once
// Preferences that belong to an account: two players on one device don't share them. What was stored before keys were per player can still
// be read.
//
// Four classes remember things on this device:
//     PerPlayerPrefs       what belongs to a player: what he has seen, chosen, answered. Most of the game wants this one
//     engine::Preferences  what belongs to the device, whoever plays, or is needed before the login: volumes, quality, kept tables
//     OrvanePlayerPrefs    what the services library keeps, and the game's analytics and notifications with it
//     Prefs                the file behind that one; nobody else needs it
#include <functional>
#include <string>
#include <string_view>

namespace ZT {

class PerPlayerPrefs {
public:
    static void SetPlayerIdSource(std::function<int()> source); // who knows the player, for the current world; -1 while nobody is logged in

    static int GetPlayerId();
    static std::string FindGetKey(const std::string& key); // the one that a reader uses

    static int GetInt(const std::string& key, int defaultValue = 0);
    static float GetFloat(const std::string& key, float defaultValue = 0);
    static double GetDouble(const std::string& key, double defaultValue = 0);
    static std::string GetString(const std::string& key, std::string_view defaultValue = {});
    static bool HasKey(const std::string& key); // stored for this player

    // Nothing is stored while nobody is logged in.
    static void SetInt(const std::string& key, int value);
    static void SetFloat(const std::string& key, float value);
    static void SetDouble(const std::string& key, double value);
    static void SetString(const std::string& key, std::string_view value);
    static void DeleteKey(const std::string& key);
    static void Save();
    static void SaveNow(); // returns when it is on the disk, or can't be
};

}
