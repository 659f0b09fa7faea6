/*
 * Settles on one folder for a world: the one that its options name, locked against a second game,
 * or else a temporary one that is removed again in the destructor. The lock hangs on an open
 * descriptor of the folder, so the system lifts it even when the game crashes.
 */
#include "engine/storage/PlayerFolder.h"
#include "engine/storage/Files.h"
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <sys/file.h>
#include <system_error>
#include <unistd.h>

namespace engine {

namespace {

class Folder {
public:
    Folder() : m_path(World::Current().Options().playerFolder), m_isPassing(m_path.empty())
    {
        if (!m_isPassing) {
            while (m_path.size() > 1 && m_path.ends_with('/')) m_path.pop_back();
            MakeFolder(m_path);
            m_lock = open(m_path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
            if (flock(m_lock, LOCK_EX | LOCK_NB) && errno == EWOULDBLOCK) {
                // The destructor doesn't run when the constructor throws.
                close(m_lock);
                throw std::runtime_error(fmt::format("Another game is still open and uses {}. Close it first.", m_path));
            }
            // Only under the lock: without it, this could delete files that another game is still
            // writing.
            DeleteLeftovers(m_path);
            return;
        }
        m_path = (std::filesystem::temp_directory_path() / "sevenlanes-XXXXXX").string();
        // mkdtemp writes the chosen name into m_path itself, in place of the six X.
        if (!mkdtemp(m_path.data())) throw std::system_error(errno, std::generic_category(), m_path);
    }
    ~Folder()
    {
        if (m_lock >= 0) close(m_lock);
        std::error_code error;
        if (m_isPassing) std::filesystem::remove_all(m_path, error);
    }
    Folder(const Folder&) = delete;
    const std::string& Path() const { return m_path; }

private:
    // Stays declared before m_isPassing, which is initialised from it.
    std::string m_path;
    bool m_isPassing;
    int m_lock = -1;
};

const WorldLocal<Folder> g_folder;

}

std::string UserDataFolder()
{
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && *data == '/') return std::string(data) + "/sevenlanes"; // a relative one is to be ignored
    const char* home = std::getenv("HOME");
    return std::string(home ? home : "") + "/.local/share/sevenlanes";
}

std::string PlayerFolder() { return g_folder->Path(); }

std::string WhyNothingIsKept() { return WhyNothingFits(PlayerFolder()); }

}
