#pragma once
// What is loaded from a content file once and shared: textures, sounds, clips, graphs, materials, texts.
//
// A kind of asset says where its files lie and how one is made:
//     const bool Clip::g_kind = Assets::AddKind<Clip>({{"", "clips/", {".xml"}}}, &Clip::FromFile);
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace engine {

class Asset {
public:
    virtual ~Asset() = default;
    const std::string& Path() const { return m_path; } // as it was asked for, cleaned
    virtual size_t Bytes() const { return 0; }         // of memory, for kinds that can be large
private:
    friend class Assets;
    std::string m_path;
};

class Assets {
public:
    struct Place {
        std::string m_prefix, m_folder; // "Textures/" is looked for in "pictures/"
        std::vector<std::string> m_endings;
    };

    // Loaded once in each world. None when there is no such file, or none of this kind.
    template <class T> static std::shared_ptr<T> Load(std::string_view path) { return std::static_pointer_cast<T>(Load(typeid(T), path)); }
    template <class T> static bool AddKind(std::vector<Place> places, std::shared_ptr<T> (*make)(const std::string& file))
    {
        return AddKind(typeid(T), std::move(places), [make](const std::string& file) -> std::shared_ptr<Asset> { return make(file); });
    }
    static void ReleaseUnused(); // what nobody holds any more
    static std::vector<std::shared_ptr<const Asset>> Loaded();

    // One kind of slash, and ".." worked out; empty when it leaves the folder that it starts from.
    static std::string CleanPath(std::string_view path);
    // The same for every way to write a path, for whoever keeps what was loaded from it.
    static std::string KeyOf(std::string_view path);
    // A file of the content, without regard to case; empty when there is none.
    static std::string FindFile(std::string_view folder, std::string_view path, const std::vector<std::string>& endings);

private:
    using Maker = std::function<std::shared_ptr<Asset>(const std::string& file)>; // a fault in the file throws a ContentError
    static std::shared_ptr<Asset> Load(const std::type_info& kind, std::string_view path);
    static bool AddKind(const std::type_info& kind, std::vector<Place> places, Maker make);
};

}
