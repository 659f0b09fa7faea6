#pragma once
// A room of the chat: who is in it gets its messages, those from before too. Whoever made the room keeps it.
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictReader;
class DictSerialiser;
}

class ChatRoom : public engine::Object {
public:
    enum class eState { NOT_JOINED, JOINING, JOINED, DISCONNECTED };
    struct Message {
        std::string m_type; // "msg" is a line that somebody wrote
        int m_playerId = 0; // who sent it
        int m_ts = 0;       // by the server's clock
        int m_nonce = -1;
        engine::Value Data; // all that came

        void Serialise(ZT::DictSerialiser& serialiser);
        std::string GetStringData(std::string_view key, std::string_view defaultVal = {}) const;
        int GetIntData(std::string_view key, int defaultVal) const; // the nearest, whatever others say
        std::string GetText() const;                                // of one line or several
    };
    using MessagePtr = std::shared_ptr<Message>;
    using Messages = std::vector<MessagePtr>;

    const std::string Id;
    eState State = eState::NOT_JOINED;
    int LastSeenTime = 0;                                                // what came later is new to the player
    engine::Event<ChatRoom&, const MessagePtr&> m_messageRecievedEvents; // also for the player's own
    engine::Event<ChatRoom&> m_joinedRoomEvents;

    explicit ChatRoom(std::string id); // ChatController finds it from now on
    void Join();
    void Leave();
    void SendMessageToRoom(const std::string& message, const std::string& messageType); // it shows at once
    void RecordAllMessagesSeen(int min);                                                // and all until then
    int GetNumUnseenMessages() const;                                                   // of others
    std::string GetLastSeenKey() const;
    const Messages& GetMessages() const { return m_messages; } // in the order of their arrival
    void AddMessage(MessagePtr message) { m_messages.push_back(std::move(message)); }
    const engine::Value& GetRoomData() const { return m_playerRoomData; } // who joins or leaves

    // For ChatController
    void OnJoined(ZT::DictReader& reader);
    void OnDisconnected() { State = eState::DISCONNECTED; }
    virtual void OnMessageRecieved(ZT::DictReader& reader);

protected:
    virtual bool IsMessageValid(const Message& message) const;                                     // and may be shown
    virtual void ResetPlayerData(const engine::Value& roomData, const engine::Value& messageData); // adds what the others see of the player
    virtual void OnRoomDataUpdated(ZT::DictReader& reader) { (void)reader; }

private:
    MessagePtr FindOwn(const Message& echo) const;
    engine::Value m_playerRoomData = engine::Value::NewObject(), m_playerMessageData = engine::Value::NewObject();
    Messages m_messages;
    int m_nonce = 0; // of the next message
};
ENUM_NAMES(ChatRoom::eState, NOT_JOINED, JOINING, JOINED, DISCONNECTED)
