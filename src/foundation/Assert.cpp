#include "foundation/Assert.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include <cstdlib>
#include <execinfo.h>

namespace ZT {

static const engine::WorldLocal<std::function<void(Assert::Parameters)>> g_reporter;

void Assert::SetReporter(std::function<void(Parameters)> reporter) { *g_reporter = std::move(reporter); }

static std::string CallStack()
{
    void* frames[32];
    const int count = backtrace(frames, int(std::size(frames)));
    const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(frames, count), std::free);
    if (!names) return "null";
    std::string text;
    for (int i = 2; i < count; ++i) text.append(names.get()[i]).append("\n"); // without this function and its caller
    return text;
}

void Assert::Log(bool error, std::string_view message, Context context)
{
    if (!error || !engine::World::Exists() || !*g_reporter) return;
    const std::pair<std::string, std::string> parameters[] = {
        {"error", "True"}, {"message", std::string(message)}, {"context", Debug::ContextText(context)}, {"stacktrace", CallStack()}};
    (*g_reporter)(parameters);
}

void Assert::Throw(bool condition, const std::string& message)
{
    if (!condition) throw std::runtime_error(message);
}

void Assert::ThrowFormatException(bool condition, const std::string& message)
{
    if (!condition) throw std::invalid_argument(message);
}

}
