#include "screens/shop/CannotAffordDialog.h"
#include "engine/core/Describe.h"
#include "engine/ui/Texts.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/shop/IapParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "requests/ShopRequests.h"
#include "screens/base/building/StorageFullDialog.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"

using ZT::Localization;

static PlayerResources& Resources() { return *PlayerData::GetResources(); }
static int Missing(const ResourceCollection::Item& item) { return item.m_amount - Resources().GetResource(item.m_resourceType); }
static std::string Upper(const char* key) { return engine::Texts::ToUpper(Localization::Get(key)); }
static void Close() { ZT::SendFlowEvent("ON_BACK", "overlay"); }

void CannotAffordDialog::Init(const ResourceCollection& resources, Callback callback, bool waitForBusyDialog)
{
    m_resources = resources;
    m_callback = std::move(callback);
    m_waitForBusyDialog = waitForBusyDialog;
}

void CannotAffordDialog::OnTransitionInStarted()
{
    m_optionSelected = false;
    FindWhatIsMissing();
    if (m_isResourceBuyable)
        OfferGems();
    else
        TellWhatIsMissing();
    m_dd->SetVariable("has_no_button", m_isResourceBuyable);
    m_dd->SetVariable("is_buyable", m_isResourceBuyable);
}

// Of several only the last one is offered. When that is there, the player hears of the next.
void CannotAffordDialog::FindWhatIsMissing()
{
    m_buyableItem.reset();
    bool isAllForSale = true;
    for (const ResourceCollection::Item& item : m_resources.m_items) {
        if (Missing(item) <= 0) continue;
        if (item.m_resourceType == eResourceType::cash || item.m_resourceType == eResourceType::metal)
            m_buyableItem = item;
        else
            isAllForSale = false;
    }
    m_isResourceBuyable = isAllForSale && m_buyableItem;
}

void CannotAffordDialog::OfferGems()
{
    const auto type = m_buyableItem->m_resourceType;
    m_gemsCost = EconomyParams::Instance()->GetGemsCostToBuyResource(type, Missing(*m_buyableItem));
    m_dd->SetVariable("title", Upper("TEXT_NotEnoughResources"));
    m_dd->SetVariable("no_option", Upper("TEXT_NotNow"));
    m_dd->SetVariable("resource", engine::EnumText(type));
    m_dd->SetVariable("missing", Missing(*m_buyableItem));
    m_dd->SetVariable("gems_balance", Resources().GetResource(eResourceType::gems));
    m_dd->SetVariable("gems_cost", m_gemsCost);
}

void CannotAffordDialog::TellWhatIsMissing()
{
    const char *title = "TEXT_NotEnoughResources", *message = "TEXT_NotEnoughMaterialsAction";
    for (const ResourceCollection::Item& item : m_resources.m_items) {
        if (Missing(item) <= 0) continue;
        if (item.m_resourceType == eResourceType::cubes) title = "TEXT_NotEnoughCubes", message = "TEXT_NotEnoughCubesForAction";
        if (item.m_resourceType == eResourceType::gems) title = "TEXT_NotEnoughGems", message = "TEXT_NotEnoughGemsForAction";
    }
    m_dd->SetVariable("title", Upper(title));
    m_dd->SetVariable("message", Localization::Get(message));
    m_dd->SetVariable("yes_option", Localization::Get("TEXT_OK"));
}

void CannotAffordDialog::OnNoClicked()
{
    if (std::exchange(m_optionSelected, true)) return;
    Close();
    m_callback(false);
}

void CannotAffordDialog::OnYesClicked()
{
    if (std::exchange(m_optionSelected, true)) return;
    if (m_isResourceBuyable)
        BuyResource();
    else
        Close();
}

void CannotAffordDialog::BuyResource()
{
    const eResourceType type = m_buyableItem->m_resourceType;
    const int price = EconomyParams::Instance()->GetGemsCostToBuyResource(type, Missing(*m_buyableItem));
    if (Resources().GetResource(eResourceType::gems) < price) {
        ConfirmationDialog::Instance()->Tell(Upper("TEXT_NotEnoughGems"), "TEXT_CantBuyResourcesWithGems", "overlay",
                                             {this, &CannotAffordDialog::OnToldOfGems});
        return;
    }
    if (PlayerData::GetBase()->GetMaxStorage(type) < m_buyableItem->m_amount) {
        StorageFullDialog::Instance()->Init(type, false, "CannotAffordDialog");
        Close();
        return StorageFullDialog::Instance()->Open();
    }
    const auto request = std::make_shared<BuyResourceLogic>(type, price);
    request->Submit();
    Close();
    BusyTransactionDialog::Show(request, {this, &CannotAffordDialog::OnBought});
}

void CannotAffordDialog::OnToldOfGems(bool)
{
    m_optionSelected = false; // the dialog is still there, and can be left
    if (IapParams::Instance()->m_enableIAPs) ZT::SendFlowEvent("ON_ENTER_SHOP", "overlay");
}

// The screen may be asleep by now, so somebody else runs the task.
void CannotAffordDialog::OnBought(TransactionLogic*) { ZT::FEScreenManager::Instance()->StartTask(Retry()); }

engine::Task CannotAffordDialog::Retry()
{
    const ZT::FEScreenManager& screens = *ZT::FEScreenManager::Instance();
    bool waits = m_waitForBusyDialog;
    while (waits) {
        co_await engine::NextFrame();
        waits = screens.IsScreenOnStack("BusyTransactionDialog") || screens.IsTransitioning();
    }
    if (Resources().CanAfford(m_resources))
        m_callback(true);
    else
        ZT::SendFlowEvent("ON_CANNOT_AFFORD", "overlay");
}

const bool CannotAffordDialog::g_described =
    engine::Describe<CannotAffordDialog>("CannotAffordDialog")
        .On<&CannotAffordDialog::OnTransitionInStarted>("OnTransitionInStarted")
        .On<&CannotAffordDialog::OnTransitionInStarted>("OnFocus") // from the shop, perhaps with more
        .On<&CannotAffordDialog::OnYesClicked>("OnYesClicked")
        .On<&CannotAffordDialog::OnNoClicked>("OnNoClicked")
        .On<&CannotAffordDialog::OnNoClicked>("OnBackButton")
        .Requires<ZT::Variables>();
