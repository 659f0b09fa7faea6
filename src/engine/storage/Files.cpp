/*
 * Reads, writes, lists and removes files through thin wrappers over POSIX calls and
 * std::filesystem. WriteFile fills a fresh file beside the target and renames it over the old one.
 * MakeAside names these files and DeleteLeftovers finds them by the same pattern, so the two must
 * change together. OpenFile closes its descriptor when it goes out of scope and turns failed calls
 * into exceptions that carry errno and the path.
 */
#include "engine/storage/Files.h"
#include "engine/core/Asset.h"
#include <atomic>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <fnmatch.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace engine {

static constexpr const char* ENDING_ASIDE = ".new";

namespace {

[[noreturn]] void Fail(const std::string& path) { throw std::system_error(errno, std::generic_category(), path); }

class OpenFile {
public:
    OpenFile(const std::string& path, int flags, mode_t mode = 0) : m_path(path), m_file(open(path.c_str(), flags | O_CLOEXEC, mode))
    {
        if (m_file < 0) Fail(path);
    }
    ~OpenFile() { close(m_file); }
    OpenFile(const OpenFile&) = delete;

    size_t Size() const
    {
        struct stat facts;
        if (fstat(m_file, &facts)) Fail(m_path);
        return size_t(facts.st_size);
    }
    size_t Read(char* bytes, size_t count)
    {
        ssize_t done;
        while ((done = read(m_file, bytes, count)) < 0)
            if (errno != EINTR) Fail(m_path);
        return size_t(done);
    }
    void Write(std::string_view bytes)
    {
        // A call may take only a part of the bytes; the rest goes round again, as does a call that
        // a signal interrupted.
        while (!bytes.empty()) {
            const ssize_t done = write(m_file, bytes.data(), bytes.size());
            if (done >= 0)
                bytes.remove_prefix(size_t(done));
            else if (errno != EINTR)
                Fail(m_path);
        }
    }
    void Flush()
    {
        if (fsync(m_file)) Fail(m_path);
    }
    void Cut(size_t size)
    {
        if (ftruncate(m_file, off_t(size))) Fail(m_path);
    }

private:
    const std::string m_path;
    int m_file;
};

// Makes a new file beside, under a name that nobody uses: not even a file that was left by a program of the same number.
std::string MakeAside(const std::string& path, mode_t mode)
{
    static std::atomic<uint32_t> g_count;
    while (true) {
        const std::string aside = fmt::format("{}.{}-{}{}", path, getpid(), ++g_count, ENDING_ASIDE);
        // O_EXCL makes the check and the creation one step; when the name is taken, the next count
        // is tried.
        const int file = open(aside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
        if (file >= 0) {
            close(file);
            return aside;
        }
        if (errno != EEXIST) Fail(path);
    }
}

// A new or renamed file is an entry of its folder, which needs an fsync of its own to outlast a
// loss of power.
void FlushFolderOf(const std::string& path)
{
    const std::string folder = std::filesystem::path(path).parent_path().string();
    OpenFile(folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY).Flush();
}

}

std::string ReadFile(const std::string& path)
{
    OpenFile file(path, O_RDONLY);
    std::string bytes(file.Size() + 1, '\0'); // one more, to see the end; files without a size of their own grow from there
    size_t length = 0;
    // A file of 100 bytes gets room for 101: the first read takes 100, the next finds the end. One
    // that reports 0 starts with 1 byte and grows to 4096, then 8192. There must be room left at
    // each read, as a read of 0 bytes would look like the end.
    while (const size_t count = file.Read(bytes.data() + length, bytes.size() - length)) {
        length += count;
        if (length == bytes.size()) bytes.resize(std::max<size_t>(4096, length * 2));
    }
    bytes.resize(length);
    return bytes;
}

void WriteFile(const std::string& path, std::string_view bytes, eWrite kind)
{
    const bool isOwn = kind == eWrite::Private || kind == eWrite::Secret, lasts = kind == eWrite::Lasting || kind == eWrite::Secret;
    // The mode is set at creation, so that a secret is at no moment readable by others. The umask
    // still narrows 0666: 022 makes it 0644.
    const std::string aside = MakeAside(path, isOwn ? 0600 : 0666);
    try {
        {
            OpenFile file(aside, O_WRONLY);
            file.Write(bytes);
            // Must come before the rename: otherwise a loss of power could leave the name on a
            // file whose bytes never reached the disk.
            if (lasts) file.Flush();
        }
        MoveFile(aside, path);
        if (lasts) FlushFolderOf(path);
    } catch (...) {
        unlink(aside.c_str());
        throw;
    }
}

void AppendToFile(const std::string& path, std::string_view bytes)
{
    OpenFile file(path, O_WRONLY | O_APPEND | O_CREAT, 0600);
    // The length to fall back to on failure. This needs a single writer: the cut would also take
    // bytes that another one has added since.
    const size_t before = file.Size();
    try {
        file.Write(bytes);
        file.Flush();
        if (before == 0) FlushFolderOf(path);
    } catch (const std::system_error&) {
        file.Cut(before);
        throw;
    }
}

void MoveFile(const std::string& from, const std::string& to)
{
    if (std::rename(from.c_str(), to.c_str())) Fail(to);
}

void DeleteFile(const std::string& path)
{
    // ENOTDIR means that a part of the path is itself a file, so nothing can lie below it.
    if (unlink(path.c_str()) && errno != ENOENT && errno != ENOTDIR) Fail(path);
}

std::string PutAside(const std::string& path)
{
    std::string aside = path + ".broken";
    // Earlier ones are kept: the third damaged file ends in ".broken-3".
    for (int number = 2; FileExists(aside); ++number) aside = fmt::format("{}.broken-{}", path, number);
    MoveFile(path, aside);
    return aside;
}

void DeleteLeftovers(const std::string& folder)
{
    // Matches names such as "preferences.812-1.new"; a file that is to stay must not be called so.
    for (const std::string& file : ListFiles(folder, std::string("*.*-*") + ENDING_ASIDE, eFolders::AllBelow)) DeleteFile(file);
}

void MakeFolder(const std::string& path) { std::filesystem::create_directories(path); }

bool FileExists(const std::string& path)
{
    std::error_code error;
    return std::filesystem::is_regular_file(path, error);
}

int64_t FileSize(const std::string& path)
{
    struct stat facts;
    return stat(path.c_str(), &facts) ? -1 : int64_t(facts.st_size);
}

double FileWritten(const std::string& path)
{
    struct stat facts;
    return stat(path.c_str(), &facts) ? 0 : double(facts.st_mtim.tv_sec) + double(facts.st_mtim.tv_nsec) * 1e-9;
}

template <class Iterator> static void List(const std::string& folder, const std::string& pattern, std::vector<std::string>& found)
{
    for (const auto& entry : Iterator(folder, std::filesystem::directory_options::skip_permission_denied)) {
        std::error_code error; // of a file that has gone meanwhile
        // fnmatch returns 0 for a match. It sees the bare name, without the folders above it.
        if (entry.is_regular_file(error) && !fnmatch(pattern.c_str(), entry.path().filename().c_str(), FNM_NOESCAPE))
            found.push_back(entry.path().string());
    }
}

std::vector<std::string> ListFiles(const std::string& folder, const std::string& pattern, eFolders folders)
{
    std::string plain; // only "*" and "?" are wildcards here
    // A set that holds just the bracket stands for the bracket itself: "a[1]*" becomes "a[[]1]*".
    for (const char c : pattern) c == '[' ? plain += "[[]" : plain += c;
    std::vector<std::string> found;
    if (folders == eFolders::AllBelow)
        List<std::filesystem::recursive_directory_iterator>(folder, plain, found);
    else
        List<std::filesystem::directory_iterator>(folder, plain, found);
    std::ranges::sort(found);
    return found;
}

StorageSpace SpaceAt(const std::string& path)
{
    const std::filesystem::space_info space = std::filesystem::space(path);
    return {int64_t(space.available), int64_t(space.capacity)};
}

// Finds out by writing a trial file and deleting it. The name "room" is therefore taken in this
// folder: a file called so would be replaced and lost.
std::string WhyNothingFits(const std::string& folder)
try {
    constexpr size_t ROOM = 1 << 20; // bytes that a player's files may need
    const std::string file = folder + "/room";
    WriteFile(file, std::string(ROOM, ' '));
    DeleteFile(file);
    return {};
} catch (const std::system_error& error) {
    return error.code().message();
}

std::string PathInside(const std::string& folder, std::string_view name)
{
    // System calls end a path at its first zero byte, so the name that was checked would not be
    // the one that is opened.
    if (name.find('\0') != name.npos) return {};
    const std::string clean = Assets::CleanPath(name);
    return clean.empty() ? clean : folder + "/" + clean;
}

}
