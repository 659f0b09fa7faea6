#pragma once
// The service that shows how the game is played. On the desktop it accepts everything.
#include "engine/core/Value.h"
#include "platform/clients/OutsideService.h"
#include <string>

class IProductAnalytics : public OutsideService<IProductAnalytics> {
public:
    static std::shared_ptr<IProductAnalytics> MakeForDesktop();

    virtual void Initialise(const std::string& apiKey, bool isLogging) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void StartSession() = 0;
    virtual void EndSession() = 0;
    virtual void LogEvent(const std::string& name, const engine::Value& properties = engine::Value::EmptyObject()) = 0;
    virtual void LogRevenue(double amount) = 0;
    virtual void SetUserProperties(const engine::Value& properties) = 0;
};
