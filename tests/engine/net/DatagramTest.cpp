/*
 * Asks a one-shot UDP echo on the loopback address three times: once while it answers, once after
 * it has finished, and once with a stop request. The socket stays open throughout, so the later
 * questions meet silence, not a closed port.
 */
#include "engine/net/Datagram.h"
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace engine {

TEST(Datagram, IsAnsweredOrGivenUp)
{
    const int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
    // The port stays 0, so bind picks a free one and getsockname tells which.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t length = sizeof address;
    bind(socket, reinterpret_cast<sockaddr*>(&address), length);
    getsockname(socket, reinterpret_cast<sockaddr*>(&address), &length);
    const uint16_t port = ntohs(address.sin_port);

    // Answers a single datagram and ends. The socket is bound already, so a question sent before
    // this thread runs waits in its queue.
    std::jthread server([socket] {
        char question[16];
        sockaddr_in from{};
        socklen_t fromLength = sizeof from;
        const ssize_t count = recvfrom(socket, question, sizeof question, 0, reinterpret_cast<sockaddr*>(&from), &fromLength);
        sendto(socket, question, size_t(count), 0, reinterpret_cast<sockaddr*>(&from), fromLength);
    });
    EXPECT_EQ(AskByDatagram("127.0.0.1", port, "time?", 30, {}), "time?");
    server.join();

    EXPECT_EQ(AskByDatagram("127.0.0.1", port, "time?", 0.02, {}), std::nullopt);
    std::stop_source stop;
    // The stop may come before or during the wait; either way the answer must be nullopt long
    // before 30 s.
    std::jthread stopper([&] { stop.request_stop(); });
    EXPECT_EQ(AskByDatagram("127.0.0.1", port, "time?", 30, stop.get_token()), std::nullopt);
    close(socket);
}

}
