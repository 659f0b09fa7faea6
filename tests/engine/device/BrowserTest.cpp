#include "engine/device/Browser.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <thread>

namespace engine {

TEST(Browser, GetsOnlyWebAddressesAsOneArgument)
{
    World world({.content = "tests/platform/content"});
    const std::string program = PlayerFolder() + "/xdg-open", seen = PlayerFolder() + "/seen", path = std::getenv("PATH");
    WriteFile(program, "#!/bin/sh\nprintf '%s|' \"$@\" > " + seen + ".new && mv " + seen + ".new " + seen + "\n");
    chmod(program.c_str(), 0755);
    setenv("PATH", (PlayerFolder() + ":" + path).c_str(), true);
    for (const char* address : {"file:///etc/passwd", "--help", "", "javascript:1"}) EXPECT_FALSE(OpenInBrowser(address)) << address;
    const std::string folder = "file://" + std::filesystem::absolute("tests/platform").string();
    EXPECT_FALSE(OpenInBrowser(folder + "/content/../AnalyticsTest.cpp"));
    EXPECT_TRUE(OpenInBrowser(folder + "/content/scenes/First.xml"));
    for (int i = 0; i < 30000 && !FileExists(seen); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    DeleteFile(seen);
    EXPECT_TRUE(OpenInBrowser("https://a.example/b c;d"));
    for (int i = 0; i < 30000 && !FileExists(seen); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(ReadFile(seen), "https://a.example/b c;d|");
    setenv("PATH", path.c_str(), true);
}

}
