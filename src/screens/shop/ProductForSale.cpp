#include "screens/shop/ProductForSale.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "gamedata/shop/IapParams.h"
#include "gamedata/shop/OfferParams.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "screens/base/resources/NameGoods.h"
#include "server/GenericServerTransactionLogic.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"

using engine::Notice, ZT::Localization;

static int Keys() { return PlayerData::GetResources()->GetResource(eResourceType::keys); }

void ProductForSale::Awake()
{
    UIDataDictionaryListener::Awake();
    Refresh();
}

void ProductForSale::OnEnable()
{
    if (m_comesByItself) m_pause.Begin();
    if (!PlayerData::Instance()) return;
    PlayerData::GetResources()->m_resourcesUpdatedEvent.Add(this, &ProductForSale::Refresh);
    Refresh();
}

void ProductForSale::OnDisable()
{
    if (PlayerData::Instance()) PlayerData::GetResources()->m_resourcesUpdatedEvent.Remove(this, &ProductForSale::Refresh);
}

void ProductForSale::OnVariableUpdated(const engine::Value& value)
{
    m_productId = value.ToText();
    Refresh();
}

int ProductForSale::GetPrice() const
{
    const auto product = IapParams::Instance()->GetIap(m_productId);
    return product && product->m_available ? int(product->m_realPrice) : 0;
}

void ProductForSale::Refresh()
{
    if (!PlayerData::Instance() || !m_dataDictionary || m_productId.empty()) return;
    const int keys = Keys(), price = GetPrice();
    m_dataDictionary->SetVariable(m_prefix + "keys", keys);
    m_dataDictionary->SetVariable(m_prefix + "keys_left", keys - price);
    m_dataDictionary->SetVariable(m_prefix + "price", price);
    m_dataDictionary->SetVariable(m_prefix + "can_pay", price > 0 && keys >= price);
}

engine::Value ProductForSale::FindNoRoom() const
{
    ResourceCollection given;
    const auto& offers = OfferParams::Instance()->m_offers;
    const auto offer = std::ranges::find(offers, m_productId, [](const auto& one) { return one->m_productId; });
    if (offer != offers.end())
        for (const OfferItem& item : (*offer)->m_items)
            if (const auto type = engine::ParseEnum<eResourceType>(item.m_type)) given.AddResource(*type, item.m_amount);
    return FindLost(given);
}

void ProductForSale::Buy()
{
    if (!m_request.expired() || m_pause.IsRunning()) return;
    const int price = GetPrice(), keys = Keys();
    if (price <= 0) return Notice::Show(Localization::Get("TEXT_StoreInactive"));
    if (keys < price) return Notice::Show(Localization::Format("TEXT_KeysMissing", price - keys));
    AcceptLoss(FindNoRoom(), {this, &ProductForSale::Order});
}

void ProductForSale::Order()
{
    const auto request =
        std::make_shared<GenericServerTransactionLogic>("buyProduct", engine::Value::NewObject({{"product_id", m_productId}}));
    m_request = request;
    request->Submit();
    BusyTransactionDialog::Show(request, {this, &ProductForSale::OnBought});
}

void ProductForSale::OnBought(TransactionLogic*)
{
    m_pause.Begin();
    Notice::Show(Localization::Get("TEXT_Bought"));
    engine::CallAll(m_boughtCalls);
}

const bool ProductForSale::g_described = engine::Describe<ProductForSale>("ProductForSale")
                                             .Set<&ProductForSale::m_productId>("product")
                                             .Set<&ProductForSale::m_prefix>("prefix")
                                             .Set<&ProductForSale::m_comesByItself>("comes_by_itself")
                                             .Set<&ProductForSale::m_boughtCalls>("bought")
                                             .On<&ProductForSale::Buy>("Buy");
