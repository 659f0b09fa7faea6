#pragma once
// Asks before something of the black market is bought.
#include "screens/shop/market/BlackMarketItem.h"
#include "screens/shop/PurchasePause.h"
#include "ui/screens/SingletonFEScreen.h"

class BlackMarketConfirmationDialog : public ZT::SingletonFEScreen<BlackMarketConfirmationDialog> {
public:
    static constexpr const char* OPENED_BY = "ON_CONFIRM";
    static void InitScreen(BlackMarketItem::eStoreType store, BlackMarketItem::ItemPtr item);

    void Buy();
    void OpenVIP();

private:
    void OnTransitionInStarted();
    void Refresh();
    engine::Task WaitForVipEnd(double end);
    bool CanBuy() const;
    void TellBought() const;
    BlackMarketItem::eStoreType m_store{};
    BlackMarketItem::ItemPtr m_item;
    bool m_canAfford = false;
    PurchasePause m_pause;
    int64_t m_storeExpireTS = 0; // when it opened
    engine::TaskHandle m_refreshTask;
    static const bool g_described;
};
