// What gems buy, and gifts for those who come back.
#include "gamedata/base/EconomyParams.h"
#include "gamedata/shop/DailyRewardParams.h"
#include "localserver/Call.h"

using engine::Value;

static void BuyResource(Call& call)
{
    const std::string resource = call.Text("resource_type");
    const auto type = engine::ParseEnum<eResourceType>(resource);
    const int gems = std::clamp(call.Number("gems"), 0, call.Player().Held("gems"));
    if (type) {
        call.Player().Add("gems", -gems);
        call.Player().Add(resource, EconomyParams::Instance()->GetResourceAmountForGems(*type, gems));
    }
    call.PushResources();
}

static void CollectDailyReward(Call& call)
{
    const Value& ladder = call.State()["daily_reward"];
    const int index = ladder["daily_reward"].ToInt32();
    const auto reward = DailyRewardParams::Instance()->GetDefinition(index);
    if (reward && index == call.Number("reward_index")) {
        call.Player().Add(reward->m_rewards);
        const auto next = DailyRewardParams::Instance()->GetDefinition(index + 1);
        ladder.Set("daily_reward", next ? index + 1 : -1);
        ladder.Set("daily_reward_ts", next ? call.m_now + next->m_days * 86400. : 0.);
    }
    call.Push("setDailyReward", ladder);
    call.PushResources();
}

static void CollectDailyDrop(Call& call)
{
    call.State()["resources"].Set("daily_drop", call.m_now);
    call.Player().Add("gems", EconomyParams::Instance()->m_dailyDropGems);
    call.PushResources();
}

const Rules& ShopRules()
{
    static const Rules RULES = {
        {"buyResource", BuyResource}, {"collectDailyReward", CollectDailyReward}, {"collectDailyDrop", CollectDailyDrop}};
    return RULES;
}
