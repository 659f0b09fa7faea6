// The house where every day lives: behind each window waits a reward, and the next one opens when its day has come.
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "gamedata/shop/DailyRewardParams.h"
#include "player/shop/PlayerOffers.h"
#include "requests/ShopRequests.h"
#include "screens/base/resources/NameGoods.h"
#include "screens/base/resources/OwnedCounter.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"

using engine::Value;

class DailyRewardScreen : public engine::Component {
    void OnTransitionInStarted()
    {
        m_dd = Get<ZT::Variables>();
        PlayerOffers::RecordSeenDailyReward();
        Refresh();
    }
    void Refresh()
    {
        Stop(m_wait);
        PlayerData::GetOffers()->GetDailyRewardData(m_rewardIndex, m_collectTime);
        m_rewardDef = DailyRewardParams::Instance()->GetDefinition(m_rewardIndex);
        if (!m_rewardDef) {
            Debug::LogError(fmt::format("No daily reward index={}", m_rewardIndex), this);
            return ZT::SendFlowEvent("ON_BACK");
        }
        m_canCollect = ServerTime::GetCurrentTimeInSeconds() >= m_collectTime;
        m_dd->SetVariable("can_collect", m_canCollect);
        if (!m_canCollect) {
            m_dd->SetVariable("collect_ts", m_collectTime);
            StartTask(m_wait, WaitForReward(m_collectTime));
        }
        ShowHouse();
    }
    engine::Task WaitForReward(double collectTime)
    {
        co_await ServerTimeAfter(collectTime);
        Refresh();
    }
    void ShowHouse()
    {
        const Value days = Value::NewList();
        int index = 0;
        for (const auto& day : DailyRewardParams::Instance()->m_rewardDefinitions) {
            const char* state = index < m_rewardIndex ? "TAKEN" : index == m_rewardIndex && m_canCollect ? "TODAY" : "LATER";
            days.Add(Describe(index++, *day, state));
        }
        m_dd->SetVariable("days", days);
        m_dd->SetVariable("day", m_rewardIndex + 1);
        const Value next = Describe(m_rewardIndex, *m_rewardDef, "");
        m_dd->SetVariable("reward_name", ZT::Localization::Get("TEXT_ResourceName_" + next["type"].ToText()));
        m_dd->SetVariable("amount", next["amount"]);
    }
    static Value Describe(int index, const DailyRewardParams::DailyReward& day, const char* state)
    {
        const auto& items = day.m_rewards.m_items;
        const ResourceCollection::Item item = items.empty() ? ResourceCollection::Item() : items.front();
        return Value::NewObject(
            {{"day", index + 1}, {"type", engine::EnumText(item.m_resourceType)}, {"amount", item.m_amount}, {"state", state}});
    }
    void OnCollect() // which can wait until there is room
    {
        if (m_canCollect) AcceptLoss(FindLost(m_rewardDef->m_rewards), {this, &DailyRewardScreen::Collect});
    }
    void Collect()
    {
        if (!std::exchange(m_canCollect, false)) return;
        ShowCollected();
        std::make_shared<CollectDailyRewardLogic>(m_rewardIndex, m_rewardDef)->Submit();
        for (const auto& graph : Owner().GetAll<engine::Graph>()) graph->SendEvent("ON_COLLECT");
    }

    void ShowCollected()
    {
        const auto counter = GetBelow<OwnedCounter>();
        const auto& items = m_rewardDef->m_rewards.m_items;
        m_windows->IterateActiveItems([&](int index, const engine::RectTransform& window) {
            if (index == m_rewardIndex && !items.empty()) counter->Collect(window, items[0].m_resourceType, items[0].m_amount);
        });
    }

    void ShowNext() // if there is one
    {
        if (PlayerData::GetOffers()->IsDailyRewardActive())
            Refresh();
        else
            ZT::SendFlowEvent("ON_BACK");
    }

    engine::Ref<ZT::Variables> m_dd;
    engine::Ref<ZT::UIGridPopulator> m_windows;
    int m_rewardIndex = 0;
    double m_collectTime = 0;
    bool m_canCollect = false;
    std::shared_ptr<const DailyRewardParams::DailyReward> m_rewardDef;
    engine::TaskHandle m_wait;
    static const bool g_described;
};
const bool DailyRewardScreen::g_described = engine::Describe<DailyRewardScreen>("DailyRewardScreen")
                                                .Set<&DailyRewardScreen::m_windows>("windows")
                                                .On<&DailyRewardScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                .On<&DailyRewardScreen::ShowNext>("ShowNext")
                                                .On<&DailyRewardScreen::OnCollect>("OnCollect")
                                                .Requires<ZT::Variables>();
