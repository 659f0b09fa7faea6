/*
 * Schedules local notifications under names and remembers their system ids twice: by name in
 * memory, and by numbered slot in the preferences. The slots outlive the process, so clearing
 * everything can still cancel notifications from an earlier run, while removal by name needs the
 * record in memory. Incoming data arrives through the system's event, is parsed as JSON and is
 * passed on as a dictionary. The calls that schedule or remove do nothing when the singleton is
 * missing.
 */
#include "platform/support/OrvaneNotifications.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "foundation/serialiser/ConversionUtils.h"
#include "platform/clients/ILocalNotifications.h"
#include "platform/core/OrvaneCore.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include <fmt/format.h>

// Every id that was scheduled has a slot of its own in the preferences.
static constexpr const char *m_sAndroidNumLiveNotifsKey = "NumLiveNotifications", *m_sAndroidLiveNotifIDBaseKey = "LiveNotificationID";
// Stands for a slot that was freed, when its key is no longer there to read.
static constexpr int NO_ID = -1;

static std::string SlotKey(int slot) { return fmt::format("{}{}", m_sAndroidLiveNotifIDBaseKey, slot); }
// Counts the slots handed out, freed ones included, so it is the upper bound for the loops and not
// the number of live notifications.
static int SlotCount() { return OrvanePlayerPrefs::GetInt(m_sAndroidNumLiveNotifsKey); }

void OrvaneNotifications::Awake()
{
    ILocalNotifications::Current().NotificationReceived.Add(this, &OrvaneNotifications::AndroidNotificationReceivedEvent);
}

void OrvaneNotifications::OnDestroy()
{
    ILocalNotifications::Current().NotificationReceived.Remove(this, &OrvaneNotifications::AndroidNotificationReceivedEvent);
}

void OrvaneNotifications::AddLocalNotification(const OrvaneNotificationDef& def)
{
    Texts extraData;
    for (const OrvaneHashEntryDef& entry : def.m_parameters) extraData.emplace(entry.m_sKey, entry.m_sValue);
    AddLocalNotification(def.m_sNotificationName, def.m_sTitle, def.m_sBody, def.m_nFireSecondsFromNow, extraData);
}

// The last int is accepted but not used.
void OrvaneNotifications::AddLocalNotification(const std::string& sNotificationName, const std::string& sTitle, const std::string& sBody,
                                               int64_t nFireSecondsFromNow, const std::optional<Texts>& extraData, int)
{
    const auto self = Get();
    if (!self) return;
    ILocalNotifications& system = ILocalNotifications::Current();
    // A name has one record; using it again cancels the notification scheduled before and puts the
    // new id in the same record.
    const auto [record, isNew] = self->m_notifications.try_emplace(sNotificationName);
    if (!isNew) system.Cancel(record->second.m_nAndroidNotificationID);

    const auto extra = [&](const char* key) {
        // Without extra data found is an empty iterator, which the next line must not compare, so
        // it tests extraData first. A missing key gives an empty icon name.
        const auto found = extraData ? extraData->find(key) : Texts::const_iterator();
        return extraData && found != extraData->end() ? found->second : "";
    };
    const int id = system.Schedule({.m_delay = nFireSecondsFromNow,
                                    .m_title = sTitle,
                                    .m_subtitle = sBody,
                                    .m_ticker = sTitle,
                                    .m_smallIcon = extra("smallIcon"),
                                    .m_largeIcon = extra("largeIcon")});
    record->second.m_nAndroidNotificationID = id;
    const int slot = SlotCount();
    // With a count of 3 the id goes to LiveNotificationID3 and the count becomes 4. The slot is
    // written before the count that makes the loops reach it.
    OrvanePlayerPrefs::SetInt(SlotKey(slot), id);
    OrvanePlayerPrefs::SetInt(m_sAndroidNumLiveNotifsKey, slot + 1);
    OrvaneCore::Log(
        fmt::format("OrvaneNotifications: Scheduled local notification: {} : {} in {} seconds.", sTitle, sBody, nFireSecondsFromNow));
}

void OrvaneNotifications::RemoveLocalNotification(const std::string& sNotificationName)
{
    const auto self = Get();
    if (!self) return;
    const auto record = self->m_notifications.find(sNotificationName);
    if (record == self->m_notifications.end()) return;
    const int id = record->second.m_nAndroidNotificationID;
    // Only the key goes; the count stays. Freeing slot 1 of 3 leaves a gap that later loops read
    // as NO_ID, and the next id goes to slot 3.
    for (int slot = 0, count = SlotCount(); slot < count; ++slot)
        if (OrvanePlayerPrefs::GetInt(SlotKey(slot), NO_ID) == id) OrvanePlayerPrefs::DeleteKey(SlotKey(slot));
    ILocalNotifications::Current().Cancel(id);
    self->m_notifications.erase(record);
}

void OrvaneNotifications::RemoveAllLocalNotifications()
{
    const auto self = Get();
    if (!self) return;
    for (int slot = 0, count = SlotCount(); slot < count; ++slot) {
        const int id = OrvanePlayerPrefs::GetInt(SlotKey(slot), NO_ID);
        // A gap left by RemoveLocalNotification.
        if (id == NO_ID) continue;
        OrvanePlayerPrefs::DeleteKey(SlotKey(slot));
        ILocalNotifications::Current().Cancel(id);
    }
    // The slots are empty by now, so numbering can start at 0 again.
    OrvanePlayerPrefs::SetInt(m_sAndroidNumLiveNotifsKey, 0);
    self->m_notifications.clear();
}

void OrvaneNotifications::ProcessReceivedNotifications()
{
    if (!Get()) return;
    // Reporting comes before the clearing, which cancels what is in the slots, even if it isn't
    // due yet.
    ILocalNotifications::Current().ReportReceived();
    RemoveAllLocalNotifications();
}

void OrvaneNotifications::AndroidNotificationReceivedEvent(const std::string& sExtraData)
{
    // Notifications without data raise no event, and neither do data that aren't a JSON object.
    if (sExtraData.empty()) return;
    OrvaneCore::Log("OrvaneNotifications: Local notification was received: " + sExtraData);
    const engine::Value read = engine::ReadJson(sExtraData);
    if (!read.IsObject()) return OrvaneCore::LogError("OrvaneNotifications: its data make no sense");
    (*NotificationReceived)(ZT::ConversionUtils::ConvertDict(read));
}

const bool OrvaneTileDef::g_described = engine::Describe<OrvaneTileDef>("OrvaneTileDef")
                                            .Set<&OrvaneTileDef::m_name>("name")
                                            .Set<&OrvaneTileDef::m_wp8TemplateType>("phone_template")
                                            .Set<&OrvaneTileDef::m_tileTemplateType>("template")
                                            .Set<&OrvaneTileDef::m_text>("texts")
                                            .Set<&OrvaneTileDef::m_images>("images")
                                            .Set<&OrvaneTileDef::m_expirationSeconds>("expires")
                                            .Set<&OrvaneTileDef::m_wp8IconicTileColor>("color");
const bool OrvaneNotifications::g_described = engine::Describe<OrvaneNotifications>("OrvaneNotifications")
                                                  .Set<&OrvaneNotifications::m_tiles>("tile")
                                                  .Set<&OrvaneNotifications::m_bTileLogging>("tile_logging");
