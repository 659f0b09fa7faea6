#include "platform/clients/ISocialNetwork.h"
#include "engine/core/World.h"

namespace {

class DesktopSocialNetwork : public ISocialNetwork {
public:
    void Initialise(engine::Action<> onComplete, engine::Action<bool>) override
    {
        m_isInitialised = true;
        engine::World::Current().Post([onComplete] { onComplete(); });
    }
    bool IsInitialised() const override { return m_isInitialised; }
    bool IsLoggedIn() const override { return false; }
    void LogIn(const std::vector<std::string>&, engine::Action<const std::string&> onAnswer) override
    {
        Note("login asked for; there is none here");
        engine::World::Current().Post([onAnswer] { onAnswer("not available on this device"); });
    }
    void LogInToPublish(const std::vector<std::string>& permissions, engine::Action<const std::string&> onAnswer) override
    {
        LogIn(permissions, onAnswer);
    }
    void LogOut() override { Note("logged out"); }
    std::optional<std::string> AccessToken() const override { return {}; }
    std::vector<std::string> TokenPermissions() const override { return {}; }
    std::optional<Profile> CurrentProfile() const override { return {}; }
    void Read(const std::string&, Answer onAnswer) override { Refuse(onAnswer); }
    void Write(const std::string&, const engine::Value&, Answer onAnswer) override { Refuse(onAnswer); }
    void ShareToFeed(const std::string&, const std::string&, Answer onAnswer) override { Refuse(onAnswer); }
    void AskFriends(const std::string&, const std::string&, const std::vector<std::string>&, Answer onAnswer) override { Refuse(onAnswer); }
    void SetAdvertiserTracking(bool) override {}
    void ActivateApp() override { Note("app activated"); }
    void LogAppEvent(const std::string& name, const engine::Value&) override { Note("event " + name); }
    void LogPurchase(float, const std::string&, const engine::Value&) override { Note("purchase"); }
    void SetDataProcessingOptions(const std::vector<std::string>&) override {}

private:
    static void Refuse(const Answer& onAnswer)
    {
        engine::World::Current().Post([onAnswer] { onAnswer("not available on this device", ""); });
    }
    static void Note(std::string_view call) { NoteCall("Social network", call); }
    bool m_isInitialised = false;
};

}

std::shared_ptr<ISocialNetwork> ISocialNetwork::MakeForDesktop() { return std::make_shared<DesktopSocialNetwork>(); }
