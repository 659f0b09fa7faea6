/*
 * Moves chat messages between the server and the rooms registered here, over a socket or by
 * requests. The socket's routes and OnPolled both hand what came to the room it belongs to. Update
 * drives the rest: with the socket connected it joins rooms that are DISCONNECTED, and while
 * polling it asks for history once m_nextPollTime has passed. Joining, sending and polling all
 * move that one time. A room has to be registered before it joins.
 */
#include "requests/chat/ChatController.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/WhoPlays.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerController.h"
#include "server/socket/ClientSocketController.h"

using engine::Value;

static constexpr const char *JOIN = "chat/join_room", *JOINED = "chat/joined_room", *LEAVE = "chat/leave_room", *MESSAGE = "chat/msg";
static constexpr double PATIENCE = 5; // seconds: for an answer, and until a sent message is looked for
static constexpr double LONGEST_POLL = 30;
static constexpr double LONGEST_PAUSE = 3600; // that the server can wish for

static double Now() { return engine::World::Current().GetClock().RealTime(); }

void ChatController::Start()
{
    m_socketClient = ClientSocketController::Instance();
    // Without a socket client IsSocketConnected and IsUsingPolling both stay false, so Update
    // neither joins nor polls.
    if (!m_socketClient) return;
    m_socketClient->Register(this);
    m_socketClient->RegisterRoute(JOINED, {this, &ChatController::OnJoinedRoom});
    m_socketClient->RegisterRoute(MESSAGE, {this, &ChatController::OnMessage});
}

engine::Ref<ChatRoom> ChatController::GetChatRoom(const std::string& id) const
{
    const auto room = m_chatRooms.find(id);
    return room != m_chatRooms.end() ? room->second : engine::Ref<ChatRoom>();
}

// Those that are still there; a copy, because they may change what is kept here.
std::vector<engine::Ref<ChatRoom>> ChatController::GetRooms() const
{
    std::vector<engine::Ref<ChatRoom>> rooms;
    for (const auto& [id, room] : m_chatRooms)
        if (room) rooms.push_back(room);
    return rooms;
}

void ChatController::Destory(ChatRoom& room)
{
    room.Leave();
    RemoveRoom(room);
}

void ChatController::DestroyAllRooms()
{
    if (IsSocketConnected())
        for (const auto& room : GetRooms()) room->Leave();
    m_chatRooms.clear();
}

// The connection

bool ChatController::IsSocketConnected() const
{
    return m_socketClient && m_socketClient->State() == ClientSocketController::eState::CONNECTED;
}
bool ChatController::IsUsingPolling() const { return m_socketClient && m_socketClient->IsAway(); }
bool ChatController::IsConnected() const { return IsSocketConnected() || IsUsingPolling(); }

void ChatController::OnConnected() { JoinDisconnected(); }

void ChatController::OnDisconnected()
{
    for (const auto& room : GetRooms()) room->OnDisconnected();
}

void ChatController::JoinDisconnected()
{
    // A room in JOINING is passed over, as JoinRoom is already looking after it.
    for (const auto& room : GetRooms())
        if (room->State == ChatRoom::eState::DISCONNECTED) room->Join();
}

void ChatController::Update()
{
    const auto server = ServerController::Instance();
    if (Now() > m_nextPollTime && IsUsingPolling() && server && server->HasAuth() && server->IsConnected()) PollForChatHistory();
    if (IsSocketConnected()) JoinDisconnected();
}

// Rooms

void ChatController::_DoJoin(ChatRoom& room)
{
    ZT::Assert::TestFormat(GetChatRoom(room.Id).Get() == &room, "Room mismatch for {}", room.Id);
    if (IsSocketConnected()) {
        StartTask(JoinRoom(&room));
        return;
    }
    // Marks the room for JoinDisconnected, which joins it once the socket is connected.
    room.OnDisconnected();
    if (room.GetMessages().empty()) m_nextPollTime = 0; // nobody likes to wait in an empty room
    if (m_socketClient) m_socketClient->Connect(false);
}

engine::Task ChatController::JoinRoom(engine::Ref<ChatRoom> room)
{
    m_socketClient->Emit(JOIN, room->GetRoomData());
    co_await engine::RealSeconds(PATIENCE);
    // During the wait the room may have gone, been joined or been left; only one still in JOINING
    // needs another try.
    if (!room || room->State != ChatRoom::eState::JOINING) co_return;
    Debug::LogError("Failed to join room " + room->Id);
    // Join returns at once for a room in JOINING, so the state has to change first. Join then
    // comes back through _DoJoin to a new JoinRoom, which repeats this every 5 seconds while the
    // socket is connected and no answer comes.
    room->OnDisconnected();
    room->Join();
}

void ChatController::_DoLeaveRoom(ChatRoom& room)
{
    if (IsSocketConnected()) m_socketClient->Emit(LEAVE, room.GetRoomData());
}

void ChatController::OnJoinedRoom(const Value& data)
{
    const auto room = GetChatRoom(data["room_id"].ToText());
    if (!room) return Debug::LogError("Failed to find room " + data["room_id"].ToText());
    ZT::DictReader reader(data);
    room->OnJoined(reader);
}

void ChatController::OnMessage(const Value& data)
{
    const auto room = GetChatRoom(data["room_id"].ToText());
    if (!room) return;
    ZT::DictReader reader(data);
    room->OnMessageRecieved(reader);
}

// By requests

void ChatController::_DoSendMessageToRoom(ChatRoom& room, const Value& data)
{
    // A room that is still JOINING or DISCONNECTED sends by request, even if the socket is
    // connected.
    if (room.State == ChatRoom::eState::JOINED) return m_socketClient->Emit(MESSAGE, data);
    const auto tweaks = ClientTweakParams::Instance();
    if (!tweaks || tweaks->m_enableChatEmitPoll) PollForChatHistory();
    const auto request = std::make_shared<GenericServerTransactionLogic>("emitChatMessage");
    request->AddData("route", MESSAGE);
    request->AddData("data", data);
    request->Submit();
    // Has to follow the poll above, which moves the time 30 seconds ahead. For a message sent at
    // 100 that gives 130, and this line brings it back to 105; an earlier time would stay.
    m_nextPollTime = std::min(m_nextPollTime, Now() + PATIENCE);
}

double ChatController::GetTimeToNextPoll() const { return m_nextPollTime - Now(); }

void ChatController::PollForChatHistory()
{
    // Set before the answer is known, so that Update doesn't ask again each frame. OnPolled
    // replaces it; if no answer comes, the next poll is 30 seconds off.
    m_nextPollTime = Now() + LONGEST_POLL;
    const Value rooms = Value::NewObject();
    for (const auto& room : GetRooms()) {
        int newest = 0; // of what others said
        // The last one in the list counts, not the greatest m_ts, and 0 remains for a room where
        // nobody else has spoken. The player's own are passed over because they are first stamped
        // on this device, before the server has seen them.
        for (const auto& message : room->GetMessages())
            if (message->m_playerId != PlayerData::GetPlayerId()) newest = message->m_ts;
        rooms.Set(room->Id, newest);
    }
    const auto request = std::make_shared<GenericServerTransactionLogic>("pollChatHistory");
    request->AddData("rooms", rooms);
    request->AddData("last_time", 0);
    request->AddData("poll_interval", m_pollInterval);
    request->Submit({this, &ChatController::OnPolled});
}

void ChatController::OnPolled(TransactionLogic& logic)
{
    // The cast holds because OnPolled is only given to the GenericServerTransactionLogic that
    // PollForChatHistory submits.
    const Value& result = static_cast<GenericServerTransactionLogic&>(logic).GetResult();
    // The history may hold messages that a room already has; ChatRoom::OnMessageRecieved drops
    // those.
    for (const auto& room : GetRooms())
        for (const Value& message : result["history"][room->Id].Items()) {
            ZT::DictReader reader(message);
            room->OnMessageRecieved(reader);
        }
    // 0.5 becomes 1 and 7200 becomes 3600, while 0 or less leaves the former interval in use.
    if (const double told = result["poll_interval"].AsDouble(); told > 0) m_pollInterval = float(std::clamp(told, 1., LONGEST_PAUSE));
    m_nextPollTime = Now() + double(m_pollInterval);
}

const bool ChatController::g_described = engine::Describe<ChatController>("ChatController");
