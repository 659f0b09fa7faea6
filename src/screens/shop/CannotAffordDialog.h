#pragma once
// Answers a price that the player can't pay. When only cash or metal is missing, gems help out; else it tells what is missing.
// GameManager::CanAffordFlow opens it.
#include "app/SpendingDialogs.h"
#include "engine/core/Event.h"
#include "gamedata/ResourceCollection.h"
#include "ui/screens/SingletonFEScreen.h"
#include <optional>

class TransactionLogic;

class CannotAffordDialog : public ZT::SingletonFEScreen<CannotAffordDialog>, public ICannotAffordDialog {
public:
    using Callback = engine::Action<bool>;

    void Init(const ResourceCollection& resources, Callback callback, bool waitForBusyDialog) override;
    void OnYesClicked();
    void OnNoClicked();

private:
    void OnTransitionInStarted();
    void FindWhatIsMissing();
    void OfferGems();
    void TellWhatIsMissing();
    void BuyResource();
    void OnToldOfGems(bool);
    void OnBought(TransactionLogic* logic);
    engine::Task Retry();
    ResourceCollection m_resources;
    Callback m_callback;
    bool m_waitForBusyDialog = false, m_optionSelected = false, m_isResourceBuyable = false;
    std::optional<ResourceCollection::Item> m_buyableItem; // of the price
    int m_gemsCost = 0;
    static const bool g_described;
};
