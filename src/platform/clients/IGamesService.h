#pragma once
// The service that knows the player by an account of the device, with achievements and leaderboards. On the desktop nobody can sign in.
#include "engine/core/Event.h"
#include "platform/clients/OutsideService.h"
#include <optional>
#include <string>

namespace engine {
class Texture;
}

class IGamesService : public OutsideService<IGamesService> {
public:
    struct Profile {
        std::string m_userName, m_id, m_avatarUrl;
        std::shared_ptr<engine::Texture> m_image; // appears some time after it was asked for
    };
    using Profiles = std::vector<std::shared_ptr<Profile>>;
    struct Configuration {
        std::vector<std::string> m_scopes;
        bool m_requestsServerAuthCode = false, m_forcesRefresh = false, m_isLogging = false;
    };
    static std::shared_ptr<IGamesService> MakeForDesktop();

    virtual void Activate(const Configuration& configuration) = 0;
    virtual void Authenticate(bool isSilent, engine::Action<bool> onAnswer) = 0;
    virtual bool IsAuthenticated() const = 0;
    virtual std::shared_ptr<Profile> LocalUser() const = 0; // none while nobody is signed in
    virtual std::string ServerAuthCode() const = 0;
    virtual void SignOut() = 0;
    virtual void LoadUsers(const std::vector<std::string>& ids, engine::Action<const std::optional<Profiles>&> onAnswer) = 0;
    virtual void RequestImage(Profile& profile) = 0;
    virtual void ReportScore(int64_t score, const std::string& leaderboardId) = 0;
    virtual void ReportProgress(const std::string& achievementId, double percent) = 0;
    virtual void ShowLeaderboards(const std::string& id) = 0; // all when it is empty
    virtual void ShowAchievements() = 0;
};
