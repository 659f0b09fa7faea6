#pragma once
// The game's copy of all that the server knows about the player, for one login. Screens read it through the static accessors; it changes by
// what the server pushes, and ahead of that by the operations that begin with "_", which requests call.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "player/Mailbox.h"
#include "report/ReportedPlayer.h"
#include <memory>
#include <string>
#include <vector>

class BaseData;
class BlackMarketData;
class EquipmentData;
class PlayerClanData;
class PlayerEvents;
class PlayerOffers;
class PlayerPermissions;
class PlayerPreferences;
class PlayerProgress;
class PlayerRaidData;
class PlayerResources;
class PlayerStats;
class PlayerSubscriptions;
class PlayerTutorial;
class RosterData;
class TransactionLogic;
struct OfferDefinition;

class PlayerData : public engine::Component, public ReportedPlayer {
public:
    PlayerData();
    ~PlayerData() override;
    static engine::Ref<PlayerData> Instance(); // none between two logins

    // These throw while there is no player.
    static RosterData* GetRoster() { return Current().m_roster.get(); }
    static EquipmentData* GetHeroEquipment() { return Current().m_heroEquipment.get(); }
    static PlayerResources* GetResources() { return Current().m_resources.get(); }
    static BaseData* GetBase() { return Current().m_base.get(); }
    static Mailbox* GetMailbox() { return Current().m_mailbox.get(); }
    static PlayerPreferences* GetPreferences() { return Current().m_preferences.get(); }
    static PlayerTutorial* GetTutorial() { return Current().m_tutorial.get(); }
    static PlayerRaidData* GetRaidData() { return Current().m_raidData.get(); }
    static PlayerStats* GetStats() { return Current().m_playerStats.get(); }
    static PlayerClanData* GetClanData() { return Current().m_clanData.get(); }
    static PlayerSubscriptions* GetSubscriptions() { return Current().m_subscriptions.get(); }
    static PlayerEvents* GetEvents() { return Current().m_events.get(); }
    static PlayerOffers* GetOffers() { return Current().m_offers.get(); }
    static PlayerPermissions* GetPermissions() { return Current().m_permissions.get(); }
    static BlackMarketData* GetBlackMarket() { return Current().m_blackMarket.get(); }
    static PlayerProgress* GetProgress() { return Current().m_progress.get(); }

    static int GetPlayerId();     // below 0 while nobody is logged in
    static int GetPlayerIdSafe(); // before the login the one of the stored account
    static int GetAvatarId() { return Current().m_avatar; }
    static int GetLevel() { return Current().m_level; } // from 0; -1 before the server told it
    static int GetNextCampaignLevel() { return Current().m_nextCampaignLevel; }
    static int GetCampaignStars(int missionIndex); // at least one for each mission that was won
    static int GetXpNeededForLevelUp();
    static float GetLevelUpProgress(); // 0 to 1
    static bool ShouldShowTermsOfService();
    static void TermsOfServiceConfirmed();
    static bool ShouldShowChatTermsOfService();
    static void ChatTermsOfServiceConfirmed();

    engine::Event<> m_playerDetailsUpdatedEvent; // name, avatar or level
    std::string BannedMessage;

    const std::string& GetPlayerName() const { return m_playerName; }
    bool HasSetPlayerName() const { return m_hasSetPlayerName; }
    int GetSegment() const { return m_segment; }
    int GetContentVersion() const { return m_contentVersion; }
    double GetTimeSinceInstall() const; // seconds
    void GetInboxMail(Mailbox::Mails& list) const;
    void _Login(const std::string& playerName, int segment, double createTS);
    void _SetName(const std::string& name);
    void _SetAvatar(int avatar);

    void SendProgressionStats();
    void SendProgressionStats(std::string_view tableName, const engine::Value& data, std::string_view documentId,
                              std::string_view globalIndex, bool allProviders);
    void GetProgressionStats(const engine::Value& data) const;
    void AddSupportMetadata(const engine::Value& metadata, std::vector<std::string>& tags); // for the help desk, and who asks there
    void AddIapStatData(const engine::Value& statdata) const;
    engine::Task WaitForOfferPreloadAndShow(std::shared_ptr<const OfferDefinition> definition); // until its textures are there

    int Id() const override { return GetPlayerId(); }
    int VipDaysRemaining() const override;
    void AddUserProperties(const engine::Value& properties) const override;

    void Awake() override;
    void Update() override;
    void OnApplicationPause(bool paused) override;
    void OnDestroy() override;

private:
    static PlayerData& Current() { return *Instance().operator->(); }
    void FillTableHooks();
    void SendPlayerTransactionData(const engine::Value& body);
    void SetContentVersion(const std::string& json, TransactionLogic* logic);
    void SetPlayerAvatar(const std::string& json, TransactionLogic* logic);
    void SetPlayerLevel(const std::string& json, TransactionLogic* logic);
    void SetPlayerCampaign(const std::string& json, TransactionLogic* logic);
    void SetActiveTime(const std::string& json, TransactionLogic* logic);
    void OnSendProgressionStats(const std::string& json, TransactionLogic* logic);
    void SetSupportMetadata(const std::string& json, TransactionLogic* logic);
    void SetIapStatData(const std::string& json, TransactionLogic* logic);
    void AddHeroProgress(const engine::Value& data) const;
    void AddCampProgress(const engine::Value& data) const;

    std::string m_playerName;
    bool m_hasSetPlayerName = false;
    int m_segment = -1, m_contentVersion = 1, m_avatar = 0, m_level = -1, m_nextCampaignLevel = 0, m_daysActive = 0;
    double m_playTime = 0, m_createTS = 0; // seconds; the account's creation
    engine::Value m_supportMetadata = engine::Value::NewObject(), m_iapStatData = engine::Value::NewObject();
    std::vector<std::string> m_supportTags;

    std::unique_ptr<RosterData> m_roster;
    std::unique_ptr<EquipmentData> m_heroEquipment;
    std::unique_ptr<PlayerResources> m_resources;
    std::unique_ptr<BaseData> m_base;
    std::unique_ptr<Mailbox> m_mailbox;
    std::unique_ptr<PlayerPreferences> m_preferences;
    std::unique_ptr<PlayerTutorial> m_tutorial;
    std::unique_ptr<PlayerRaidData> m_raidData;
    std::unique_ptr<PlayerStats> m_playerStats;
    std::unique_ptr<PlayerClanData> m_clanData;
    std::unique_ptr<PlayerSubscriptions> m_subscriptions;
    std::unique_ptr<PlayerEvents> m_events;
    std::unique_ptr<PlayerOffers> m_offers;
    std::unique_ptr<PlayerPermissions> m_permissions;
    std::unique_ptr<BlackMarketData> m_blackMarket;
    std::unique_ptr<PlayerProgress> m_progress;
    static const bool g_described;
};
