/*
 * Takes a request from CREATED through SENDING to DONE or FAILED. Submit completes m_data, hands
 * it to the ServerTransactionController and then applies the local effect; Respond or Failed later
 * records how it ended. SendCallback is a separate step, so its caller decides when the submitter
 * hears of it.
 */
#include "server/TransactionLogic.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "server/Nonce.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

static double RealTime() { return engine::World::Current().GetClock().RealTime(); }

TransactionLogic::TransactionLogic(int properties, const engine::Value& data) : m_data(data), m_properties(properties) {}

void TransactionLogic::Submit(TransactionFinishedFunc callback)
{
    ZT::Assert::TestFormat(!IsOrderDependent() || !IsQueueStalling(), "{} cant be order dependent and stalling", GetHandlerID());
    ZT::Assert::Test(m_state == eState::CREATED, "Transaction already submitted");
    m_state = eState::SENDING;
    m_callback = std::move(callback);
    m_submittedTimeRT = RealTime();
    GetData(m_data);
    m_data.Serialise("nonce", Nonce::GetNonce());
    m_data.Serialise("submit_ts", ServerTime::GetCurrentTimeInSeconds());
    m_data.Serialise("sys_submit_ts", ServerTime::GetSystemClockCurrentUtcTime());
    // shared_from_this needs the request to be owned by a shared_ptr; one on the stack would throw
    // here.
    if (const auto transport = ServerTransactionController::Instance())
        transport->SendTransaction(shared_from_this(), m_data.GetHashtable());
    else
        Debug::LogErrorFormat("There is no ServerTransactionController for {}", GetHandlerID());
    Apply();
}

bool TransactionLogic::Respond(const std::string& data)
{
    m_state = eState::DONE;
    m_statusCode = 200;
    m_recievedTimeRT = RealTime();
    return HandleResponse(data);
}

void TransactionLogic::Failed(int code)
{
    m_state = eState::FAILED;
    m_statusCode = code;
}

void TransactionLogic::SendCallback()
{
    // An empty callback means that nobody asked to be told; one that was set but has lost its
    // target gets past this line and trips the assertion.
    if (m_callback == TransactionFinishedFunc()) return;
    ZT::Assert::TestFormat(bool(m_callback), "{} callback has no target", GetHandlerID());
    m_callback(*this);
}
