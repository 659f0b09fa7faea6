/*
 * Keeps named secrets in memory, read from their file at construction, and writes the whole set
 * back after a change. A write that fails is logged and not thrown, so the change still holds in
 * memory.
 */
#include "engine/storage/Credentials.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"

namespace engine {

namespace {
struct WorldCredentials : Credentials {
    WorldCredentials() : Credentials(PlayerFolder() + "/credentials") {}
};
const WorldLocal<WorldCredentials> g_credentials;
}

Credentials& Credentials::Current() { return *g_credentials; }

std::string Credentials::Get(std::string_view name) const
{
    const auto found = m_values.find(name);
    return std::string(found != m_values.end() ? found->second.AsText() : "");
}

void Credentials::Set(std::string_view name, std::string_view secret)
{
    m_values.insert_or_assign(std::string(name), secret);
    Write();
}

void Credentials::Delete(std::string_view name)
{
    const auto found = m_values.find(name);
    // An unknown name costs no write.
    if (found == m_values.end()) return;
    m_values.erase(found);
    Write();
}

void Credentials::Write() const
{
    try {
        m_file.Write(m_values, eWrite::Secret);
    } catch (const std::exception& exception) {
        LogError("Credentials can't be saved: {}", exception.what());
    }
}

}
