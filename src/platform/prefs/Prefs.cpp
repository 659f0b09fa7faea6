#include "platform/prefs/Prefs.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "foundation/codecs/FNV1a_32.h"
#include "foundation/Debug.h"
#include "platform/core/OrvaneCore.h"
#include <charconv>
#include <cmath>
#include <filesystem>
#include <fmt/format.h>

using engine::Value, engine::World;

static constexpr std::string_view k_salt = "SvnLanes"; // the same in every file; no secret
static constexpr std::string_view LINE_BREAKS = "\r\n";
static constexpr size_t CHECK_DIGITS = 8, RESERVED_PER_ENTRY = 32;
static constexpr double RETRY_SECONDS = 10;

static const engine::WorldLocal<bool> m_blockAutoSave;

void Prefs::BlockAutoSave(bool isBlocked) { *m_blockAutoSave = isBlocked; }

std::string Prefs::BuildPath(const std::string& sPrefsName) { return OrvaneCore::GetGameStorageDirectory() + sPrefsName + ".dat"; }

Prefs::Prefs(const std::string& sPrefsName, bool bSaveEverySet) : m_sFilename(BuildPath(sPrefsName)), m_autoSave(bSaveEverySet) { Load(); }

uint32_t Prefs::FNV1aHash32(std::string_view s) { return ZT::FNV1a_32::GetHash(s); }

uint32_t Prefs::ComputeCheckValue(std::string_view key, std::string_view val)
{
    return FNV1aHash32(fmt::format("{}{}{}{}", key, val, OrvaneCore::DeviceIdentifier(), k_salt));
}

char Prefs::GetTypeCode(engine::eKind type)
{
    switch (type) {
    case engine::eKind::Int32: return 'i';
    case engine::eKind::Float: return 'f';
    case engine::eKind::Text: return 's';
    case engine::eKind::Bool: return 'b';
    default: return 'x';
    }
}

bool Prefs::Exists() const { return engine::FileExists(m_sFilename); }
double Prefs::LastWriteAccessUTC() const { return engine::FileWritten(m_sFilename); }

void Prefs::Load()
{
    const std::string name = std::filesystem::path(m_sFilename).filename().string();
    m_dict.clear();
    m_dirty = m_wasRefused = false;
    if (!Exists()) return OrvaneCore::Log(fmt::format("Prefs: database '{}' does not yet exist so nothing to load.", name));
    try {
        Parse(engine::ReadFile(m_sFilename));
        OrvaneCore::Log(fmt::format("Prefs: successfully loaded prefs database '{}' with {} entries.", name, m_dict.size()));
    } catch (const std::exception& exception) {
        OrvaneCore::Log(fmt::format("Prefs: '{}' parse error! {}", name, exception.what()));
        m_dict.clear();
        m_wasRefused = true;
    }
}

static std::string_view TakeLine(std::string_view& text)
{
    if (text.empty()) throw std::runtime_error("Missing line");
    const size_t end = std::min(text.find_first_of(LINE_BREAKS), text.size());
    const std::string_view line = text.substr(0, end);
    text.remove_prefix(end);
    text.remove_prefix(text.starts_with("\r\n") ? 2 : std::min<size_t>(text.size(), 1));
    return line;
}

template <class T> static T Known(const std::optional<T>& number)
{
    if (!number) throw std::runtime_error("Invalid number");
    return *number;
}

static Value ReadValue(char type, std::string_view text)
{
    switch (type) {
    case 'b': return Value(text).ToBool();
    case 'f': return Known(engine::ParseFloat(text));
    case 'i': return Value(Known(engine::ParseInteger(text))).ToInt32();
    case 's': return text;
    default: throw std::runtime_error("Invalid type code");
    }
}

void Prefs::Parse(std::string_view text)
{
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    const int64_t count = Known(engine::ParseInteger(TakeLine(text)));
    if (count < 0) throw std::runtime_error("Invalid count");
    for (int64_t i = 0; i < count; ++i) {
        const std::string_view line = TakeLine(text);
        const size_t equals = line.find('='), check = equals + 1, comma = check + CHECK_DIGITS;
        if (equals == line.npos || equals == 0 || line.find(',', check) != comma || line.size() < comma + 2)
            throw std::runtime_error("Invalid pair format");
        const std::string_view key = line.substr(0, equals), value = line.substr(comma + 2);
        uint32_t found = 0;
        const char* const end = line.data() + comma;
        if (std::from_chars(line.data() + check, end, found, 16).ptr != end || found != ComputeCheckValue(key, value))
            throw std::runtime_error("Check value error");
        if (!m_dict.emplace(key, ReadValue(line[comma + 1], value)).second) throw std::runtime_error("Duplicate key");
    }
}

std::string Prefs::ToString() const
{
    std::string text;
    text.reserve(RESERVED_PER_ENTRY * (m_dict.size() + 1));
    text = fmt::format("{}\n", m_dict.size());
    for (const auto& [key, value] : m_dict) {
        const std::string written = value.ToText();
        text += fmt::format("{}={:08X},{}{}\n", key, ComputeCheckValue(key, written), GetTypeCode(value.Kind()), written);
    }
    return text;
}

void Prefs::Save(bool force)
{
    const double now = World::Current().GetClock().RealTime();
    if (!force && (*m_blockAutoSave || (m_hasFailed && now < m_nextTry))) return;
    try {
        engine::WriteFile(m_sFilename, ToString(), force ? engine::eWrite::Secret : engine::eWrite::Private);
        m_dirty = m_hasFailed = false;
    } catch (const std::exception& exception) {
        if (!m_hasFailed) Debug::LogException(exception);
        m_dirty = m_hasFailed = true;
        m_nextTry = now + RETRY_SECONDS;
    }
}

void Prefs::ThrowOtherType(std::string_view key) { throw engine::ValueError(fmt::format("Prefs: {} is of another type", key)); }

void Prefs::SetValue(const std::string& key, Value val)
{
    const bool isWritable = !key.empty() && key.find_first_of("=\r\n") == key.npos && val.AsText().find_first_of(LINE_BREAKS) == key.npos &&
                            std::isfinite(val.AsDouble());
    if (!isWritable) return Debug::LogErrorFormat("Prefs: '{}' can't be stored: its key or value would break the file", key);
    m_dict.insert_or_assign(key, std::move(val));
    Changed();
}

void Prefs::Changed()
{
    m_dirty = true;
    if (m_autoSave) Save(false);
}

void Prefs::DeleteKey(std::string_view key)
{
    if (const auto found = m_dict.find(key); found != m_dict.end()) m_dict.erase(found);
    Changed();
}

void Prefs::Clear()
{
    m_dict.clear();
    m_dirty = true;
    Save(false);
}

void Prefs::Copy(const Prefs& other)
{
    m_dict = other.m_dict;
    Changed();
}
