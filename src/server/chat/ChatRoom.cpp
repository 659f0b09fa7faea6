/*
 * Registers a room with the ChatController when it is made, and unpacks messages: Serialise
 * handles the known fields and keeps a copy of the whole table, from which the getters read.
 */
#include "server/chat/ChatRoom.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "server/chat/ChatController.h"

using engine::Value;

// Instance is used without a check, so a ChatController must exist first.
ChatRoom::ChatRoom(std::string id) : Id(std::move(id)) { ChatController::Instance()->AddRoom(*this); }

void ChatRoom::Message::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("type", m_type);
    serialiser.Serialise("player_id", m_playerId);
    serialiser.Serialise("ts", m_ts);
    serialiser.Serialise("n", m_nonce);
    Data = serialiser.GetHashtable().Copy();
}

std::string ChatRoom::Message::GetStringData(std::string_view key, std::string_view defaultVal) const
{
    return Data.Contains(key) ? Data[key].ToText() : std::string(defaultVal);
}

int ChatRoom::Message::GetIntData(std::string_view key, int defaultVal) const
{
    return Data.Contains(key) ? Data[key].ToInt32() : defaultVal;
}

std::string ChatRoom::Message::GetText() const
{
    const Value& message = Data["message"];
    if (!message.IsList()) return message.ToText();
    std::string text;
    // A list of "a" and "b" gives two lines with one line break between them.
    for (const Value& line : message.Items()) text += (text.empty() ? "" : "\n") + line.ToText();
    return text;
}
