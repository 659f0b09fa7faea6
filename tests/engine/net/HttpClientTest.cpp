/*
 * Drives the HTTP client against a LoopbackServer whose handler picks the answer, or the way to
 * fail, by the target. Most tests go through Exchange, which uses a fresh client and steps it
 * until the exchange is done. The last test uses the current client of a World instead, where the
 * steps of the World move the exchanges on.
 */
#include "engine/net/HttpClient.h"
#include "LoopbackServer.h"
#include <gtest/gtest.h>
#include <thread>

namespace engine {

static constexpr double PATIENCE = 30; // only a test that fails takes it

// Alternates Step and Wait until the exchange is done or PATIENCE has run out. Each wait is short,
// so the deadline is looked at often; a late exchange fails the test but is still returned.
static std::shared_ptr<HttpExchange> Finish(HttpClient& client, std::shared_ptr<HttpExchange> exchange)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(PATIENCE);
    while (!exchange->IsDone() && std::chrono::steady_clock::now() < end) {
        client.Step();
        client.Wait(0.05);
    }
    EXPECT_TRUE(exchange->IsDone());
    return exchange;
}
static std::shared_ptr<HttpExchange> Exchange(HttpMessage message)
{
    // The client ends when this returns, while the exchange lives on in its shared pointer for the
    // caller to read.
    HttpClient client;
    return Finish(client, client.Send(std::move(message)));
}

// Tells what it was asked.
static ServerAnswer Mirror(const ServerAsked& asked)
{
    // Headers are told in the fixed order of this list and left out when absent, so the expected
    // texts don't depend on the order they were sent in. "expect" is listed to show up if the
    // client adds it by itself.
    std::string text = asked.method + " " + asked.target;
    for (const char* name : {"x-first", "content-type", "content-length", "expect"})
        if (const auto found = asked.headers.find(name); found != asked.headers.end()) text += " " + found->first + "=" + found->second;
    // The two names differ in case to see them merged. The multimap sorts capitals first, so "one"
    // is sent before "two".
    return {.body = text + " " + asked.body, .headers = {{"X-Reply", "one"}, {"x-reply", "two"}}};
}

TEST(HttpClient, SendsWhatItIsGiven)
{
    LoopbackServer server(Mirror);
    const std::string url = server.Url("http", "/a?b=c");
    // The text with a zero byte needs its length given: 29 characters up to the last space and 3
    // of body make 32. An empty PUT still has to state a length of 0, and HEAD brings the headers
    // without a body.
    const struct {
        HttpMessage message;
        std::string answer;
    } cases[] = {
        {{.url = url, .headers = {{"X-First", "1"}}}, "GET /a?b=c x-first=1 "},
        {{.url = url, .method = "POST", .body = std::string("a\0b", 3)}, std::string("POST /a?b=c content-length=3 a\0b", 32)},
        {{.url = url, .method = "POST", .headers = {{"content-type", "t"}, {"content-length", "1"}}, .body = "x"},
         "POST /a?b=c content-type=t content-length=1 x"},
        {{.url = url, .method = "PUT", .body = ""}, "PUT /a?b=c content-length=0 "},
        {{.url = url, .method = "HEAD"}, ""},
    };
    for (const auto& one : cases) {
        const auto exchange = Exchange(one.message);
        EXPECT_EQ(exchange->Body(), one.answer);
        EXPECT_EQ(exchange->Status(), 200);
        EXPECT_EQ(exchange->Error(), "");
        EXPECT_EQ(*exchange->Headers().Find("X-REPLY"), "one, two");
        EXPECT_EQ(exchange->Headers().Find("X-None"), nullptr);
    }
}

TEST(HttpClient, TellsHowAnExchangeFailed)
{
    LoopbackServer server([](const ServerAsked& asked) -> ServerAnswer {
        if (asked.target == "/never") return {.manner = ServerAnswer::Never};
        if (asked.target == "/cut") return {.body = "half", .manner = ServerAnswer::CutOff};
        if (asked.target == "/headless") return {.body = "HTTP/1.1 200 OK\r\nContent-Le", .manner = ServerAnswer::Bare};
        // No Content-Length here, so the body lasts until the connection closes; its 2000 bytes go
        // past the limit of 1000 set in the case below.
        if (asked.target == "/endless") return {.body = "HTTP/1.1 200 OK\r\n\r\n" + std::string(2000, 'x'), .manner = ServerAnswer::Bare};
        if (asked.target == "/flood") {
            std::string flood = "HTTP/1.1 200 OK\r\n";
            // 30000 lines of 11 bytes make 330000 bytes of headers.
            for (int i = 0; i < 30000; ++i) flood += "X-A: bcde\r\n";
            return {.body = flood + "\r\n", .manner = ServerAnswer::Bare};
        }
        if (asked.target == "/moved") return {.status = 302, .headers = {{"Location", "/here"}}};
        if (asked.target == "/file") return {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}};
        return {.status = asked.target == "/here" ? 200 : 500, .body = "text"};
    });
    uint16_t closedPort = 0;
    {
        // This server ends with the statement, which leaves a port that nobody listens on.
        closedPort = LoopbackServer(Mirror).Port();
    }
    // Status 0 means that no usable answer came, and then body and headers must be empty too. A
    // 500 is an error that keeps its status and body. A GET follows the redirect to "/here", but a
    // POST gets the 302 itself, without an error, and its body isn't sent on. A redirect to a file
    // and a header value with a line break both have to fail.
    const struct {
        HttpMessage message;
        int status;
        bool isError;
        std::string body;
    } cases[] = {
        {{.url = server.Url("http", "/wrong")}, 500, true, "text"},
        {{.url = server.Url("http", "/never"), .timeout = 0.05}, 0, true, ""},
        {{.url = server.Url("http", "/cut")}, 0, true, ""},
        {{.url = server.Url("http", "/headless")}, 0, true, ""},
        {{.url = server.Url("http", "/endless"), .largestAnswer = 1000}, 0, true, ""},
        {{.url = server.Url("http", "/flood")}, 0, true, ""},
        {{.url = "http://127.0.0.1:" + std::to_string(closedPort)}, 0, true, ""},
        {{.url = "file:///etc/hostname"}, 0, true, ""},
        {{.url = ""}, 0, true, ""},
        {{.url = server.Url("http", "/moved")}, 200, false, "text"},
        {{.url = server.Url("http", "/moved"), .method = "POST", .body = "secret"}, 302, false, ""},
        {{.url = server.Url("http", "/file")}, 0, true, ""},
        {{.url = server.Url("http", "/here"), .headers = {{"X", "a\r\nY: b"}}}, 0, true, ""},
    };
    for (const auto& one : cases) {
        const auto exchange = Exchange(one.message);
        EXPECT_EQ(exchange->Status(), one.status) << one.message.url;
        EXPECT_EQ(!exchange->Error().empty(), one.isError) << one.message.url;
        EXPECT_EQ(exchange->Body(), one.body) << one.message.url;
        EXPECT_EQ(exchange->Headers().IsEmpty(), one.status == 0) << one.message.url;
    }
    // The client is a temporary that ends with this statement, before its exchange was ever
    // stepped.
    const auto unsent = HttpClient().Send({.url = server.Url("http", "/here")});
    EXPECT_TRUE(unsent->IsDone()) << "a client that ends leaves nobody waiting";
}

TEST(HttpClient, ChecksCertificates)
{
    World world;
    for (const auto trust : {LoopbackServer::eTrust::Stranger, LoopbackServer::eTrust::Known}) {
        // Made anew in each round, because its constructor sets which certificate the process
        // trusts; Exchange then makes its client after that.
        LoopbackServer server(Mirror, trust);
        const bool isKnown = trust == LoopbackServer::eTrust::Known;
        EXPECT_EQ(Exchange({.url = server.Url("http")})->Status(), isKnown ? 200 : 0);
        // The certificate names "localhost" and "files.localhost" but not this address, so even
        // the known one must be refused here.
        const std::string otherName = "https://127.0.0.1:" + std::to_string(server.Port());
        EXPECT_EQ(Exchange({.url = otherName})->Status(), 0);
    }
}

TEST(HttpClient, RunsSeveralAtOnceInTheFramesOfItsWorld)
{
    // Declared before the server, whose handler refers to it from other threads.
    const std::string big(5'000'000, 'x');
    LoopbackServer server([&](const ServerAsked& asked) -> ServerAnswer {
        if (asked.target == "/never") return {.manner = ServerAnswer::Never};
        return {.body = asked.target == "/big" ? big : asked.body};
    });
    World world;
    HttpClient& client = HttpClient::Current();
    auto never = client.Send({.url = server.Url("http", "/never")});
    auto dropped = client.Send({.url = server.Url("http", "/never")});
    const auto large = client.Send({.url = server.Url("http", "/big")});
    std::shared_ptr<HttpExchange> posted;
    // Sends from another thread; the join comes before "posted" is read.
    std::thread([&] { posted = client.Send({.url = server.Url("http"), .method = "POST", .body = big}); }).join();
    // Watches the exchange without keeping it alive, to show later that the client lets go of one
    // that nobody holds.
    const std::weak_ptr<HttpExchange> trace = dropped;
    // The two unanswered exchanges stay open all the while and must not hold up the large ones.
    while (!large->IsDone() || !posted->IsDone()) {
        client.Wait(PATIENCE);
        world.Step(0.01);
    }
    // Compared inside EXPECT_TRUE so that a failure doesn't print five million characters.
    EXPECT_TRUE(large->Body() == big);
    EXPECT_EQ(large->Received(), int64_t(big.size()));
    EXPECT_EQ(large->Expected(), int64_t(big.size()));
    EXPECT_TRUE(posted->Body() == big);
    EXPECT_FALSE(never->IsDone());
    dropped.reset();
    never->Abort();
    world.Step(0.01);
    EXPECT_TRUE(trace.expired());
    EXPECT_TRUE(never->IsDone());
    EXPECT_EQ(never->Error(), "Aborted");
}

}
