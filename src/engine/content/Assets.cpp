#include "engine/content/AddedFiles.h"
#include "engine/core/Asset.h"
#include "engine/core/Scratch.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include <filesystem>
#include <fmt/format.h>

namespace engine {

namespace files = std::filesystem;

struct AssetKind {
    std::vector<Assets::Place> m_places;
    std::function<std::shared_ptr<Asset>(const std::string&)> m_make;
};
static std::unordered_map<const std::type_info*, AssetKind>& Kinds() // complete before the first world
{
    static std::unordered_map<const std::type_info*, AssetKind> g_kinds;
    return g_kinds;
}

struct ByKindAndPath { // without regard to the letter case of the path
    using is_transparent = void;
    using Key = std::pair<const std::type_info*, std::string_view>;
    bool operator()(const Key& a, const Key& b) const
    {
        if (a.first != b.first) return std::less()(a.first, b.first);
        return std::ranges::lexicographical_compare(a.second, b.second, {}, &ByKindAndPath::Lower, &ByKindAndPath::Lower);
    }
    static char Lower(char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter + ('a' - 'A')) : letter; }
};
static const WorldLocal<std::map<std::pair<const std::type_info*, std::string>, std::shared_ptr<Asset>, ByKindAndPath>> g_loaded;

using FilesByKey = std::unordered_map<std::string, std::string>; // by their paths in lower case

struct FileIndex {
    std::string m_added;                         // the folder that comes before the content
    std::map<std::string, FilesByKey> m_folders; // each read when a path isn't found as it was written
    FilesByKey m_found;                          // by path and first ending: what was found once is asked for again and again
};
static const WorldLocal<FileIndex> g_index;

bool Assets::AddKind(const std::type_info& kind, std::vector<Place> places, Maker make)
{
    Kinds()[&kind] = {std::move(places), std::move(make)};
    return true;
}

std::string Assets::CleanPath(std::string_view path)
{
    std::string clean;
    clean.reserve(path.size());
    Scratch<std::string_view> parts;
    while (!path.empty()) {
        const size_t end = std::min(path.find_first_of("/\\"), path.size());
        const std::string_view part = path.substr(0, end);
        path.remove_prefix(std::min(end + 1, path.size()));
        if (part.empty() || part == ".") continue;
        if (part != "..")
            parts.push_back(part);
        else if (parts.empty())
            return {};
        else
            parts.pop_back();
    }
    for (const std::string_view part : parts) clean.append(clean.empty() ? "" : "/").append(part);
    return clean;
}

std::string Assets::KeyOf(std::string_view path) { return LowerCase(CleanPath(path)); }

static const FilesByKey& AllFiles(const std::string& root)
{
    const auto [folder, isNew] = g_index->m_folders.try_emplace(root);
    std::error_code error;
    if (isNew)
        for (const auto& entry : files::recursive_directory_iterator(root, error))
            if (entry.is_regular_file(error))
                folder->second.emplace(LowerCase(entry.path().lexically_relative(root).generic_string()), entry.path().string());
    return folder->second;
}

static std::string LookFor(std::string_view folder, std::string_view path, const std::vector<std::string>& endings)
{
    const WorldOptions& options = World::Current().Options();
    std::vector<std::string> roots;
    for (const std::string& root : {g_index->m_added, options.content, options.builtContent})
        if (!root.empty()) roots.push_back(root);
    std::error_code error;
    for (const std::string& root : roots)
        for (const std::string& ending : endings)
            if (std::string file = fmt::format("{}/{}{}{}", root, folder, path, ending); files::is_regular_file(file, error)) return file;
    for (const std::string& ending : endings) {
        const std::string key = LowerCase(std::string(folder).append(path).append(ending));
        for (const std::string& root : roots) {
            const FilesByKey& all = AllFiles(root);
            if (const auto found = all.find(key); found != all.end()) return found->second;
        }
    }
    return {};
}

std::string Assets::FindFile(std::string_view folder, std::string_view path, const std::vector<std::string>& endings)
{
    if (path.empty() || endings.empty()) return {};
    std::string key = std::string(folder).append(path).append(endings.front());
    if (const auto found = g_index->m_found.find(key); found != g_index->m_found.end()) return found->second;
    std::string file = LookFor(folder, path, endings);
    if (!file.empty()) g_index->m_found.emplace(std::move(key), file);
    return file;
}

void UseAddedFiles(const std::string& folder, const std::vector<std::string>& changed)
{
    g_index->m_added = folder;
    g_index->m_folders.erase(folder);
    g_index->m_found.clear();
    for (const std::string& file : changed) {
        const std::string path = Assets::KeyOf(file.substr(0, file.rfind('.'))), name = path.substr(std::min(path.find('/'), path.size()));
        if (name.empty()) continue; // it lies in none of the content's folders
        std::erase_if(*g_loaded, [&](const auto& entry) { return ('/' + Assets::KeyOf(entry.first.second)).ends_with(name); });
    }
}

std::shared_ptr<Asset> Assets::Load(const std::type_info& kind, std::string_view path)
{
    if (const auto held = g_loaded->find(ByKindAndPath::Key(&kind, path)); held != g_loaded->end()) return held->second;
    const auto known = Kinds().find(&kind);
    const std::string clean = CleanPath(path);
    if (known == Kinds().end() || clean.empty()) return nullptr;
    if (clean != path) return Load(kind, clean);
    std::shared_ptr<Asset> asset;
    for (const Place& place : known->second.m_places) {
        if (!clean.starts_with(place.m_prefix)) continue;
        const std::string file = FindFile(place.m_folder, std::string_view(clean).substr(place.m_prefix.size()), place.m_endings);
        if (file.empty()) continue;
        asset = known->second.m_make(file);
        if (asset) asset->m_path = clean;
        break;
    }
    return (*g_loaded)[{&kind, clean}] = asset;
}

std::vector<std::shared_ptr<const Asset>> Assets::Loaded()
{
    std::vector<std::shared_ptr<const Asset>> all;
    for (const auto& [key, asset] : *g_loaded)
        if (asset) all.push_back(asset);
    return all;
}

void Assets::ReleaseUnused()
{
    size_t before;
    do { // one asset may hold another
        before = g_loaded->size();
        std::erase_if(*g_loaded, [](const auto& entry) { return entry.second.use_count() <= 1; });
    } while (g_loaded->size() != before);
}

}
