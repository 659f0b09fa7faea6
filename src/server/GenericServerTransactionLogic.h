#pragma once
// A request that needs no class of its own: a handler's name and a body. Its answer is read as one JSON object.
//
//     auto request = std::make_shared<GenericServerTransactionLogic>("getGamerCard");
//     request->AddData("player_id", id);
//     request->Submit({this, &ClanScreen::OnCard}); // static_cast<GenericServerTransactionLogic&>(logic).GetResult()["name"]
#include "server/TransactionLogic.h"

class GenericServerTransactionLogic : public TransactionLogic {
public:
    // Works on the very object that it is given: what is added to it until the request leaves is sent too.
    explicit GenericServerTransactionLogic(std::string handlerId, const engine::Value& data = {});

    void AddData(std::string_view key, const engine::Value& value) { m_data.GetHashtable().Set(key, value); }
    template <ZT::SerialisableRecord T> void AddData(std::string_view key, T& record) { m_data.Serialise(key, record); }
    ZT::DictWriter& GetDataWriter() { return m_data; }

    std::string_view GetHandlerID() const override { return m_handlerId; }
    const engine::Value& GetResult() const { return m_result; } // null before the answer, and when that is no object

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const std::string m_handlerId;
    engine::Value m_result;
};
