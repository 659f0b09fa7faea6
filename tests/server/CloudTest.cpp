// The cloud storage takes what is signed as it wants it, and may need to be asked again.
#include "../engine/net/LoopbackServer.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/Settings.h"
#include "server/cloud/AmazonS3.h"
#include "server/ServerTime.h"
#include <fmt/ranges.h>
#include <gtest/gtest.h>

using engine::ServerAnswer, engine::ServerAsked;

// Worked examples that the storage's makers have published
TEST(S3Signature, IsTheOneThatTheStorageWorksOut)
{
    const S3Keys keys{"AKIAIOSFODNN7EXAMPLE", "wJalrXUtnFEMI/K7MDENG/bPxRfiCYEXAMPLEKEY"};
    constexpr std::time_t TIME = 1'369'353'600; // 24 May 2013
    S3Signature::Headers headers = {{"host", "examplebucket.s3.amazonaws.com"},
                                    {"range", "bytes=0-9"},
                                    {"x-amz-content-sha256", S3Signature::HashOf("")},
                                    {"x-amz-date", S3Signature::TimeStamp(TIME)}};
    EXPECT_EQ(S3Signature::Version4(keys, "GET", "/test.txt", headers),
              "AWS4-HMAC-SHA256 Credential=AKIAIOSFODNN7EXAMPLE/20130524/us-east-1/s3/aws4_request, "
              "SignedHeaders=host;range;x-amz-content-sha256;x-amz-date, "
              "Signature=f0e8bdb87c964420e857bd35b5d6ed310bd44f0170aba48dd91039c6036bdb41");
    headers = {{"date", S3Signature::DateText(TIME)},
               {"host", "examplebucket.s3.amazonaws.com"},
               {"x-amz-content-sha256", S3Signature::HashOf("Welcome to Amazon S3.")},
               {"x-amz-date", S3Signature::TimeStamp(TIME)},
               {"x-amz-storage-class", "REDUCED_REDUNDANCY"}};
    EXPECT_TRUE(S3Signature::Version4(keys, "PUT", "/test$file.text", headers)
                    .ends_with("98ad721746da40c64f1a55b78f14c238d841ea1380cd77a1b5971af0ece108bd"));
}

TEST(AmazonS3, SendsAndFindsFiles)
{
    engine::World world;
    std::atomic<int> uploads = 0;
    engine::LoopbackServer storage(
        [&](const ServerAsked& asked) -> ServerAnswer {
            if (asked.method == "PUT") return {.status = ++uploads < 3 && asked.headers.at("content-type") == "image/png" ? 503 : 200};
            if (asked.target == "/?prefix=a/&max-keys=5")
                return {.body = "<R><Prefix>a/</Prefix><IsTruncated>true</IsTruncated><C><Key>a/1</Key></C><C><Key>a/2</Key></C></R>"};
            if (asked.target == "/gone") return {.status = 404, .headers = {{"x-amz-request-id", "1"}, {"x-amz-id-2", "2"}}};
            return {.body = "hello"};
        },
        engine::LoopbackServer::eTrust::Known);
    engine::Settings::Current().SetAll({{"s3_host", fmt::format("localhost:{}", storage.Port())}, {"s3_bucket", "files"}});
    world.Create("clock").Add<ServerTime>().SetServerTimestamp(1'800'000'000, 1, 1, "test");
    AmazonS3& files = world.Create("cloud").Add<AmazonS3>();
    std::string told;
    size_t answers = 0;
    const auto wait = [&](size_t count) {
        while (answers < count) {
            world.Step(0.1);
            engine::HttpClient::Current().Wait(1);
        }
    };
    files.PutFile("shot.png", "png", [&](bool success, const std::string&) { told += success ? "sent " : "again ", ++answers; });
    wait(3);
    const auto say = [&](const std::string& name, int length) { told += fmt::format("{}:{} ", name, length), ++answers; };
    files.HeadFile("there", say);
    wait(4);
    files.HeadFile("gone", say);
    wait(5);
    files.GetFile("there", [&](bool, const std::string& bytes) { told += bytes + " ", ++answers; });
    wait(6);
    files.ListFiles(
        "a",
        [&](const std::string&, const std::vector<std::string>& list, bool more) {
            told += fmt::format("{} {}", fmt::join(list, " "), more), ++answers;
        },
        5);
    wait(7);
    EXPECT_EQ(told, "again again sent there:5 gone:0 hello a/1 a/2 true");
}
