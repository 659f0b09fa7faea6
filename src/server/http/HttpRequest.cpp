#include "server/http/HttpRequest.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "foundation/codecs/Gzip.h"

using engine::World;

static const engine::WorldLocal<HttpRequest::LogMethod> g_logMethod;

// Those on their way, looked after in each frame of the world.
struct RunningRequests {
    RunningRequests()
    {
        engine::HttpClient::Current(); // takes its answers earlier in the frame than this
        World::Current().AddToFrame(engine::ePhase::Begin, [this] { Step(); });
    }
    void Step()
    {
        std::erase_if(m_requests, [](const auto& request) { return request.use_count() == 1 || request->TakeAnswer(); });
    }
    std::vector<std::shared_ptr<HttpRequest>> m_requests;
};
static const engine::WorldLocal<RunningRequests> g_running;

HttpRequest::HttpRequest(std::string url, std::optional<std::string> bytesData, std::string_view method)
    : m_url(std::move(url)), m_method(!method.empty() ? method
                                      : bytesData     ? "POST"
                                                      : "GET"),
      m_bytesData(std::move(bytesData))
{
}

void HttpRequest::SetLogMethod(LogMethod method) { *g_logMethod = std::move(method); }

void HttpRequest::Log(std::string_view event) const
{
    if (m_enableTestLogging && *g_logMethod) (*g_logMethod)(event, m_url);
}

void HttpRequest::Send()
{
    m_isDone = false;
    World& world = World::Current();
    if (world.IsOwnThread())
        Begin();
    else
        world.Post([self = shared_from_this()] { self->Begin(); });
}

void HttpRequest::Begin()
{
    Log("HttpRequest send");
    m_sendTS = World::Current().GetClock().UtcSeconds();
    m_exchange = engine::HttpClient::Current().Send(
        {.url = m_url, .method = m_method, .headers = m_headers, .body = m_bytesData, .timeout = m_timeout});
    g_running->m_requests.push_back(shared_from_this());
}

bool HttpRequest::TakeAnswer()
{
    if (!m_exchange->IsDone()) return false;
    Log("HttpRequest receive");
    m_error = m_exchange->Error();
    m_status = m_exchange->Status();
    m_responseHeaders = m_exchange->Headers();
    m_recvBytes = m_exchange->TakeBody();
    m_exchange.reset();
    if (const std::string* encoding = GetResponseHeader("Content-Encoding"); encoding && engine::LowerCase(*encoding) == "gzip")
        if (auto unpacked = ZT::Gunzip(m_recvBytes)) m_recvBytes = std::move(*unpacked);
    m_recvTS = World::Current().GetClock().UtcSeconds();
    Log("HttpRequest processed");
    m_isDone.store(true, std::memory_order_release);
    return true;
}
