#pragma once
// The road of all requests to the game server and of their replies. A reply is a list of items: the request's own answer and commands that
// the server pushes, which reach whoever has registered for their name.
//
// A request without a usable reply is sent once more, with the same "session_ts", "nonce" and "submit_ts": by these the server knows one that
// it has already carried out. When that fails too, the session is over and the player logs in again.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include <array>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>
#include <vector>

class HttpRequest;
class TransactionLogic;

class ServerTransactionController : public engine::Component {
public:
    // A pushed command: its JSON text, and the request whose reply brought it; none when it came over the socket.
    using ResponseHandlerFunc = engine::Action<const std::string&, TransactionLogic*>;

    static engine::Ref<ServerTransactionController> Instance();

    // Names are compared without regard to case. A later handler takes the place of an earlier one, and only its own removal removes it.
    static void RegisterResponse(std::string_view id, ResponseHandlerFunc func);
    static void UnregisterResponse(std::string_view id, const ResponseHandlerFunc& func);
    bool HasHandler(std::string_view id) const;
    void ProcessClientCommand(std::string_view id, const std::string& data, TransactionLogic* logic);

    bool IsBusy(bool includeNonBlocking) const;                 // a request waits or is on its way, or a reply isn't handled yet
    bool IsWaitingForResponse(std::string_view actionId) const; // such a request is on its way
    template <class T> bool IsWaitingForResponse() const { return IsWaitingForResponse(typeid(T)); }
    bool IsQueueStalled() const;
    TransactionLogic* GetCurrentTransaction() const { return m_currentTransaction.get(); } // whose reply is being handled

    // A request failed for good, with the reply's body, empty when there was none. By then all other requests are dropped.
    engine::Event<TransactionLogic&, const std::string&> m_transactionFailedEvent;
    engine::Event<const engine::Value&> m_addGlobalTransactionData; // adds keys to each request's body right before it is sent

    // For tests: what happens, with texts from which secrets are removed.
    static void SetLogMethod(std::function<void(std::string_view label, std::string_view text)> method);

    void SendTransaction(std::shared_ptr<TransactionLogic> logic, engine::Value data); // for TransactionLogic::Submit
    void ClearTransactions(); // forgets what waits or is on its way; these requests and their callers aren't told

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnApplicationPause(bool paused) override;

private:
    struct WaitingTransaction {
        std::shared_ptr<TransactionLogic> m_logic;
        engine::Value m_data;
    };
    struct Response {
        std::shared_ptr<TransactionLogic> m_logic;
        engine::Value m_responces;
    };
    struct LatencyLog {
        std::string m_action;
        int m_totalTime = 0, m_serverTime = 0; // milliseconds
    };
    static constexpr int LATENCY_LOGS = 5;

    bool IsWaitingForResponse(const std::type_info& type) const;
    engine::Task WaitForConnection();
    engine::Task Send(std::shared_ptr<TransactionLogic> logic, engine::Value data);
    engine::Task TransactionFailed();
    std::shared_ptr<HttpRequest> MakeRequest(const TransactionLogic& logic, const engine::Value& data);
    void ReadHeaders(const TransactionLogic& logic, const HttpRequest& request, double sentAt, double receivedAt);
    void LogLatency(const TransactionLogic& logic, int totalTime, int serverTime);
    void ProcessResponse(const Response& response);
    void DoTransactionFailed(TransactionLogic& logic, const std::string& response);

    std::unordered_map<std::string, ResponseHandlerFunc> m_responseHandlers; // by name in lower case
    std::deque<WaitingTransaction> m_waitingTransactions;
    std::deque<Response> m_queuedResponses;
    std::vector<std::shared_ptr<TransactionLogic>> m_activeTransactions;
    std::shared_ptr<TransactionLogic> m_currentTransaction;
    engine::TaskHandle m_sendTask; // of the order-dependent request on its way
    std::string m_url;             // empty until the connection first stands
    int m_sendCount = 1;
    int m_timeout = 10'000; // milliseconds for an exchange
    bool m_sendingOrderDependent = false;
    std::array<LatencyLog, LATENCY_LOGS> m_latencyLogging;
    int m_latencyLogCount = 0;
    double m_resumeTs = 0;
    static const bool g_described;
};
