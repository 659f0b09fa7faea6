/*
 * Finds, fetches, keeps and unloads textures by name. A name has one shared catalog entry with two
 * states: where the texture is, and whether it is loaded. The first request for a name starts a
 * search through the built-in assets, the cache folder and the server, and loads wait until it has
 * settled the place. Init must provide the cache folder before a search can get past the built-in
 * assets. Tasks wait by watching the entry's fields, so requests for the same name share one
 * search and take turns at loading. Blocked names are kept in the preferences.
 */
#include "ui/textures/TextureManager.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/storage/Preferences.h"
#include "foundation/Debug.h"
#include "gamedata/TableHooks.h"
#include "server/http/HttpRequest.h"
#include "ui/textures/TextureUtils.h"
#include <filesystem>

using engine::Assets, engine::Task, engine::Texture, engine::Until, engine::World;

static constexpr const char* BLOCK_LIST = "TM_BlockList";
static constexpr double DAY = 86'400; // seconds
static constexpr int OK = 200;

static double UtcNow() { return World::Current().GetClock().UtcSeconds(); }

void TextureManager::Awake()
{
    SceneSingleton::Awake();
    // The stored list maps names to the UTC second at which their block ends. Without a stored
    // list, the empty object gives no blocks.
    const engine::Value blocked = engine::ReadJson(engine::Preferences::Current().GetText(BLOCK_LIST, "{}"));
    for (const auto [name, until] : blocked.Entries()) m_blockedTextures[std::string(name)] = until.ToDouble();

    TableHooks& hooks = TableHooks::Current();
    // Code that knows just the hooks reaches the manager through these functions.
    hooks.m_initTextures = [this](const std::string& url, const std::vector<std::string>& critical, OnTexturesFound found) {
        Init(url, critical, found);
    };
    hooks.m_isTextureLocal = [this](const std::string& name) { return IsTextureAvailableLocally(name); };
    hooks.m_isTextureLoaded = [this](const std::string& name) { return IsLoaded(name); };
    hooks.m_prefetchTexture = [this](const std::string& name) { PrefetchTexture(name); };
    hooks.m_loadTexture = [this](const std::string& name) { Load(name); };
}

void TextureManager::Init(const std::string& serverUrl, const std::vector<std::string>& criticalTextures, const OnTexturesFound& callback)
{
    m_serverUrl = serverUrl;
    // A folder that isn't empty is the sign for which waiting searches look.
    m_cacheDir = engine::PlayerFolder() + "/Textures";
    engine::MakeFolder(m_cacheDir);
    // ExpireCachedFiles puts a slash on either side itself, so "/icons/" has to become "icons" to
    // match.
    for (FolderExpiry& rule : m_folderExpiry) rule.m_folder = engine::Trimmed(rule.m_folder, "/\\");
    // Comes before the critical textures are looked up; otherwise one could be found in the cache
    // and its file deleted right after.
    ExpireCachedFiles();
    StartTask(AddCriticalTextures(criticalTextures, callback));
}

void TextureManager::ExpireCachedFiles() const
{
    for (const char* pattern : {"*.png", "*.etc"})
        for (const std::string& file : engine::ListFiles(m_cacheDir, pattern, engine::eFolders::AllBelow)) {
            // The first rule that matches wins, so a folder within another needs its rule ahead of
            // the outer one's.
            const auto rule = std::ranges::find_if(
                m_folderExpiry, [&](const FolderExpiry& one) { return file.find("/" + one.m_folder + "/") != std::string::npos; });
            const float days = rule == m_folderExpiry.end() ? m_defaultExpiryInDays : rule->m_expiryInDays;
            // Age counts from when the file was written, not last used. A rule of 0.5 days lets a
            // file live for 43,200 seconds.
            if (UtcNow() - engine::FileWritten(file) > days * DAY) engine::DeleteFile(file);
        }
}

// Takes its arguments by value, because the task goes on after the caller's own are gone. The
// callback is called once: false at the first missing texture, true when none is missing, which
// includes an empty list.
Task TextureManager::AddCriticalTextures(std::vector<std::string> names, OnTexturesFound callback)
{
    std::vector<Entry> entries;
    // Requests all definitions before waiting for any, so the searches run side by side.
    for (const std::string& name : names) entries.push_back(GetDefinition(name));
    for (const Entry& entry : entries) {
        co_await Until([&] { return entry->m_location != eLocation::UNKNOWN; });
        // A blocked texture doesn't count as missing. One that was found counts even though it
        // isn't loaded yet.
        if (entry->m_location != eLocation::MISSING) continue;
        callback(false);
        co_return;
    }
    callback(true);
}

// Where a texture is

TextureManager::Entry TextureManager::Find(const std::string& textureName) const
{
    // Just looks: unlike GetDefinition, it neither adds an entry nor starts a search.
    const auto found = m_catalog.find(textureName);
    return found == m_catalog.end() ? nullptr : found->second;
}

TextureManager::Entry TextureManager::GetDefinition(const std::string& textureName)
{
    Entry& entry = m_catalog[textureName];
    if (entry) return entry;
    // The entry stands in the catalog before its search starts, so another request for the name
    // gets the same one and no second search.
    entry = std::make_shared<TextureCatalogEntry>();
    entry->m_textureName = textureName;
    const Entry made = entry;
    StartTask(FindTexture(made));
    return made;
}

bool TextureManager::IsBlocked(const std::string& textureName)
{
    const auto found = m_blockedTextures.find(textureName);
    if (found == m_blockedTextures.end()) return false;
    if (found->second > UtcNow()) return true;
    // A block that has run out is removed when somebody asks for it, and the stored list follows.
    m_blockedTextures.erase(found);
    SaveBlockList();
    return false;
}

static std::string ResourcePath(const std::string& textureName)
{
    constexpr std::string_view UP = "Textures/../";
    const std::string path = "Textures/" + textureName;
    // Lets a name reach assets beside the Textures folder: "../Icons/a" becomes "Icons/a".
    return path.starts_with(UP) ? path.substr(UP.size()) : path;
}

Task TextureManager::FindTexture(Entry entry)
{
    const std::string name = entry->m_textureName;
    // Built-in assets need no cache folder, so they are found even before Init. A blocked one goes
    // on to be marked as blocked below.
    if (Assets::Load<Texture>(ResourcePath(name)) && !IsBlocked(name)) {
        entry->m_location = eLocation::RESOURCES;
        co_return;
    }
    co_await Until([this] { return !m_cacheDir.empty(); });
    if (IsBlocked(name)) {
        entry->m_location = eLocation::BLOCKED;
        co_return;
    }
    // The compressed file is preferred, here and on the server; the plain one is tried second.
    for (const bool compressed : {true, false}) {
        if (!engine::FileExists(CachePath(name, compressed))) continue;
        entry->m_compressed = compressed;
        entry->m_location = eLocation::CACHE;
        co_return;
    }
    for (const bool compressed : {true, false}) {
        const auto request = Download(name, compressed);
        // No request means no server address or no valid cache path, which the other format
        // wouldn't change.
        if (!request) break;
        co_await Until([&] { return request->isDone(); });
        // While the request ran, the texture may have been added or blocked. The place set then
        // must stand, so this answer is dropped.
        if (!request->error().empty() || request->status() != OK || entry->m_location != eLocation::UNKNOWN) continue;
        entry->m_compressed = compressed;
        // If the file can't be stored, the texture counts as being on the server and is downloaded
        // for each load.
        entry->m_location = SaveTextureToCache(name, request->Bytes(), compressed) ? eLocation::CACHE : eLocation::WEB;
        co_return;
    }
    if (entry->m_location == eLocation::UNKNOWN) entry->m_location = eLocation::MISSING;
}

std::string TextureManager::CachePath(const std::string& textureName, bool compressed) const
{
    // Download and SaveTextureToCache take an empty path as a refusal and do nothing for that
    // name.
    return engine::PathInside(m_cacheDir, textureName + GetFileExt(compressed));
}

std::string TextureManager::GetUrl(const std::string& textureName, bool compressed) const
{
    return m_serverUrl + textureName + GetFileExt(compressed);
}

std::shared_ptr<HttpRequest> TextureManager::Download(const std::string& textureName, bool compressed) const
{
    if (m_serverUrl.empty() || CachePath(textureName, compressed).empty()) return nullptr;
    const auto request = std::make_shared<HttpRequest>(GetUrl(textureName, compressed));
    // Gives back a request that is still running; the caller has to wait for isDone before reading
    // it.
    request->Send();
    return request;
}

bool TextureManager::SaveTextureToCache(const std::string& textureName, const std::string& bytes, bool compressed) const
try {
    const std::string path = CachePath(textureName, compressed);
    if (path.empty()) return false;
    // A name may contain folders, which have to exist before the file can be written.
    engine::MakeFolder(std::filesystem::path(path).parent_path());
    engine::WriteFile(path, bytes);
    return true;
} catch (const std::system_error&) { // a full disk: it is downloaded again next time
    return false;
}

// Loading

void TextureManager::Load(const std::string& textureName, const OnTextureLoaded& onLoaded)
{
    const Entry entry = GetDefinition(textureName);
    // A loaded texture is handed over before Load returns, any other later from a task, so callers
    // must be ready for both.
    if (entry->m_loadState == eLoadState::LOADED)
        onLoaded(textureName, entry->m_texture);
    else
        StartTask(LoadTexture(entry, onLoaded));
}

static std::shared_ptr<Texture> Decode(const std::string& bytes, bool compressed)
{
    constexpr int PLACEHOLDER = 8; // pixels of what decoders answer for a broken picture
    const auto texture = compressed ? TextureUtils::CreateTextureFromPvrData(bytes)
                                    : Texture::Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    // Both sides must be 8 for a picture to count as broken: 8 by 16 passes, but a real texture of
    // 8 by 8 would be refused.
    return texture && texture->Width() == PLACEHOLDER && texture->Height() == PLACEHOLDER ? nullptr : texture;
}

static std::shared_ptr<Texture> ReadCached(const std::string& path, bool compressed)
try {
    return engine::FileExists(path) ? Decode(engine::ReadFile(path), compressed) : nullptr;
} catch (const std::system_error&) { // a file that can't be read shows nothing
    return nullptr;
}

Task TextureManager::LoadTexture(Entry entry, OnTextureLoaded callback)
{
    const std::string name = entry->m_textureName;
    co_await Until([&] { return entry->m_location != eLocation::UNKNOWN; });
    if (entry->m_location == eLocation::MISSING || entry->m_location == eLocation::BLOCKED) {
        callback(name, nullptr);
        co_return;
    }
    // Another task may be loading the same entry. If it succeeds, its texture is used; if it
    // fails, this task makes its own attempt.
    co_await Until([&] { return entry->m_loadState != eLoadState::LOADING; });
    if (entry->m_loadState == eLoadState::LOADED) {
        callback(name, entry->m_texture);
        co_return;
    }
    // Set before the download's wait, so that tasks arriving meanwhile stop at the wait above.
    entry->m_loadState = eLoadState::LOADING;
    TexturePtr texture;
    if (entry->m_location == eLocation::RESOURCES) {
        texture = Assets::Load<Texture>(ResourcePath(name));
    } else if (entry->m_location == eLocation::CACHE) {
        texture = ReadCached(CachePath(name, entry->m_compressed), entry->m_compressed);
    } else if (const auto request = Download(name, entry->m_compressed)) {
        co_await Until([&] { return request->isDone(); });
        if (request->error().empty()) texture = Decode(request->Bytes(), entry->m_compressed);
    }
    // A failed load goes back to UNLOADED, so the next request tries again.
    entry->m_loadState = texture ? eLoadState::LOADED : eLoadState::UNLOADED;
    entry->m_texture = texture;
    callback(name, texture);
}

bool TextureManager::IsLoaded(const std::string& textureName) const
{
    const Entry entry = Find(textureName);
    return entry && entry->m_loadState == eLoadState::LOADED;
}

bool TextureManager::IsTextureAvailableLocally(const std::string& textureName) const
{
    const Entry entry = Find(textureName);
    // False while the search is still running, and for a texture that could be found on the server
    // but not stored.
    return entry && (entry->m_location == eLocation::RESOURCES || entry->m_location == eLocation::CACHE);
}

bool TextureManager::IsBusy() const
{
    // Before Init, an entry that isn't built in stays UNKNOWN and keeps this true.
    return std::ranges::any_of(m_catalog, [](const auto& one) {
        return one.second->m_location == eLocation::UNKNOWN || one.second->m_loadState == eLoadState::LOADING;
    });
}

size_t TextureManager::GetManagedTexMemory() const
{
    size_t bytes = 0;
    // Counts what the catalog holds. GetTotalTexMemory goes through all loaded assets instead, and
    // gives 0 when its verbose block is skipped.
    for (const auto& [name, entry] : m_catalog)
        if (entry->m_texture) bytes += entry->m_texture->Bytes();
    return bytes;
}

size_t TextureManager::GetTotalTexMemory()
{
    size_t bytes = 0;
    IF_VERBOSE
    {
        for (const auto& asset : Assets::Loaded())
            if (const auto* texture = dynamic_cast<const Texture*>(asset.get())) bytes += texture->Bytes();
    }
    return bytes;
}

// Changes

void TextureManager::UnloadTexture(const std::string& textureName)
{
    const Entry entry = Find(textureName);
    // Listeners hear of an unloading only if there was a loaded texture.
    if (!entry || entry->m_loadState != eLoadState::LOADED) return;
    entry->m_texture.reset();
    // Changed before the event, so that a listener who asks for the texture again starts a new
    // load.
    entry->m_loadState = eLoadState::UNLOADED;
    (*TextureUnloaded)(textureName);
}

void TextureManager::UnloadAllTextures()
{
    // The names are copied first, since a listener of the unloading may request a new texture and
    // so change the catalog during the loop.
    std::vector<std::string> names;
    for (const auto& [name, entry] : m_catalog) names.push_back(name);
    for (const std::string& name : names) UnloadTexture(name);
}

void TextureManager::BlockTexture(const std::string& textureName, float days)
{
    engine::DeleteFile(CachePath(textureName, false));
    m_blockedTextures[textureName] = UtcNow() + days * DAY;
    // Marked before the unloading is announced, so a listener who loads it again gets no texture.
    if (const Entry entry = Find(textureName)) entry->m_location = eLocation::BLOCKED;
    SaveBlockList();
    UnloadTexture(textureName);
}

void TextureManager::SaveBlockList() const
{
    const engine::Value list = engine::Value::NewObject();
    for (const auto& [name, until] : m_blockedTextures) list.Set(name, until);
    engine::Preferences::Current().SetText(BLOCK_LIST, engine::WriteJson(list));
}

void TextureManager::ResetMissingTexture(const std::string& textureName)
{
    const Entry entry = Find(textureName);
    // Limited to MISSING, so a search that is under way isn't doubled. Back at UNKNOWN, the entry
    // makes new loads wait for the fresh search.
    if (!entry || entry->m_location != eLocation::MISSING) return;
    entry->m_location = eLocation::UNKNOWN;
    StartTask(FindTexture(entry));
}

void TextureManager::AddTexture(const std::string& textureName, const TexturePtr& texture)
{
    const std::vector<uint8_t> png = texture->GetPixels().ToPng();
    const Entry entry = GetDefinition(textureName);
    // What isn't stored comes from the server again, once it has been unloaded.
    entry->m_location = SaveTextureToCache(textureName, {png.begin(), png.end()}, false) ? eLocation::CACHE : eLocation::WEB;
    entry->m_compressed = false;
    entry->m_loadState = eLoadState::LOADED;
    // A texture of its own, made from the pixels, so the entry doesn't depend on the caller's. The
    // event then tells listeners that what they had under this name no longer holds.
    entry->m_texture = Texture::Create(texture->GetPixels());
    (*TextureUnloaded)(textureName);
}

void TextureManager::AddTexture(const std::string& textureName, const std::string& imageBytes)
{
    // Unlike the other AddTexture, this one gives up when the bytes can't be stored, and it raises
    // no event.
    if (!SaveTextureToCache(textureName, imageBytes, false)) return;
    const Entry entry = GetDefinition(textureName);
    // A built-in texture keeps precedence: the file has been written, but the entry stays as it
    // is.
    if (entry->m_location == eLocation::RESOURCES) return;
    entry->m_location = eLocation::CACHE;
    entry->m_compressed = false;
    entry->m_texture = Decode(imageBytes, false);
    // Bytes that can't be decoded leave the entry in the cache but unloaded.
    entry->m_loadState = entry->m_texture ? eLoadState::LOADED : eLoadState::UNLOADED;
}

const bool TextureManager::FolderExpiry::g_described = engine::Describe<FolderExpiry>("TextureManager.FolderExpiry")
                                                           .Set<&FolderExpiry::m_folder>("folder")
                                                           .Set<&FolderExpiry::m_expiryInDays>("days");

const bool TextureManager::g_described = engine::Describe<TextureManager>("TextureManager")
                                             .Set<&TextureManager::m_defaultExpiryInDays>("days")
                                             .Set<&TextureManager::m_folderExpiry>("expiry");
