#pragma once
// An item in one of the coat's pockets, and all that is shown of it: there, on the list, and in the dialog that sells it.
#include "engine/core/Component.h"
#include "player/shop/BlackMarketData.h"
#include "ui/lists/IGridPopulatorItem.h"
#include <memory>

namespace ZT {
class Variables;
}

class BlackMarketItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    using eStoreType = BlackMarketData::eStoreType;
    using ItemPtr = std::shared_ptr<BlackMarketData::StoreData::Item>;

    static BlackMarketData::StoreData& FindStore(eStoreType type);
    static void InitScreen(eStoreType store);                                                       // that the list shows
    static bool SetDataDictionary(ZT::Variables& dd, const BlackMarketData::StoreData::Item& item); // whether it can be paid
    static double GetVipEnd(const BlackMarketData::StoreData::Item& item); // when VIP closes its slot, 0 when it doesn't

    void Buy();
    void OnInitItem(const engine::Value& data) override;

private:
    void Refresh();
    engine::Task WaitForVipEnd(double end);
    ItemPtr m_item;
    engine::TaskHandle m_refreshTask;
    static const bool g_described;
};
