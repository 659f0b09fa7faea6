#pragma once
// The base of every request to the game server. A request is an object: it notes what is sent, shows the expected effect in the player's
// state at once, and takes the answer.
//
//     class CollectFarmLogic : public Request<"collectFarm"> {
//         CollectFarmLogic(Farm& farm) { m_data.Serialise("index", farm.Index()); farm._Empty(); }
//         bool HandleResponse(const std::string& json) override { ...; return true; } // only when the answer holds something of its own
//     };
//     std::make_shared<CollectFarmLogic>(farm)->Submit({this, &FarmScreen::OnCollected});
//
// One that only asks needs no class: see GenericServerTransactionLogic.
//
// Most of what changes comes as pushed commands in the same reply, which run in their order beside the request's own answer.
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "foundation/serialiser/DictWriter.h"
#include "foundation/text/ConstText.h"
#include <memory>
#include <string>
#include <string_view>

class TransactionLogic : public std::enable_shared_from_this<TransactionLogic> {
public:
    enum class eState { CREATED, SENDING, DONE, FAILED };
    enum eProperties {
        ORDER_DEPENDENT = 1, // sent one at a time, in the order of Submit
        STALL_QUEUE = 2      // while it is on its way nothing else is sent and no reply handled; never together with the other
    };
    using TransactionFinishedFunc = engine::Action<TransactionLogic&>;

    virtual ~TransactionLogic() = default;

    // Once for each request. The callback runs after its reply was handled, never after a failure, which restarts the whole session.
    void Submit(TransactionFinishedFunc callback = {});

    virtual std::string_view GetHandlerID() const = 0; // the name of the request and of its own item in the reply

    bool HasSucceded() const { return m_state == eState::DONE && m_statusCode == 200; }
    bool IsFinished() const { return m_state == eState::DONE || m_state == eState::FAILED; }
    eState GetState() const { return m_state; }
    int GetStatusCode() const { return m_statusCode; } // -1 until it is answered
    bool IsOrderDependent() const { return m_properties & ORDER_DEPENDENT; }
    bool IsQueueStalling() const { return m_properties & STALL_QUEUE; }
    double GetRealtimeSubmitted() const { return m_submittedTimeRT; } // seconds since the start
    double GetRealtimeRecieved() const { return m_recievedTimeRT; }

    // For the transport
    bool Respond(const std::string& data); // false when the answer is a pushed command after all
    virtual void Failed(int code);
    void SendCallback();

protected:
    // The data is what the body begins with; it is written to, not copied.
    explicit TransactionLogic(int properties = ORDER_DEPENDENT, const engine::Value& data = {});

    virtual void GetData(ZT::DictWriter& writer) { (void)writer; } // adds keys with what is true at Submit
    virtual void Apply() {}                                        // the effect on this side, for what the constructor doesn't do already
    virtual bool HandleResponse(const std::string& json) { return (void)json, true; } // false: it is a pushed command after all

    ZT::DictWriter m_data; // what is sent

private:
    const int m_properties;
    eState m_state = eState::CREATED;
    int m_statusCode = -1;
    TransactionFinishedFunc m_callback;
    double m_submittedTimeRT = 0, m_recievedTimeRT = 0;
};
ENUM_NAMES(TransactionLogic::eState, CREATED, SENDING, DONE, FAILED)

// A request by its name, which its class begins with. Several may share a base: Request<"skipTraining", NewHeroesLogic>.
template <ConstText NAME, class BASE = TransactionLogic> class Request : public BASE {
public:
    using BASE::BASE;
    std::string_view GetHandlerID() const override { return NAME.m_text; }
};
