#include "engine/device/Notices.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <systemd/sd-bus.h>
#include <thread>
#include <unistd.h>

using engine::Notices, engine::World;

namespace {

// A desktop, as far as notices go: its bus and who shows them, for one connection after the other.
class Desktop {
public:
    explicit Desktop(const std::string& path)
    {
        sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
        path.copy(address.sun_path, sizeof address.sun_path - 1);
        EXPECT_EQ(bind(m_socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        EXPECT_EQ(listen(m_socket, 2), 0);
        setenv("DBUS_SESSION_BUS_ADDRESS", ("unix:path=" + path).c_str(), 1);
        m_thread = std::thread([this] {
            for (int line; (line = accept(m_socket, nullptr, nullptr)) >= 0;) Serve(line);
        });
    }
    ~Desktop()
    {
        unsetenv("DBUS_SESSION_BUS_ADDRESS");
        shutdown(m_socket, SHUT_RDWR);
        m_thread.join();
        close(m_socket);
    }
    std::string m_shown;

private:
    void Serve(int line)
    {
        sd_bus* bus = nullptr;
        sd_bus_new(&bus);
        sd_bus_set_fd(bus, line, line);
        sd_bus_set_server(bus, 1, {});
        sd_bus_start(bus);
        for (sd_bus_message* message = nullptr; sd_bus_process(bus, &message) >= 0; message = sd_bus_message_unref(message))
            if (message)
                Answer(message);
            else if (sd_bus_wait(bus, UINT64_MAX) < 0)
                break;
        sd_bus_close_unref(bus);
    }
    void Answer(sd_bus_message* message)
    {
        if (sd_bus_message_is_method_call(message, nullptr, "Hello")) {
            sd_bus_reply_method_return(message, "s", ":1.1");
        } else if (sd_bus_message_is_method_call(message, nullptr, "GetServerInformation")) {
            sd_bus_reply_method_return(message, "ssss", "Desk", "", "1", "1.2");
        } else if (sd_bus_message_is_method_call(message, nullptr, "Notify")) {
            const char *program = nullptr, *icon = nullptr, *title = nullptr, *text = nullptr;
            uint32_t replaced = 0;
            sd_bus_message_read(message, "susss", &program, &replaced, &icon, &title, &text);
            m_shown += std::string(title) + ": " + text + "\n";
            sd_bus_reply_method_return(message, "u", 1);
        }
    }

    const int m_socket = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::thread m_thread;
};

}

TEST(Notices, AreShownInTheOrderInWhichTheyAreDue)
{
    World world({.isClockVirtual = false});
    const std::string folder = engine::PlayerFolder() + "/notices";
    engine::MakeFolder(folder);
    const int lock = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
    ASSERT_EQ(flock(lock, LOCK_EX | LOCK_NB), 0) << "no other process is to show them";
    std::string shown;
    {
        Desktop desktop(engine::PlayerFolder() + "/bus");
        Notices& notices = Notices::Current();
        for (const double start = world.GetClock().RealTime(); !notices.CanBeShown() && world.GetClock().RealTime() < start + 10;) {
            world.Step(0.01);
            std::this_thread::yield();
        }
        ASSERT_TRUE(notices.CanBeShown());
        notices.Plan(0.1, "Game", "The tank is full.");
        notices.Plan(-5, "Game", "Finished: Garage.");
        Notices::Cancel(notices.Plan(0, "Game", "Nobody hears this."));
        Notices::ShowPlanned(folder);
        shown = desktop.m_shown; // each was answered
    }
    close(lock);
    EXPECT_EQ(shown, "Game: Finished: Garage.\nGame: The tank is full.\n");
    EXPECT_TRUE(engine::ListFiles(folder, "*").empty());
}

TEST(Notices, ADesktopWithoutABusShowsNone)
{
    World world;
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
    for (int frame = 0; frame < 3; ++frame) {
        EXPECT_FALSE(Notices::Current().CanBeShown());
        world.Step(0.01);
    }
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
}
