#pragma once
// The shop at the corner: offers, gems and VIP, all for lane keys. It can also open with nothing but what VIP gives.
//
//     ZT::SendFlowEvent("ON_ENTER_SHOP", "overlay"); // or ShopScreen::EnterVip()
#include "engine/core/Value.h"
#include "gamedata/shop/SubscriptionDefinition.h"
#include "ui/screens/SingletonFEScreen.h"

namespace ZT {
class FEScreen;
class Variables;
}

class ShopScreen : public ZT::SingletonFEScreen<ShopScreen> {
public:
    static constexpr const char* VIP_PRODUCT = "kib_vip_30";
    static void Init(bool showVipDialog) { Instance()->m_willShowVipDialog = showVipDialog; } // the next time

    // What several screens tell about VIP
    static SubscriptionDefinition GetVipTerms(); // with nothing in them when there is no VIP
    static bool CanBuyVip();                     // while it runs, only where the table lets it grow longer
    static void EnterVip();                      // or says that the shop is closed
    static void LogVipShown(const char* source);

    void OnVipMoreButton();
    void OnVipHideDialog();
    void OnVipBought();
    void OnPackChosen(engine::Ref<ZT::Variables> pack);
    void OnBackButton();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void ShowVip(bool showDialog);
    void ShowPacks();
    void SetTab(const std::string& tab);
    engine::Ref<ZT::FEScreen> m_screen;
    bool m_willShowVipDialog = false, m_vipDialogOnly = false;
    static const bool g_described;
};
