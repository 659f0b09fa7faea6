#include "engine/device/Notices.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <fcntl.h>
#include <fmt/format.h>
#include <poll.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/inotify.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <systemd/sd-bus.h>
#include <thread>
#include <unistd.h>

namespace engine {

static constexpr const char *SERVICE = "org.freedesktop.Notifications", *OBJECT = "/org/freedesktop/Notifications";

static const WorldLocal<Notices> g_notices;
Notices& Notices::Current() { return *g_notices; }

void Notices::Close::operator()(sd_bus* bus) const { sd_bus_close_unref(bus); }

Notices::Bus Notices::Open()
{
    sd_bus* bus = nullptr;
    return Bus(sd_bus_open_user(&bus) < 0 ? nullptr : bus);
}

// False when the connection has ended.
static bool TakeMessages(sd_bus* bus)
{
    int left;
    while ((left = sd_bus_process(bus, nullptr)) > 0) {
    }
    return left == 0;
}

Notices::Notices() : m_bus(Open())
{
    if (!m_bus) return;
    const auto take = [](sd_bus_message* answer, void* self, sd_bus_error*) {
        static_cast<Notices*>(self)->m_hasAnswer = true;
        static_cast<Notices*>(self)->m_canBeShown = !sd_bus_message_is_method_error(answer, nullptr);
        return 0;
    };
    sd_bus_call_method_async(m_bus.get(), nullptr, SERVICE, OBJECT, SERVICE, "GetServerInformation", take, this, nullptr);
    World::Current().AddToFrame(ePhase::Begin, [] { Current().Listen(); });
}

void Notices::Listen()
{
    if (m_bus && (!TakeMessages(m_bus.get()) || m_hasAnswer)) m_bus.reset();
}

// Planning

static std::string Folder() { return PlayerFolder() + "/notices"; }
static std::string PathOf(int id) { return fmt::format("{}/{}.json", Folder(), id); }

// Who holds the folder's lock waits for what lies in it. He gets it as his standard input; nothing else of this program stays open in him.
static void StartWaiting(std::string folder)
{
    const int lock = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (lock < 0) return;
    if (!flock(lock, LOCK_EX | LOCK_NB)) {
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, lock, STDIN_FILENO);
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
        posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
        posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
        posix_spawnattr_t attributes;
        posix_spawnattr_init(&attributes);
        posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID); // it stays when the terminal is closed
        std::string program = World::Current().Options().identifier, option = Notices::OPTION;
        char* arguments[] = {program.data(), option.data(), folder.data(), nullptr};
        pid_t child = 0;
        if (!posix_spawn(&child, "/proc/self/exe", &files, &attributes, arguments, environ))
            std::thread([child] { waitpid(child, nullptr, 0); }).detach();
        posix_spawnattr_destroy(&attributes);
        posix_spawn_file_actions_destroy(&files);
    }
    close(lock);
}

int Notices::Plan(double seconds, const std::string& title, const std::string& text)
{
    MakeFolder(Folder());
    do ++m_lastId;
    while (FileExists(PathOf(m_lastId)));
    const double due = World::Current().GetClock().UtcSeconds() + seconds;
    WriteFile(PathOf(m_lastId), WriteJson(Value::NewObject({{"due", due}, {"title", title}, {"text", text}})));
    StartWaiting(Folder());
    return m_lastId;
}

void Notices::Cancel(int id) { DeleteFile(PathOf(id)); }

// Showing

static Value FindNext(const std::string& folder)
{
    Value next;
    for (const std::string& path : ListFiles(folder, "*.json")) try {
            const Value notice = ReadJson(ReadFile(path));
            if (!notice.IsObject() || (next.IsObject() && next["due"].ToDouble() <= notice["due"].ToDouble())) continue;
            next = notice;
            next.Set("path", path);
        } catch (const std::system_error&) { // it was cancelled meanwhile
        }
    return next;
}

void Notices::ShowPlanned(const std::string& folder)
{
    constexpr double LONGEST = 60;                     // seconds: while the machine sleeps, no waiting time passes
    prctl(PR_SET_NAME, program_invocation_short_name); // lists of processes call it "exe" otherwise
    const Bus bus = Open();
    if (!bus) return;
    const int changes = inotify_init1(IN_NONBLOCK | IN_CLOEXEC);
    inotify_add_watch(changes, folder.c_str(), IN_MOVED_TO | IN_DELETE);
    while (TakeMessages(bus.get())) {
        for (char names[4096]; read(changes, names, sizeof names) > 0;) {
        }
        const Value next = FindNext(folder);
        if (next.IsNull()) {
            flock(STDIN_FILENO, LOCK_UN); // whoever plans one from now on starts another process
            if (FindNext(folder).IsNull() || flock(STDIN_FILENO, LOCK_EX | LOCK_NB)) break;
            continue;
        }
        const double wait =
            next["due"].ToDouble() - std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
        if (wait > 0) {
            pollfd watched[] = {{changes, POLLIN, 0}, {sd_bus_get_fd(bus.get()), POLLIN, 0}};
            poll(watched, std::size(watched), int(std::min(wait, LONGEST) * 1000) + 1);
            continue;
        }
        DeleteFile(next["path"].ToText());
        const std::string title = next["title"].ToText(), text = next["text"].ToText();
        constexpr int USUAL_TIME = -1;
        sd_bus_call_method(bus.get(), SERVICE, OBJECT, SERVICE, "Notify", nullptr, nullptr, "susssasa{sv}i", title.c_str(), 0u, "",
                           title.c_str(), text.c_str(), 0, 0, USUAL_TIME);
    }
    close(changes);
}

}
