#include "screens/account/AvatarManager.h"
#include "engine/core/Describe.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Preferences.h"
#include "foundation/text/StringUtils.h"
#include "player/WhoPlays.h"
#include "server/cloud/AmazonS3.h"
#include "ui/textures/TextureManager.h"
#include <fmt/ranges.h>

using engine::Preferences;

static constexpr const char *PENDING = "pendingUploads", *PLAYER = "player";

std::string AvatarManager::GetTexName(const std::string& type, int id)
{
    return id < 0 ? fmt::format("Avatars/avatar_{:02}", -int64_t(id)) : fmt::format("avatars/PRODUCTION/{}/{}", type, id);
}

void AvatarManager::LoadAvatar(const std::string& type, int id, const Callback& callback)
{
    const std::string name = GetTexName(type, id);
    if (id < 0) return callback(name, engine::Assets::Load<engine::Texture>("Textures/" + name));
    m_queue[name].push_back(callback);
    TextureManager::Instance()->Load(name, {this, &AvatarManager::OnTextureLoaded});
}

void AvatarManager::OnTextureLoaded(const std::string& texName, const TexturePtr& texture)
{
    const auto found = m_queue.find(texName);
    if (found == m_queue.end()) return;
    const std::vector<Callback> waiting = std::move(found->second);
    m_queue.erase(found);
    TexturePtr shown = texture;
    if (!shown && texName.find("/player/") != std::string::npos) shown = engine::Assets::Load<engine::Texture>("Textures/Avatars/default");
    for (const Callback& callback : waiting) callback(texName, shown);
}

void AvatarManager::BlockPlayerAvatar(int playerId, float days)
{
    TextureManager::Instance()->BlockTexture(GetTexName(PLAYER, playerId), days);
}
void AvatarManager::ResetMissingTexture(int id) { TextureManager::Instance()->ResetMissingTexture(GetTexName(PLAYER, id)); }

// The player's own picture

static std::vector<std::string> PendingUploads()
{
    std::vector<std::string> names = ZT::StringUtils::Split(Preferences::Current().GetText(PENDING), ';');
    std::erase(names, "");
    return names;
}

static void Keep(const std::vector<std::string>& names)
{
    Preferences::Current().SetText(PENDING, fmt::format("{}", fmt::join(names, ";")));
}

static std::string Encode(const engine::Texture& texture)
{
    const std::vector<uint8_t> png = texture.GetPixels().ToPng();
    return {png.begin(), png.end()};
}

void AvatarManager::Start()
{
    for (const std::string& name : PendingUploads())
        TextureManager::Instance()->Load(name, {this, [this](const std::string& texName, const TexturePtr& texture) {
                                                    texture ? void(StartTask(Upload(texName, Encode(*texture))))
                                                            : RemovePendingUpload(texName);
                                                }});
}

void AvatarManager::SetAvatar(const std::string& type, int id, const TexturePtr& texture)
{
    if (!texture || (type == PLAYER && id != PlayerData::GetPlayerId())) return;
    const std::string name = GetTexName(type, id);
    TextureManager::Instance()->AddTexture(name, texture);
    StartTask(Upload(name, Encode(*texture)));
}

engine::Task AvatarManager::Upload(std::string texName, std::string png)
{
    constexpr int NUM_UPLOAD_ATTEMPTS = 3;
    constexpr double TIME_BETWEEN_UPLOAD_ATTEMPTS = 60; // seconds
    std::vector<std::string> pending = PendingUploads();
    if (!std::ranges::count(pending, texName)) pending.push_back(texName);
    Keep(pending);
    const auto storage = Owner().Get<AmazonS3>();
    for (int attempt = 0; storage && attempt < NUM_UPLOAD_ATTEMPTS; ++attempt) {
        const auto isDone = std::make_shared<std::optional<bool>>();
        storage->PutFile(texName + ".png", png, [isDone](bool done, const std::string&) { *isDone = done; });
        co_await engine::Until([&] { return isDone->has_value(); });
        if (!**isDone) co_await engine::RealSeconds(TIME_BETWEEN_UPLOAD_ATTEMPTS); // in which the storage tries again by itself
        if (**isDone) {
            RemovePendingUpload(texName);
            co_return;
        }
    }
}

void AvatarManager::RemovePendingUpload(const std::string& texName)
{
    std::vector<std::string> pending = PendingUploads();
    std::erase(pending, texName);
    Keep(pending);
}

const bool AvatarManager::g_described = engine::Describe<AvatarManager>("AvatarManager");
