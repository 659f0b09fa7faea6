#include "engine/device/Machine.h"
#include "engine/core/Utf8.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <cstdlib>
#include <fmt/format.h>
#include <random>
#include <sched.h>
#include <sys/utsname.h>
#include <unistd.h>

namespace engine {

static const WorldLocal<Machine> g_machine;
Machine& Machine::Current() { return *g_machine; }

bool IsDrawnByProcessor(std::string_view cardName)
{
    const std::string card = LowerCase(std::string(cardName));
    return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "swrast"},
                               [&](const char* name) { return card.find(name) != std::string::npos; });
}

// The system's own files: one line, or lines of "name: value" and "name=value".
static std::string SystemFile(const char* path)
{
    if (!FileExists(path)) return {};
    try {
        return ReadFile(path);
    } catch (const std::exception&) { // some are kept from ordinary users
        return {};
    }
}

static constexpr std::string_view BLANKS = " \t\r\n\""; // some values stand in quotation marks

static std::string Entry(std::string_view text, std::string_view name, char separator)
{
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        const size_t end = line.find(separator);
        if (end != line.npos && Trimmed(line.substr(0, end)) == name) return std::string(Trimmed(line.substr(end + 1), BLANKS));
    }
    return {};
}

static int64_t MemoryEntry(std::string_view name) // "16277216 kB"
{
    return std::strtoll(Entry(SystemFile("/proc/meminfo"), name, ':').c_str(), nullptr, 10) * 1024;
}

static std::string Known(std::string_view text) { return std::string(text.empty() ? "Unknown" : text); }

static std::string DescribeSystem()
{
    utsname names{};
    uname(&names);
    const std::string_view release = names.release; // "6.1.0-18-amd64"
    const std::string_view number = release.substr(0, release.find_first_not_of("0123456789", release.find('.') + 1));
    return fmt::format("{} {} / {}", names.sysname, number, Known(Entry(SystemFile("/etc/os-release"), "PRETTY_NAME", '=')));
}

std::string Machine::Name() const
{
    char name[256] = {};
    gethostname(name, sizeof name - 1);
    return name;
}

const std::string& Machine::Maker() const
{
    static const std::string g_maker = Known(Trimmed(SystemFile("/sys/class/dmi/id/sys_vendor")));
    return g_maker;
}

const std::string& Machine::Model() const
{
    static const std::string g_model = Known(Trimmed(SystemFile("/sys/class/dmi/id/product_name")));
    return g_model;
}

const std::string& Machine::System() const
{
    static const std::string g_system = DescribeSystem();
    return g_system;
}

const std::string& Machine::Processor() const
{
    static const std::string g_processor = Known(Entry(SystemFile("/proc/cpuinfo"), "model name", ':'));
    return g_processor;
}

int Machine::ProcessorCount() const
{
    cpu_set_t set;
    return sched_getaffinity(0, sizeof set, &set) ? int(sysconf(_SC_NPROCESSORS_ONLN)) : CPU_COUNT(&set);
}

int64_t Machine::Memory() const { return int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE); }
int64_t Machine::FreeMemory() const { return MemoryEntry("MemAvailable"); }

int64_t Machine::UsedMemory() const
{
    const std::string pages = SystemFile("/proc/self/statm"); // all, resident, shared ...
    const size_t second = pages.find(' ');
    return second == pages.npos ? 0 : std::strtoll(pages.c_str() + second, nullptr, 10) * sysconf(_SC_PAGESIZE);
}

static std::string LocaleName() // "de_AT.UTF-8"; "C" is nobody's language
{
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* name = std::getenv(variable); name && *name) return name;
    return {};
}

std::string Machine::Language() const
{
    const std::string name = LocaleName();
    const std::string language = name.substr(0, name.find_first_of("_.@"));
    return language.empty() || language == "C" || language == "POSIX" ? "en" : language;
}

std::string Machine::Country() const
{
    const std::string name = LocaleName();
    const size_t start = name.find('_');
    return start == name.npos ? "" : name.substr(start + 1, name.find_first_of(".@", start) - start - 1);
}

static std::string NewId()
{
    std::random_device random;
    std::string id;
    for (int i = 0; i < 4; ++i) id += fmt::format("{:08x}", random());
    return id;
}

const std::string& Machine::Id()
{
    if (!m_id.empty()) return m_id;
    const std::string path = PlayerFolder() + "/device";
    try {
        if (FileExists(path)) m_id = ReadFile(path);
        if (m_id.size() == 32 && m_id.find_first_not_of("0123456789abcdef") == m_id.npos) return m_id;
        m_id = NewId();
        WriteFile(path, m_id, eWrite::Secret);
    } catch (const std::exception& exception) {
        if (m_id.empty()) m_id = NewId();
        LogError("The device has an id for this session only: {}", exception.what());
    }
    return m_id;
}

}
