#pragma once
// Checks that report a failure and let the caller go on. A failed check is a warning in the log and the analytics event "assert".
#include "engine/core/Object.h"
#include <fmt/core.h>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

namespace ZT {

class Assert {
public:
    using Context = const engine::Object*; // the scene object or component that a report is about
    using Parameters = std::span<const std::pair<std::string, std::string>>;

    // Who sends the event, for the current world: "error", "message", "context" and "stacktrace" in this order. Without one, nothing is
    // sent.
    static void SetReporter(std::function<void(Parameters)> reporter);

    static void Test(bool comparison, Context context = nullptr) { Test(comparison, {}, context); }
    static void Test(bool comparison, std::string_view message, Context context = nullptr) { Log(!comparison, message, context); }
    template <class... A> static void TestFormat(bool comparison, Context context, fmt::format_string<A...> format, A&&... arguments)
    {
        if (!comparison) Log(true, fmt::format(format, std::forward<A>(arguments)...), context);
    }
    template <class... A> static void TestFormat(bool comparison, fmt::format_string<A...> format, A&&... arguments)
    {
        if (!comparison) Log(true, fmt::format(format, std::forward<A>(arguments)...), nullptr);
    }
    static void LogError(std::string_view message, Context context = nullptr) { Log(true, message, context); }
    static void LogWarning(std::string_view, Context = nullptr) {}
    static void Warn(bool, Context = nullptr) {}
    static void Warn(bool, std::string_view, Context = nullptr) {}
    static void Log(bool error, std::string_view message, Context context);

    static void Throw(bool condition, const std::string& message);                // std::runtime_error
    static void ThrowFormatException(bool condition, const std::string& message); // std::invalid_argument
};

}
