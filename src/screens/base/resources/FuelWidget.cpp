#include "screens/base/resources/FuelWidget.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include "player/clan/PlayerClanData.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"

using eFuelType = PlayerResources::eFuelType;
using ZT::Localization;

void FuelWidget::Awake() { m_dd = Get<ZT::Variables>(); }

void FuelWidget::Refresh()
{
    float wait = 0, refill = 0;
    int max = 0;
    const int fuel = PlayerData::GetResources()->GetFuel(m_fuelType, wait);
    PlayerResources::GetFuelParams(m_fuelType, max, refill);
    m_dd->SetVariable("fuel", fmt::format("{}/{}", fuel, max));
    m_dd->SetVariable("fuel_percent", max > 0 ? float(fuel) / float(max) : 0.0f);
    m_dd->SetVariable("time", ServerTime::GetCurrentTimeInSeconds() + double(wait));
    m_dd->SetVariable("is_full", wait <= 0);
    const float bonusWait = m_fuelType == eFuelType::titan_fuel ? ShowBonusFuel() : 0;
    if (wait <= 0 || (bonusWait > 0 && bonusWait < wait)) wait = bonusWait;
    StopTasks();
    if (wait > 0 && IsRunning()) StartTask(UpdateTimer(wait));
}

void FuelWidget::OnPointerClick(engine::PointerEventData&)
{
    float wait = 0;
    PlayerData::GetResources()->GetFuel(m_fuelType, wait);
    engine::Notice::Show(wait > 0 ? Localization::Format("TEXT_NextFuelIn", ZT::TimeString::FormatSecondsAsTime(wait))
                                  : Localization::Get("TEXT_TankIsFull"));
}

// From the clan's buff. Gives the seconds until it is back.
float FuelWidget::ShowBonusFuel()
{
    float wait = 0;
    const bool isThere = PlayerData::GetClanData()->GetBuffTitanFuel(wait) > 0;
    m_dd->SetVariable("bonus_fuel_state", isThere ? "AVAILABLE" : wait > 0 ? "COOLDOWN" : "UNAVAILABLE");
    if (isThere || wait <= 0) return 0;
    m_dd->SetVariable("bonus_fuel_time", ServerTime::GetCurrentTimeInSeconds() + double(wait));
    return wait;
}

// Whoever shows what can be driven hears that there is more.
engine::Task FuelWidget::UpdateTimer(float wait)
{
    co_await ServerTimeAfter(ServerTime::GetCurrentTimeInSeconds() + double(wait));
    PlayerData::GetResources()->SignalResourcesUpdated();
}

const bool FuelWidget::g_described = engine::Describe<FuelWidget>("FuelWidget").Set<&FuelWidget::m_fuelType>("type");
