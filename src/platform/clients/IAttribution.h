#pragma once
// The service that tells which advert brought a player. On the desktop it accepts everything and knows of no advert.
#include "engine/core/Object.h"
#include "platform/clients/OutsideService.h"
#include <string>
#include <utility>
#include <vector>

class OrvaneAnalyticsAttributionEventBridge;

class IAttribution : public OutsideService<IAttribution> {
public:
    using Texts = std::vector<std::pair<std::string, std::string>>; // in order
    static std::shared_ptr<IAttribution> MakeForDesktop();

    virtual void Initialise(const std::string& devKey, const std::string& appId,
                            engine::Ref<OrvaneAnalyticsAttributionEventBridge> receiver) = 0;
    virtual void Start() = 0;
    virtual void SetCustomerUserId(const std::string& id) = 0;
    virtual void SendEvent(const std::string& name, const Texts& parameters) = 0;
};
