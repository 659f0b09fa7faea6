#include "foundation/Assert.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include <gtest/gtest.h>

namespace ZT {

TEST(Assert, FailedChecksAreReported)
{
    Assert::Test(false, "before there is a world");
    engine::World world;
    Assert::Test(false, "before there is a reporter");
    std::vector<std::string> reports;
    Assert::SetReporter([&](Assert::Parameters parameters) {
        std::string report;
        for (const auto& [key, value] : parameters.first(3)) report += key + "=" + value + ";";
        reports.push_back(report);
        EXPECT_EQ(parameters[3].first, "stacktrace");
        EXPECT_FALSE(parameters[3].second.empty());
    });
    engine::SceneObject& object = world.Create("Car");
    Assert::Test(true, "fine");
    Assert::Test(false);
    Assert::Test(false, "wrong", &object);
    Assert::TestFormat(false, "{0} of {1}", 1, 2);
    Assert::LogError("always");
    Assert::LogWarning("never");
    Assert::Warn(false, "never");
    const std::vector<std::string> expected{"error=True;message=;context=null;", "error=True;message=wrong;context=Car (SceneObject);",
                                            "error=True;message=1 of 2;context=null;", "error=True;message=always;context=null;"};
    EXPECT_EQ(reports, expected);
    EXPECT_THROW(Assert::Throw(false, "no"), std::runtime_error);
    EXPECT_NO_THROW(Assert::ThrowFormatException(true, "yes"));
}

TEST(Debug, ErrorLines)
{
    engine::Log log;
    log.RemoveSinks();
    std::vector<std::string> lines;
    log.AddSink([&](engine::eLog level, std::string_view line) {
        EXPECT_EQ(level, engine::eLog::Error);
        lines.emplace_back(line);
    });
    engine::Log* outer = engine::Log::Use(&log);
    Debug::LogErrorCat("a", 1, nullptr);
    Debug::LogErrorFormat("{} {{", 0.5f);
    Debug::LogException(std::runtime_error("broken {0}"));
    engine::Log::Use(outer);
    EXPECT_EQ(lines, (std::vector<std::string>{"a1", "0.5 {", "broken {0}"}));
}

TEST(Debug, LinesForDevelopmentVanishWithTheWorkForThem)
{
    int asked = 0;
    IF_VERBOSE Debug::LogCat("asked for ", ++asked);
    EXPECT_EQ(asked, Debug::isDebugBuild ? 1 : 0);
}

}
