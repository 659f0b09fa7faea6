/*
 * Keeps a loading screen up until one request has succeeded, or until no transaction is under way,
 * then answers through a callback. Show and ShowUntilAllComplete store what to wait for in the
 * single instance and push the screen; its transition starts WaitForServer, which polls IsDone,
 * keeps the message up to date, removes the screen and calls back. A failed transaction takes the
 * screen away without an answer. There is room for one request and one callback, so a later Init
 * replaces both.
 */
#include "ui/connection/BusyTransactionDialog.h"
#include "engine/core/Describe.h"
#include "engine/ui/graphics/Label.h"
#include "foundation/Debug.h"
#include "server/ServerController.h"
#include "server/ServerTransactionController.h"
#include "server/TransactionLogic.h"
#include "ui/screens/FEScreenManager.h"

using eConnectivityState = ServerController::eConnectivityState;

static constexpr const char* STACK = "loading";
static constexpr double SHORTEST_SHOW = 0.5, TEST_PAUSE = 3; // seconds

void BusyTransactionDialog::Awake()
{
    SingletonFEScreen::Awake();
    m_message = GetBelow<engine::Label>(true);
    if (const auto transport = ServerTransactionController::Instance())
        transport->m_transactionFailedEvent.Add(this, &BusyTransactionDialog::OnTransactionFailed);
}

void BusyTransactionDialog::Show(std::shared_ptr<TransactionLogic> logic, FinishedFunc callback)
{
    if (!logic) Debug::LogError("ERROR: logic is null (did you mean to call ShowUntilAllComplete?)");
    Instance()->Init(std::move(logic), std::move(callback));
    Instance()->ShowScreen();
}

void BusyTransactionDialog::ShowUntilAllComplete(FinishedFunc callback)
{
    if (!ServerTransactionController::Instance()->IsBusy(false)) return callback(nullptr);
    Instance()->Init(nullptr, std::move(callback));
    Instance()->ShowScreen();
}

bool BusyTransactionDialog::IsShowing(const TransactionLogic* logic) { return Loaded() && Loaded()->m_transaction.get() == logic; }

void BusyTransactionDialog::Init(std::shared_ptr<TransactionLogic> logic, FinishedFunc callback)
{
    m_transaction = std::move(logic), m_callback = std::move(callback);
    // Counts every Init, so WaitForServer notices one made by its callback even when the request
    // is the same.
    ++m_initCount;
}

void BusyTransactionDialog::ShowScreen() { ZT::FEScreenManager::Instance()->PushScreen(Name(), STACK); }

void BusyTransactionDialog::Abandon()
{
    // The task is stopped first, so it can't answer any more; the empty Init then drops the
    // request and the callback.
    StopTasks();
    Init(nullptr, {});
    ZT::FEScreenManager::Instance()->RemoveScreen(Get<ZT::FEScreen>());
}

void BusyTransactionDialog::OnTransactionFailed(TransactionLogic&, const std::string&) { Abandon(); } // the session starts anew

void BusyTransactionDialog::OnTransitionInStarted()
{
    // Ends an earlier wait, so that two tasks never poll for the same callback.
    StopTasks();
    StartTask(WaitForServer());
}

bool BusyTransactionDialog::IsDone() const
{
    // Without a connection nothing counts as done, not even a request that has succeeded.
    if (!ServerController::Instance()->IsConnected()) return false;
    return m_transaction ? m_transaction->HasSucceded() : !ServerTransactionController::Instance()->IsBusy(true);
}

static const char* MessageFor(eConnectivityState state)
{
    switch (state) {
    case eConnectivityState::TESTING: return "TEXT_Testing_Connection";
    case eConnectivityState::FAILED_TO_CONNECT_TO_SERVER: return "TEXT_Server_Down_For_Maintenance";
    case eConnectivityState::NO_INTERNET_CONNECTION: return "TEXT_No_Internet_Connection";
    default: return "TEXT_Busy";
    }
}

engine::Task BusyTransactionDialog::WaitForServer()
{
    // Even a request that is done already keeps the screen up this long.
    co_await engine::RealSeconds(SHORTEST_SHOW);
    // The count starts at 0 and goes up, so -1 differs from it and the first round always runs.
    for (int initCount = -1; initCount != m_initCount;) {
        while (!IsDone()) {
            const eConnectivityState state = ServerController::Instance()->GetState();
            m_message->SetKey(MessageFor(state));
            // Keeps the testing message for 3 seconds before the state is asked again.
            if (state == eConnectivityState::TESTING) co_await engine::RealSeconds(TEST_PAUSE);
            co_await engine::NextFrame();
        }
        // Removed before the callback runs, so a screen that the callback pushes, even this one,
        // isn't taken away afterwards.
        ZT::FEScreenManager::Instance()->RemoveScreen(Get<ZT::FEScreen>());
        // Noted before the callback: if 1 is noted and the callback calls Init, the count is 2 and
        // the loop waits again.
        initCount = m_initCount;
        // Both fields are emptied before the call, so what a new Init stores isn't wiped. The
        // local pointer keeps the request alive while the callback uses it.
        const auto transaction = std::exchange(m_transaction, nullptr);
        std::exchange(m_callback, {})(transaction.get());
    }
}

const bool BusyTransactionDialog::g_described = engine::Describe<BusyTransactionDialog>("BusyTransactionDialog")
                                                    .On<&BusyTransactionDialog::OnTransitionInStarted>("OnTransitionInStarted");
