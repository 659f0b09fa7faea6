/*
 * Holds preferences in memory and hands copies of them to a writer thread, so that a slow disk
 * doesn't hold up the game. Save puts a snapshot into m_waiting and wakes the writer, which takes
 * it out, writes it and then reports itself idle; SaveNow waits for that. m_lock guards this
 * handover but not m_values, which the writer never touches.
 */
#include "engine/storage/Preferences.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"

namespace engine {

namespace {
struct WorldPreferences : Preferences {
    static constexpr double LONGEST_UNSAVED = 60; // seconds

    // PlayerFolder() is called only when the options name a folder, as it would otherwise make a
    // temporary one.
    WorldPreferences() : Preferences(World::Current().Options().playerFolder.empty() ? "" : PlayerFolder() + "/preferences")
    {
        World::Current().AddToFrame(ePhase::Begin, [this, saved = 0.]() mutable {
            const double now = World::Current().GetClock().RealTime();
            // While the world is paused, Save is called in every frame; it returns at once when
            // nothing has changed.
            if (!World::Current().IsPaused() && now < saved + LONGEST_UNSAVED) return;
            saved = now;
            Save();
        });
    }
};
const WorldLocal<WorldPreferences> g_preferences;
}

Preferences& Preferences::Current() { return *g_preferences; }

Preferences::Preferences(std::string path) : m_file(std::move(path))
{
    if (!m_file.Path().empty()) m_values = m_file.Read();
}

Preferences::~Preferences()
{
    Save();
    if (!m_writer.joinable()) return;
    // After a stop, the writer's wait still returns true for a waiting snapshot, so the last Save
    // is written before the thread ends.
    m_writer.request_stop();
    m_writer.join();
}

const Value* Preferences::Find(std::string_view key, eKind kind) const
{
    const auto found = m_values.find(key);
    // The kind must match exactly: an integer that is asked for as a float gives the default.
    return found != m_values.end() && found->second.Kind() == kind ? &found->second : nullptr;
}

int Preferences::GetInt(std::string_view key, int otherwise) const
{
    const Value* value = Find(key, eKind::Int32);
    return value ? int(value->AsInt()) : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) const
{
    const Value* value = Find(key, eKind::Float);
    return value ? float(value->AsDouble()) : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const
{
    const Value* value = Find(key, eKind::Text);
    return std::string(value ? value->AsText() : otherwise);
}

void Preferences::Set(std::string_view key, Value value)
{
    const auto found = m_values.find(key);
    if (found != m_values.end())
        found->second = std::move(value);
    else
        m_values.emplace(key, std::move(value));
    m_isChanged = true;
}

void Preferences::Delete(std::string_view key)
{
    const auto found = m_values.find(key);
    if (found == m_values.end()) return;
    m_values.erase(found);
    m_isChanged = true;
}

void Preferences::DeleteAll()
{
    m_values.clear();
    m_isChanged = true;
}

void Preferences::Save()
{
    if (m_file.Path().empty() || !m_isChanged.exchange(false)) return;
    {
        std::lock_guard lock(m_lock);
        // Replaces a snapshot that the writer hasn't taken yet, so only the newest is written.
        m_waiting = m_values; // shares the texts
    }
    if (!m_writer.joinable()) m_writer = std::jthread([this](std::stop_token stop) { WriteWhatWaits(stop); });
    m_wake.notify_one();
}

void Preferences::SaveNow()
{
    Save();
    std::unique_lock lock(m_lock);
    m_idle.wait(lock, [this] { return !m_waiting && !m_isWriting; });
}

void Preferences::WriteWhatWaits(std::stop_token stop)
{
    std::unique_lock lock(m_lock);
    while (m_wake.wait(lock, stop, [this] { return m_waiting.has_value(); })) {
        const StoredValues values = *std::exchange(m_waiting, {});
        // Set under the same lock that emptied m_waiting; otherwise SaveNow could see neither and
        // return too early.
        m_isWriting = true;
        lock.unlock();
        try {
            m_file.Write(values, eWrite::Secret);
        } catch (const std::exception& exception) {
            LogError("Preferences can't be saved: {}", exception.what());
            // Lets the next Save try again. The flag is atomic because it is set here on the
            // writer's thread.
            m_isChanged = true;
        }
        lock.lock();
        m_isWriting = false;
        m_idle.notify_all();
    }
}

}
