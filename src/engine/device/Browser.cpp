#include "engine/device/Browser.h"
#include "engine/core/World.h"
#include <algorithm>
#include <filesystem>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace engine {

static bool IsOwnPage(const std::string& address)
{
    constexpr std::string_view FILE = "file://";
    if (!address.starts_with(FILE) || !World::Exists()) return false;
    std::error_code fault;
    const auto page = std::filesystem::canonical(address.substr(FILE.size()), fault);
    const auto content = std::filesystem::canonical(World::Current().Options().content, fault);
    return !fault && std::ranges::mismatch(content, page).in1 == content.end() && std::filesystem::is_regular_file(page, fault);
}

bool OpenInBrowser(const std::string& address)
{
    if (!address.starts_with("https://") && !address.starts_with("http://") && !IsOwnPage(address)) return false;
    std::string program = "xdg-open", argument = address;
    char* arguments[] = {program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ)) return false;
    std::thread([child] { waitpid(child, nullptr, 0); }).detach(); // nothing else waits for it
    return true;
}

}
