// What a player sees who wants to spend more than he has.
#include "app/GameManager.h"
#include "app/SpendingDialogs.h"
#include "gamedata/shop/IapParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"

// Decides what follows when a player wants to pay. If he can, the callback hears so at once;
// otherwise the first case that fits opens its dialog: missing gems, a price above what his
// storage holds, or simply too little. Only the last dialog is given the callback, so in the other
// two cases it is never called.
template <class T> static T& Dialog(const char* screen) { return *ZT::FEScreenManager::Instance()->GetComponentOnScreen<T>(screen); }

void GameManager::CanAffordFlow(eCantAffordReasons reason, const ResourceCollection& cost, const engine::Action<bool>& callback,
                                bool waitForBusyDialog)
{
    if (PlayerData::GetResources()->CanAfford(cost)) return callback(true);
    // Only the first item decides whether this is a price in gems.
    if (!cost.m_items.empty() && cost.m_items.front().m_resourceType == eResourceType::gems) {
        ConfirmationDialog::Instance()->Tell("TEXT_NotEnoughGems", "TEXT_NotEnoughGemsForAction", "overlay", [](bool) {
            if (IapParams::Instance()->m_enableIAPs) ZT::SendFlowEvent("ON_ENTER_SHOP", "overlay");
        });
        return;
    }
    for (const ResourceCollection::Item& item : cost.m_items) {
        // A price above the storage limit can't be saved up for. With room for 500, a price of 800
        // ends here with the first such item, while one of exactly 500 goes on.
        if (item.m_amount <= PlayerData::GetBase()->GetMaxStorage(item.m_resourceType)) continue;
        auto& dialog = Dialog<IStorageFullDialog>("StorageFullDialog");
        dialog.Init(item.m_resourceType, false, engine::EnumText(reason));
        return dialog.Open();
    }
    Dialog<ICannotAffordDialog>("CannotAffordDialog").Init(cost, callback, waitForBusyDialog);
    ZT::SendFlowEvent("ON_CANNOT_AFFORD", "overlay");
}
