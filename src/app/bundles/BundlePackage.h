#pragma once
// What the game server adds to the content that came with the game: bundles of pictures, sounds and texts, of a season for instance. A
// catalogue tells which files belong to which keys, and how large they are. They lie in a folder of the player and come before the game's own
// of the same name. Nothing is used that isn't, to the last byte, what the catalogue names.
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class HttpRequest;

class BundlePackage {
public:
    struct File {
        std::string path, digest; // "pictures/LoadingScreens/LoadingScreen_01.svg"
        int64_t size = 0;
        bool isHere = false;
    };
    using Keys = std::vector<std::string>;

    // Reads the catalogue that was kept last from that address; without one, nothing is added. Throws when it makes no sense.
    void Initialise(const std::string& catalogueUrl);
    void UseCatalogue(const std::string& text); // and keeps it; throws likewise, and then the old one stays
    const std::string& CatalogueHash() const { return m_hash; }

    std::vector<File> GetMissing(const Keys& keys) const;  // without those that are here already
    void Keep(const File& file, const std::string& bytes); // throws when they are something else
    void Clear(const Keys& keys);

    // Something beside the bundles, such as a catalogue, which the next Initialise reads.
    static void CacheFile(const std::string& url, const std::string& bytes);

private:
    struct Bundle {
        Keys keys;
        std::vector<std::string> paths;
        bool IsFor(const Keys& wanted) const;
    };
    void Read(const std::string& text);
    void TidyUp();
    std::string m_catalogueFile;
    std::vector<Bundle> m_bundles;
    std::map<std::string, File> m_files; // of all bundles, by path
    std::string m_hash;                  // of the catalogue; empty without one
};

// Fetches what some keys still miss, one file after the other.
class BundleDownload {
public:
    BundleDownload(BundlePackage& package, const BundlePackage::Keys& keys, std::string folderUrl);
    bool IsDone(); // goes on with it, so it is asked in every frame
    const std::string& Error() const { return m_error; }
    float PercentComplete() const { return m_size ? float(m_loaded) / float(m_size) : 1; } // 0 to 1

private:
    BundlePackage& m_package;
    const std::string m_folderUrl;
    std::vector<BundlePackage::File> m_missing;
    std::shared_ptr<HttpRequest> m_request;
    std::string m_error;
    int64_t m_size = 0, m_loaded = 0;
};
