#include "app/bundles/BundlePackage.h"
#include "engine/content/AddedFiles.h"
#include "engine/core/Asset.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "foundation/codecs/hmac.h"
#include "server/http/HttpRequest.h"
#include <fmt/format.h>

using engine::Assets, engine::Value;

static std::string CacheFolder() { return engine::PlayerFolder() + "/bundles"; }
static std::string FilesFolder() { return CacheFolder() + "/files"; }

// Under the last part of its address
static std::string CachedFile(const std::string& url)
{
    const std::string path = engine::PathInside(CacheFolder(), url.substr(url.rfind('/') + 1));
    if (path.empty()) throw std::runtime_error(fmt::format("{} names no file", url));
    return path;
}

void BundlePackage::CacheFile(const std::string& url, const std::string& bytes)
{
    engine::MakeFolder(CacheFolder());
    engine::WriteFile(CachedFile(url), bytes, engine::eWrite::Private);
}

bool BundlePackage::Bundle::IsFor(const Keys& wanted) const
{
    return std::ranges::any_of(keys, [&](const std::string& key) { return std::ranges::find(wanted, key) != wanted.end(); });
}

// Only what is looked at, read or heard, and only inside its folder.
static bool IsAllowed(const std::string& path)
{
    static constexpr std::pair<std::string_view, std::string_view> KINDS[] = {
        {"pictures/", ".svg"}, {"pictures/", ".png"}, {"pictures/", ".jpg"}, {"sounds/", ".ogg"}, {"texts/", ".txt"}};
    return Assets::CleanPath(path) == path && path.find('\0') == path.npos &&
           std::ranges::any_of(KINDS, [&](const auto& kind) { return path.starts_with(kind.first) && path.ends_with(kind.second); });
}

static BundlePackage::File ReadEntry(const Value& entry)
{
    constexpr int64_t LARGEST = 1 << 24; // bytes
    BundlePackage::File file{.path = entry["path"].ToText(), .digest = entry["digest"].ToText(), .size = entry["size"].ToInt64()};
    const bool isDigest = file.digest.size() == 64 && file.digest.find_first_not_of("0123456789abcdef") == file.digest.npos;
    if (!IsAllowed(file.path) || !isDigest || file.size < 1 || file.size > LARGEST)
        throw std::runtime_error(fmt::format("the catalogue names a file that no bundle may hold: {}", file.path));
    return file;
}

void BundlePackage::Read(const std::string& text)
{
    const Value catalogue = engine::ReadJson(text);
    if (!catalogue["bundles"].IsList()) throw std::runtime_error("the catalogue makes no sense");
    std::vector<Bundle> bundles;
    std::map<std::string, File> files;
    for (const Value& entry : catalogue["bundles"].Items()) {
        Bundle& bundle = bundles.emplace_back();
        for (const Value& key : entry["keys"].Items()) bundle.keys.push_back(key.ToText());
        for (const Value& one : entry["files"].Items()) {
            const File file = ReadEntry(one);
            bundle.paths.push_back(file.path);
            files[file.path] = file;
        }
    }
    m_bundles = std::move(bundles);
    m_files = std::move(files);
    m_hash = ZT::hmac::Digest(text);
}

static bool IsWhole(const BundlePackage::File& file, std::string_view bytes)
{
    return int64_t(bytes.size()) == file.size && ZT::hmac::Digest(bytes) == file.digest;
}

// What is no longer in the catalogue goes, and so does what has been damaged.
void BundlePackage::TidyUp()
{
    const std::string folder = FilesFolder();
    engine::MakeFolder(folder);
    std::vector<std::string> found;
    for (const std::string& file : engine::ListFiles(folder, "*", engine::eFolders::AllBelow)) {
        const std::string path = found.emplace_back(file.substr(folder.size() + 1));
        const auto known = m_files.find(path);
        if (known != m_files.end() && IsWhole(known->second, engine::ReadFile(file)))
            known->second.isHere = true;
        else
            engine::DeleteFile(file);
    }
    engine::UseAddedFiles(folder, found);
}

void BundlePackage::Initialise(const std::string& catalogueUrl)
{
    m_catalogueFile = CachedFile(catalogueUrl);
    if (!engine::FileExists(m_catalogueFile)) return;
    Read(engine::ReadFile(m_catalogueFile));
    TidyUp();
}

void BundlePackage::UseCatalogue(const std::string& text)
{
    Read(text);
    TidyUp();
    engine::WriteFile(m_catalogueFile, text, engine::eWrite::Private);
}

std::vector<BundlePackage::File> BundlePackage::GetMissing(const Keys& keys) const
{
    std::map<std::string, File> missing; // two bundles may share a file
    for (const Bundle& bundle : m_bundles) {
        if (!bundle.IsFor(keys)) continue;
        for (const std::string& path : bundle.paths)
            if (const File& file = m_files.at(path); !file.isHere) missing[path] = file;
    }
    std::vector<File> files;
    for (const auto& [path, file] : missing) files.push_back(file);
    return files;
}

void BundlePackage::Keep(const File& file, const std::string& bytes)
{
    const auto known = m_files.find(file.path);
    if (known == m_files.end() || known->second.digest != file.digest) throw std::runtime_error(file.path + " has left the catalogue");
    if (!IsWhole(file, bytes)) throw std::runtime_error(file.path + " isn't what the catalogue names");
    const std::string path = engine::PathInside(FilesFolder(), file.path);
    engine::MakeFolder(path.substr(0, path.rfind('/')));
    engine::WriteFile(path, bytes, engine::eWrite::Private);
    known->second.isHere = true;
    engine::UseAddedFiles(FilesFolder(), {file.path});
}

void BundlePackage::Clear(const Keys& keys)
{
    std::vector<std::string> gone;
    for (const Bundle& bundle : m_bundles) {
        if (!bundle.IsFor(keys)) continue;
        for (const std::string& path : bundle.paths) {
            engine::DeleteFile(engine::PathInside(FilesFolder(), path));
            m_files.at(path).isHere = false;
            gone.push_back(path);
        }
    }
    if (!gone.empty()) engine::UseAddedFiles(FilesFolder(), gone);
}

BundleDownload::BundleDownload(BundlePackage& package, const BundlePackage::Keys& keys, std::string folderUrl)
    : m_package(package), m_folderUrl(std::move(folderUrl)), m_missing(package.GetMissing(keys))
{
    for (const BundlePackage::File& file : m_missing) m_size += file.size;
}

bool BundleDownload::IsDone()
{
    while (!m_missing.empty() && m_error.empty()) {
        const BundlePackage::File& file = m_missing.back();
        if (!m_request) {
            m_request = std::make_shared<HttpRequest>(m_folderUrl + file.digest);
            m_request->Send();
        }
        if (!m_request->isDone()) return false;
        const auto answer = std::exchange(m_request, nullptr);
        m_error = answer->error();
        if (!m_error.empty()) break;
        try {
            m_package.Keep(file, answer->Bytes());
        } catch (const std::exception& fault) { // also when the disk is full
            m_error = fault.what();
            break;
        }
        m_loaded += file.size;
        m_missing.pop_back();
    }
    return true;
}
