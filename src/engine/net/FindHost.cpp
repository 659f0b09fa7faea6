/*
 * Looks up a host on a detached thread while the caller waits with a time limit and a stop token.
 * Both threads share ownership of the question, so a lookup that outlasts its caller still has
 * somewhere to put its answer.
 */
#include "engine/net/FindHost.h"
#include <condition_variable>
#include <mutex>
#include <netdb.h>
#include <thread>

namespace engine {

namespace {
struct Question {
    std::string m_host, m_port;
    std::mutex m_lock;
    std::condition_variable_any m_answered;
    bool m_isAnswered = false;
    std::vector<HostAddress> m_addresses;
};
}

static void Answer(const std::shared_ptr<Question>& question)
{
    addrinfo hints{};
    hints.ai_socktype = SOCK_STREAM; // each address once
    addrinfo* first = nullptr;
    std::vector<HostAddress> addresses;
    // Zero means success. After a failure the list stays empty but still counts as answered, so
    // the caller needn't wait out its time.
    if (!getaddrinfo(question->m_host.c_str(), question->m_port.c_str(), &hints, &first)) {
        for (const addrinfo* entry = first; entry; entry = entry->ai_next) {
            HostAddress& address = addresses.emplace_back();
            std::memcpy(&address.m_address, entry->ai_addr, entry->ai_addrlen);
            address.m_length = entry->ai_addrlen;
        }
        freeaddrinfo(first);
    }
    // Locked only after the slow lookup, so that a caller who gives up isn't held by it.
    std::lock_guard lock(question->m_lock);
    question->m_addresses = std::move(addresses);
    question->m_isAnswered = true;
    question->m_answered.notify_one();
}

std::vector<HostAddress> FindHost(const std::string& host, uint16_t port, double seconds, std::stop_token stop)
{
    const auto question = std::make_shared<Question>();
    question->m_host = host;
    question->m_port = std::to_string(port);
    std::thread(Answer, question).detach(); // the service can take half a minute, and can't be interrupted
    std::unique_lock lock(question->m_lock);
    question->m_answered.wait_for(lock, stop, std::chrono::duration<double>(seconds), [&] { return question->m_isAnswered; });
    // The lock is held again here, so a late answer can't change the list while it is copied.
    return question->m_addresses;
}

}
