#pragma once
// The base of every design table: finds the newest copy of its data (built into the game, cached on the device or pushed by the server) and
// hands it to the table.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>
#include <string_view>

namespace ZT {
class DictSerialiser;
}

class ServerGameParamsEntry : public engine::Component {
public:
    virtual std::string_view GetGameDataId() const = 0;
    virtual void Serialise(ZT::DictSerialiser& serialiser) = 0; // names every key of the table
    virtual engine::Value WriteGameData();
    virtual void ReadGameData(const engine::Value& data); // may throw: the copy is then dropped

    // Reads the cached copy unless the built-in one, whose version is given, is newer.
    void ReadFromCache(int segment, int resourceVersion);
    // An entry is {"version": 3, "data": payload}.
    void ReadEncryptedGameData(const engine::Value& entry, bool saveToCache);
    void ClearCache();
    engine::Value WriteGameData(int segment); // for tools: with the keys that every payload has

    int GetGameDataVersion() const { return m_version; } // -1: none was read
    int GetSegment() const { return m_segment; }
    const std::string& GetCohort() const { return m_cohort; }

private:
    std::string CacheKey() const;
    void ReadBuiltIn(int segment);

    std::string m_cohort;
    int m_version = -1;
    int m_segment = -1;
};
