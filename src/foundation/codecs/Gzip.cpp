#include "foundation/codecs/Gzip.h"
#include <memory>
#include <zlib.h>

namespace ZT {

static constexpr size_t LARGEST = size_t(256) << 20; // a small answer may not fill the memory
static constexpr size_t PIECE = 64 << 10;
static constexpr int GZIP_FORMAT = 16 + MAX_WBITS;

std::optional<std::string> Gunzip(std::string_view packed)
{
    z_stream stream{};
    if (inflateInit2(&stream, GZIP_FORMAT) != Z_OK) return {};
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    stream.next_in = reinterpret_cast<uint8_t*>(const_cast<char*>(packed.data()));
    stream.avail_in = uInt(packed.size());
    std::string text;
    int result = Z_OK;
    while (result == Z_OK && text.size() < LARGEST) {
        const size_t size = text.size();
        text.resize(size + PIECE);
        stream.next_out = reinterpret_cast<uint8_t*>(text.data() + size);
        stream.avail_out = PIECE;
        result = inflate(&stream, Z_NO_FLUSH);
        text.resize(text.size() - stream.avail_out);
    }
    return result == Z_STREAM_END ? std::optional(std::move(text)) : std::nullopt;
}

}
