#pragma once
// Lets the player wait for the server, and tells why it takes so long. It answers once all went well:
//
//     const auto request = std::make_shared<SalvageCarLogic>(cars);
//     request->Submit();
//     BusyTransactionDialog::Show(request, {this, &ScrapyardScreen::OnSalvaged});
#include "engine/core/Event.h"
#include "ui/screens/SingletonFEScreen.h"
#include <memory>

class TransactionLogic;
namespace engine {
class Label;
}

class BusyTransactionDialog : public ZT::SingletonFEScreen<BusyTransactionDialog> {
public:
    using FinishedFunc = engine::Action<TransactionLogic*>; // the request, none when it was for all

    static void Show(std::shared_ptr<TransactionLogic> logic, FinishedFunc callback = {});
    static void ShowUntilAllComplete(FinishedFunc callback = {}); // answers at once when nothing is under way
    static bool IsShowing(const TransactionLogic* logic);         // it waits for this one

    void Init(std::shared_ptr<TransactionLogic> logic, FinishedFunc callback); // without showing it; its own callback may call this too
    void Abandon(); // goes away without an answer: what it waits for won't come any more

    void Awake() override;

private:
    void OnTransitionInStarted();
    engine::Task WaitForServer();
    bool IsDone() const;
    void ShowScreen();
    void OnTransactionFailed(TransactionLogic& logic, const std::string& response);

    engine::Ref<engine::Label> m_message;
    std::shared_ptr<TransactionLogic> m_transaction;
    FinishedFunc m_callback;
    int m_initCount = 0; // tells whether a callback has given it something new to wait for
    static const bool g_described;
};
