/*
 * Wraps the engine's file calls, opens binary streams that throw when opening fails, and looks
 * types up by name. Lookup asks the engine's own registry first and then the resolvers in a list
 * kept per world.
 */
#include "platform/spare/OrvaneSystem.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "foundation/spare/FileUtils.h"

bool OrvaneSystem::FileExists(const std::string& sFilename) { return engine::FileExists(sFilename); }
int64_t OrvaneSystem::FileGetSize(const std::string& sFilename) { return engine::FileSize(sFilename); }

bool OrvaneSystem::FileDelete(const std::string& sFilename)
{
    engine::DeleteFile(sFilename);
    return true;
}

std::vector<uint8_t> OrvaneSystem::FileReadAllBytes(const std::string& sFilename)
{
    const std::string bytes = engine::ReadFile(sFilename);
    return {bytes.begin(), bytes.end()};
}

void OrvaneSystem::FileWriteAllBytes(const std::string& sFilename, std::span<const uint8_t> bytes)
{
    engine::WriteFile(sFilename, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

std::string OrvaneSystem::FileReadAllText(const std::string& sFilename)
{
    std::optional<std::string> text;
    // The callback writes to a local by reference, so it has to run before ReadAllText returns.
    ZT::FileUtils::ReadAllText(sFilename, [&](std::optional<std::string> read) { text = std::move(read); });
    return text ? *text : engine::ReadFile(sFilename); // which tells what is wrong
}

void OrvaneSystem::FileWriteAllText(const std::string& sFilename, std::string_view sContents) { engine::WriteFile(sFilename, sContents); }

template <class Stream> static Stream Open(const std::string& path)
{
    Stream stream;
    // Exceptions are on only while opening, so a failed open throws; afterwards they are off, and
    // reaching the end of a file just sets the stream's flags.
    stream.exceptions(std::ios::failbit | std::ios::badbit);
    stream.open(path, std::ios::binary);
    stream.exceptions(std::ios::goodbit);
    return stream;
}

std::ifstream OrvaneSystem::FileOpenStreamRead(const std::string& sFilename) { return Open<std::ifstream>(sFilename); }
std::ofstream OrvaneSystem::FileOpenStreamWrite(const std::string& sFilename) { return Open<std::ofstream>(sFilename); }

static const engine::WorldLocal<std::vector<OrvaneSystem::Assembly>> g_loadedAssemblies;

std::vector<OrvaneSystem::Assembly>& OrvaneSystem::GetLoadedAssemblies() { return *g_loadedAssemblies; }

const engine::Type* OrvaneSystem::FindType(std::string fullName)
{
    if (fullName.empty()) return nullptr;
    const size_t version = fullName.find("Version"); // a qualification, with the comma and the blank before it
    // The test for 2 keeps the subtraction below from wrapping around.
    if (version != fullName.npos && version >= 2) {
        // List[Item, Version=1] has Version at 11 and ] at 20, so 11 characters from 9 on go and
        // List[Item] is left. Without a ] everything to the end goes.
        const size_t end = std::min(fullName.find(']', version), fullName.size());
        fullName.erase(version - 2, end - (version - 2));
    }
    if (const engine::Type* found = engine::Type::Find(fullName)) return found;
    for (const Assembly& assembly : GetLoadedAssemblies())
        if (const engine::Type* found = assembly(fullName)) return found;
    throw std::runtime_error("Unable to find type " + fullName + ".");
}

// The order turns round: the second type is asked whether it is the first.
bool OrvaneSystem::IsAssignableFrom(const engine::Type& first, const engine::Type& second) { return second.Is(*first.m_info); }
// Without a world no thread counts as the main one.
bool OrvaneSystem::IsMainThread() { return engine::World::Exists() && engine::World::Current().IsOwnThread(); }
