#pragma once
// The library's preferences: one local store, and a cloud store beside it when a provider brings one. Changes are written at the end of the
// frame, and in any case when the game is paused.
#include "engine/core/Event.h"
#include "platform/core/OrvaneSingleton.h"
#include "platform/prefs/Prefs.h"

class OrvanePlayerPrefs : public OrvaneSingleton<OrvanePlayerPrefs> {
public:
    class ICloudPrefsProvider {
    public:
        virtual ~ICloudPrefsProvider() = default;
        virtual bool IsAvailable() const = 0;
        virtual bool IsSignedIn() const = 0;
        virtual bool IsValidKey(const std::string& key) const = 0;
        virtual bool HasKey(const std::string& key) const = 0;
        virtual void SetInt(const std::string& key, int value) = 0;
        virtual void SetBool(const std::string& key, bool value) = 0;
        virtual void SetFloat(const std::string& key, float value) = 0;
        virtual void SetString(const std::string& key, const std::string& value) = 0;
        virtual int GetInt(const std::string& key, int defaultValue) const = 0;
        virtual bool GetBool(const std::string& key, bool defaultValue) const = 0;
        virtual float GetFloat(const std::string& key, float defaultValue) const = 0;
        virtual std::string GetString(const std::string& key, const std::string& defaultValue) const = 0;
        virtual void Delete(const std::string& key) = 0;
        virtual void DeleteAll() = 0;
        virtual void Sync() = 0;
        virtual void ResolveConflictTakeCloudPrefs() = 0;
        virtual void ResolveConflictTakeLocalPrefs() = 0;
    };

    static constexpr const char *k_sLocalPrefsName = "user", *k_sPlayerPrefsChannel = "PlayerPrefs";

    static void SetInt(const std::string& key, int value, bool bUseCloudIfAvailable = true);
    static void SetBool(const std::string& key, bool value, bool bUseCloudIfAvailable = true);
    static void SetFloat(const std::string& key, float value, bool bUseCloudIfAvailable = true);
    static void SetString(const std::string& key, const std::string& value, bool bUseCloudIfAvailable = true);
    static int GetInt(const std::string& key, int nDefaultValue = 0, bool bUseCloudIfAvailable = true);
    static bool GetBool(const std::string& key, bool bDefaultValue = false, bool bUseCloudIfAvailable = true);
    static float GetFloat(const std::string& key, float fDefaultValue = 0, bool bUseCloudIfAvailable = true);
    static std::string GetString(const std::string& key, const std::string& sDefaultValue = {}, bool bUseCloudIfAvailable = true);
    static bool HasKey(const std::string& key, bool bUseCloudIfAvailable = true);
    static void DeleteKey(const std::string& key, bool bUseCloudIfAvailable = true);
    static void DeleteAll(bool bUseCloudIfAvailable = true);
    static Prefs* LocalPrefs(); // none without an instance

    static void BackupTo(const std::string& prefsName);
    // A missing or refused backup leaves the store as it is, with an error in the log.
    static void RestoreFrom(const std::string& prefsName);

    // The cloud. After a conflict it is not used until somebody has decided which side counts.
    static inline const engine::WorldLocal<engine::Event<>> RequestCloudPrefsInstance; // asks for a provider
    static void SetCloudPrefsInstance(std::shared_ptr<ICloudPrefsProvider> instance);
    static void CloudSync();
    static void MarkUnresolved();
    static void MarkResolved();
    static void ResolveConflictTakeCloudPrefs();
    static void ResolveConflictTakeLocalPrefs();
    static bool UseCloud();
    static void UseCloud(bool isUsed);
    static bool UseLocalFallThru(); // reads what the cloud lacks from the local store
    static void UseLocalFallThru(bool isUsed);
    static bool ConflictInProgress();
    static void ConflictInProgress(bool isInProgress);
    engine::Event<> CloudPrefsConflictEvent, PrefsUpdatedEvent; // for a provider's notices

    void Awake() override;
    void OnApplicationPause(bool paused) override;

private:
    engine::Task AutoSave();
    static const bool g_described;
};
