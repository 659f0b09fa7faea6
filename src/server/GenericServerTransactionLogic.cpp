/*
 * Sends its data as an order-dependent transaction and keeps the answer.
 */
#include "server/GenericServerTransactionLogic.h"
#include "engine/core/Json.h"

GenericServerTransactionLogic::GenericServerTransactionLogic(std::string handlerId, const engine::Value& data)
    : TransactionLogic(ORDER_DEPENDENT, data), m_handlerId(std::move(handlerId))
{
}

bool GenericServerTransactionLogic::HandleResponse(const std::string& json)
{
    const engine::Value result = engine::ReadJson(json);
    // An array or a bare number leaves the result null, yet counts as handled.
    m_result = result.IsObject() ? result : engine::Value();
    return true;
}
