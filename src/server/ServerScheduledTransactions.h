#pragma once
// Requests that the server asks the game to send later, at a time of the server's clock.
#include "engine/core/Value.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>
#include <vector>

class TransactionLogic;
namespace ZT {
class DictReader;
}

class ServerScheduledTransactions : public ZT::SceneSingleton<ServerScheduledTransactions> {
public:
    void Clear() { m_scheduledTransactions.clear(); }

    // Pushed commands
    void SetScheduledTransaction(const std::string& json, TransactionLogic* logic);
    void DeleteScheduledTransaction(const std::string& json, TransactionLogic* logic);
    void DeleteAllScheduledTransactionsStartingWith(const std::string& json, TransactionLogic* logic);
    void ClearAllScheduledTransactions(const std::string& json, TransactionLogic* logic);

    void Start() override;
    void Update() override;

private:
    struct ScheduledTransaction {
        std::string m_id, m_actionId;
        double m_ts = 0;
        engine::Value m_data; // all that was pushed, which is what is sent
        void Serialise(ZT::DictReader& reader);
    };
    engine::Task RegisterCommands();

    std::vector<ScheduledTransaction> m_scheduledTransactions; // the next one first
    static const bool g_described;
};
