#include "screens/clan/titan/TitanWidgets.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/widgets/SimpleStateMachine.h"
#include <cmath>

using engine::Describe, engine::Value;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

std::string TitanBreadcrumbWidget::GetState()
{
    const TitanData& titan = Clan().GetTitanData();
    if (!Clan().IsPlayerInClan()) return "INACTIVE";
    if (Clan().HasTitanChest()) return "CHEST";
    const bool canFight = PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::titan_fuel) > 0 &&
                          titan.m_state == TitanData::eState::ACTIVE && ServerTime::GetCurrentTimeInSeconds() <= titan.m_finishTS &&
                          titan.m_modeData && !titan.m_modeData->IsDefeated();
    return canFight ? "FUEL" : "INACTIVE";
}

void TitanBreadcrumbWidget::OnEnable()
{
    if (PlayerData::Instance()) Get<ZT::SimpleStateMachine>()->SetState(GetState());
}

const bool TitanBreadcrumbWidget::g_described = Describe<TitanBreadcrumbWidget>("TitanBreadcrumbWidget").Requires<ZT::SimpleStateMachine>();

// The chest

void TitanChestWidget::OnEnable()
{
    if (!PlayerData::Instance()) return;
    Clan().m_titanUpdatedEvents.Add(this, &TitanChestWidget::Refresh);
    Refresh();
}

void TitanChestWidget::OnDisable()
{
    if (PlayerData::Instance()) Clan().m_titanUpdatedEvents.Remove(this, &TitanChestWidget::Refresh);
}

void TitanChestWidget::OnFocus()
{
    if (m_refreshOnNextFocus) Refresh();
}

void TitanChestWidget::Refresh()
{
    m_refreshOnNextFocus = false;
    const TitanData& titan = Clan().GetTitanData();
    const bool isWaiting = Clan().HasTitanChest();
    const int count = isWaiting ? titan.m_chestTarget : titan.m_chest;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("has_rewards", isWaiting);
    dd.SetVariable("count", count);
    dd.SetVariable("target", titan.m_chestTarget);
    dd.SetVariable("percentage", titan.m_chestTarget > 0 ? float(count) / float(titan.m_chestTarget) : 0.f);
    dd.SetVariable("participation", titan.m_chest >= 1 ? float(titan.m_chestParticipation) / float(titan.m_chest) : 1.f);
}

void TitanChestWidget::OnClicked()
{
    if (Clan().HasTitanChest()) {
        m_refreshOnNextFocus = true;
        ZT::SendFlowEvent("ON_COLLECT_CHEST");
        Analytics::Log("chest_collect", Value::NewObject({{"chest_type", "kingpin_chest"}, {"chest_special", "Normal"}}));
        return;
    }
    const TitanData& titan = Clan().GetTitanData();
    const float part = titan.m_chest > 0 ? float(titan.m_chestParticipation) / float(titan.m_chest) : 1;
    ConfirmationDialog::Instance()->Tell(
        "TEXT_TitanChestTitle",
        ZT::Localization::Format("TEXT_TitanChestDetails", titan.m_chestTarget - titan.m_chest, int(std::nearbyint(part * 100))));
}

const bool TitanChestWidget::g_described =
    Describe<TitanChestWidget>("TitanChestWidget").On<&TitanChestWidget::OnFocus>("OnFocus").Requires<ZT::Variables>();
