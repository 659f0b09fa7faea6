#pragma once
// What the server does at a set time: runs a command, sends everybody a message, or starts an event. Tools write these jobs; the game reads
// none.
#include "gamedata/ResourceCollection.h"
#include <string>

class ScheduledJobDefinition {
public:
    std::string m_jobId;
    std::string m_jobCommand;
    int64_t m_scheduleStartTime = 0; // UTC seconds since 1970, as all times here

    virtual ~ScheduledJobDefinition() = default;
    void Serialise(ZT::DictSerialiser& serialiser);

protected:
    virtual void SerialiseJobData(ZT::DictSerialiser& serialiser) = 0;
};

class SimpleScheduledJobDefinition : public ScheduledJobDefinition {
public:
    std::string m_id;
    int64_t m_startTime = 0;
    int m_duration = 0; // seconds

protected:
    void SerialiseJobData(ZT::DictSerialiser& serialiser) override;
};

class InboxJobScheduledJobDefinition : public ScheduledJobDefinition {
public:
    std::string m_key;
    int m_index = 0;
    std::string m_tag;
    std::string m_type;
    int64_t m_expireTime = 0;
    // Who gets it
    int m_minAPI = 0;
    int m_minLevel = 0;
    int m_minCampaign = 0;
    bool m_vipOnly = false;
    int m_maxCreateTime = 0;
    // What it says
    std::string m_title;
    std::string m_message;
    std::string m_linkTitle;
    std::string m_linkIcon;
    std::string m_url;
    // What it brings
    std::string m_rewardReason;
    ResourceCollection m_rewards;
    // What it asks, when its type is "inbox_survey"
    std::string m_surveyId;
    std::vector<std::string> m_surveyOptions;
    bool m_surveyMultipleOptions = false;

protected:
    void SerialiseJobData(ZT::DictSerialiser& serialiser) override;
};

class ContextualEventScheduledJobDefinition : public ScheduledJobDefinition {
public:
    std::string m_id;
    int64_t m_startTime = 0;
    int m_duration = 0; // seconds
    std::string m_defId;
    std::string m_title;
    std::string m_subTitle;
    std::string m_message;
    std::string m_buttonText;
    std::string m_buttonUrl;
    std::string m_homeButtonText;
    int m_minPlayerLevel = 0;

protected:
    void SerialiseJobData(ZT::DictSerialiser& serialiser) override;
};
