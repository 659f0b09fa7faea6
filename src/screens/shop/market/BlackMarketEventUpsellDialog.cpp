// Tells on the home screen that an event has come to the black market, and points at the way there.
#include "engine/core/Describe.h"
#include "engine/core/Task.h"
#include "foundation/scene/GlobalSceneObjectDictionary.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "player/shop/BlackMarketData.h"
#include "ui/dd/Variables.h"
#include "ui/UiUtils.h"

class BlackMarketEventUpsellDialog : public engine::Component {
    void OnTransitionInStarted()
    {
        m_dd = Get<ZT::Variables>();
        if (const auto event = BlackMarketItemParams::Instance()->GetEventDefinition(PlayerData::GetBlackMarket()->EventId())) {
            m_dd->SetVariable("event_name", event->m_name);
            m_dd->SetVariable("event_message", event->m_message);
            m_dd->SetVariable("event_theme", event->m_theme);
            m_dd->SetVariable("has_theme", !event->m_theme.empty());
        }
        StartTask(PointAtMarket());
    }
    engine::Task PointAtMarket()
    {
        const auto find = [] { return ZT::GlobalSceneObjectDictionary::Instance()->Get("blackmarket_button", false); };
        co_await engine::Until([find] { return bool(find()); });
        m_arrowRoot->SetPosition(ZT::UiUtils::GetUIElementWorldPosition(*find()));
    }
    engine::Ref<engine::Transform> m_arrowRoot;
    engine::Ref<ZT::Variables> m_dd;
    static const bool g_described;
};
const bool BlackMarketEventUpsellDialog::g_described =
    engine::Describe<BlackMarketEventUpsellDialog>("BlackMarketEventUpsellDialog")
        .Set<&BlackMarketEventUpsellDialog::m_arrowRoot>("arrow")
        .On<&BlackMarketEventUpsellDialog::OnTransitionInStarted>("OnTransitionInStarted")
        .Requires<ZT::Variables>();
