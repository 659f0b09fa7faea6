#pragma once
// A room of the chat with its messages. So far nobody can join one: it holds what it is given.
#include "engine/core/Object.h"
#include "engine/core/Value.h"
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictSerialiser;
}

class ChatRoom : public engine::Object {
public:
    struct Message {
        std::string m_type; // "msg" is a line that somebody wrote
        int m_playerId = 0; // who sent it
        int m_ts = 0;       // by the server's clock
        int m_nonce = -1;
        engine::Value Data; // all that came

        void Serialise(ZT::DictSerialiser& serialiser);
        std::string GetStringData(std::string_view key, std::string_view defaultVal = {}) const;
        int GetIntData(std::string_view key, int defaultVal) const;
        std::string GetText() const; // of one line or several
    };
    using Messages = std::vector<std::shared_ptr<Message>>;
    const std::string Id;

    explicit ChatRoom(std::string id);                         // ChatController finds it from now on
    const Messages& GetMessages() const { return m_messages; } // in the order of their arrival
    void AddMessage(std::shared_ptr<Message> message) { m_messages.push_back(std::move(message)); }

private:
    Messages m_messages;
};
