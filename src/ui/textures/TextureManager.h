#pragma once
// Hands out textures by name, such as "Avatars/default": those that came with the game, those that were downloaded before, and those of the
// texture server. Each is loaded once and shared.
//
//     TextureManager::Instance()->Load("Avatars/player/7", {this, &Portrait::SetPicture});
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/WorldLocal.h"
#include "foundation/scene/SceneSingleton.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

class HttpRequest;
namespace engine {
class Texture;
}

class TextureManager : public ZT::SceneSingleton<TextureManager> {
public:
    using TexturePtr = std::shared_ptr<engine::Texture>;
    using OnTextureLoaded = engine::Action<const std::string&, const TexturePtr&>; // none when there is no such
    using OnTexturesFound = engine::Action<bool>;                                  // whether all are somewhere
    enum class eLocation { UNKNOWN, RESOURCES, CACHE, WEB, MISSING, BLOCKED };
    enum class eLoadState { UNLOADED, LOADING, LOADED };
    struct FolderExpiry {
        std::string m_folder;
        float m_expiryInDays = 0;
        static const bool g_described;
    };

    // What showed that texture should ask for it again: it was unloaded, or there is another one of that name.
    static inline const engine::WorldLocal<engine::Event<const std::string&>> TextureUnloaded;

    // The table of textures does this; nothing is found before.
    void Init(const std::string& serverUrl, const std::vector<std::string>& criticalTextures, const OnTexturesFound& callback);

    void Load(const std::string& textureName, const OnTextureLoaded& onLoaded = {});
    void PrefetchTexture(const std::string& textureName) { GetDefinition(textureName); } // onto this device
    bool IsLoaded(const std::string& textureName) const;
    bool IsTextureAvailableLocally(const std::string& textureName) const;
    bool IsBusy() const;
    void UnloadTexture(const std::string& textureName);
    void UnloadAllTextures();
    void BlockTexture(const std::string& textureName, float days);
    void ResetMissingTexture(const std::string& textureName); // looks for it once more
    void AddTexture(const std::string& textureName, const TexturePtr& texture);
    void AddTexture(const std::string& textureName, const std::string& imageBytes); // unless one of that name came with the game
    size_t GetManagedTexMemory() const;                                             // bytes
    static size_t GetTotalTexMemory();                                              // of all textures; 0 unless this is for developers
    static const char* GetFileExt(bool compressed) { return compressed ? ".etc" : ".png"; }
    std::string GetUrl(const std::string& textureName, bool compressed) const;
    std::string GetCacheFilename(const std::string& textureName) const { return CachePath(textureName, false); }
    bool SaveTextureToCache(const std::string& textureName, const std::string& bytes,
                            bool compressed) const; // false when it can't be written

    void Awake() override;

private:
    struct TextureCatalogEntry {
        std::string m_textureName;
        eLocation m_location = eLocation::UNKNOWN;
        eLoadState m_loadState = eLoadState::UNLOADED;
        TexturePtr m_texture;
        bool m_compressed = false; // as graphics cards take it
    };
    using Entry = std::shared_ptr<TextureCatalogEntry>;

    Entry GetDefinition(const std::string& textureName);
    Entry Find(const std::string& textureName) const;
    engine::Task FindTexture(Entry entry);
    engine::Task LoadTexture(Entry entry, OnTextureLoaded callback);
    engine::Task AddCriticalTextures(std::vector<std::string> names, OnTexturesFound callback);
    bool IsBlocked(const std::string& textureName);
    std::string CachePath(const std::string& textureName, bool compressed) const; // empty for a name that would leave the cache
    std::shared_ptr<HttpRequest> Download(const std::string& textureName, bool compressed) const;
    void ExpireCachedFiles() const;
    void SaveBlockList() const;

    std::map<std::string, Entry> m_catalog;
    std::map<std::string, double> m_blockedTextures; // until when, Unix seconds
    std::string m_serverUrl, m_cacheDir;
    float m_defaultExpiryInDays = 7;
    std::vector<FolderExpiry> m_folderExpiry;
    static const bool g_described;
};
ENUM_NAMES(TextureManager::eLocation, UNKNOWN, RESOURCES, CACHE, WEB, MISSING, BLOCKED)
ENUM_NAMES(TextureManager::eLoadState, UNLOADED, LOADING, LOADED)
