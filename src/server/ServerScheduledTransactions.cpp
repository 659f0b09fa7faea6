/*
 * Holds requests that the server wants sent later and submits each when its time has come. Start
 * waits for the transaction controller and then registers the pushed commands that add, replace or
 * delete entries. These keep the list sorted by time, which lets Update look at the front entry
 * alone.
 */
#include "server/ServerScheduledTransactions.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictReader.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

void ServerScheduledTransactions::Start() { StartTask(RegisterCommands()); }

engine::Task ServerScheduledTransactions::RegisterCommands()
{
    using This = ServerScheduledTransactions;
    co_await engine::Until([] { return bool(ServerTransactionController::Instance()); });
    ServerTransactionController::RegisterResponse("setScheduledTransaction", {this, &This::SetScheduledTransaction});
    ServerTransactionController::RegisterResponse("clearAllScheduledTransactions", {this, &This::ClearAllScheduledTransactions});
    ServerTransactionController::RegisterResponse("deleteScheduledTransaction", {this, &This::DeleteScheduledTransaction});
    ServerTransactionController::RegisterResponse("deleteAllScheduledTransactionsStartingWith",
                                                  {this, &This::DeleteAllScheduledTransactionsStartingWith});
}

void ServerScheduledTransactions::Update()
{
    const auto server = ServerController::Instance();
    if (!server || !server->IsLoggedIn() || m_scheduledTransactions.empty()) return;
    // An entry for second 100 goes out once the time is past 100, not at 100 itself. One entry
    // leaves per update, so several that are due go out over successive updates, earliest first.
    if (ServerTime::GetCurrentTimeInSeconds() <= m_scheduledTransactions.front().m_ts) return;
    // Taken out of the list before it is submitted, so it can't be sent twice.
    const ScheduledTransaction due = std::move(m_scheduledTransactions.front());
    m_scheduledTransactions.erase(m_scheduledTransactions.begin());
    std::make_shared<GenericServerTransactionLogic>(due.m_actionId, due.m_data)->Submit();
}

void ServerScheduledTransactions::ScheduledTransaction::Serialise(ZT::DictReader& reader)
{
    reader.Serialise("id", m_id);
    reader.Serialise("action_ts", m_ts);
    reader.Serialise("action", m_actionId);
    // The whole command becomes the body of the later request, its id, time and action included.
    m_data = reader.GetHashtable();
}

static std::string ReadId(ZT::DictReader& reader)
{
    std::string id;
    reader.Serialise("id", id);
    return id;
}

void ServerScheduledTransactions::SetScheduledTransaction(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    const auto found = std::ranges::find(m_scheduledTransactions, ReadId(reader), &ScheduledTransaction::m_id);
    // A known id starts from a copy of its entry, which the command then overwrites. The copy is
    // made before the erase, which invalidates the iterator.
    ScheduledTransaction entry = found != m_scheduledTransactions.end() ? *found : ScheduledTransaction();
    entry.Serialise(reader);
    if (found != m_scheduledTransactions.end()) m_scheduledTransactions.erase(found);
    // Behind entries of the same time, so equals keep their order of arrival: a new 20 among 10,
    // 20 and 30 lands between 20 and 30. A replaced entry moves to the place of its new time.
    const auto place = std::ranges::upper_bound(m_scheduledTransactions, entry.m_ts, {}, &ScheduledTransaction::m_ts);
    m_scheduledTransactions.insert(place, std::move(entry));
}

void ServerScheduledTransactions::DeleteScheduledTransaction(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    std::erase_if(m_scheduledTransactions, [id = ReadId(reader)](const auto& entry) { return entry.m_id == id; });
}

void ServerScheduledTransactions::DeleteAllScheduledTransactionsStartingWith(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    // An empty start matches every id and so empties the list.
    std::erase_if(m_scheduledTransactions, [start = ReadId(reader)](const auto& entry) { return entry.m_id.starts_with(start); });
}

void ServerScheduledTransactions::ClearAllScheduledTransactions(const std::string&, TransactionLogic*) { Clear(); }

const bool ServerScheduledTransactions::g_described = engine::Describe<ServerScheduledTransactions>("ServerScheduledTransactions");
