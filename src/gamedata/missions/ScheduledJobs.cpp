#include "gamedata/missions/ScheduledJobs.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictSerialiser.h"

using ZT::DictSerialiser;

void ScheduledJobDefinition::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_jobId);
    serialiser.Serialise("cmd", m_jobCommand);
    serialiser.Serialise("start_time", m_scheduleStartTime);
    serialiser.Serialise("data", [this](DictSerialiser& data) { SerialiseJobData(data); });
}

void SimpleScheduledJobDefinition::SerialiseJobData(DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("start_time", m_startTime);
    serialiser.Serialise("duration", m_duration);
}

void InboxJobScheduledJobDefinition::SerialiseJobData(DictSerialiser& serialiser)
{
    serialiser.Serialise("key", m_key);
    serialiser.Serialise("id", m_index);
    serialiser.Serialise("tag", m_tag);
    serialiser.Serialise("type", m_type);
    serialiser.Serialise("expire_ts", m_expireTime);
    serialiser.Serialise("conditions", [this](DictSerialiser& conditions) {
        conditions.Serialise("min_api", m_minAPI);
        conditions.Serialise("min_level", m_minLevel);
        conditions.Serialise("min_campaign", m_minCampaign);
        conditions.Serialise("vip", m_vipOnly);
        conditions.Serialise("expire_ts", m_expireTime);
        conditions.Serialise("max_create_time", m_maxCreateTime);
    });
    serialiser.Serialise("data", [this](DictSerialiser& data) {
        data.Serialise("title", m_title);
        data.Serialise("message", m_message);
        data.Serialise("link_title", m_linkTitle);
        data.Serialise("icon", m_linkIcon);
        data.Serialise("url", m_url);
        if (m_type != "inbox_survey") return;
        data.Serialise("survey_id", m_surveyId);
        data.Serialise("options", m_surveyOptions);
        data.Serialise("multi_options", m_surveyMultipleOptions);
    });
    const bool hasRewards = !m_rewards.m_items.empty();
    ZT::Assert::Test(hasRewards || m_rewardReason.empty(), "Reward reason without rewards");
    serialiser.Serialise("rewards", [&](DictSerialiser& rewards) {
        m_rewards.Serialise(rewards);
        if (hasRewards) rewards.Serialise("reason", m_rewardReason);
    });
}

void ContextualEventScheduledJobDefinition::SerialiseJobData(DictSerialiser& serialiser)
{
    serialiser.Serialise("data", [this](DictSerialiser& data) {
        data.Serialise("id", m_id);
        data.Serialise("start_time", m_startTime);
        data.Serialise("duration", m_duration);
        data.Serialise("def_id", m_defId);
        data.Serialise("title", m_title);
        data.Serialise("sub_title", m_subTitle);
        data.Serialise("message", m_message);
        data.Serialise("button_text", m_buttonText);
        data.Serialise("button_url", m_buttonUrl);
        data.Serialise("home_button_text", m_homeButtonText);
    });
    serialiser.Serialise("conditions", [this](DictSerialiser& conditions) { conditions.Serialise("min_player_level", m_minPlayerLevel); });
}
