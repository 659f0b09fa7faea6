/*
 * Runs each connection on a background thread, while the owner's calls only leave texts and flags
 * for it and take events from a queue. The thread splits the address, has libcurl open the line,
 * does the WebSocket handshake itself and then loops over hearing and sending frames. It ends by
 * an exception, which Run turns into the last event. m_lock guards the waiting bytes and the
 * events; the atomic flags tell both threads whether the line is open and whether it is to close.
 */
#include "engine/net/WebSocket.h"
#include "engine/core/Utf8.h"
#include "engine/net/HttpHeaders.h"
#include "engine/net/WebSocketFrames.h"
#include <atomic>
#include <cstdlib>
#include <curl/curl.h>
#include <deque>
#include <fmt/format.h>
#include <mutex>
#include <stdexcept>
#include <thread>

namespace engine {

using Moment = std::chrono::steady_clock::time_point;
static constexpr std::chrono::seconds TIME_TO_OPEN(10), TIME_TO_CLOSE(10), LONGEST_SILENCE(60);
static constexpr size_t LONGEST_MESSAGE = 1 << 24, LONGEST_ANSWER = 1 << 16; // bytes
static Moment Now() { return std::chrono::steady_clock::now(); }

namespace {

struct Address {
    explicit Address(const std::string& url)
    {
        const std::unique_ptr<CURLU, void (*)(CURLU*)> parsed(curl_url(), curl_url_cleanup);
        // The flag lets ws and wss through even when the library itself wasn't built with them.
        if (curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), CURLU_NON_SUPPORT_SCHEME)) throw std::invalid_argument("no address");
        const std::string scheme = Part(*parsed, CURLUPART_SCHEME), query = Part(*parsed, CURLUPART_QUERY);
        if (scheme != "ws" && scheme != "wss") throw std::invalid_argument("neither ws nor wss");
        const std::string host = Part(*parsed, CURLUPART_HOST), port = Part(*parsed, CURLUPART_PORT);
        m_host = port.empty() ? host : host + ":" + port;
        m_server = (scheme == "wss" ? "https://" : "http://") + m_host;
        m_target = Part(*parsed, CURLUPART_PATH) + (query.empty() ? "" : "?" + query);
    }
    std::string m_server, m_host, m_target;

private:
    static std::string Part(CURLU& url, CURLUPart part)
    {
        char* text = nullptr;
        curl_url_get(&url, part, &text, 0);
        // A part that the url lacks leaves text null and becomes an empty string.
        const std::string result = text ? text : "";
        curl_free(text);
        return result;
    }
};

// The bytes to and from a server. The library finds it, connects, and looks at its certificate.
class Wire {
public:
    // The easy handle has to leave the multi handle before either of them is cleaned up.
    ~Wire() { curl_multi_remove_handle(m_multi.get(), m_easy.get()); }
    void Wake() { curl_multi_wakeup(m_multi.get()); } // ends a wait; from any thread

    void Connect(const std::string& server)
    {
        if (!m_easy || !m_multi) throw std::bad_alloc();
        Set(CURLOPT_URL, server.c_str());
        // The library stops once the line is open, TLS included, and leaves the socket to
        // curl_easy_send and curl_easy_recv.
        Set(CURLOPT_CONNECT_ONLY, 1L);
        // Keeps TLS from agreeing on HTTP/2, which has no such Upgrade request.
        Set(CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
        Set(CURLOPT_CONNECTTIMEOUT, long(TIME_TO_OPEN.count()));
        // Without this the library may use signals for its timeouts, which doesn't go together
        // with several threads.
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L); // ending never waits for the name service
        // An empty proxy also overrules those named in the environment.
        Set(CURLOPT_PROXY, "");
        if (const char* trusted = std::getenv("SSL_CERT_FILE")) Set(CURLOPT_CAINFO, trusted);
        curl_multi_add_handle(m_multi.get(), m_easy.get());
    }
    bool IsConnected() // throws when it can't be
    {
        int running = 0, left = 0;
        // Each call moves the connection on without blocking. A message appears only when the
        // attempt is over, whether it worked or failed, and its result tells which.
        curl_multi_perform(m_multi.get(), &running);
        const CURLMsg* message = curl_multi_info_read(m_multi.get(), &left);
        if (!message) return false;
        Check(message->data.result);
        Check(curl_easy_getinfo(m_easy.get(), CURLINFO_ACTIVESOCKET, &m_socket));
        return true;
    }
    size_t Send(std::string_view bytes) // how many of them have left
    {
        size_t count = 0;
        const CURLcode code = curl_easy_send(m_easy.get(), bytes.data(), bytes.size(), &count);
        // CURLE_AGAIN means that the socket takes nothing at the moment; count is then 0 and the
        // caller keeps its bytes.
        if (code != CURLE_AGAIN) Check(code);
        return count;
    }
    // The view points into m_received and holds only until the next call.
    std::string_view Receive() // what is there, or nothing
    {
        size_t count = 0;
        const CURLcode code = curl_easy_recv(m_easy.get(), m_received, sizeof m_received, &count);
        if (code == CURLE_AGAIN) return {};
        Check(code);
        // Success with no bytes is how the library reports that the other side has ended the
        // connection.
        if (count == 0) throw std::runtime_error("The line was cut");
        return {m_received, count};
    }
    void Wait(Moment until, bool wantsToSend)
    {
        // Rounded up, because 0.4 ms cut down to 0 would make the caller's loop spin until the
        // moment has come.
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(until - Now());
        curl_waitfd line{m_socket, short(CURL_WAIT_POLLIN | (wantsToSend ? CURL_WAIT_POLLOUT : 0)), 0};
        // Until the connection stands there is no socket of ours to watch, and the poll covers
        // those that the library is using. Wake ends it in both cases.
        curl_multi_poll(m_multi.get(), &line, m_socket == CURL_SOCKET_BAD ? 0 : 1, int(std::max<int64_t>(left.count(), 0)), nullptr);
    }

private:
    template <class T> void Set(CURLoption option, T value) { Check(curl_easy_setopt(m_easy.get(), option, value)); }
    static void Check(CURLcode code)
    {
        if (code) throw std::runtime_error(curl_easy_strerror(code));
    }

    const std::unique_ptr<CURL, void (*)(CURL*)> m_easy{curl_easy_init(), curl_easy_cleanup}; // prepares the library too
    const std::unique_ptr<CURLM, CURLMcode (*)(CURLM*)> m_multi{curl_multi_init(), curl_multi_cleanup};
    curl_socket_t m_socket = CURL_SOCKET_BAD;
    char m_received[1 << 14];
};

// Whether the answer to a client's greeting agrees to talk.
bool Accepts(std::string_view answer, std::string_view key)
{
    if (!answer.starts_with("HTTP/1.1 101")) return false;
    const HttpHeaders headers = HttpHeaders::Read(answer);
    const std::string *upgrade = headers.Find("Upgrade"), *proof = headers.Find("Sec-WebSocket-Accept");
    return upgrade && LowerCase(*upgrade) == "websocket" && proof && *proof == AnswerWebSocketKey(key);
}

}

class WebSocketLink {
public:
    // m_thread is declared last, so the other members are ready before Run can use them.
    explicit WebSocketLink(std::string url) : m_thread([this, url = std::move(url)](std::stop_token stop) { Run(url, stop); }) {}

    void Send(std::string_view text)
    {
        std::lock_guard lock(m_lock);
        if (!m_isOpen || m_isClosing) return;
        // Write changes nothing in m_frames, so it can run here while the connection's thread is
        // reading frames from it.
        m_toSend += m_frames.Write(WebSocketFrame::Text, text);
        m_wire.Wake();
    }
    void Close()
    {
        // Before the line is open this makes Wait give up; afterwards SendWaiting puts a close
        // frame behind the texts that are already waiting.
        m_isClosing = true;
        m_wire.Wake();
    }
    bool IsOpen() const { return m_isOpen; }
    std::optional<WebSocketEvent> Next()
    {
        std::lock_guard lock(m_lock);
        if (m_events.empty()) return {};
        WebSocketEvent event = std::move(m_events.front());
        m_events.pop_front();
        return event;
    }

private:
    // On the thread of the connection. Whatever ends it is thrown.
    void Run(const std::string& url, std::stop_token stop);
    void Connect(const Address& address, std::stop_token stop);
    void Greet(const Address& address, std::stop_token stop);
    [[noreturn]] void Talk(std::stop_token stop);
    void Hear(WebSocketFrame frame);
    void Say(WebSocketFrame::eKind kind, std::string_view content);
    void SendWaiting();
    void Wait(Moment until, std::stop_token stop);
    void Tell(WebSocketEvent event);

    std::mutex m_lock; // of the texts and events
    std::string m_toSend;
    std::deque<WebSocketEvent> m_events;
    std::atomic<bool> m_isOpen = false, m_isClosing = false;
    Wire m_wire;
    WebSocketFrames m_frames{WebSocketFrames::eEnd::Client, LONGEST_MESSAGE};
    Moment m_heard;                              // the other side, or began to close
    bool m_isLeaving = false, m_isAsked = false; // whether it still hears
    std::jthread m_thread;                       // ends before all that it uses
};

void WebSocketLink::Run(const std::string& url, std::stop_token stop)
{
    // Destroying the link requests a stop, and without this wake-up the thread would sleep on
    // until its deadline.
    const std::stop_callback end(stop, [this] { m_wire.Wake(); });
    try {
        const Address address(url);
        Connect(address, stop);
        Greet(address, stop);
        Tell({WebSocketEvent::Open, {}});
        Talk(stop);
    } catch (const std::exception& exception) {
        // The kind is chosen before Tell clears m_isOpen, which still shows here whether the line
        // had been open.
        Tell({m_isOpen || m_isClosing ? WebSocketEvent::Close : WebSocketEvent::Error, exception.what()});
    }
}

void WebSocketLink::Connect(const Address& address, std::stop_token stop)
{
    m_wire.Connect(address.m_server);
    while (!m_wire.IsConnected()) Wait(Now() + TIME_TO_OPEN, stop); // the library keeps that time
}

void WebSocketLink::Greet(const Address& address, std::stop_token stop)
{
    const std::string key = NewWebSocketKey();
    // Needs no lock, since Send doesn't touch m_toSend until m_isOpen is set, which Run does after
    // the greeting.
    m_toSend = fmt::format("GET {} HTTP/1.1\r\nHost: {}\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Key: {}\r\n"
                           "Sec-WebSocket-Version: 13\r\n\r\n",
                           address.m_target, address.m_host, key);
    const Moment end = Now() + TIME_TO_OPEN;
    std::string answer;
    size_t length = answer.npos;
    while ((length = answer.find("\r\n\r\n")) == answer.npos) {
        SendWaiting();
        const std::string_view received = m_wire.Receive();
        answer += received;
        if (answer.size() > LONGEST_ANSWER || Now() > end) throw std::runtime_error("The other side doesn't greet");
        if (received.empty()) Wait(end, stop);
    }
    // The substring keeps the line break of the last header, without which Read would leave that
    // header out.
    if (!Accepts(std::string_view(answer).substr(0, length + 2), key)) throw std::runtime_error("The other side refuses");
    // The first frames may have arrived together with the answer, and they would be lost if they
    // weren't passed on.
    m_frames.Add(std::string_view(answer).substr(length + 4));
}

void WebSocketLink::Talk(std::stop_token stop)
{
    m_heard = Now();
    // Frames are heard before anything is received, as Greet may have left some. Replies to them
    // then leave with the SendWaiting that follows.
    while (true) {
        while (auto frame = m_frames.Next()) Hear(std::move(*frame));
        SendWaiting();
        if (const std::string_view received = m_wire.Receive(); !received.empty()) {
            m_frames.Add(received);
            // Any bytes count as a sign of life, not just a pong, and the next silence may bring a
            // new ping.
            m_heard = Now(), m_isAsked = false;
            // Reads until nothing is left before it waits: TLS bytes that the library has already
            // taken from the socket wouldn't end a poll.
            continue;
        }
        // Last heard at 0 s, it asks with a ping at 30 s and gives up at 60 s. While leaving it
        // gives up at 10 s, before a ping is due.
        const Moment end = m_heard + (m_isLeaving ? TIME_TO_CLOSE : LONGEST_SILENCE), question = m_heard + LONGEST_SILENCE / 2;
        if (Now() >= end) throw std::runtime_error("The other side is silent");
        if (Now() >= question && !std::exchange(m_isAsked, true)) Say(WebSocketFrame::Ping, {});
        // Once asked, the question lies in the past and would end every wait at once, so only the
        // end counts.
        Wait(m_isAsked ? end : std::min(end, question), stop);
    }
}

void WebSocketLink::Hear(WebSocketFrame frame)
{
    switch (frame.kind) {
    case WebSocketFrame::Ping: return Say(WebSocketFrame::Pong, frame.content);
    case WebSocketFrame::Pong: return;
    case WebSocketFrame::Close:
        // Makes SendWaiting answer with a close frame of ours, unless one was queued earlier and
        // m_isLeaving is set.
        m_isClosing = true;
        SendWaiting();
        throw std::runtime_error("The other side has closed it");
    // Text and Binary both end up here, and the event doesn't tell them apart.
    default: Tell({WebSocketEvent::Message, std::move(frame.content)});
    }
}

void WebSocketLink::Say(WebSocketFrame::eKind kind, std::string_view content)
{
    std::lock_guard lock(m_lock);
    m_toSend += m_frames.Write(kind, content);
}

void WebSocketLink::SendWaiting()
{
    static constexpr std::string_view NORMAL_END("\x03\xE8", 2); // 1000
    if (m_isOpen && m_isClosing && !std::exchange(m_isLeaving, true)) {
        // Say locks m_lock itself, so this has to come before the lock below: a std::mutex can't
        // be taken twice by one thread.
        Say(WebSocketFrame::Close, NORMAL_END);
        m_heard = Now();
    }
    std::lock_guard lock(m_lock);
    while (!m_toSend.empty()) {
        const size_t count = m_wire.Send(m_toSend);
        // The rest stays in m_toSend, and Wait then also watches for the socket to take more.
        if (count == 0) return;
        m_toSend.erase(0, count);
    }
}

void WebSocketLink::Wait(Moment until, std::stop_token stop)
{
    // The loops of Connect, Greet and Talk all come through here, so this is where they notice a
    // stop. A Close on an open line doesn't end here but goes through the closing frames.
    if (stop.stop_requested() || (m_isClosing && !m_isOpen)) throw std::runtime_error("Nobody wants it any more");
    bool wantsToSend = false;
    {
        std::lock_guard lock(m_lock);
        wantsToSend = !m_toSend.empty();
    }
    m_wire.Wait(until, wantsToSend);
}

void WebSocketLink::Tell(WebSocketEvent event)
{
    std::lock_guard lock(m_lock);
    // Changes under the same lock as the queue, so the flag has been set by the time the owner can
    // take the Open event, and Send adds nothing after the end.
    if (event.what != WebSocketEvent::Message) m_isOpen = event.what == WebSocketEvent::Open;
    m_events.push_back(std::move(event));
}

WebSocket::WebSocket() = default;
// Defined here because the unique_ptr needs the whole WebSocketLink to delete it, and the header
// only names it.
WebSocket::~WebSocket() = default;

void WebSocket::Connect(const std::string& url)
{
    // Ends the old thread and drops its events before the new connection starts; assigning alone
    // would let both run for a while.
    m_link.reset();
    m_link = std::make_unique<WebSocketLink>(url);
}

void WebSocket::Send(std::string text)
{
    if (m_link) m_link->Send(text);
}

void WebSocket::Close()
{
    if (m_link) m_link->Close();
}

bool WebSocket::IsOpen() const { return m_link && m_link->IsOpen(); }
std::optional<WebSocketEvent> WebSocket::Next() { return m_link ? m_link->Next() : std::nullopt; }

}
