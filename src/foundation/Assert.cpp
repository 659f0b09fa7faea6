#include "foundation/Assert.h"
#include "engine/core/World.h"
#include "foundation/CallStack.h"
#include "foundation/Debug.h"

namespace ZT {

static const engine::WorldLocal<std::function<void(Assert::Parameters)>> g_reporter;

void Assert::SetReporter(std::function<void(Parameters)> reporter) { *g_reporter = std::move(reporter); }

static std::string CallStackText()
{
    const std::vector<std::string> functions = CallStack();
    std::string text;
    for (size_t i = 2; i < functions.size(); ++i) text.append(functions[i]).append("\n"); // without this function and its caller
    return text;
}

void Assert::Log(bool error, std::string_view message, Context context)
{
    if (!error || !engine::World::Exists()) return;
    engine::LogWarning("failed: {} [{}]", message, Debug::ContextText(context));
    if (!*g_reporter) return;
    const std::pair<std::string, std::string> parameters[] = {
        {"error", "True"}, {"message", std::string(message)}, {"context", Debug::ContextText(context)}, {"stacktrace", CallStackText()}};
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
