/*
 * Sends one datagram to the first address found for a host and returns the first reply. The
 * calling thread blocks in the name lookup and then in the poll, each with the full time limit, so
 * the whole can take twice as long. Failure, timeout and a stop all give no value, whereas an
 * empty reply gives an empty string.
 */
#include "engine/net/Datagram.h"
#include "engine/net/FindHost.h"
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

namespace engine {

static constexpr size_t LONGEST = 65535;

namespace {
class Handle {
public:
    explicit Handle(int file) : m_file(file) {}
    ~Handle()
    {
        if (m_file >= 0) close(m_file);
    }
    Handle(const Handle&) = delete;
    operator int() const { return m_file; }

private:
    const int m_file;
};
}

std::optional<std::string> AskByDatagram(const std::string& host, uint16_t port, std::string_view question, double seconds,
                                         std::stop_token stop)
{
    const std::vector<HostAddress> addresses = FindHost(host, port, seconds, stop);
    if (addresses.empty() || stop.stop_requested()) return {};
    const auto& [address, length] = addresses.front();
    // The event is declared before the callback that writes to it, so the callback is gone before
    // the descriptor closes.
    const Handle socket(::socket(address.ss_family, SOCK_DGRAM | SOCK_CLOEXEC, 0)), stopped(eventfd(0, EFD_CLOEXEC));
    const std::stop_callback wake(stop, [&] { eventfd_write(stopped, 1); });
    if (connect(socket, reinterpret_cast<const sockaddr*>(&address), length)) return {}; // answers of others are dropped
    if (send(socket, question.data(), question.size(), MSG_NOSIGNAL) != ssize_t(question.size())) return {};
    pollfd waits[] = {{socket, POLLIN, 0}, {stopped, POLLIN, 0}};
    // When a reply and a stop are both there, the stop wins.
    if (poll(waits, 2, int(seconds * 1000)) <= 0 || waits[1].revents) return {};
    std::string answer(LONGEST, '\0');
    const ssize_t count = recv(socket, answer.data(), answer.size(), 0);
    if (count < 0) return {};
    answer.resize(size_t(count));
    return answer;
}

}
