#pragma once
// Through which the game's code writes to the engine's log. Errors are always written. All the rest is for development and does nothing
// unless the build defines VERBOSE_LOG; behind IF_VERBOSE it vanishes with the work of its arguments:
//
//     IF_VERBOSE Debug::LogCat("found ", CountFriends(), " friends");
//
// The few warnings that every build writes go to engine::LogWarning.
#include "engine/core/Value.h"
#include <exception>
#include <fmt/core.h>
#include <string>
#include <string_view>

#define IF_VERBOSE if constexpr (Debug::isDebugBuild)

class Debug {
public:
    using Context = const engine::Object*; // the scene object or component that a line is about

#ifdef VERBOSE_LOG
    static constexpr bool isDebugBuild = true;
#else
    static constexpr bool isDebugBuild = false;
#endif

    static void LogError(std::string_view message, Context context = nullptr);
    template <class... A> static void LogErrorFormat(Context context, fmt::format_string<A...> format, A&&... arguments)
    {
        LogError(fmt::format(format, std::forward<A>(arguments)...), context);
    }
    template <class... A> static void LogErrorFormat(fmt::format_string<A...> format, A&&... arguments)
    {
        LogError(fmt::format(format, std::forward<A>(arguments)...));
    }
    template <class... A> static void LogErrorCat(const A&... pieces) { LogError(Joined(pieces...)); }
    static void LogException(const std::exception& exception, Context context = nullptr);

    static void Log(std::string_view message, Context context = nullptr) { IF_VERBOSE WriteInfo(message, context); }
    static void LogInfo(std::string_view message, Context context) { Log(message, context); }
    template <class... A> static void LogFormat(Context context, fmt::format_string<A...> format, A&&... arguments)
    {
        IF_VERBOSE WriteInfo(fmt::format(format, std::forward<A>(arguments)...), context);
    }
    template <class... A> static void LogFormat(fmt::format_string<A...> format, A&&... arguments)
    {
        IF_VERBOSE WriteInfo(fmt::format(format, std::forward<A>(arguments)...), nullptr);
    }
    template <class... A> static void LogCat(const A&... pieces) { IF_VERBOSE WriteInfo(Joined(pieces...), nullptr); }
    template <class... A> static void LogInfoCat(const A&... pieces) { LogCat(pieces...); }
    static void LogWarning(std::string_view message, Context context = nullptr) { IF_VERBOSE WriteWarning(message, context); }
    template <class... A> static void LogWarningFormat(Context context, fmt::format_string<A...> format, A&&... arguments)
    {
        IF_VERBOSE WriteWarning(fmt::format(format, std::forward<A>(arguments)...), context);
    }
    template <class... A> static void LogWarningFormat(fmt::format_string<A...> format, A&&... arguments)
    {
        IF_VERBOSE WriteWarning(fmt::format(format, std::forward<A>(arguments)...), nullptr);
    }
    template <class... A> static void LogWarningCat(const A&... pieces) { IF_VERBOSE WriteWarning(Joined(pieces...), nullptr); }

    // What needs an editor or a debugger: nothing happens here.
    template <class... A> static void Assert(bool, const A&...) {}
    static bool developerConsoleVisible() { return false; }
    static void developerConsoleVisible(bool) {}
    static void ClearDeveloperConsole() {}
    static void Break() {}
    static void DebugBreak() {}
    static void DrawLine(engine::Vector3, engine::Vector3, engine::Color = engine::Color::White(), float = 0, bool = true) {}
    static void DrawRay(engine::Vector3, engine::Vector3, engine::Color = engine::Color::White(), float = 0, bool = true) {}

    static std::string ContextText(Context context); // its name and type, or "null" when there is none any more

private:
    static void WriteInfo(std::string_view message, Context context);
    static void WriteWarning(std::string_view message, Context context);
    template <class... A> static std::string Joined(const A&... pieces) { return (std::string() + ... + engine::Value(pieces).ToText()); }
};
