/*
 * Builds the player's state for one login, keeps it in step with the server and takes it down
 * again. Awake publishes the instance, makes the parts, registers a handler for each pushed
 * command and hands out hooks; OnDestroy withdraws them. The handlers overwrite the fields, and
 * some then raise the details event or update analytics. The free functions in namespace
 * PlayerData read through the one current instance, so they need Awake to have run and OnDestroy
 * not yet.
 */
#include "player/PlayerData.h"
#include "engine/core/Describe.h"
#include "foundation/debug/DebugPanel.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/shop/OfferDefinition.h"
#include "gamedata/TableHooks.h"
#include "platform/support/OrvaneSupport.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/Downloads.h"
#include "player/FrontEnd.h"
#include "player/goals/PlayerEvents.h"
#include "player/goals/PlayerStats.h"
#include "player/items/EquipmentData.h"
#include "player/PlayerPermissions.h"
#include "player/PlayerPreferences.h"
#include "player/PlayerProgress.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/PlayerTutorial.h"
#include "player/roster/RosterData.h"
#include "player/shop/BlackMarketData.h"
#include "player/shop/PlayerOffers.h"
#include "player/SoundNumbers.h"
#include "player/versus/PlayerRaidData.h"
#include "report/Analytics.h"
#include "rules/MissionStars.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

using engine::Value, ZT::DictReader, ZT::PerPlayerPrefs;
using namespace PlayerData;

// Awake and OnDestroy both walk this list, so a section added here is registered and unregistered
// alike.
static constexpr const char* DEBUG_SECTIONS[] = {"Profile", "Offers", "Titans"};
// Const only as a holder: Awake and OnDestroy still assign the reference inside it.
static const engine::WorldLocal<engine::Ref<PlayerDataRoot>> g_instance;
engine::Ref<PlayerDataRoot> PlayerData::Instance() { return *g_instance; }
// For callers that know there is a player. Code that may run before Awake or after OnDestroy tests
// Instance() first, as the table hooks do.
static PlayerDataRoot& Current() { return *PlayerData::Instance().operator->(); }

// The root keeps ownership of what these return; a pointer kept beyond the root's life dangles.
RosterData* PlayerData::GetRoster() { return Current().m_roster.get(); }
EquipmentData* PlayerData::GetHeroEquipment() { return Current().m_heroEquipment.get(); }
PlayerResources* PlayerData::GetResources() { return Current().m_resources.get(); }
BaseData* PlayerData::GetBase() { return Current().m_base.get(); }
Mailbox* PlayerData::GetMailbox() { return Current().m_mailbox.get(); }
PlayerPreferences* PlayerData::GetPreferences() { return Current().m_preferences.get(); }
PlayerTutorial* PlayerData::GetTutorial() { return Current().m_tutorial.get(); }
PlayerRaidData* PlayerData::GetRaidData() { return Current().m_raidData.get(); }
PlayerStats* PlayerData::GetStats() { return Current().m_playerStats.get(); }
PlayerClanData* PlayerData::GetClanData() { return Current().m_clanData.get(); }
PlayerSubscriptions* PlayerData::GetSubscriptions() { return Current().m_subscriptions.get(); }
PlayerEvents* PlayerData::GetEvents() { return Current().m_events.get(); }
PlayerOffers* PlayerData::GetOffers() { return Current().m_offers.get(); }
PlayerPermissions* PlayerData::GetPermissions() { return Current().m_permissions.get(); }
BlackMarketData* PlayerData::GetBlackMarket() { return Current().m_blackMarket.get(); }
PlayerProgress* PlayerData::GetProgress() { return Current().m_progress.get(); }
int PlayerData::GetAvatarId() { return Current().GetAvatarId(); }
int PlayerData::GetLevel() { return Current().GetLevel(); }
int PlayerData::GetNextCampaignLevel() { return Current().GetNextCampaignLevel(); }

PlayerDataRoot::PlayerDataRoot() = default;
PlayerDataRoot::~PlayerDataRoot() = default;

void PlayerDataRoot::Awake()
{
    *g_instance = this;
    // The instance is set before the parts are made, so a part's constructor can reach the player
    // through PlayerData::, but it finds only the parts made above its own; the others are still
    // null.
    m_roster = std::make_unique<RosterData>();
    m_heroEquipment = std::make_unique<EquipmentData>();
    m_resources = std::make_unique<PlayerResources>();
    m_base = std::make_unique<BaseData>();
    m_mailbox = std::make_unique<Mailbox>();
    m_preferences = std::make_unique<PlayerPreferences>();
    m_tutorial = std::make_unique<PlayerTutorial>();
    m_raidData = std::make_unique<PlayerRaidData>();
    m_playerStats = std::make_unique<PlayerStats>();
    m_clanData = std::make_unique<PlayerClanData>();
    m_subscriptions = std::make_unique<PlayerSubscriptions>();
    m_events = std::make_unique<PlayerEvents>();
    m_offers = std::make_unique<PlayerOffers>();
    m_permissions = std::make_unique<PlayerPermissions>();
    m_blackMarket = std::make_unique<BlackMarketData>();
    m_progress = std::make_unique<PlayerProgress>();
    ServerTransactionController::RegisterResponse("setContentVersion", {this, &PlayerDataRoot::SetContentVersion});
    ServerTransactionController::RegisterResponse("setPlayerAvatar", {this, &PlayerDataRoot::SetPlayerAvatar});
    ServerTransactionController::RegisterResponse("setPlayerLevel", {this, &PlayerDataRoot::SetPlayerLevel});
    ServerTransactionController::RegisterResponse("setPlayerCampaign", {this, &PlayerDataRoot::SetPlayerCampaign});
    ServerTransactionController::RegisterResponse("setActiveTime", {this, &PlayerDataRoot::SetActiveTime});
    ServerTransactionController::RegisterResponse("sendProgressionStats", {this, &PlayerDataRoot::OnSendProgressionStats});
    ServerTransactionController::RegisterResponse("setSupportMetadata", {this, &PlayerDataRoot::SetSupportMetadata});
    ServerTransactionController::RegisterResponse("setIapStatData", {this, &PlayerDataRoot::SetIapStatData});
    // Without a transport there is nobody to ask for the amounts, and this step is left out.
    // OnDestroy makes the same test before it removes the listener.
    if (const auto transport = ServerTransactionController::Instance())
        transport->m_addGlobalTransactionData.Add(this, &PlayerDataRoot::SendPlayerTransactionData);
    if (const auto support = OrvaneSupport::Get()) support->UpdateMetadata.Add(this, &PlayerDataRoot::AddSupportMetadata);
    FillTableHooks();
    // Handed out last, when the parts that reports may ask for exist. OnDestroy takes it back with
    // an empty one.
    Provide(this);
    for (const char* section : DEBUG_SECTIONS) DebugPanel::RegisterSection(section, 1, {});
}

// The hooks capture nothing and look up Instance() on each call, so they may stay in place after
// this root is gone. Without a player they answer with 0, an empty list or an empty text.
void PlayerDataRoot::FillTableHooks()
{
    TableHooks& hooks = TableHooks::Current();
    hooks.m_nextCampaignLevel = [] { return Instance() ? PlayerData::GetNextCampaignLevel() : 0; };
    hooks.m_timeSinceInstall = [] { return Instance() ? Instance()->GetTimeSinceInstall() : 0; };
    hooks.m_openQuests = [] { return Instance() ? GetEvents()->GetOpenQuestDefinitions() : TableHooks::Names(); };
    hooks.m_currentTitan = [] {
        // Null both without a player and while the clan has no mode data; either way the name
        // comes out empty.
        const auto titan = Instance() ? GetClanData()->GetTitanData().m_modeData : nullptr;
        return titan ? titan->m_titanId : std::string();
    };
}

void PlayerDataRoot::OnDestroy()
{
    // Parts built on PlayerModel unregister their handlers from the transport in Destroy, so they
    // are told only while there is one. This comes before the members are freed, as the handlers
    // point to them.
    if (const auto transport = ServerTransactionController::Instance()) {
        transport->m_addGlobalTransactionData.Remove(this, &PlayerDataRoot::SendPlayerTransactionData);
        m_roster->Destroy();
        m_heroEquipment->Destroy();
        m_resources->Destroy();
        m_base->Destroy();
        m_tutorial->Destroy();
        m_raidData->Destroy();
        m_playerStats->Destroy();
        m_clanData->Destroy();
        m_subscriptions->Destroy();
        m_events->Destroy();
        m_offers->Destroy();
        m_permissions->Destroy();
        m_blackMarket->Destroy();
        m_progress->Destroy();
    }
    for (const char* section : DEBUG_SECTIONS) DebugPanel::UnregisterSection(section);
    // Another root may have taken over already: if B's Awake ran before A's OnDestroy, the
    // instance is B, and A must neither clear it nor withdraw what B provided.
    if (*g_instance != this) return;
    *g_instance = {};
    Provide({});
}

// Adds the amounts as this client holds them, including changes made ahead of the server by the
// "_" operations. Value acts as a handle, so Set reaches the caller's object through the const
// reference.
void PlayerDataRoot::SendPlayerTransactionData(const Value& body)
{
    body.Set("d_gems", m_resources->GetResource(eResourceType::gems));
    body.Set("d_cash", m_resources->GetResource(eResourceType::cash));
    body.Set("d_metal", m_resources->GetResource(eResourceType::metal));
}

void PlayerDataRoot::Update()
{
    const auto server = ServerController::Instance();
    const auto transport = ServerTransactionController::Instance();
    // Nothing is started before the login is authorised or while the transport is busy; the next
    // frame tries again.
    if (!server || !server->HasAuth() || !transport || transport->IsBusy(true)) return;
    m_clanData->Update();
    // Asked a second time because the clan's update may have made the transport busy. The clan
    // goes first, and task progress waits for a later frame.
    if (!transport->IsBusy(true)) m_playerStats->UpdateTaskProgress(false);
}

void PlayerDataRoot::OnApplicationPause(bool paused)
{
    // The platform can end a paused app without another call, so this doesn't wait for a quiet
    // transport. On resuming, Update takes over again.
    if (paused) m_playerStats->UpdateTaskProgress(false);
}

// The login

int PlayerData::GetPlayerId()
{
    const auto server = ServerController::Instance();
    // -1 stands for no id, and callers test for a negative number.
    return server ? server->GetPlayerId() : -1;
}

// Falls back on the digits before the colon in the stored key while the server has no id yet:
// "1234:abc" gives 1234. Without a colon the negative id is returned as it is.
int PlayerData::GetPlayerIdSafe()
{
    const int id = GetPlayerId();
    const auto server = ServerController::Instance();
    if (id >= 0 || !server) return id;
    const std::string& key = server->GetSecretKey();
    const size_t colon = key.find(':');
    if (colon == key.npos) return id;
    int stored = 0;
    const auto [end, error] = std::from_chars(key.data(), key.data() + colon, stored);
    // The number must reach right up to the colon and fit an int. "12x:abc" stops at the x and
    // gives 0, as do an empty prefix and one that overflows.
    return error == std::errc() && end == key.data() + colon ? stored : 0;
}

// The root's own fields are set before the parts are told, since the roster's and the offers'
// Login get no arguments and can only look such things up. The details event goes out from
// _SetName, when segment and creation time are still the former ones.
void PlayerDataRoot::_Login(const std::string& playerName, int segment, double createTS)
{
    _SetName(playerName);
    m_segment = segment, m_createTS = createTS;
    const int id = GetPlayerId();
    m_preferences->Init(id);
    m_clanData->Login(id);
    m_roster->Login();
    m_offers->Login();
}

void PlayerDataRoot::_SetName(const std::string& name)
{
    // An empty name means that none was chosen. The default text then stands in for display, and
    // the flag keeps the two apart even if a player picks that very text.
    m_hasSetPlayerName = !name.empty();
    m_playerName = m_hasSetPlayerName ? name : ZT::Localization::Get("TEXT_DefaultPlayerName");
    m_playerDetailsUpdatedEvent();
}

// Changes the avatar ahead of the server; a later "setPlayerAvatar" push writes the same field and
// has the last word.
void PlayerDataRoot::_SetAvatar(int avatar)
{
    m_avatar = avatar;
    m_playerDetailsUpdatedEvent();
}

// What the server pushes

void PlayerDataRoot::SetContentVersion(const std::string& json, TransactionLogic*) { DictReader(json).Serialise("cv", m_contentVersion); }

void PlayerDataRoot::SetPlayerAvatar(const std::string& json, TransactionLogic*)
{
    DictReader(json).Serialise("avatar", m_avatar);
    m_playerDetailsUpdatedEvent();
}

void PlayerDataRoot::SetPlayerLevel(const std::string& json, TransactionLogic*)
{
    DictReader reader(json);
    // The lower bound is -1 because that is the level before the server has told one;
    // AddSupportMetadata leaves out a level below 0.
    SerialiseWithin(reader, "level", m_level, -1, MOST_LEVELS);
    m_playerDetailsUpdatedEvent();
    Analytics::DoUserUpdate();
}

void PlayerDataRoot::SetPlayerCampaign(const std::string& json, TransactionLogic*)
{
    // Kept because the reader overwrites the field. Only an advance looks for new bundles: 7 to 8
    // does, a second push of 8 doesn't.
    const int before = m_nextCampaignLevel;
    DictReader reader(json);
    SerialiseWithin(reader, "campaign", m_nextCampaignLevel, 0, LARGEST_AMOUNT);
    if (m_nextCampaignLevel > before) Downloads::Current().CheckNextMissionAssetBundles();
    Analytics::DoUserUpdate();
}

void PlayerDataRoot::SetActiveTime(const std::string& json, TransactionLogic*)
{
    DictReader reader(json);
    reader.Serialise("play_time", m_playTime);
    reader.Serialise("days_active", m_daysActive);
}

// Each push replaces the former metadata and tags as a whole. The tags are split off because
// support takes them as a list of texts, apart from the named values.
void PlayerDataRoot::SetSupportMetadata(const std::string& json, TransactionLogic*)
{
    const DictReader reader(json);
    m_supportMetadata = Value::NewObject();
    m_supportTags.clear();
    const Value all = reader.GetHashtable();
    for (const auto [key, value] : all.Entries())
        if (key != "tags") m_supportMetadata.Set(key, value);
    for (const Value& tag : all["tags"].Items()) m_supportTags.push_back(tag.ToText());
}

// Keys that a new push leaves out are gone, as the whole object is replaced and not merged.
void PlayerDataRoot::SetIapStatData(const std::string& json, TransactionLogic*) { m_iapStatData = DictReader(json).GetHashtable().Copy(); }

// What follows from it

int PlayerData::GetCampaignStars(int missionIndex)
{
    // The stored stars don't decide alone: they come by "setProgress" and the campaign's position
    // by "setPlayerCampaign", so GetHeld is given both.
    return MissionStars::GetHeld(GetProgress()->GetCampaignStars(missionIndex), missionIndex, GetNextCampaignLevel());
}

int PlayerData::GetXpNeededForLevelUp()
{
    const int needed = LevelingParams::Instance()->GetMaxXp(GetLevel());
    // With 100 needed, 30 held leaves 70 and 130 held leaves 0; a negative holding never asks for
    // more than 100. The inner max keeps the upper bound from falling below the lower, for which
    // std::clamp is undefined.
    return std::clamp(needed - GetResources()->GetResource(eResourceType::xp), 0, std::max(needed, 0));
}

float PlayerData::GetLevelUpProgress()
{
    const int needed = LevelingParams::Instance()->GetMaxXp(GetLevel());
    // 30 of 100 gives 0.3, and more than needed stays at 1. The test avoids a division by zero at
    // a level that needs nothing.
    return needed > 0 ? std::clamp(float(GetResources()->GetResource(eResourceType::xp)) / float(needed), 0.f, 1.f) : 0;
}

static constexpr const char *TERMS = "TermsOfServiceVersion", *CHAT_TERMS = "ChatTermsOfServiceVersion";
static int TermsVersion() { return ClientTweakParams::Instance()->m_termsOfServiceVersion; }

// Compares for difference, not for less, so a lowered version asks again too. Both kinds of terms
// follow one version: when it goes from 3 to 4, each asks until its own confirmation has stored 4.
bool PlayerData::ShouldShowTermsOfService() { return PerPlayerPrefs::GetInt(TERMS) != TermsVersion(); }
void PlayerData::TermsOfServiceConfirmed() { PerPlayerPrefs::SetInt(TERMS, TermsVersion()); }
bool PlayerData::ShouldShowChatTermsOfService() { return PerPlayerPrefs::GetInt(CHAT_TERMS) != TermsVersion(); }
void PlayerData::ChatTermsOfServiceConfirmed() { PerPlayerPrefs::SetInt(CHAT_TERMS, TermsVersion()); }

// Before _Login the creation time is 0, and the result is simply the server's clock.
double PlayerDataRoot::GetTimeSinceInstall() const { return ServerTime::GetCurrentTimeInSeconds() - m_createTS; }

void PlayerDataRoot::GetInboxMail(Mailbox::Mails& list) const
{
    list = m_mailbox->GetMail("inbox", false);
    const double now = ServerTime::GetCurrentTimeInSeconds();
    // Thins out only the caller's list. At 1000 a mail that expires at 999 goes and one at 1000
    // stays; a mail without a numeric expiry is kept for good.
    std::erase_if(list, [now](const auto& mail) {
        const Value expiry = mail->GetScreenData().m_variables["expire_ts"];
        return expiry.IsNumber() && expiry.AsDouble() < now;
    });
}

void PlayerDataRoot::AddSupportMetadata(const Value& metadata, std::vector<std::string>& tags)
{
    // The pushed entries go in first, so that the client's own id, name and level replace entries
    // of the same key.
    for (const auto [key, value] : m_supportMetadata.Entries()) metadata.Set(key, value);
    tags.insert(tags.end(), m_supportTags.begin(), m_supportTags.end());
    const int id = GetPlayerIdSafe();
    // A negative id or level and an empty name mean not known yet and are left out, so support
    // sees no made-up values.
    if (id >= 0) metadata.Set("PlayerID", id);
    if (!m_playerName.empty()) metadata.Set("PlayerName", m_playerName);
    if (m_level >= 0) metadata.Set("PlayerLevel", m_level);
    if (m_subscriptions->HasActiveSub("vip")) tags.emplace_back("has_vip_sub");
    OrvaneSupport::Get()->Login(std::to_string(id), m_playerName);
}

// Writes into the caller's object; an entry there with the same key is replaced.
void PlayerDataRoot::AddIapStatData(const Value& statdata) const
{
    for (const auto [key, value] : m_iapStatData.Entries()) statdata.Set(key, value);
}

// The definition is taken by value so that the coroutine shares its ownership while it waits; a
// reference could dangle after the first suspension.
engine::Task PlayerDataRoot::WaitForOfferPreloadAndShow(std::shared_ptr<const OfferDefinition> definition)
{
    // There is no time limit: as long as a texture is missing, the flow event isn't sent.
    co_await engine::Until([&] { return definition->HasRequiredTextures(); });
    FrontEnd::Current().SendFlowEvent("ON_CHECK_MAIL");
}

// Initialised for the sake of the call, which describes the class to the engine under this name
// while static variables are set up.
const bool PlayerDataRoot::g_described = engine::Describe<PlayerDataRoot>("PlayerData");
