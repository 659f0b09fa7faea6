#pragma once
// The strip over the front end's screens: who plays, what they own and how full their stores are, the way back and the shop. While it shows
// it follows the player's state.
//
// A screen that comes in says what it needs of it, and what its back button does:
//     TopBar::Instance()->SetWidgetFlags(true, true, true, true, false, false);
//     TopBar::Instance()->SetBackAction({this, &ShopScreen::OnLeave});
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/GameEnums.h"

class BaseData;
class PlayerResources;

namespace ZT {
class Variables;
}

class TopBar : public ZT::SceneSingleton<TopBar> {
public:
    void Populate();
    void AddResource(eResourceType resourceType, const PlayerResources& resources, const BaseData& baseData);
    void SetWidgetFlags(bool showProfile, bool showFuel, bool showGems, bool showCurrencies, bool showSecondaryCurrencies, bool showClose);
    engine::Ref<engine::Transform> GetTargetForResource(eResourceType resourceType) const; // where it flies to when it is collected
    void SetBackAction(engine::Action<> callback) { m_backAction = std::move(callback); }  // for one press
    void OnBackClicked();
    void OnEnterShop();

    void Awake() override;

private:
    void OnTransitionInStarted();
    engine::Ref<engine::Transform> m_cashTargetLocation, m_metalTargetLocation, m_gemTargetLocation, m_cubesTargetLocation;
    engine::Ref<ZT::Variables> m_dd;
    engine::Action<> m_backAction;
    static const bool g_described;
};
