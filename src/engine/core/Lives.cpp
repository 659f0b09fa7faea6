#include "engine/core/Object.h"
#include <fmt/format.h>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>
#include <vector>

namespace engine {

static constinit Life g_firstChunk[Lives::CHUNK];
constinit Life* Lives::g_chunks[CHUNK] = {g_firstChunk}; // entry 0 stands for "no target"

static std::mutex g_chunkLock;
static std::vector<uint32_t> g_freeChunks;
static uint32_t g_chunkCount = 1;

uint32_t Lives::TakeChunk()
{
    std::lock_guard lock(g_chunkLock);
    if (!g_freeChunks.empty()) {
        uint32_t chunk = g_freeChunks.back();
        g_freeChunks.pop_back();
        return chunk;
    }
    if (g_chunkCount == CHUNK) throw std::length_error("more than 16 million objects");
    g_chunks[g_chunkCount] = new Life[CHUNK];
    return g_chunkCount++;
}

void Lives::GiveBackChunk(uint32_t chunk)
{
    std::lock_guard lock(g_chunkLock);
    g_freeChunks.push_back(chunk);
}

void ThrowEmptyReference(std::string_view function)
{
    const std::string_view type = function.substr(function.rfind(" = ") + 3); // "... [T = engine::Label]"
    throw std::logic_error(fmt::format("used an empty reference to {}", type.substr(0, type.size() - 1)));
}

}
