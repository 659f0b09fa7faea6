#include "engine/device/Browser.h"
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace engine {

bool OpenInBrowser(const std::string& address)
{
    if (!address.starts_with("https://") && !address.starts_with("http://")) return false;
    std::string program = "xdg-open", argument = address;
    char* arguments[] = {program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ)) return false;
    std::thread([child] { waitpid(child, nullptr, 0); }).detach(); // nothing else waits for it
    return true;
}

}
