/*
 * Copies the player's details, resources and storage limits into the strip's dictionary, and
 * handles its back and shop buttons. When the strip comes in it is filled once, and after that
 * four update events call Populate, which writes the whole set again whichever part has changed.
 * What is visible is a separate matter: the screens set it through SetWidgetFlags, and Populate
 * leaves those flags alone.
 */
#include "ui/shared/TopBar.h"
#include "engine/core/Describe.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/shop/IapParams.h"
#include "player/base/BaseData.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Ref;

void TopBar::Awake()
{
    SceneSingleton::Awake();
    m_dd = Get<ZT::Variables>();
}

void TopBar::OnTransitionInStarted()
{
    // The events tell of changes only, so without this first call the strip would show old values
    // until one of them came.
    Populate();
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &TopBar::Populate);
    ZT::WhileShown(this, PlayerData::Instance()->m_playerDetailsUpdatedEvent, &TopBar::Populate);
    ZT::WhileShown(this, PlayerData::GetStats()->m_playerStatsUpdatedEvent, &TopBar::Populate);
    ZT::WhileShown(this, PlayerData::GetBase()->m_baseUpdatedEvents, &TopBar::Populate);
}

void TopBar::Populate()
{
    m_dd->SetVariable("name", PlayerData::Instance()->GetPlayerName());
    m_dd->SetVariable("avatar_id", PlayerData::GetAvatarId());
    m_dd->SetVariable("level", PlayerData::GetLevel());
    m_dd->SetVariable("xp_progress", PlayerData::GetLevelUpProgress());
    const PlayerResources& resources = *PlayerData::GetResources();
    for (const eResourceType type : {eResourceType::cash, eResourceType::metal, eResourceType::recruits, eResourceType::cubes})
        AddResource(type, resources, *PlayerData::GetBase());
    // Gems are written without a maximum or a percentage, so they don't go through AddResource.
    m_dd->SetVariable("gems", resources.GetResource(eResourceType::gems));
}

void TopBar::AddResource(eResourceType resourceType, const PlayerResources& resources, const BaseData& baseData)
{
    const std::string name = engine::EnumText(resourceType);
    const int amount = resources.GetResource(resourceType), limit = baseData.GetMaxStorage(resourceType);
    m_dd->SetVariable(name, amount);
    m_dd->SetVariable(name + "_max", limit);
    // A fraction, in spite of the name: 300 of 1200 gives 0.25. The casts keep it from being an
    // integer division, and a limit of 0 gives 0. It isn't capped, so 1500 of 1200 gives 1.25.
    m_dd->SetVariable(name + "_percent", limit > 0 ? float(amount) / float(limit) : 0.0f);
}

void TopBar::SetWidgetFlags(bool showProfile, bool showFuel, bool showGems, bool showCurrencies, bool showSecondaryCurrencies,
                            bool showClose)
{
    m_dd->SetVariable("show_profile", showProfile);
    m_dd->SetVariable("show_fuel", showFuel);
    m_dd->SetVariable("show_gems", showGems);
    m_dd->SetVariable("show_currencies", showCurrencies);
    m_dd->SetVariable("show_secondary_currencies", showSecondaryCurrencies);
    m_dd->SetVariable("show_close", showClose);
    const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    // Both need the fuel display and a high enough level. The level is read here and not in
    // Populate, so one gained later counts from the next call of SetWidgetFlags.
    m_dd->SetVariable("show_fuel_raids", showFuel && PlayerData::GetLevel() >= tweaks.m_raidUnlockPlayerLevel);
    m_dd->SetVariable("show_fuel_titans", showFuel && PlayerData::GetLevel() >= tweaks.m_clanUnlockPlayerLevel);
}

Ref<engine::Transform> TopBar::GetTargetForResource(eResourceType resourceType) const
{
    switch (resourceType) {
    case eResourceType::gems: return m_gemTargetLocation;
    case eResourceType::cash: return m_cashTargetLocation;
    case eResourceType::metal: return m_metalTargetLocation;
    case eResourceType::cubes: return m_cubesTargetLocation;
    // Recruits end here too, although Populate shows them, so callers must be ready for an empty
    // reference.
    default: return {};
    }
}

// The action is taken out before it runs, so it may itself set the one for the next press without
// having it wiped afterwards.
void TopBar::OnBackClicked() { std::exchange(m_backAction, {})(); }

void TopBar::OnEnterShop()
{
    // With purchases turned off the flow hears nothing, and the player gets a notice instead.
    if (IapParams::Instance()->m_enableIAPs) {
        ZT::SendFlowEvent("ON_ENTER_SHOP", "overlay");
        return;
    }
    ConfirmationDialog::Instance()->Tell("TEXT_Store", "TEXT_StoreInactive");
}

const bool TopBar::g_described = engine::Describe<TopBar>("TopBar")
                                     .Set<&TopBar::m_cashTargetLocation>("cash_target")
                                     .Set<&TopBar::m_metalTargetLocation>("metal_target")
                                     .Set<&TopBar::m_gemTargetLocation>("gems_target")
                                     .Set<&TopBar::m_cubesTargetLocation>("cubes_target")
                                     .On<&TopBar::OnTransitionInStarted>("OnTransitionInStarted")
                                     .On<&TopBar::OnBackClicked>("OnBackClicked")
                                     .On<&TopBar::OnEnterShop>("OnEnterShop")
                                     .Requires<ZT::Variables>();
