#pragma once
// Through which the game's code writes to the engine's log. The information and warning lines are for development: they compile to nothing
// unless VERBOSE_LOG is defined.
#include "engine/core/Value.h"
#include <exception>
#include <fmt/core.h>
#include <string>
#include <string_view>

class Debug {
public:
    using Context = const engine::Object*; // the scene object or component that a line is about

    static void LogError(std::string_view message, Context context = nullptr);
    template <class... A> static void LogErrorFormat(fmt::format_string<A...> format, A&&... arguments)
    {
        LogError(fmt::format(format, std::forward<A>(arguments)...));
    }
    template <class... A> static void LogErrorFormat(Context context, fmt::format_string<A...> format, A&&... arguments)
    {
        LogError(fmt::format(format, std::forward<A>(arguments)...), context);
    }
    template <class... A> static void LogErrorCat(const A&... pieces) { LogError(Joined(pieces...)); }
    static void LogException(const std::exception& exception, Context context = nullptr);

#ifdef VERBOSE_LOG
    static constexpr bool IS_VERBOSE = true;
#else
    static constexpr bool IS_VERBOSE = false;
#endif
    static void Log([[maybe_unused]] std::string_view message, [[maybe_unused]] Context context = nullptr)
    {
        if constexpr (IS_VERBOSE) WriteInfo(message, context);
    }
    template <class... A> static void LogFormat([[maybe_unused]] fmt::format_string<A...> format, [[maybe_unused]] A&&... arguments)
    {
        if constexpr (IS_VERBOSE) WriteInfo(fmt::format(format, std::forward<A>(arguments)...), nullptr);
    }
    static void LogInfo(std::string_view message, Context context) { Log(message, context); }
    template <class... A> static void LogInfoCat([[maybe_unused]] const A&... pieces)
    {
        if constexpr (IS_VERBOSE) WriteInfo(Joined(pieces...), nullptr);
    }
    template <class... A> static void LogCat(const A&... pieces) { LogInfoCat(pieces...); }
    static void LogWarning([[maybe_unused]] std::string_view message, [[maybe_unused]] Context context = nullptr)
    {
        if constexpr (IS_VERBOSE) WriteWarning(message, context);
    }
    template <class... A> static void LogWarningFormat([[maybe_unused]] fmt::format_string<A...> format, [[maybe_unused]] A&&... arguments)
    {
        if constexpr (IS_VERBOSE) WriteWarning(fmt::format(format, std::forward<A>(arguments)...), nullptr);
    }
    template <class... A> static void LogWarningCat([[maybe_unused]] const A&... pieces)
    {
        if constexpr (IS_VERBOSE) WriteWarning(Joined(pieces...), nullptr);
    }

    static std::string ContextText(Context context); // its name and type, or "null" when there is none any more

private:
    static void WriteInfo(std::string_view message, Context context);
    static void WriteWarning(std::string_view message, Context context);
    template <class... A> static std::string Joined(const A&... pieces) { return (std::string() + ... + engine::Value(pieces).ToText()); }
};
