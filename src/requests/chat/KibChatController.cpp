/*
 * Holds the two clan rooms and the global one, and merges what the clan rooms contain into one
 * list. JoinClanChat wires a new room to the handlers; when it reports OnJoined, both lists are
 * built anew from the rooms, and later messages are appended as they arrive. A rebuild passes
 * notifications through ShowMessage, which remembers those it let through, so they stay until
 * ExpireSeenNotifications. The handlers append without that filter, so a notification that has
 * just come can drop out at the next rebuild.
 */
#include "requests/chat/KibChatController.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/WhoPlays.h"
#include "requests/chat/ChatController.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"

static constexpr const char *LINE = "msg", *NOTICE = "leader"; // what members write, and what leaders do

void KibChatController::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
}

void KibChatController::Start() { StartTask(MakeGlobalRoom()); }

engine::Task KibChatController::MakeGlobalRoom()
{
    // Start doesn't wait for the other controllers or for the login, so this does. The order of
    // the tests matters: HasAuth() is called only once the instance is known to exist.
    co_await engine::Until(
        [] { return ChatController::Instance() && ServerController::Instance() && ServerController::Instance()->HasAuth(); });
    CreateGlobalChatRoom();
}

// Whoever asks first makes the room; when MakeGlobalRoom is done waiting, it keeps one that is
// already there. The reference holds until DestroyAllRooms resets the pointer. Nothing is joined
// here.
ChatRoom& KibChatController::CreateGlobalChatRoom()
{
    if (!m_globalChatRoom) m_globalChatRoom = std::make_unique<ChatRoom>(ClientTweakParams::Instance()->m_globalChatId);
    return *m_globalChatRoom;
}

// Rooms

void KibChatController::JoinClanChatRoom()
{
    JoinClanChat(m_clanChatRoom, false);
    JoinClanChat(m_notificationClanChatRoom, true);
}

void KibChatController::JoinClanChat(Room& room, bool isNotificationRoom)
{
    const int clan = PlayerData::GetClanData()->GetClanId();
    // ClanId is const, so another clan needs another room. For the same clan the object is kept
    // and only joined again, without adding its handlers a second time.
    if (room && room->ClanId != clan) {
        ZT::Assert::TestFormat(room->State != ChatRoom::eState::NOT_JOINED, "Player already in a clan chat room? {} state={}", room->ClanId,
                               engine::EnumText(room->State));
        // This takes the room by reference, so it has to come before reset() deletes it.
        ChatController::Instance()->Destory(*room);
        room.reset();
    }
    if (!room) {
        room = std::make_unique<ClanChatRoom>(clan, isNotificationRoom);
        room->m_joinedRoomEvents.Add({this, &KibChatController::OnJoined});
        room->m_messageRecievedEvents.Add({this, isNotificationRoom ? &KibChatController::OnNotification : &KibChatController::OnMessage});
    }
    room->Join();
}

void KibChatController::LeaveClanChat()
{
    for (const Room* room : {&m_clanChatRoom, &m_notificationClanChatRoom})
        if (*room) (*room)->Leave();
    // This takes the global room along too, which then stays away until CreateGlobalChatRoom is
    // called again.
    DestroyAllRooms();
}

void KibChatController::DestroyAllRooms()
{
    ChatController::Instance()->DestroyAllRooms();
    m_globalChatRoom.reset();
    m_clanChatRoom.reset();
    m_notificationClanChatRoom.reset();
    // Has to come after the resets: with no rooms left the rebuild empties both lists, whereas
    // earlier it would fill them again from the old rooms.
    ExpireSeenNotifications();
}

void KibChatController::SendChatMessage(const std::string& text)
{
    if (m_clanChatRoom) m_clanChatRoom->SendMessageToRoom(text, LINE);
}
void KibChatController::SendLeaderMessage(const std::string& text)
{
    if (m_notificationClanChatRoom) m_notificationClanChatRoom->SendMessageToRoom(text, NOTICE);
}

// What is new

int KibChatController::LastSeenMessageTime() const
{
    return std::max(m_clanChatRoom ? m_clanChatRoom->LastSeenTime : 0,
                    m_notificationClanChatRoom ? m_notificationClanChatRoom->LastSeenTime : 0);
}

// Both rooms are measured by the later of their two times: with 100 seen in one and 200 in the
// other, a message of 150 counts as seen in either.
int KibChatController::GetNumUnseenMessages(bool includeLeaderMessages) const
{
    const int seen = LastSeenMessageTime(), player = PlayerData::GetPlayerId();
    return int(std::ranges::count_if(m_chatMessages, [&](const MessagePtr& message) {
        return message->m_ts > seen && message->m_playerId != player && (includeLeaderMessages || message->m_type != NOTICE);
    }));
}

void KibChatController::RecordAllMessagesSeen()
{
    for (const Room* room : {&m_clanChatRoom, &m_notificationClanChatRoom})
        if (*room) (*room)->RecordAllMessagesSeen(0);
}

// The lists

void KibChatController::OnJoined(ChatRoom&)
{
    RebuildMessages();
    m_joinedChatRoomEvents();
}

void KibChatController::OnMessage(ChatRoom&, const MessagePtr& message)
{
    // The same message can come more than once. Time, sender and nonce together tell that it is
    // the same; the copy in the list goes, and the new one is put at the end.
    std::erase_if(m_chatMessages, [&](const MessagePtr& one) {
        return one->m_ts == message->m_ts && one->m_playerId == message->m_playerId && one->m_nonce == message->m_nonce;
    });
    m_chatMessages.push_back(message);
    m_messageRecievedEvents(message, m_chatMessages);
}

void KibChatController::OnNotification(ChatRoom&, const MessagePtr& message)
{
    m_chatMessages.push_back(message);
    m_messageRecievedEvents(message, m_chatMessages);
    if (message->m_type != NOTICE) return;
    m_leaderMessages.push_back(message);
    m_leaderMessageRecievedEvents(message, m_leaderMessages);
}

void KibChatController::RebuildMessages()
{
    RebuildLeaderMessages();
    RebuildChatMessages();
}

// Forgetting alone would leave the list as it is; the rebuild puts the notifications to IsOfUse
// again.
void KibChatController::ExpireSeenNotifications()
{
    m_visibleNotifications.clear();
    RebuildMessages();
}

void KibChatController::RebuildLeaderMessages()
{
    m_leaderMessages.clear();
    if (m_notificationClanChatRoom)
        std::ranges::copy_if(m_notificationClanChatRoom->GetMessages(), std::back_inserter(m_leaderMessages),
                             [](const MessagePtr& message) { return message->m_type == NOTICE; });
}

void KibChatController::RebuildChatMessages()
{
    m_chatMessages.clear();
    for (const Room* room : {&m_clanChatRoom, &m_notificationClanChatRoom})
        if (*room)
            std::ranges::copy_if((*room)->GetMessages(), std::back_inserter(m_chatMessages),
                                 [this](const MessagePtr& message) { return ShowMessage(message); });
    // Being stable, the sort keeps messages of the same second in the order of copying, those of
    // the clan room first.
    std::ranges::stable_sort(m_chatMessages, {}, &ChatRoom::Message::m_ts);
    const int seen = m_notificationClanChatRoom ? m_notificationClanChatRoom->LastSeenTime : 0;
    // Leaders' messages not seen yet go to the end, whatever their time. With 100 seen, leaders'
    // messages of 90 and 120 and a member's of 130 come out as 90, 130, 120.
    std::ranges::stable_partition(m_chatMessages,
                                  [&](const MessagePtr& message) { return message->m_type != NOTICE || message->m_ts <= seen; });
}

// Asking has an effect: a notification that is of use once is remembered, and is shown from then
// on even when IsOfUse would turn it down, so that it doesn't vanish between two rebuilds.
bool KibChatController::ShowMessage(const MessagePtr& message)
{
    if (message->m_type == LINE || message->m_type == NOTICE || m_visibleNotifications.contains(message)) return true;
    if (!IsOfUse(message)) return false;
    m_visibleNotifications.insert(message);
    return true;
}

bool KibChatController::IsOfUse(const MessagePtr& shown) const
{
    const ChatRoom::Message& message = *shown;
    constexpr double BUFF_IS_NEWS = 3600; // seconds
    const PlayerClanData& clan = *PlayerData::GetClanData();
    const double now = ServerTime::GetCurrentTimeInSeconds();
    const bool isNew = message.m_ts > LastSeenMessageTime();
    if (message.m_type == "build_help") {
        const auto help = clan.GetHelpData(message.GetStringData("help_uid"));
        // A call for help is dropped as soon as it has run out, needs nobody more, or has this
        // player among its helpers.
        return help && now <= help->m_expireTS && help->m_helpRequired > 0 &&
               !std::ranges::count(help->m_helpers, PlayerData::GetPlayerId());
    }
    if (message.m_type == "join_request") {
        const auto invite = clan.GetInviteData(message.m_playerId);
        // An old request stays while it is unanswered; an answered one is shown only while it is
        // new.
        return invite && (isNew || (invite->m_responseFrom <= 0 && invite->m_acceptStatus.empty()));
    }
    if (message.m_type == "buff_active" || message.m_type == "buff_lg") return isNew || now <= message.m_ts + BUFF_IS_NEWS;
    const auto& notices = m_notificationClanChatRoom;
    // Any other kind lasts until it is seen, by the notification room's own time rather than the
    // later of both. What isn't among that room's messages stays.
    return !notices || message.m_ts > notices->LastSeenTime || !std::ranges::count(notices->GetMessages(), shown);
}

const bool KibChatController::g_described = engine::Describe<KibChatController>("KibChatController");
