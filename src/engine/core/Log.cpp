#include "engine/core/Log.h"
#include <algorithm>
#include <cstdio>

namespace engine {

static thread_local Log* t_log = nullptr;
static thread_local bool t_writing = false;

static void WriteToStandardError(eLog level, std::string_view line)
{
    static constexpr std::string_view PREFIXES[] = {"", "warning: ", "error: "};
    const std::string text = fmt::format("{}{}\n", PREFIXES[size_t(level)], line);
    std::fwrite(text.data(), 1, text.size(), stderr);
}

Log::Log() { AddSink(WriteToStandardError); }

Log& Log::Current()
{
    static Log g_process;
    return t_log ? *t_log : g_process;
}

Log* Log::Use(Log* log) { return std::exchange(t_log, log); }

int Log::AddSink(Sink sink)
{
    std::lock_guard lock(m_lock);
    m_sinks.push_back({++m_lastId, std::move(sink)});
    return m_lastId;
}

void Log::RemoveSink(int id)
{
    std::lock_guard lock(m_lock);
    std::erase_if(m_sinks, [id](const Entry& entry) { return entry.m_id == id; });
}

void Log::RemoveSinks()
{
    std::lock_guard lock(m_lock);
    m_sinks.clear();
}

void Log::Write(eLog level, std::string_view line)
{
    ++m_counts[size_t(level)];
    if (t_writing) return;
    std::lock_guard lock(m_lock);
    struct Writing {
        Writing() { t_writing = true; }
        ~Writing() { t_writing = false; }
    } writing;
    for (const Entry& entry : m_sinks) {
        try {
            entry.m_sink(level, line);
        } catch (const std::exception& fault) { // whoever writes a line is not to blame
            WriteToStandardError(eLog::Error, fault.what());
        }
    }
}

}
