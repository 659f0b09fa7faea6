#include "../engine/net/LoopbackServer.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "foundation/codecs/Encryption.h"
#include "server/http/HttpEncoder.h"
#include "server/http/HttpRequest.h"
#include "server/http/HttpUtils.h"
#include <gtest/gtest.h>

using engine::LoopbackServer, engine::ServerAnswer, engine::ServerAsked, engine::World;

// "hello" as gzip makes it
static std::string Packed()
{
    const auto bytes = Encryption::GetBytes("H4sIAAAAAAACA8tIzcnJBwCGphA2BQAAAA==");
    return {bytes.begin(), bytes.end()};
}

TEST(HttpRequest, TellsWhatCameBack)
{
    LoopbackServer server([](const ServerAsked& asked) -> ServerAnswer {
        if (asked.target == "/packed") return {.body = Packed(), .headers = {{"Content-Encoding", "GZip"}}};
        if (asked.target == "/unmarked") return {.body = Packed()};
        if (asked.target == "/damaged") return {.body = Packed().substr(0, 20), .headers = {{"Content-Encoding", "gzip"}}};
        if (asked.target == "/mismarked") return {.body = "plain", .headers = {{"Content-Encoding", "gzip"}}};
        if (asked.target == "/never") return {.manner = ServerAnswer::Never};
        return {.status = asked.target == "/wrong" ? 404 : 200, .body = asked.method + asked.body + asked.headers.at("x")};
    });
    const struct {
        std::string target;
        std::optional<std::string> body;
        std::string method;
        int status;
        std::string text;
    } cases[] = {
        {"/", {}, "", 200, "GET2"},           {"/", "a", "", 200, "POSTa2"},        {"/", "a", "PUT", 200, "PUTa2"},
        {"/", {}, "HEAD", 200, ""},           {"/wrong", {}, "", 404, "GET2"},      {"/never", {}, "", 0, ""},
        {"/packed", {}, "", 200, "hello"},    {"/unmarked", {}, "", 200, Packed()}, {"/damaged", {}, "", 200, Packed().substr(0, 20)},
        {"/mismarked", {}, "", 200, "plain"},
    };
    World world;
    for (const auto& one : cases) {
        const auto request = std::make_shared<HttpRequest>(server.Url("http", one.target), one.body, one.method);
        request->AddHeader("x", "1");
        request->AddHeader("x", "2");
        request->connectTimeout(one.status == 0 ? 100 : 0); // no limit: a busy machine may answer as late as it likes
        request->Send();
        EXPECT_EQ(request->status(), 200);
        EXPECT_EQ(request->GetResponseHeader("Content-Length"), nullptr);
        while (!request->isDone()) {
            world.Step(0.01);
            engine::HttpClient::Current().Wait(1);
        }
        EXPECT_EQ(request->status(), one.status) << one.target;
        EXPECT_EQ(request->error().empty(), one.status == 200) << one.target;
        EXPECT_EQ(request->Text(), one.text) << one.target;
        EXPECT_LT(request->SendTS(), request->RecvTS());
    }
}

TEST(HttpRequest, CanBeSentAndWaitedForOnAnotherThread)
{
    LoopbackServer server([](const ServerAsked&) { return ServerAnswer{.body = "hello"}; });
    World world;
    std::atomic<bool> isDone = false;
    std::string text;
    world.StartThread([&](std::stop_token stop) {
        const auto request = std::make_shared<HttpRequest>(server.Url("http"));
        request->Send();
        while (!request->isDone() && !stop.stop_requested()) std::this_thread::yield();
        text = request->Text();
        isDone = true;
    });
    while (!isDone) world.Step(0.01);
    EXPECT_EQ(text, "hello");
}

TEST(HttpUtils, EncodeWhatGoesIntoAddresses)
{
    EXPECT_EQ(HttpEncoder::UrlEncode("a b/c:~-_.é"), "a%20b%2Fc%3A~-_.%C3%A9");
    EXPECT_EQ(HttpEncoder::UrlEncode("a b/c:", true), "a%20b/c:");
    EXPECT_EQ(HttpUtils::MakeURL("http://h/p", engine::Value::NewObject({{"a", "x&y"}, {"b", "2"}}), true), "https://h/p?a=x%26y&b=2");
}
