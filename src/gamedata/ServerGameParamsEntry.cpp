#include "gamedata/ServerGameParamsEntry.h"
#include "engine/content/TextFile.h"
#include "engine/core/Json.h"
#include "engine/storage/Preferences.h"
#include "foundation/codecs/Encryption.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/serialiser/DictWriter.h"
#include "gamedata/ServerGameParams.h"
#include "gamedata/TableHooks.h"

using engine::Preferences, engine::Value;

Value ServerGameParamsEntry::WriteGameData()
{
    ZT::DictWriter writer;
    Serialise(writer);
    return writer.GetHashtable();
}

void ServerGameParamsEntry::ReadGameData(const Value& data)
{
    ZT::DictReader reader(Value::NewObject({{GetGameDataId(), data}})); // so that a fault is told with the table's name
    reader.Push(GetGameDataId());
    Serialise(reader);
}

std::string ServerGameParamsEntry::CacheKey() const { return fmt::format("GameData:{}", GetGameDataId()); }

void ServerGameParamsEntry::ReadFromCache(int segment, int resourceVersion)
{
    ZT::DictReader cached(Preferences::Current().GetText(CacheKey()));
    int cachedVersion = -1;
    try {
        cached.Serialise("version", cachedVersion);
    } catch (const engine::ValueError& error) {
        Debug::LogErrorFormat("The kept copy of the game data {} is dropped - {}", GetGameDataId(), error.what());
        ClearCache();
    }
    if (resourceVersion <= 0 && cachedVersion <= 0) return;
    try {
        if (cachedVersion >= resourceVersion) ReadEncryptedGameData(cached.GetHashtable(), false);
        if (m_version < 0 && resourceVersion > 0) ReadBuiltIn(segment);
    } catch (const std::exception& error) {
        Debug::LogErrorFormat("Can't read the built-in game data {} - {}", GetGameDataId(), error.what());
    }
}

void ServerGameParamsEntry::ReadBuiltIn(int segment)
{
    const auto file = engine::Assets::Load<engine::TextFile>(fmt::format("Params/{}", GetGameDataId()));
    if (!file) throw std::runtime_error("there is none");
    const Value entries = engine::ReadJson(file->Text());
    if (segment < 0 || !entries.Size()) throw std::out_of_range(fmt::format("it has no segment {}", segment));
    ReadEncryptedGameData(entries[size_t(segment) % entries.Size()], true);
}

void ServerGameParamsEntry::ReadEncryptedGameData(const Value& entry, bool saveToCache)
{
    if (saveToCache) Preferences::Current().SetText(CacheKey(), engine::WriteJson(entry));
    try {
        const Value data = engine::ReadJson(Encryption::Decompress(entry["data"].ToText()));
        if (!data.IsObject()) throw std::runtime_error("the data is no object");
        ReadGameData(data);
        if (!data.Contains("segment") || !data.Contains("cohort")) throw std::runtime_error("segment or cohort is missing");
        m_segment = data["segment"].ToInt32();
        m_version = entry["version"].ToInt32();
        m_cohort = data["cohort"].AsText();
        if (const auto registry = ServerGameParams::Instance()) registry->SetCohort(GetGameDataId(), m_cohort);
        TableHooks::Current().m_fillDataBucket(fmt::format("gamedata.{}", GetGameDataId()), data);
    } catch (const std::exception& error) {
        Debug::LogErrorFormat("Exception reading game data {} - {}", GetGameDataId(), error.what());
        ClearCache();
    }
}

void ServerGameParamsEntry::ClearCache()
{
    Preferences::Current().Delete(CacheKey());
    m_version = -1;
}

Value ServerGameParamsEntry::WriteGameData(int segment)
{
    const Value data = WriteGameData();
    data.Set("segment", segment);
    data.Set("cohort", m_cohort);
    return data;
}
