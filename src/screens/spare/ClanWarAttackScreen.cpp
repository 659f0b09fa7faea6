/*
 * Keeps the opponent in storage that belongs to the world and not to an instance, so InitScreen
 * can be called before the screen exists.
 */
#include "screens/spare/ClanWarAttackScreen.h"
#include "engine/core/Describe.h"
#include "ui/dd/Variables.h"

const engine::WorldLocal<WarData::WarPlayerPtr> ClanWarAttackScreen::g_opponent;

void ClanWarAttackScreen::InitScreen(WarData::WarPlayerPtr opponent) { *g_opponent = std::move(opponent); }

void ClanWarAttackScreen::OnTransitionInStarted()
{
    // Looked up before Refresh, so that a refresh finds m_dd already set.
    m_dd = Get<ZT::Variables>();
    Refresh();
}

const bool ClanWarAttackScreen::g_described = engine::Describe<ClanWarAttackScreen>("ClanWarAttackScreen")
                                                  .On<&ClanWarAttackScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                  .On<&ClanWarAttackScreen::OnAttack>("OnAttack")
                                                  .Requires<ZT::Variables>();
