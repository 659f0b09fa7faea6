#include "foundation/text/Localization.h"
#include "engine/core/Utf8.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/Texts.h"
#include "foundation/text/ByteReader.h"
#include "foundation/text/FormatText.h"

namespace ZT {

namespace {
struct Table {
    std::string m_language;
    Localization::Texts m_texts;
    engine::Ref<Localization> m_instance;
};
const engine::WorldLocal<Table> g_table;
}

const std::string* Localization::Find(std::string_view key) // an empty key has no text, whatever the tables say
{
    if (key.empty()) return nullptr;
    thread_local std::string wanted; // keeps its memory
    wanted = key;
    const auto found = g_table->m_texts.find(wanted);
    return found != g_table->m_texts.end() ? &found->second : nullptr;
}

std::string Localization::Get(std::string_view key)
{
    const std::string_view trimmed = engine::Trimmed(key);
    const std::string* text = Find(trimmed);
    return text ? *text : std::string(trimmed);
}

std::string Localization::Newest(std::string key)
{
    std::string newest = key;
    for (int version = 2; version <= 9; ++version) {
        std::string next = fmt::format("{}_V{}", key, version);
        if (!Exists(next)) break;
        newest = std::move(next);
    }
    return newest;
}

std::string Localization::Format(std::string_view key, const std::vector<engine::Value>& values) { return FormatText(Get(key), values); }

void Localization::Set(const std::string& languageName, std::string bytes, bool additive)
{
    Set(languageName, ByteReader(std::move(bytes)).ReadDictionary(), additive);
}

void Localization::Set(const std::string& languageName, Texts texts, bool additive)
{
    Table& table = *g_table;
    table.m_language = languageName;
    engine::Preferences::Current().SetText("Language", languageName);
    if (additive)
        for (auto& [key, text] : texts) table.m_texts[key] = std::move(text);
    else
        table.m_texts = std::move(texts);
    engine::Texts::SetSource([](const std::string& key) { return Get(key); }, languageName);
}

const std::string& Localization::language() { return g_table->m_language; }
engine::Ref<Localization> Localization::Instance() { return g_table->m_instance; }
void Localization::Awake() { g_table->m_instance = this; }

const bool Localization::g_described = engine::Describe<Localization>("ZT.Localization");

}
