#include "engine/picture/Pixels.h"
#include "engine/storage/Files.h"
#include <cstdio>
#include <SDL.h>
#include <SDL_image.h>

namespace engine {

static_assert(sizeof(Color32) == 4);

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

Pixels::Pixels(int width, int height, Color32 color) : m_width(width), m_height(height), m_colors(size_t(width) * size_t(height), color) {}

Pixels Pixels::Half() const
{
    Pixels half(std::max(m_width / 2, 1), std::max(m_height / 2, 1));
    for (int y = 0; y < half.m_height; ++y)
        for (int x = 0; x < half.m_width; ++x) {
            const int left = x * 2, right = std::min(left + 1, m_width - 1), below = y * 2, above = std::min(below + 1, m_height - 1);
            float sum[4] = {};
            for (const Color32 c : {At(left, below), At(right, below), At(left, above), At(right, above)}) {
                sum[0] += float(c.r * c.a), sum[1] += float(c.g * c.a), sum[2] += float(c.b * c.a), sum[3] += float(c.a);
            }
            if (sum[3] == 0) continue;
            const auto mean = [&](float channel) { return uint8_t(channel / sum[3] + 0.5f); };
            half.At(x, y) = {mean(sum[0]), mean(sum[1]), mean(sum[2]), uint8_t(sum[3] / 4 + 0.5f)};
        }
    return half;
}

// The lower left part of that size.
static Pixels FromSurface(Surface surface, int width, int height)
{
    if (!surface) return {};
    if (surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) return {};
    Pixels pixels(width, height);
    const int copied = std::min(width, surface->w);
    for (int y = 0; y < std::min(height, surface->h); ++y) {
        const auto* row = static_cast<const uint8_t*>(surface->pixels) + ptrdiff_t(y) * surface->pitch;
        std::memcpy(&pixels.At(0, height - 1 - y), row, size_t(copied) * sizeof(Color32));
    }
    return pixels;
}

Pixels Pixels::Decode(std::span<const uint8_t> bytes)
{
    Surface surface(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
    const int width = surface ? surface->w : 0, height = surface ? surface->h : 0;
    return FromSurface(std::move(surface), width, height);
}

Pixels Pixels::DrawSvg(const std::string& text, int width, int height)
{
    if (text.empty()) return {};
    // The renderer keeps the proportions and fits the drawing inside: ask for the size that covers the wanted one.
    const Vector2 own = SvgSize(text);
    const float scale = std::max(float(width) / own.x, float(height) / own.y);
    const int across = std::max(width, int(std::ceil(own.x * scale - 0.001f))),
              up = std::max(height, int(std::ceil(own.y * scale - 0.001f)));
    SDL_RWops* stream = SDL_RWFromConstMem(text.data(), int(text.size()));
    Surface surface(IMG_LoadSizedSVG_RW(stream, across, up));
    SDL_RWclose(stream);
    return FromSurface(std::move(surface), width, height);
}

static float Measure(std::string_view svg, std::string_view name)
{
    const size_t start = svg.find(name);
    return start == std::string_view::npos ? 0 : std::strtof(svg.data() + start + name.size(), nullptr);
}

Vector2 Pixels::SvgSize(const std::string& text)
{
    const size_t start = std::min(text.find("<svg"), text.size());
    const std::string head = text.substr(start, text.find('>', start) - start);
    Vector2 size{Measure(head, " width=\""), Measure(head, " height=\"")};
    if (const size_t box = head.find(" viewBox=\""); box != std::string::npos && (size.x <= 0 || size.y <= 0)) {
        float values[4] = {};
        std::sscanf(head.c_str() + box, " viewBox=\"%f%*[ ,]%f%*[ ,]%f%*[ ,]%f", &values[0], &values[1], &values[2], &values[3]);
        size = {values[2], values[3]};
    }
    return size.x > 0 && size.y > 0 ? size : Vector2{100, 100};
}

// The writers of picture files want a stream: one that grows.
static SDL_RWops* StreamInto(std::vector<uint8_t>& bytes)
{
    SDL_RWops* stream = SDL_AllocRW();
    stream->type = SDL_RWOPS_UNKNOWN;
    stream->hidden.unknown.data1 = &bytes;
    stream->size = [](SDL_RWops* s) { return Sint64(static_cast<std::vector<uint8_t>*>(s->hidden.unknown.data1)->size()); };
    stream->seek = [](SDL_RWops* s, Sint64, int) { return s->size(s); };
    stream->read = [](SDL_RWops*, void*, size_t, size_t) { return size_t(0); };
    stream->write = [](SDL_RWops* s, const void* data, size_t size, size_t count) {
        auto& into = *static_cast<std::vector<uint8_t>*>(s->hidden.unknown.data1);
        const auto* first = static_cast<const uint8_t*>(data);
        into.insert(into.end(), first, first + size * count);
        return count;
    };
    stream->close = [](SDL_RWops* s) {
        SDL_FreeRW(s);
        return 0;
    };
    return stream;
}

static Surface ToSurface(const Pixels& pixels)
{
    Surface surface(SDL_CreateRGBSurfaceWithFormat(0, pixels.m_width, pixels.m_height, 32, SDL_PIXELFORMAT_RGBA32));
    for (int y = 0; surface && y < pixels.m_height; ++y)
        std::memcpy(static_cast<uint8_t*>(surface->pixels) + ptrdiff_t(y) * surface->pitch,
                    pixels.m_colors.data() + size_t(pixels.m_height - 1 - y) * size_t(pixels.m_width), size_t(pixels.m_width) * 4);
    return surface;
}

std::vector<uint8_t> Pixels::ToPng() const
{
    std::vector<uint8_t> bytes;
    if (!IsEmpty()) IMG_SavePNG_RW(ToSurface(*this).get(), StreamInto(bytes), 1);
    return bytes;
}

std::vector<uint8_t> Pixels::ToJpeg(int quality) const
{
    std::vector<uint8_t> bytes;
    if (!IsEmpty()) IMG_SaveJPG_RW(ToSurface(*this).get(), StreamInto(bytes), 1, quality);
    return bytes;
}

void Pixels::Save(const std::string& file) const
{
    const std::vector<uint8_t> bytes = file.ends_with(".jpg") || file.ends_with(".jpeg") ? ToJpeg() : ToPng();
    WriteFile(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

}
