#include "screens/clan/buffs/ClanBuffPanel.h"
#include "engine/core/Describe.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "screens/clan/buffs/ClanBuffItem.h"
#include "screens/clan/buffs/ClanBuffWidgets.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"

static const PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

void ClanBuffPanel::OnEnable()
{
    if (!PlayerData::Instance() || !Clan().IsPlayerInClan()) return;
    PlayerData::GetResources()->m_resourcesUpdatedEvent.Add(this, &ClanBuffPanel::ResourcesUpdated);
    ResourcesUpdated();
    for (const auto& item : Owner().GetAllBelow<ClanBuffItem>(true)) item->Init();
}

void ClanBuffPanel::OnDisable()
{
    if (PlayerData::Instance()) PlayerData::GetResources()->m_resourcesUpdatedEvent.Remove(this, &ClanBuffPanel::ResourcesUpdated);
}

void ClanBuffPanel::RefreshIfActive()
{
    if (Owner().IsActive()) ResourcesUpdated();
}

std::string ClanBuffPanel::GetPip() const { return ClanBuffBreadcrumbWidget::GetState(); }

void ClanBuffPanel::ResourcesUpdated()
{
    const PlayerResources& resources = *PlayerData::GetResources();
    double enableTime = 0;
    const bool areDisabled = Clan().AreBuffsDisabled(enableTime);
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("clan_buff_tokens", resources.GetResource(eResourceType::clan_buff_tokens));
    dd.SetVariable("clan_buff_tokens_lg", resources.GetResource(eResourceType::clan_buff_tokens_lg));
    dd.SetVariable("are_buffs_disabled", areDisabled);
    dd.SetVariable("buff_enable_time", enableTime);
    Stop(m_wait);
    if (areDisabled && IsRunning()) StartTask(m_wait, WaitForBuffs(enableTime));
}

engine::Task ClanBuffPanel::WaitForBuffs(double enableTime)
{
    co_await ServerTimeAfter(enableTime);
    ResourcesUpdated();
}

const bool ClanBuffPanel::g_described =
    engine::Describe<ClanBuffPanel>("ClanBuffPanel").On<&ClanBuffPanel::ResourcesUpdated>("Refresh").Requires<ZT::Variables>();
