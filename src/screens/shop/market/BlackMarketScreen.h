#pragma once
// The black market: a coat full of things, which is another one each evening, and at times a second one that belongs to an event.
#include "engine/core/Component.h"
#include "gamedata/ResourceCollection.h"
#include "player/shop/BlackMarketData.h"
#include "screens/shop/PurchasePause.h"
#include <memory>
#include <optional>

class RefreshBlackMarketLogic;
namespace ZT {
class Variables;
}

class BlackMarketScreen : public engine::Component {
public:
    void OnEventClicked();
    void OnBlackMarketClicked();
    void OnBlackMarketUpdated() { RefreshItems(); }
    void OnRefreshClicked(); // other things at once, for gems

private:
    using eStoreType = BlackMarketData::eStoreType;
    static constexpr double REFRESH_PAUSE = 10; // seconds before a server that has nothing new is asked again
    void OnTransitionInStarted();
    void OnTransitionOutStarted();
    void OnFocus();
    void Select(eStoreType store);
    void RefreshItems();
    void RefreshEvent();
    void OnCanAffordRefresh(bool canAfford);
    engine::Task Refresh(bool isForced);
    engine::Task WaitForNewItems();
    engine::Task WaitForEventEnd(double end);

    engine::Ref<ZT::Variables> m_dd;
    std::optional<eStoreType> m_selectedStore; // while it shows
    engine::TaskHandle m_updateTask, m_expireEventTask;
    bool m_refreshing = false;
    double m_nextRefreshTS = 0;
    PurchasePause m_pause;
    ResourceCollection m_refreshCost;
    static const bool g_described;
};
