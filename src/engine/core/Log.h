#pragma once
// The engine's log. Lines go to every sink of the calling thread's log; a world has a log of its own, threads without one share the
// process's, which writes to the standard error stream. Any thread may write.
#include <array>
#include <atomic>
#include <cstdint>
#include <fmt/core.h>
#include <functional>
#include <mutex>
#include <string_view>
#include <vector>

namespace engine {

enum class eLog : uint8_t { Info, Warning, Error };

class Log {
public:
    using Sink = std::function<void(eLog, std::string_view)>;

    Log(); // has one sink: the standard error stream
    Log(const Log&) = delete;
    static Log& Current();
    static Log* Use(Log* log); // for the calling thread, null for the process's; returns what was used before

    int AddSink(Sink sink); // called by one thread at a time; lines that a sink writes itself are dropped
    void RemoveSink(int id);
    void RemoveSinks(); // the standard error stream as well
    void Write(eLog level, std::string_view line);
    int Count(eLog level) const { return m_counts[size_t(level)]; } // lines so far

private:
    struct Entry {
        int m_id;
        Sink m_sink;
    };
    std::mutex m_lock;
    std::vector<Entry> m_sinks;
    int m_lastId = 0;
    std::array<std::atomic<int>, 3> m_counts{};
};

template <class... A> void LogInfo(fmt::format_string<A...> format, A&&... arguments)
{
    Log::Current().Write(eLog::Info, fmt::format(format, std::forward<A>(arguments)...));
}
template <class... A> void LogWarning(fmt::format_string<A...> format, A&&... arguments)
{
    Log::Current().Write(eLog::Warning, fmt::format(format, std::forward<A>(arguments)...));
}
template <class... A> void LogError(fmt::format_string<A...> format, A&&... arguments)
{
    Log::Current().Write(eLog::Error, fmt::format(format, std::forward<A>(arguments)...));
}

}
