// The banner of a summon event: it is coming, it runs, or it is gone.
#include "engine/core/Component.h"
#include "engine/core/Describe.h"
#include "engine/core/Task.h"
#include "gamedata/shop/OfferParams.h"
#include "player/PlayerData.h"
#include "player/shop/PlayerOffers.h"
#include "screens/crew/summons/SummonScreen.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"

class SummonEventWidget : public engine::Component {
    void OnEnable() override { Refresh(); }
    void Refresh()
    {
        m_summonEvent.reset();
        m_dd = Get<ZT::Variables>();
        const auto* event = PlayerData::Instance() ? PlayerData::GetOffers()->GetSummonEvent() : nullptr;
        const double now = ServerTime::GetCurrentTimeInSeconds();
        if (!event || now > event->m_finishTime || !OfferParams::Instance()->GetSummonEventDefinition(event->m_defId))
            return m_dd->SetVariable("is_active", false);
        m_summonEvent = *event;
        const bool hasStarted = now > event->m_startTime;
        m_dd->SetVariable("is_active", event->IsActive());
        m_dd->SetVariable("summon_id", event->m_defId);
        m_dd->SetVariable("finish_time", event->m_finishTime);
        m_dd->SetVariable("start_time", event->m_startTime);
        m_dd->SetVariable("has_started", hasStarted);
        m_dd->SetVariable("text", hasStarted ? "TEXT_JailbreakBodyText" : "TEXT_JailbreakComingSoonBodyText");
        StartTask(m_change, RefreshAt(hasStarted ? event->m_finishTime : event->m_startTime));
    }
    engine::Task RefreshAt(double serverTime)
    {
        co_await ServerTimeAfter(serverTime);
        Refresh();
    }
    void OpenSummon()
    {
        if (!m_summonEvent || SummonScreen::ShowIfExpired(*m_summonEvent)) return;
        SummonScreen::Open(*m_summonEvent);
    }
    engine::Ref<ZT::Variables> m_dd;
    std::optional<PlayerOffers::SummonEvent> m_summonEvent;
    engine::TaskHandle m_change;
    static const bool g_described;
};
const bool SummonEventWidget::g_described =
    engine::Describe<SummonEventWidget>("SummonEventWidget").On<&SummonEventWidget::OpenSummon>("OpenSummon").Requires<ZT::Variables>();
