#pragma once
// Asks before something of the black market is bought.
#include "screens/shop/market/BlackMarketItem.h"
#include "screens/shop/PurchasePause.h"

class BlackMarketConfirmationDialog : public engine::Component {
public:
    static void InitScreen(BlackMarketItem::eStoreType store, BlackMarketItem::ItemPtr item);

    void Buy();
    void OpenVIP();

    void OnDisable() override;

private:
    void OnTransitionInStarted();
    void OnTransitionOutFinished();
    void OnSubscriptionUpdated();
    void Refresh();
    engine::Task WaitForVipEnd(double end);
    bool CanBuy() const;
    void TellBought() const;
    engine::Ref<ZT::UIDataDictionary> m_dd; // while it shows
    bool m_canAfford = false;
    PurchasePause m_pause;
    int m_storeExpireTS = 0; // when it opened
    engine::TaskHandle m_refreshTask;
    static const bool g_described;
};
