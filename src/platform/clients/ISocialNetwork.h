#pragma once
// The social network where players have their friends. On the desktop it is there at once and nobody can log in.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "platform/clients/OutsideService.h"
#include <optional>
#include <string>

class ISocialNetwork : public OutsideService<ISocialNetwork> {
public:
    static std::shared_ptr<ISocialNetwork> MakeForDesktop();

    virtual void Initialise(engine::Action<> onComplete, engine::Action<bool> onGameShown) = 0; // the second tells when it covers the game
    virtual bool IsInitialised() const = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual void LogIn(const std::vector<std::string>& permissions, engine::Action<const std::string&> onAnswer) = 0; // an error, or empty
    virtual void LogOut() = 0;
    virtual std::optional<std::string> AccessToken() const = 0;
    virtual void ActivateApp() = 0;
    virtual void LogAppEvent(const std::string& name, const engine::Value& parameters = {}) = 0; // an object, or none
    virtual void LogPurchase(float price, const std::string& currencyCode, const engine::Value& parameters) = 0;
    virtual void SetDataProcessingOptions(const std::vector<std::string>& options) = 0;
};
