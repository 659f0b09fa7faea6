/*
 * Runs HTTP exchanges on libcurl's multi interface. Send queues an exchange; Step turns queued
 * ones into transfers, drops the unwanted, lets the library work and finishes what it reports as
 * done. The library's callbacks fill the exchange on the way. Setting m_isDone is the last write
 * to an exchange, with release order, so a thread that sees it through IsDone may read the result.
 */
#include "engine/net/HttpClient.h"
#include "engine/core/Utf8.h"
#include <cstdlib>
#include <curl/curl.h>
#include <fmt/format.h>
#include <stdexcept>

namespace engine {

static constexpr long MOST_REDIRECTS = 10;
static constexpr size_t LONGEST_HEADERS = 1 << 16; // bytes, all together

// What the library works on while an exchange runs.
class HttpTransfer {
public:
    // Throws when the library refuses an option or a header can't be sent; HttpClient::Start turns
    // that into the exchange's error.
    explicit HttpTransfer(std::shared_ptr<HttpExchange> exchange) : m_exchange(std::move(exchange))
    {
        if (!m_easy) throw std::bad_alloc();
        SetRules();
        SetMessage(m_exchange->m_message);
    }
    HttpTransfer(const HttpTransfer&) = delete;

    CURL* Easy() const { return m_easy.get(); }
    // The transfer holds one reference itself, so a count of 1 means that nobody outside keeps the
    // exchange.
    bool IsWanted() const { return m_exchange.use_count() > 1 && !m_exchange->m_isAborted; }

    void Finish(CURLcode code)
    {
        long status = 0;
        curl_easy_getinfo(Easy(), CURLINFO_RESPONSE_CODE, &status);
        // Checked first, because a callback that refuses makes the library report a mere write
        // error.
        if (m_refusal) return Fail(m_refusal);
        if (code != CURLE_OK) return Fail(*m_errorText ? m_errorText : curl_easy_strerror(code));
        if (!m_hasHeaders) return Fail("The answer was cut off within its headers");
        m_exchange->m_status = int(status);
        // An error status keeps its headers and body, unlike Fail, which clears them.
        if (status >= 400) m_exchange->m_error = fmt::format("HTTP status {}", status);
        m_exchange->m_isDone.store(true, std::memory_order_release);
    }
    // Drops a partial answer. The status is still 0, since Finish stores it only after its checks.
    void Fail(std::string_view error)
    {
        m_exchange->m_error = error;
        m_exchange->m_headers.Clear();
        m_exchange->m_body.clear();
        m_exchange->m_isDone.store(true, std::memory_order_release);
    }

private:
    template <class T> void Set(CURLoption option, T value)
    {
        // The library reads the value as a variadic argument, so its type must be exactly what the
        // option expects; hence the 1L and the casts at the calls.
        if (const CURLcode code = curl_easy_setopt(Easy(), option, value)) throw std::runtime_error(curl_easy_strerror(code));
    }
    void SetRules()
    {
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_ERRORBUFFER, m_errorText);
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L); // ending one never waits for the name service
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_PROXY, ""); // the game's own server is on this machine
        if (const char* trusted = std::getenv("SSL_CERT_FILE")) Set(CURLOPT_CAINFO, trusted);
        Set(CURLOPT_WRITEFUNCTION, &TakeBody);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_HEADERFUNCTION, &TakeHeader);
        Set(CURLOPT_HEADERDATA, this);
    }
    void SetMessage(const HttpMessage& message)
    {
        Set(CURLOPT_URL, message.url.c_str());
        Set(CURLOPT_TIMEOUT_MS, long(message.timeout * 1000));
        if (message.body) {
            // With the size given, a body may contain zero bytes. The library doesn't copy what
            // POSTFIELDS points to.
            Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(message.body->size()));
            Set(CURLOPT_POSTFIELDS, message.body->data()); // lives as long as the exchange
        } else {
            Set(CURLOPT_NOBODY, long(message.method == "HEAD"));
            Set(CURLOPT_FOLLOWLOCATION, 1L); // only for questions: what is sent goes where it was meant to go
            Set(CURLOPT_MAXREDIRS, MOST_REDIRECTS);
        }
        // Replaces only the method's word: a body alone would make it POST, so PUT with a body
        // needs this. HEAD without a body is already chosen by NOBODY.
        if (message.method != "HEAD" || message.body) Set(CURLOPT_CUSTOMREQUEST, message.method.c_str());
        // An empty value needs the library's form with a semicolon: "X-Tag:" would mean leaving
        // the header out, "X-Tag;" sends it empty.
        for (const auto& [name, value] : message.headers) AddHeader(value.empty() ? name + ";" : name + ": " + value);
        if (!message.headers.Find("Content-Type")) AddHeader("Content-Type:"); // these two leave out what the library would add
        if (!message.headers.Find("Expect")) AddHeader("Expect:");
        Set(CURLOPT_HTTPHEADER, m_headers.get());
    }
    void AddHeader(const std::string& line)
    {
        // A line break would let a value begin a further header.
        if (line.find_first_of("\r\n") != line.npos) throw std::invalid_argument("a header with a line break");
        // Appending returns the head of the list, so ownership is released first; otherwise reset
        // would free the list it is given.
        m_headers.reset(curl_slist_append(m_headers.release(), line.c_str()));
    }

    size_t Refuse(const char* reason)
    {
        m_refusal = reason;
        return 0; // which ends the transfer
    }
    static size_t TakeBody(const char* bytes, size_t, size_t count, HttpTransfer* transfer)
    {
        HttpExchange& exchange = *transfer->m_exchange;
        curl_off_t length = 0;
        // The length is asked for with the first bytes of a body; when the server didn't state
        // one, m_expected stays 0.
        if (exchange.m_body.empty() && !curl_easy_getinfo(transfer->Easy(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length) && length > 0)
            exchange.m_expected = length;
        // Checked before appending, so the body never exceeds its limit: with 80 bytes held and a
        // limit of 100, another 30 are refused whole.
        if (int64_t(exchange.m_body.size() + count) > exchange.m_message.largestAnswer) return transfer->Refuse("The answer is too long");
        exchange.m_body.append(bytes, count);
        exchange.m_received = int64_t(exchange.m_body.size());
        return count;
    }
    // Called by the library for each header line, the status line and the closing empty line
    // included.
    static size_t TakeHeader(const char* bytes, size_t, size_t count, HttpTransfer* transfer)
    {
        HttpHeaders& headers = transfer->m_exchange->m_headers;
        std::string_view line(bytes, count);
        // A redirect or an interim answer brings its own status line, so only the last answer's
        // headers remain, and its bytes are counted from zero.
        if (line.starts_with("HTTP/")) { // what came before belongs to another answer
            headers.Clear();
            transfer->m_headerBytes = 0;
        }
        // True only while the latest line is the empty one; a following status line sets it back
        // to false.
        transfer->m_hasHeaders = Trimmed(line).empty();
        transfer->m_headerBytes += count;
        if (transfer->m_headerBytes > LONGEST_HEADERS) return transfer->Refuse("The answer has too many headers");
        const size_t colon = line.find(':');
        if (colon == line.npos) return count;
        const std::string_view name = line.substr(0, colon);
        const std::string_view value = Trimmed(line.substr(colon + 1));
        const std::string* before = headers.Find(name);
        // Repeated headers are joined in order: "Vary: a" and "Vary: b" become "a, b".
        headers.Set(name, before ? fmt::format("{}, {}", *before, value) : std::string(value));
        return count;
    }

    const std::shared_ptr<HttpExchange> m_exchange;
    // Declared before m_easy and so freed after it, as the library only borrows the list.
    std::unique_ptr<curl_slist, void (*)(curl_slist*)> m_headers{nullptr, curl_slist_free_all};
    const std::unique_ptr<CURL, void (*)(CURL*)> m_easy{curl_easy_init(), curl_easy_cleanup};
    char m_errorText[CURL_ERROR_SIZE] = {};
    const char* m_refusal = nullptr;
    size_t m_headerBytes = 0;
    bool m_hasHeaders = false; // with the empty line at their end
};

namespace {
struct WorldClient : HttpClient {
    WorldClient()
    {
        World& world = World::Current();
        world.AddToFrame(ePhase::Begin, [this] { Step(); });
        world.AddToFrame(ePhase::Layout, [this] { Step(); }); // what the frame sent leaves with it
    }
};
const WorldLocal<WorldClient> g_client;
}

HttpClient& HttpClient::Current() { return *g_client; }

static CURLM* NewMulti()
{
    // A static local is initialised once, even when several threads create their first client
    // together.
    static const CURLcode g_started = curl_global_init(CURL_GLOBAL_DEFAULT); // the library's one value for the whole process
    CURLM* multi = g_started ? nullptr : curl_multi_init();
    if (!multi) throw std::runtime_error("HTTP isn't available");
    return multi;
}

HttpClient::HttpClient() : m_multi(NewMulti()) {}

HttpClient::~HttpClient()
{
    // Handles leave the multi handle before they are freed, and it is cleaned up last. Failing
    // each exchange releases whoever still waits for it.
    for (const auto& transfer : m_transfers) {
        curl_multi_remove_handle(m_multi, transfer->Easy());
        transfer->Fail("Aborted");
    }
    m_transfers.clear();
    // These never became transfers, so there is no handle to remove.
    for (const auto& exchange : m_sent) Refuse(*exchange, "Aborted");
    curl_multi_cleanup(m_multi);
}

void HttpClient::Refuse(HttpExchange& exchange, std::string_view error)
{
    exchange.m_error = error;
    exchange.m_isDone.store(true, std::memory_order_release);
}

std::shared_ptr<HttpExchange> HttpClient::Send(HttpMessage message)
{
    auto exchange = std::make_shared<HttpExchange>(std::move(message));
    {
        std::lock_guard lock(m_lock);
        m_sent.push_back(exchange);
    }
    // Ends a Wait that is under way, and may be called from another thread. The exchange itself
    // starts with the next Step.
    curl_multi_wakeup(m_multi);
    return exchange;
}

void HttpClient::Start(std::shared_ptr<HttpExchange> exchange)
{
    try {
        // The exchange is copied, not moved, because the handler below still needs it. A
        // constructor that throws leaves nothing in the list.
        m_transfers.push_back(std::make_unique<HttpTransfer>(exchange));
        curl_multi_add_handle(m_multi, m_transfers.back()->Easy());
    } catch (const std::exception& exception) {
        Refuse(*exchange, exception.what());
    }
}

void HttpClient::Step()
{
    std::vector<std::shared_ptr<HttpExchange>> sent;
    {
        std::lock_guard lock(m_lock);
        // Swapped out under the lock, so that Send on another thread never waits for the work
        // below.
        sent.swap(m_sent);
    }
    for (auto& exchange : sent) Start(std::move(exchange));
    if (m_transfers.empty()) return;
    // Comes before the library's turn, so that no more work goes into exchanges that nobody wants.
    GiveUpUnwanted();
    int running = 0;
    curl_multi_perform(m_multi, &running);
    FinishAnswered();
}

void HttpClient::GiveUpUnwanted()
{
    std::erase_if(m_transfers, [this](const auto& transfer) {
        if (transfer->IsWanted()) return false;
        curl_multi_remove_handle(m_multi, transfer->Easy());
        transfer->Fail("Aborted");
        return true;
    });
}

void HttpClient::FinishAnswered()
{
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        // Result and handle are copied first: the message is no longer valid once its handle is
        // removed.
        const CURLcode code = message->data.result;
        CURL* easy = message->easy_handle;
        curl_multi_remove_handle(m_multi, easy);
        const auto found = std::ranges::find(m_transfers, easy, &HttpTransfer::Easy);
        (*found)->Finish(code);
        m_transfers.erase(found);
    }
}

void HttpClient::Wait(double seconds)
{
    // Returns at once when nothing runs. Otherwise 0.25 waits up to 250 milliseconds, less when
    // there is activity or a wakeup; the answers are read by the next Step.
    if (!m_transfers.empty()) curl_multi_poll(m_multi, nullptr, 0, int(seconds * 1000), nullptr);
}

}
