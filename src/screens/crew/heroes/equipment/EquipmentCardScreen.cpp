/*
 * Shows one piece of equipment with its level, xp bar and effect, and leads on to levelling and
 * ascending. Init keeps the item and the mode and fills the variables. OnTransitionInStarted runs
 * Init again with the kept values, so the card follows changes to the item. The buttons hand the
 * same item on, and leaving sends ON_BACK unless a caller has set another action.
 */
#include "screens/crew/heroes/equipment/EquipmentCardScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/Value.h"
#include "screens/crew/heroes/equipment/EquipmentAscendScreen.h"
#include "screens/crew/heroes/equipment/EquipmentLevelUpScreen.h"
#include "screens/crew/heroes/equipment/EquipmentTile.h"
#include "screens/crew/heroes/HeroTile.h"
#include "screens/crew/heroes/XpBar.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

void EquipmentCardScreen::Init(EquipmentData::ItemPtr item, eMode mode)
{
    m_itemData = std::move(item);
    m_mode = mode;
    ZT::Variables& dd = *Get<ZT::Variables>();
    const engine::Value tile = engine::Value::NewObject({{"id", m_itemData->m_id}});
    EquipmentTile::Fill(tile, *m_itemData);
    HeroTile::Show(dd, tile);
    const XpBar bar(*m_itemData, m_itemData->m_xp);
    dd.SetVariable("effect_stat", m_itemData->GetEffectStat());
    dd.SetVariable("xp_max", bar.m_max);
    dd.SetVariable("xp", bar.m_xp);
    dd.SetVariable("xp_delta", bar.m_fill);
    // This tells just whether another ascension is left; the level it needs is checked on the
    // ascend screen.
    dd.SetVariable("can_ascend", !m_itemData->IsMaxAscension());
    dd.SetVariable("can_level_up", !m_itemData->IsMaxLevel());
    dd.SetVariable("view_only_mode", mode == eMode::VIEW_ONLY);
}

void EquipmentCardScreen::OnTransitionInStarted()
{
    // Init takes the pointer by value, so moving the parameter back into m_itemData does not empty
    // it.
    if (m_itemData) Init(m_itemData, m_mode);
}

void EquipmentCardScreen::OnLevelUp() { EquipmentLevelUpScreen::OpenBy("ON_LEVEL_UP", m_itemData); }

void EquipmentCardScreen::OnAscend() { EquipmentAscendScreen::Open(m_itemData); }

void EquipmentCardScreen::OnExitScreen()
{
    // The callback is taken out of the field before it runs, so the next exit sends ON_BACK unless
    // a new one has been set.
    if (m_exitOverrideCallback) return std::exchange(m_exitOverrideCallback, {})();
    ZT::SendFlowEvent("ON_BACK");
}

const bool EquipmentCardScreen::g_described = engine::Describe<EquipmentCardScreen>("EquipmentCardScreen")
                                                  .On<&EquipmentCardScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                  .On<&EquipmentCardScreen::OnExitScreen>("OnExitScreen")
                                                  .On<&EquipmentCardScreen::OnExitScreen>("OnBackButton")
                                                  .On<&EquipmentCardScreen::OnLevelUp>("OnLevelUp")
                                                  .On<&EquipmentCardScreen::OnAscend>("OnAscend")
                                                  .Requires<ZT::Variables>();
