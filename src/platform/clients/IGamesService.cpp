#include "platform/clients/IGamesService.h"
#include "engine/core/World.h"

namespace {

class DesktopGamesService : public IGamesService {
public:
    void Activate(const Configuration&) override { Note("activated"); }
    void Authenticate(bool, engine::Action<bool> onAnswer) override
    {
        Note("sign-in asked for; there is none here");
        engine::World::Current().Post([onAnswer] { onAnswer(false); });
    }
    bool IsAuthenticated() const override { return false; }
    std::shared_ptr<Profile> LocalUser() const override { return nullptr; }
    std::string ServerAuthCode() const override { return {}; }
    void SignOut() override { Note("signed out"); }
    void LoadUsers(const std::vector<std::string>&, engine::Action<const std::optional<Profiles>&> onAnswer) override
    {
        Note("users asked for");
        engine::World::Current().Post([onAnswer] { onAnswer(std::nullopt); });
    }
    void RequestImage(Profile&) override {}
    void ReportScore(int64_t, const std::string&) override { Note("score"); }
    void ReportProgress(const std::string&, double) override { Note("achievement"); }
    void ShowLeaderboards(const std::string&) override { Note("leaderboards asked for"); }
    void ShowAchievements() override { Note("achievements asked for"); }

private:
    static void Note(std::string_view call) { NoteCall("Games service", call); }
};

}

std::shared_ptr<IGamesService> IGamesService::MakeForDesktop() { return std::make_shared<DesktopGamesService>(); }
