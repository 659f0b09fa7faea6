#include "app/boot/ObbManager.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <filesystem>

namespace files = std::filesystem;

void ObbManager::DownloadObb()
{
    if (m_state == eState::DOWNLOADING || m_state == eState::READY) return;
    if (m_file.empty()) {
        m_state = eState::ERROR;
        return;
    }
    const std::string folder = engine::PlayerFolder() + "/expansion";
    const std::string path = folder + "/" + m_file;
    engine::MakeFolder(folder);
    if (!engine::FileExists(path)) engine::WriteFile(path, "", engine::eWrite::Private);
    DeleteOldFiles(path);
    m_state = eState::READY;
}

void ObbManager::DeleteOldFiles(const std::string& mainPath)
{
    const files::path main = mainPath;
    std::error_code error;
    std::vector<files::path> old;
    for (files::recursive_directory_iterator at(main.parent_path(), error), end; !error && at != end; at.increment(error))
        if (at->path().extension() == ".obb" &&
            engine::LowerCase(at->path().filename().string()) != engine::LowerCase(main.filename().string()))
            old.push_back(at->path());
    for (const files::path& file : old) files::remove(file, error); // one that stays does no harm
}

const bool ObbManager::g_described = engine::Describe<ObbManager>("ObbManager").Set<&ObbManager::m_file>("file");
