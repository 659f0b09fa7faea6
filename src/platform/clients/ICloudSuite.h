#pragma once
// The suite that takes analytics events and pushes messages to the device. On the desktop it accepts events and has no messages.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "platform/clients/OutsideService.h"
#include <map>
#include <string>

class ICloudSuite : public OutsideService<ICloudSuite> {
public:
    enum class DependencyStatus { Available, Disabled, Invalid, Missing, PermissionMissing, UpdateRequired, Updating, Other };
    using Data = std::map<std::string, std::string>;
    static std::shared_ptr<ICloudSuite> MakeForDesktop();

    // Events and parameters that the suite knows by itself
    static constexpr const char *EARN_CURRENCY = "earn_currency", *SPEND_CURRENCY = "spend_currency",
                                *TUTORIAL_COMPLETE = "tutorial_complete", *LEVEL_END = "level_end";
    static constexpr const char *CURRENCY_NAME = "currency_name", *VALUE = "value", *ITEM_NAME = "item_name", *LEVEL_NAME = "level_name",
                                *SUCCESS = "success";

    virtual void CheckDependencies(engine::Action<DependencyStatus> onAnswer) = 0; // and repairs what it can
    virtual void SetVerbose(bool isVerbose) = 0;
    virtual void SetAnalyticsCollectionEnabled(bool isEnabled) { (void)isEnabled; }
    virtual void LogEvent(const std::string& name, const engine::Value& parameters) = 0; // an object of integers, doubles and texts
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetCurrentScreen(const std::string& name) = 0;

    // Values that are set from afar. What was fetched counts once it is activated; it is kept for the next start.
    virtual void FetchConfig(double cacheMinutes, engine::Action<> onEnd) = 0; // 0 minutes: always anew; also ends when it failed
    virtual void ActivateConfig() = 0;
    virtual Data Config() const = 0;

    virtual void RegisterForToken() = 0;             // at the start of messaging
    engine::Event<const std::string&> TokenReceived; // a secret
    engine::Event<const Data&> MessageReceived;
};
ENUM_NAMES(ICloudSuite::DependencyStatus, Available, Disabled, Invalid, Missing, PermissionMissing, UpdateRequired, Updating, Other)
