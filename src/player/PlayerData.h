/*
 * Declares the component that owns the parts of the player's state and holds the plain values that
 * have no part of their own. The engine drives it through Awake, Update, OnApplicationPause and
 * OnDestroy; _Login fills in who plays, and the private handlers take the server's pushes. What
 * they leave is read through the const getters, through the free functions in namespace
 * PlayerData, or by reports through the ReportedPlayer interface.
 */
#pragma once
// The game's copy of all that the server knows about the player, for one login. It changes by what the server pushes, and ahead of that by the
// operations that begin with "_", which requests call.
//
// Each part has a header of its own with the way to it: "player/roster/RosterData.h" declares PlayerData::GetRoster().
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "player/Mailbox.h"
#include "player/WhoPlays.h"
#include "report/ReportedPlayer.h"
#include <memory>
#include <string>
#include <vector>

// Names are enough for parts held by pointer. Mailbox is included in full because its nested type
// Mails appears in a signature below.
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

class PlayerDataRoot : public engine::Component, public ReportedPlayer {
public:
    // Constructor and destructor are defined in the .cpp file, where the parts are complete types;
    // unique_ptr can't delete a type that is only declared.
    PlayerDataRoot();
    ~PlayerDataRoot() override;

    engine::Event<> m_playerDetailsUpdatedEvent; // name, avatar or level
    std::string BannedMessage;

    // In the order in which they are made. PlayerData::GetRoster() and its like lead to them.
    std::unique_ptr<RosterData> m_roster;
    // The pointers are null until Awake. Members are destroyed from last to first, so a part may
    // still count on those above it in its destructor.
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

    int GetAvatarId() const { return m_avatar; }
    int GetLevel() const { return m_level; }
    int GetNextCampaignLevel() const { return m_nextCampaignLevel; }
    const std::string& GetPlayerName() const { return m_playerName; }
    // Tells a chosen name from the default text that GetPlayerName gives otherwise.
    bool HasSetPlayerName() const { return m_hasSetPlayerName; }
    int GetSegment() const { return m_segment; }
    int GetContentVersion() const { return m_contentVersion; }
    double GetTimeSinceInstall() const; // seconds
    void GetInboxMail(Mailbox::Mails& list) const;
    // Call it when the ServerController knows the player's id, which is read from there and passed
    // on to the preferences and the clan data.
    void _Login(const std::string& playerName, int segment, double createTS);
    void _SetName(const std::string& name);
    // Raises the details event even when the avatar stays the same.
    void _SetAvatar(int avatar);

    void SendProgressionStats();
    void SendProgressionStats(std::string_view tableName, const engine::Value& data, std::string_view documentId,
                              std::string_view globalIndex, bool allProviders);
    void GetProgressionStats(const engine::Value& data) const;
    void AddSupportMetadata(const engine::Value& metadata, std::vector<std::string>& tags); // for the help desk, and who asks there
    void AddIapStatData(const engine::Value& statdata) const;
    engine::Task WaitForOfferPreloadAndShow(std::shared_ptr<const OfferDefinition> definition); // until its textures are there

    // Negative while there is no ServerController.
    int Id() const override { return PlayerData::GetPlayerId(); }
    int VipDaysRemaining() const override;
    void AddUserProperties(const engine::Value& properties) const override;

    void Awake() override;
    void Update() override;
    void OnApplicationPause(bool paused) override;
    void OnDestroy() override;

private:
    void FillTableHooks();
    void SendPlayerTransactionData(const engine::Value& body);
    // The handlers share the signature that RegisterResponse takes: the command's JSON and the
    // request it belongs to.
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
    // A segment or level of -1 means not told yet. The campaign starts at 0, so the first push
    // above that already counts as an advance and checks the bundles.
    int m_segment = -1, m_contentVersion = 1, m_avatar = 0, m_level = -1, m_nextCampaignLevel = 0, m_daysActive = 0;
    double m_playTime = 0, m_createTS = 0; // seconds; the account's creation
    // Empty objects rather than null, so that their entries can be walked before the first push.
    engine::Value m_supportMetadata = engine::Value::NewObject(), m_iapStatData = engine::Value::NewObject();
    std::vector<std::string> m_supportTags;
    static const bool g_described;
};

namespace PlayerData {
// The confirmation stores the present version for this player, after which the question returns
// false until that version changes.
bool ShouldShowTermsOfService();
void TermsOfServiceConfirmed();
bool ShouldShowChatTermsOfService();
void ChatTermsOfServiceConfirmed();
}
