#pragma once
// The social network where players have their friends. On the desktop it is there at once and nobody can log in.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "platform/clients/OutsideService.h"
#include <optional>
#include <string>

class ISocialNetwork : public OutsideService<ISocialNetwork> {
public:
    struct Profile {
        std::string m_id, m_name, m_email, m_imageUrl;
    };
    using Answer = engine::Action<const std::string&, const std::string&>; // an error or empty, and the raw text that came
    static std::shared_ptr<ISocialNetwork> MakeForDesktop();

    virtual void Initialise(engine::Action<> onComplete, engine::Action<bool> onGameShown) = 0; // the second tells when it covers the game
    virtual bool IsInitialised() const = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual void LogIn(const std::vector<std::string>& permissions, engine::Action<const std::string&> onAnswer) = 0; // an error, or empty
    virtual void LogInToPublish(const std::vector<std::string>& permissions, engine::Action<const std::string&> onAnswer) = 0;
    virtual void LogOut() = 0;
    virtual std::optional<std::string> AccessToken() const = 0;
    virtual std::vector<std::string> TokenPermissions() const = 0;   // none without a token
    virtual std::optional<Profile> CurrentProfile() const = 0;       // of a login that tells no more
    virtual void Read(const std::string& path, Answer onAnswer) = 0; // of its graph of people and things
    virtual void Write(const std::string& path, const engine::Value& fields, Answer onAnswer) = 0;
    virtual void ShareToFeed(const std::string& link, const std::string& caption, Answer onAnswer) = 0; // in a dialog of its own
    virtual void AskFriends(const std::string& message, const std::string& title, const std::vector<std::string>& filters,
                            Answer onAnswer) = 0;
    virtual void SetAdvertiserTracking(bool isAllowed) = 0;
    virtual void ActivateApp() = 0;
    virtual void LogAppEvent(const std::string& name, const engine::Value& parameters = {}) = 0; // an object, or none
    virtual void LogPurchase(float price, const std::string& currencyCode, const engine::Value& parameters) = 0;
    virtual void SetDataProcessingOptions(const std::vector<std::string>& options) = 0;
};
