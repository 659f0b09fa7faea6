#pragma once
// What the game remembers on this device: integers, floats and texts by key. All of it is held in memory; files are written on a thread of
// its own: by Save(), when the game is paused, once a minute if something has changed, and at the end.
#include "engine/storage/StoredValues.h"
#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {

class Preferences {
public:
    static Preferences& Current(); // the world's

    explicit Preferences(std::string path); // without one, as in a world without a folder of the player's, nothing outlasts it
    ~Preferences();

    bool Has(std::string_view key) const { return m_values.contains(key); }
    // What is missing or of another kind reads as the default.
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetText(std::string_view key, std::string_view otherwise = {}) const;
    void SetInt(std::string_view key, int value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetText(std::string_view key, std::string_view value) { Set(key, value); }
    void Delete(std::string_view key);
    void DeleteAll();
    void Save();
    void SaveNow(); // returns when it is on the disk, or can't be

private:
    const Value* Find(std::string_view key, eKind kind) const;
    void Set(std::string_view key, Value value);
    void WriteWhatWaits(std::stop_token stop);

    ValuesFile m_file;
    StoredValues m_values;
    std::atomic<bool> m_isChanged = false;

    std::mutex m_lock;
    std::condition_variable_any m_wake, m_idle;
    bool m_isWriting = false;
    std::optional<StoredValues> m_waiting; // to be written
    std::jthread m_writer;
};

}
