/*
 * Keeps the messages of one chat room, its join state and the time up to which the player has seen
 * them. Join and SendMessageToRoom prepare the data and leave the transport to ChatController,
 * which calls back into OnJoined, OnDisconnected and OnMessageRecieved. A sent message enters the
 * list at once, and its echo from the server is matched to it by sender and nonce instead of being
 * added again. The seen time is stored in Preferences, so it outlasts the room object.
 */
#include "requests/chat/ChatRoom.h"
#include "engine/storage/Preferences.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictReader.h"
#include "player/PlayerData.h"
#include "requests/chat/ChatController.h"
#include "server/ServerController.h"
#include "server/ServerSettings.h"
#include "server/ServerTime.h"

using engine::Preferences, engine::Value;

// Messages

void ChatRoom::Message::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("type", m_type);
    // A copy, because SendMessageToRoom reads from m_playerMessageData, which the next message
    // overwrites.
    Data = serialiser.GetHashtable().Copy();
    // The present values serve as defaults, so a missing key leaves its field as it was.
    m_playerId = GetIntData("player_id", m_playerId);
    m_ts = GetIntData("ts", m_ts);
    m_nonce = GetIntData("n", m_nonce);
}

std::string ChatRoom::Message::GetStringData(std::string_view key, std::string_view defaultVal) const
{
    return Data.Contains(key) ? Data[key].ToText() : std::string(defaultVal);
}

int ChatRoom::Message::GetIntData(std::string_view key, int defaultVal) const
{
    // Clamped before the cast, so 3000000000 becomes 2147483647 instead of wrapping to a negative
    // number.
    return Data.Contains(key) ? int(std::clamp<int64_t>(Data[key].AsInt(), INT32_MIN, INT32_MAX)) : defaultVal;
}

std::string ChatRoom::Message::GetText() const
{
    const Value& message = Data["message"];
    if (!message.IsList()) return message.ToText();
    std::string text;
    // The lines "a" and "b" become two lines of text. Empty lines at the start vanish, as no break
    // is added while the text is still empty.
    for (const Value& line : message.Items()) text += (text.empty() ? "" : "\n") + line.ToText();
    return text;
}

static bool IsSame(const ChatRoom::Message& a, const ChatRoom::Message& b)
{
    return a.m_playerId == b.m_playerId && a.m_nonce == b.m_nonce;
}

// The room

ChatRoom::ChatRoom(std::string id) : Id(std::move(id)) { ChatController::Instance()->Register(*this); }

std::string ChatRoom::GetLastSeenKey() const { return fmt::format("seenchat:{}:{}", PlayerData::GetPlayerId(), Id); }

void ChatRoom::Join()
{
    if (State == eState::JOINING || State == eState::JOINED) return;
    // Set before _DoJoin, which turns it into DISCONNECTED at once when the socket isn't
    // connected.
    State = eState::JOINING;
    // A player new to the room starts from the present, so that older history isn't counted as
    // unseen.
    if (Preferences::Current().Has(GetLastSeenKey()))
        LastSeenTime = Preferences::Current().GetInt(GetLastSeenKey());
    else
        RecordAllMessagesSeen(int(int64_t(ServerTime::GetCurrentTimeInSeconds())));
    const ServerController& server = *ServerController::Instance();
    m_playerRoomData = Value::NewObject({{"room_id", Id}, {"player_id", server.GetPlayerId()}, {"authtoken", server.GetAuthToken()}});
    // Messages go out without the token, which is only in the data for joining and leaving.
    m_playerMessageData = Value::NewObject({{"room_id", Id}, {"player_id", server.GetPlayerId()}});
    ResetPlayerData(m_playerRoomData, m_playerMessageData);
    ChatController::Instance()->_DoJoin(*this);
}

void ChatRoom::ResetPlayerData(const Value&, const Value& messageData)
{
    messageData.Set("name", PlayerData::Instance()->GetPlayerName());
    messageData.Set("avatar", PlayerData::Instance()->GetAvatarId());
    messageData.Set("level", PlayerData::GetLevel());
}

void ChatRoom::Leave()
{
    ChatController::Instance()->_DoLeaveRoom(*this);
    State = eState::NOT_JOINED;
}

void ChatRoom::OnJoined(ZT::DictReader& reader)
{
    State = eState::JOINED;
    if (reader.HasKey("messages")) {
        // The server's list replaces the one kept here; an answer without "messages" leaves the
        // old one standing.
        m_messages.clear();
        reader.IterateArray("messages", [&](int, ZT::DictReader* message) {
            if (!message) return;
            const auto read = std::make_shared<Message>();
            read->Serialise(*message);
            if (IsMessageValid(*read)) m_messages.push_back(read);
        });
    }
    OnRoomDataUpdated(reader);
    if (!Preferences::Current().Has(GetLastSeenKey())) RecordAllMessagesSeen(0);
    m_joinedRoomEvents(*this);
}

void ChatRoom::RecordAllMessagesSeen(int min)
{
    // The former LastSeenTime plays no part. With min 100 and messages at 90 and 130 the result is
    // 130, without messages it is 100, and it is never below -1.
    LastSeenTime = std::max(min, -1);
    for (const MessagePtr& message : m_messages) LastSeenTime = std::max(LastSeenTime, message->m_ts);
    Preferences::Current().SetInt(GetLastSeenKey(), LastSeenTime);
}

int ChatRoom::GetNumUnseenMessages() const
{
    const int player = PlayerData::GetPlayerId();
    return int(std::ranges::count_if(
        m_messages, [&](const MessagePtr& message) { return message->m_ts > LastSeenTime && message->m_playerId != player; }));
}

void ChatRoom::SendMessageToRoom(const std::string& message, const std::string& messageType)
{
    // JOINING and DISCONNECTED are allowed, because the controller then sends by request.
    ZT::Assert::TestFormat(State != eState::NOT_JOINED, "Sending message to room when not joined {} - {}", Id, engine::EnumText(State));
    m_playerMessageData.Set("message", message);
    m_playerMessageData.Set("ts", ServerTime::GetCurrentTimeInSeconds());
    m_playerMessageData.Set("n", m_nonce++);
    const auto own = std::make_shared<Message>();
    own->m_type = messageType;
    ZT::DictReader reader(m_playerMessageData);
    own->Serialise(reader);
    m_messages.push_back(own);
    m_messageRecievedEvents(*this, own);
    // The table is filled anew for the next message, so what is being sent needs its own copy.
    ChatController::Instance()->_DoSendMessageToRoom(*this, m_playerMessageData.Copy());
}

ChatRoom::MessagePtr ChatRoom::FindOwn(const Message& echo) const
{
    if (echo.m_playerId != PlayerData::GetPlayerId() || echo.m_nonce == -1) return nullptr;
    // Searched from the end because m_nonce starts at 0 again in each new room object: the history
    // may hold an older message of the player with the same nonce, and the latest is the one
    // meant.
    const auto found =
        std::ranges::find_if(m_messages.rbegin(), m_messages.rend(), [&](const MessagePtr& one) { return IsSame(*one, echo); });
    return found != m_messages.rend() ? *found : nullptr;
}

void ChatRoom::OnMessageRecieved(ZT::DictReader& reader)
{
    const auto message = std::make_shared<Message>();
    message->Serialise(reader);
    if (const MessagePtr own = FindOwn(*message)) { // the server may have changed its words
        // The local time gives way to the server's, and the player counts as having seen
        // everything up to his own message.
        own->m_ts = message->m_ts;
        RecordAllMessagesSeen(own->m_ts);
        if (own->m_type != "msg") return;
        own->Data.Set("message", message->Data["message"]);
        // Listeners get the echo here, a different object from the one that stays in m_messages.
        m_messageRecievedEvents(*this, message);
        return;
    }
    // The time is compared too, since a nonce alone can come back in a later session. This is what
    // keeps a message that arrives both by socket and by poll from showing twice.
    const auto isKnown = [&](const MessagePtr& one) { return one->m_ts == message->m_ts && IsSame(*one, *message); };
    if (std::ranges::any_of(m_messages, isKnown) || !IsMessageValid(*message)) return;
    m_messages.push_back(message);
    m_messageRecievedEvents(*this, message);
}

// What newer versions of the game say isn't understood here.
bool ChatRoom::IsMessageValid(const Message& message) const { return message.GetIntData("api", 0) <= ServerSettings::ServerAPIVersion(); }
