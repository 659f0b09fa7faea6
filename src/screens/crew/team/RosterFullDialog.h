#pragma once
// Tells that there is no place for more heroes or cars, and sells some. Whoever opens it says what happens when the player wants none:
//
//     RosterFullDialog::Open("TEXT_FightAnyway", fightAnyway);
#include "engine/core/Event.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class TransactionLogic;

class RosterFullDialog : public ZT::SingletonFEScreen<RosterFullDialog> {
public:
    static constexpr const char* OPENED_BY = "ON_ROSTER_FULL";
    void Init(const std::string& cancelText, engine::Action<> cancelEvent) { Init(cancelText, std::move(cancelEvent), true); }
    void InitForCars(const std::string& cancelText, engine::Action<> cancelEvent) { Init(cancelText, std::move(cancelEvent), false); }
    void OnBuy();
    void OnDontBuy(); // the flow takes the dialog away

private:
    void Init(const std::string& cancelText, engine::Action<> cancelEvent, bool isHeroes);
    void OnTransitionInStarted();
    void OnCanAfford(bool canAfford);
    void OnBought(TransactionLogic* logic);
    int m_gemCost = 0;
    engine::Action<> m_cancelEvent;
    static const bool g_described;
};
