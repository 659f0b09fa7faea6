/*
 * Fills the bodies of the account requests and takes in their answers. ReportPlayerLogic writes
 * its data into m_data while it is constructed; the others write theirs in GetData from members
 * set beforehand. Where an answer matters, HandleResponse reads it into members and hands the
 * result on to DeviceSettings or PlayerData. The avatar and mail requests read no answer here:
 * their Apply changes the player's data from the same members that were sent.
 */
#include "requests/AccountRequests.h"
#include "device/Device.h"
#include "device/DeviceSettings.h"
#include "engine/core/Utf8.h"
#include "engine/device/Machine.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/ServerGameParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "platform/clients/IGamesService.h"
#include "player/PlayerData.h"
#include "report/Analytics.h"
#include "requests/chat/ChatController.h"

using engine::Value;

// What was said in its room until then, the oldest line first
static ChatRoom::Messages LinesUpTo(const ChatRoom::Message& last)
{
    // Sorting comes before cutting, so that the lines cut are the oldest: of 14 lines the first 4
    // go and the last 10 stay.
    constexpr size_t MOST_LINES = 10;
    const std::string roomId = last.GetStringData("room_id");
    const auto chat = ChatController::Instance();
    // Without a ChatController this is an empty Ref, so a missing controller and an unknown room
    // both end in an empty list.
    const auto room = chat ? chat->GetChatRoom(roomId) : engine::Ref<ChatRoom>();
    if (!room) return {};
    // Held by value, since the filtering and sorting below must not touch the room's own list.
    ChatRoom::Messages lines = room->GetMessages();
    // Lines of the same timestamp as the reported one stay, which keeps the reported line itself
    // in the list if it is of type "msg".
    std::erase_if(lines, [&](const auto& line) {
        return line->m_type != "msg" || line->m_ts > last.m_ts || line->GetStringData("room_id") != roomId;
    });
    // Stable, so that lines with equal timestamps keep the order the room had them in.
    std::ranges::stable_sort(lines, {}, &ChatRoom::Message::m_ts);
    // The size is tested first because end() - 10 would lie before begin() in a shorter list.
    if (lines.size() > MOST_LINES) lines.erase(lines.begin(), lines.end() - MOST_LINES);
    return lines;
}

// Takes the lines and ids out of the chat now, so the request keeps no reference to the message or
// its room.
ReportPlayerLogic::ReportPlayerLogic(const ChatRoom::Message& message, const std::string& violationType)
{
    const Value lines = Value::NewList();
    for (const auto& line : LinesUpTo(message))
        lines.Add(Value::NewObject(
            {{"pid", line->m_playerId}, {"ts", line->m_ts}, {"mid", line->GetStringData("id")}, {"msg", line->GetText()}}));
    const Value data = m_data.GetHashtable();
    data.Set("message_id", message.GetStringData("id"));
    data.Set("room_id", message.GetStringData("room_id"));
    data.Set("violation_type", violationType);
    data.Set("messages", lines);
}

void GetDevicePerformanceLogic::GetData(ZT::DictWriter& writer)
{
    const engine::Machine& machine = engine::Machine::Current();
    const engine::GraphicsFacts& graphics = machine.Graphics();
    constexpr int64_t MEGABYTE = 1 << 20;
    writer.Serialise("platform", DeviceBase::PLATFORM);
    writer.Serialise("gfx_device", engine::LowerCase(graphics.name));
    writer.Serialise("gfx_vendor", engine::LowerCase(graphics.vendor));
    writer.Serialise("num_cores", machine.ProcessorCount());
    // Divided before the cast to int: 8 GB is 8589934592 bytes, too many for an int, but 8192
    // megabytes.
    writer.Serialise("ram", int(machine.Memory() / MEGABYTE));
    writer.Serialise("vram", graphics.memory);
    writer.Serialise("device", engine::LowerCase(Device::Instance().GetDeviceModel()));
    writer.Serialise("screen_width", DeviceSettings::GetOriginalScreenWidth());
    writer.Serialise("screen_height", DeviceSettings::GetOriginalScreenHeight());
    writer.Serialise("screen_dpi", DeviceSettings::GetOriginalScreenDPI());
    writer.Serialise("screen_refresh", Device::Instance().GetScreenRefreshRateRounded());
    writer.Serialise("emu", Device::Instance().IsEmulator());
}

bool GetDevicePerformanceLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader reader(json);
    reader.Serialise("perf", m_performance);
    // Below 0 means that there is nothing to apply, so a 0 from the server still counts as a
    // value.
    int longSide = -1, frontend = -1, gameplay = -1;
    bool allowsDynamicVsync = true;
    reader.Serialise("res", longSide);
    reader.Serialise("fps_frontend", frontend);
    reader.Serialise("fps_game", gameplay);
    reader.Serialise("fps_dyn_vsync", allowsDynamicVsync);
    if (longSide >= 0) DeviceSettings::ApplyResolutionCap(longSide);
    // Settings are applied and the user's analytics updated only for a known performance class.
    // The resolution cap above and the framerate limits below do not depend on it.
    if (m_performance != eDevicePerformance::UNKNOWN && DeviceSettings::Instance()) {
        DeviceSettings::Instance()->ApplySettings(m_performance);
        Analytics::DoUserUpdate();
    }
    // The two limits are set together or not at all: 60 for the frontend with -1 for the game
    // changes nothing.
    if (frontend >= 0 && gameplay >= 0) DeviceSettings::SetFramerateLimits(frontend, gameplay, allowsDynamicVsync);
    return true;
}

// Tries the games service first. An empty name or the literal "Player" counts as none there, and
// then the default from the tweak parameters is used, or an empty string while those are not
// loaded.
std::string SetPlayerNameLogic::OfferedName()
{
    const auto user = IGamesService::Current().LocalUser();
    if (user && !user->m_userName.empty() && user->m_userName != "Player") return user->m_userName;
    const auto tweaks = ClientTweakParams::Instance();
    return tweaks ? tweaks->m_defaultName : "";
}

SetPlayerNameLogic::SetPlayerNameLogic(std::string_view name, bool rejectBadWords)
    : m_playerName(engine::Trimmed(name)), m_rejectBadWords(rejectBadWords)
{
}

void SetPlayerNameLogic::GetData(ZT::DictWriter& writer)
{
    writer.Serialise("player_name", m_playerName);
    writer.Serialise("reject_bad_words", m_rejectBadWords);
}

// Until a success m_playerName holds the trimmed name that was sent; then the server's form of it
// replaces it and goes to PlayerData. With any other status the alternatives are read instead. It
// returns true either way, so a refusal shows only in GetResult().
bool SetPlayerNameLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader reader(json);
    reader.Serialise("status", m_result);
    if (m_result == eResult::SUCCESS) {
        reader.Serialise("name", m_playerName);
        PlayerData::Instance()->_SetName(m_playerName);
    } else {
        reader.Serialise("alternatives", m_alternatives);
    }
    return true;
}

void SetPlayerAvatarLogic::Apply() { PlayerData::Instance()->_SetAvatar(m_avatar); }

void UpdateMailLogic::GetData(ZT::DictWriter& writer)
{
    // The server is told the tags of the mails, while Apply works on the mail objects themselves.
    writer.Serialise("tags", ZT::ListExtensions::ConvertList(m_mail, &Mailbox::Mail::GetTag));
    writer.Serialise("delete_mail", m_deleteMail);
    ServerGameParams::Instance()->SerialiseDataVersions("data_versions", writer);
}

void UpdateMailLogic::Apply()
{
    Mailbox& mailbox = *PlayerData::GetMailbox();
    // Chosen by the same flag that was sent as "delete_mail", so that the mailbox and the server
    // do the same.
    m_deleteMail ? mailbox.DeleteMail(m_mail) : mailbox.SetMailRead(m_mail);
}
