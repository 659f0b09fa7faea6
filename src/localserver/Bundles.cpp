#include "localserver/Bundles.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "foundation/codecs/hmac.h"
#include <fmt/chrono.h>
#include <fmt/format.h>

using engine::Value;

Bundles::Bundles(std::string content, Value table) : m_content(std::move(content)), m_table(std::move(table)) {}

static bool IsInSeason(const Value& bundle, double now)
{
    const int month = fmt::gmtime(std::time_t(now)).tm_mon + 1;
    return std::ranges::any_of(bundle["months"].Items(), [&](const Value& one) { return one.ToInt32() == month; });
}

std::string Bundles::Catalogue(double now)
{
    const Value bundles = Value::NewList();
    for (const auto [name, bundle] : m_table.Entries()) {
        if (!IsInSeason(bundle, now)) continue;
        const std::string folder = fmt::format("{}/bundles/{}/", m_content, name);
        const Value files = Value::NewList();
        for (const std::string& path : engine::ListFiles(folder, "*", engine::eFolders::AllBelow)) {
            const std::string bytes = engine::ReadFile(path), digest = ZT::hmac::Digest(bytes);
            m_files[digest] = path;
            files.Add(Value::NewObject({{"path", path.substr(folder.size())}, {"size", int64_t(bytes.size())}, {"digest", digest}}));
        }
        bundles.Add(Value::NewObject({{"name", name}, {"keys", bundle["keys"]}, {"files", files}}));
    }
    return engine::WriteJson(Value::NewObject({{"bundles", bundles}}));
}

std::optional<std::string> Bundles::Find(const std::string& name, double now)
{
    if (name == "catalog_109.json") return Catalogue(now);
    if (name == "catalog_109.hash") return ZT::hmac::Digest(Catalogue(now));
    if (m_files.empty()) Catalogue(now); // who knows it since the server's last run
    const auto found = m_files.find(name);
    return found != m_files.end() ? std::optional(engine::ReadFile(found->second)) : std::nullopt;
}
