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
    void LogOut() override { Note("logged out"); }
    std::optional<std::string> AccessToken() const override { return {}; }
    void ActivateApp() override { Note("app activated"); }
    void LogAppEvent(const std::string& name, const engine::Value&) override { Note("event " + name); }
    void LogPurchase(float, const std::string&, const engine::Value&) override { Note("purchase"); }
    void SetDataProcessingOptions(const std::vector<std::string>&) override {}

private:
    static void Note(std::string_view call) { NoteCall("Social network", call); }
    bool m_isInitialised = false;
};

}

std::shared_ptr<ISocialNetwork> ISocialNetwork::MakeForDesktop() { return std::make_shared<DesktopSocialNetwork>(); }
