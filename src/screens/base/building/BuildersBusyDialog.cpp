#include "screens/base/building/BuildersBusyDialog.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/text/Localization.h"
#include "gamedata/shop/IapParams.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "player/base/BaseData.h"
#include "player/PlayerSubscriptions.h"
#include "report/Analytics.h"
#include "requests/BaseRequests.h"
#include "rules/SkipPrice.h"
#include "screens/base/SkipWait.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::EnumText, ZT::Localization;

static BaseData::Builder NextBuilder() { return PlayerData::GetBase()->GetNextBuilderToFinish(); }

void BuildersBusyDialog::InitScreen(engine::Action<bool> callback, eResourceType resourceType)
{
    BuildersBusyDialog& dialog = *Instance();
    dialog.m_callback = std::move(callback);
    dialog.m_resourceType = resourceType;
}

void BuildersBusyDialog::OnTransitionInStarted()
{
    const BaseData::Builder builder = NextBuilder();
    if (!builder) return Answer(true);
    ZT::Variables& dd = *Get<ZT::Variables>();
    const int builders = PlayerData::GetBase()->GetMaxBuilders();
    dd.SetVariable("building_name", Localization::Get("TEXT_" + EnumText(builder->BuildingType())));
    dd.SetVariable("max_builders_text",
                   builders == 1 ? "TEXT_MaxOneAvailableBuilder" : Localization::Format("TEXT_MaxAvailableBuilders", builders));
    dd.SetVariable("has_vip", !IapParams::Instance()->m_enableIAPs || PlayerData::GetSubscriptions()->HasActiveSub("vip"));
    dd.SetVariable("resource_type", m_resourceType == eResourceType::NUM ? "" : EnumText(m_resourceType));
    Refresh();
}

void BuildersBusyDialog::Refresh()
{
    const BaseData::Builder builder = NextBuilder();
    const double now = ServerTime::GetCurrentTimeInSeconds();
    const float remaining = builder ? float(builder->FinishTime() - now) : 0;
    if (remaining <= 0) return Answer(true);
    m_gems = GetSkipPrice(builder->BuildingType(), builder->FinishTime(), now);
    Get<ZT::Variables>()->SetVariable("gems", m_gems);
    Get<ZT::Variables>()->SetVariable("finish_time", builder->FinishTime());
    m_refreshTimer = std::fmod(remaining, 60.0f) + 1;
}

void BuildersBusyDialog::OnUpdateCurrent()
{
    if (m_refreshTimer <= 0) return;
    m_refreshTimer -= engine::World::Current().DeltaTime();
    if (m_refreshTimer <= 0) Refresh();
}

void BuildersBusyDialog::OnSkipClicked()
{
    if (!NextBuilder()) return Answer(true);
    SkipWait::Ask(GameManager::eCantAffordReasons::UPGRADE_BUILDING, m_gems, {this, &BuildersBusyDialog::SendHome});
}

// Whoever was asked about may have gone home meanwhile: that costs nothing.
void BuildersBusyDialog::SendHome(int gems)
{
    const BaseData& base = *PlayerData::GetBase();
    const BaseData::Builder builder = base.HasFreeBuilder() ? nullptr : NextBuilder();
    if (const auto building = builder ? base.GetBuilding(builder->BuildingType(), builder->BuildingIndex()) : nullptr)
        std::make_shared<SkipBuildingUpgradeLogic>(building, gems)->Submit();
    Answer(true);
}

void BuildersBusyDialog::OnCancelClicked() { Answer(false); }

void BuildersBusyDialog::OnVipClicked()
{
    constexpr int PROVIDERS = OrvaneAnalytics::k_eProductAnalytics | OrvaneAnalytics::k_eAttribution;
    const bool isForBuilding = m_resourceType == eResourceType::NUM;
    Analytics::Log("show_vip_purchase",
                   engine::Value::NewObject({{"source", isForBuilding ? "BUILDERS_BUSY" : "BUILDERS_BUSY_STORAGE_FULL"}}), PROVIDERS);
    ZT::SendFlowEvent("ON_ENTER_VIP_SHOP", "overlay");
    Answer(false);
}

const bool BuildersBusyDialog::g_described = engine::Describe<BuildersBusyDialog>("BuildersBusyDialog")
                                                 .On<&BuildersBusyDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                                 .On<&BuildersBusyDialog::OnUpdateCurrent>("OnUpdateCurrent")
                                                 .On<&BuildersBusyDialog::OnSkipClicked>("OnSkipClicked")
                                                 .On<&BuildersBusyDialog::OnCancelClicked>("OnCancelClicked")
                                                 .On<&BuildersBusyDialog::OnVipClicked>("OnVipClicked")
                                                 .Requires<ZT::Variables>();
