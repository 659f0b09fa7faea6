#include "screens/clan/buffs/ClanBuffWidgets.h"
#include "engine/core/Describe.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "requests/ClanBuffRequests.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/home/HomeScreen.h"
#include "server/ServerTimeWait.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/Variables.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/widgets/SimpleStateMachine.h"

using engine::Describe;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }
static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

void ClanBuffFollower::OnEnable()
{
    if (!PlayerData::Instance()) return;
    Clan().m_clanUpdatedEvents.Add(this, &ClanBuffFollower::OnClanUpdated);
    Clan().m_playerUpdatedEvents.Add(this, &ClanBuffFollower::Renew);
    Renew();
}

void ClanBuffFollower::OnDisable()
{
    if (!PlayerData::Instance()) return;
    Clan().m_clanUpdatedEvents.Remove(this, &ClanBuffFollower::OnClanUpdated);
    Clan().m_playerUpdatedEvents.Remove(this, &ClanBuffFollower::Renew);
}

void ClanBuffFollower::Renew()
{
    Stop(m_wait);
    UpdateState();
}

void ClanBuffFollower::UpdateStateAt(double serverTime)
{
    if (IsRunning()) StartTask(m_wait, WaitFor(serverTime));
}

engine::Task ClanBuffFollower::WaitFor(double serverTime)
{
    co_await ServerTimeAfter(serverTime);
    UpdateState();
}

void ClanBuffFollower::ShowCooldown(double end)
{
    Get<ZT::Variables>()->SetVariable("state", "COOLDOWN");
    Get<ZT::Variables>()->SetVariable("cooldown_ts", end);
    UpdateStateAt(end);
}

const bool ClanBuffFollower::g_described = Describe<ClanBuffFollower>("ClanBuffFollower").Requires<ZT::Variables>();

// The van

void ClanBuffCashVanWidget::UpdateState()
{
    const double end = Clan().PlayerBuffData.CashVanTime() + double(ClanBuffParams::Instance()->m_cashVanCooldown);
    const bool isOn = Clan().IsBuffEffectActive(eClanBuffCategory::hq, eClanBuffType::cash_van);
    if (isOn && Now() < end) return ShowCooldown(end);
    Get<ZT::Variables>()->SetVariable("state", isOn ? "COLLECT" : "DISABLED");
}

void ClanBuffCashVanWidget::Collect()
{
    if (Get<ZT::Variables>()->GetString("state") != "COLLECT") return; // it has just left
    const BaseData& base = *PlayerData::GetBase();
    const int reward = ClanBuffParams::Instance()->GetCashVanReward(base.StrongholdLevel());
    const int room = base.GetMaxStorage(eResourceType::cash) - PlayerData::GetResources()->GetResource(eResourceType::cash);
    if (room <= 0) return HomeScreen::Instance()->ShowResourceFull(eResourceType::cash);
    if (room >= reward) return CollectAmount(reward, 1);
    ConfirmationDialog::Instance()->Ask("TEXT_CashVanMaxStorageTitle", "TEXT_CashVanMaxStorageMessage", "TEXT_Collect", "TEXT_Cancel",
                                        "overlay", {this, [this, room, reward](bool yes) {
                                                        if (yes) CollectAmount(room, float(room) / float(reward));
                                                    }});
}

void ClanBuffCashVanWidget::CollectAmount(int cash, float part)
{
    std::make_shared<CollectCashVanBuffLogic>(cash)->Submit();
    UpdateState();
    BaseWidgetManager::Instance()->CollectCashVanClicked(&GetTransform(), cash, part);
    if (const auto sounds = SoundManager2D::Instance()) sounds->PlaySound("positive_03");
}

const bool ClanBuffCashVanWidget::g_described =
    Describe<ClanBuffCashVanWidget>("ClanBuffCashVanWidget").On<&ClanBuffCashVanWidget::Collect>("Collect").Requires<ZT::Variables>();

// Many hands

void ClanBuffBuildTimeWidget::OnEnable()
{
    for (const auto& widget : m_timeWidgets)
        if (widget) widget->SetActive(false);
    if (PlayerData::Instance()) PlayerData::GetBase()->m_baseUpdatedEvents.Add(this, &ClanBuffBuildTimeWidget::UpdateState);
    ClanBuffFollower::OnEnable();
}

void ClanBuffBuildTimeWidget::OnDisable()
{
    ClanBuffFollower::OnDisable();
    if (PlayerData::Instance()) PlayerData::GetBase()->m_baseUpdatedEvents.Remove(this, &ClanBuffBuildTimeWidget::UpdateState);
}

void ClanBuffBuildTimeWidget::UpdateState()
{
    const double end = Clan().PlayerBuffData.BuildTime() + double(ClanBuffParams::Instance()->m_buildTimeCooldown);
    const bool isOn = Clan().IsBuffEffectActive(eClanBuffCategory::hq, eClanBuffType::build_time);
    if (isOn && Now() < end) return ShowCooldown(end);
    Get<ZT::Variables>()->SetVariable("state", !isOn ? "DISABLED" : PlayerData::GetBase()->IsBuilding() ? "COLLECT" : "NOT_BUILDING");
}

void ClanBuffBuildTimeWidget::Collect()
{
    if (Get<ZT::Variables>()->GetString("state") == "COLLECT" && !m_collect) StartTask(m_collect, CollectCo());
}

// Each plot is shown in turn, with how much sooner it is done.
engine::Task ClanBuffBuildTimeWidget::CollectCo()
{
    const auto request = std::make_shared<CollectBuildTimeBuffLogic>();
    request->Submit();
    UpdateState();
    const auto saved = request->PlotBuildTime;
    for (size_t i = 0; i < saved.size(); ++i) {
        const auto& [plot, seconds] = saved[i];
        BaseWidgetManager& base = *BaseWidgetManager::Instance();
        if (!base.GetPlotWidget(plot)) continue;
        base.ScrollToPlot(plot, false, false);
        co_await engine::Until([] { return !BaseWidgetManager::Instance()->IsScrolling; });
        if (i < m_timeWidgets.size() && m_timeWidgets[i]) { // more can be at work than there are signs
            m_timeWidgets[i]->GetTransform().SetPosition(BaseWidgetManager::Instance()->GetPlotPosition(plot));
            m_timeWidgets[i]->Get<ZT::Variables>()->SetVariable("time_bonus", seconds);
            m_timeWidgets[i]->SetActive(true);
        }
        co_await engine::Seconds(m_timeBetweenTimeWidgets);
    }
}

const bool ClanBuffBuildTimeWidget::g_described = Describe<ClanBuffBuildTimeWidget>("ClanBuffBuildTimeWidget")
                                                      .Set<&ClanBuffBuildTimeWidget::m_timeWidgets>("time_widgets")
                                                      .Set<&ClanBuffBuildTimeWidget::m_timeBetweenTimeWidgets>("pause")
                                                      .On<&ClanBuffBuildTimeWidget::Collect>("Collect")
                                                      .Requires<ZT::Variables>();

// An effect

void ClanBuffWidget::UpdateState()
{
    static constexpr eClanBuffCategory CATEGORIES[] = {eClanBuffCategory::titan, eClanBuffCategory::hq};
    const std::string name = engine::EnumText(m_buff);
    double end = 0;
    const bool isNew = Clan().AreBuffsDisabled(end);
    const auto category = std::ranges::find_if(CATEGORIES, [this](auto one) { return Clan().IsBuffEffectActive(one, m_buff); });
    const bool isOn = !isNew && category != std::end(CATEGORIES);
    if (isOn) Get<ZT::Variables>()->SetVariable(name + "_buff_time", end = Clan().GetBuffEffectExpireTime(*category, m_buff));
    if (isNew || isOn) UpdateStateAt(end);
    Get<ZT::Variables>()->SetVariable(name + "_buff_enabled", isOn);
}

const bool ClanBuffWidget::g_described =
    Describe<ClanBuffWidget>("ClanBuffWidget").Set<&ClanBuffWidget::m_buff>("buff").Requires<ZT::Variables>();

// Flags to give

std::string ClanBuffBreadcrumbWidget::GetState()
{
    const PlayerResources& resources = *PlayerData::GetResources();
    const bool hasFlags =
        resources.GetResource(eResourceType::clan_buff_tokens) > 0 || resources.GetResource(eResourceType::clan_buff_tokens_lg) > 0;
    return Clan().IsPlayerInClan() && hasFlags ? "ACTIVE" : "INACTIVE";
}

void ClanBuffBreadcrumbWidget::OnEnable()
{
    if (!PlayerData::Instance()) return;
    PlayerData::GetResources()->m_resourcesUpdatedEvent.Add(this, &ClanBuffBreadcrumbWidget::Refresh);
    Refresh();
}

void ClanBuffBreadcrumbWidget::OnDisable()
{
    if (PlayerData::Instance()) PlayerData::GetResources()->m_resourcesUpdatedEvent.Remove(this, &ClanBuffBreadcrumbWidget::Refresh);
}

void ClanBuffBreadcrumbWidget::Refresh() { Get<ZT::SimpleStateMachine>()->SetState(GetState()); }

const bool ClanBuffBreadcrumbWidget::g_described =
    Describe<ClanBuffBreadcrumbWidget>("ClanBuffBreadcrumbWidget").Requires<ZT::SimpleStateMachine>();
