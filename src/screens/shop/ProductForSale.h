#pragma once
// What a product costs in lane keys, how many would be left, and the way to buy it. The product is a constant, or a variable of the nearest
// dictionary, which also gets what is to be seen: "price", "keys", "keys_left" and "can_pay", with a prefix where there are several.
//
//     <use template="UI/PriceButton"> <ProductForSale variable="product_id"/> <CallOnClick operation="Buy"/> </use>
#include "engine/core/BoundCall.h"
#include "screens/shop/PurchasePause.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include <memory>
#include <vector>

class TransactionLogic;

class ProductForSale : public ZT::UIDataDictionaryListener {
public:
    void Buy();

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnVariableUpdated(const engine::Value& value) override;
    int GetPrice() const; // 0 for what isn't for sale
    void Refresh();
    engine::Value FindNoRoom() const; // what of it the stores couldn't hold
    void Order();
    void OnBought(TransactionLogic*);
    std::string m_productId, m_prefix;
    std::vector<engine::BoundCall> m_boughtCalls;
    std::weak_ptr<TransactionLogic> m_request; // until it is answered or dropped
    PurchasePause m_pause;
    bool m_comesByItself = false; // on a screen that may open without a press
    static const bool g_described;
};
