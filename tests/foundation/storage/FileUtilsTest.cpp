/*
 * Checks how file listings and reads answer, above all when nothing is there. A local file is
 * answered within the call, by no value if it is missing; a web address is answered in later
 * steps, by an empty text if the request fails.
 */
#include "foundation/spare/FileUtils.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <gtest/gtest.h>

namespace ZT {

TEST(FileUtils, AnswersForMissingFilesToo)
{
    engine::World world;
    const std::string folder = engine::PlayerFolder(), file = folder + "/a.txt";
    EXPECT_FALSE(FileUtils::GetFiles(folder + "/none", "*", FileUtils::SearchOption::AllDirectories));
    EXPECT_TRUE(FileUtils::GetFiles(folder, "*", FileUtils::SearchOption::TopDirectoryOnly)->empty());

    std::optional<std::string> read = "before";
    const auto take = [&](std::optional<std::string> text) { read = std::move(text); };
    FileUtils::ReadAllText(file, take);
    EXPECT_FALSE(read);
    using namespace std::string_literals;
    // The same text in UTF-8 without and with its mark, then in both byte orders of UTF-16.
    for (const std::string& bytes : {"é🚗"s, "\xEF\xBB\xBFé🚗"s, "\xFF\xFE\xE9\0\x3D\xD8\x97\xDE"s, "\xFE\xFF\0\xE9\xD8\x3D\xDE\x97"s}) {
        engine::WriteFile(file, bytes);
        FileUtils::ReadAllText(file, take);
        EXPECT_EQ(read, "é🚗");
    }

    FileUtils::ReadAllText("http://127.0.0.1:1/", take); // where nobody answers
    EXPECT_EQ(read, "é🚗");
    // The bound ends the wait if no answer comes.
    for (int i = 0; i < 1000 && read != ""; ++i) {
        world.Step(0.01);
        engine::HttpClient::Current().Wait(0.01);
    }
    EXPECT_EQ(read, "");
}

}
