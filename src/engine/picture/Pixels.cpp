#include "engine/picture/Pixels.h"
#include "engine/storage/Files.h"
#include <cstdio>
#include <fmt/format.h>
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

// Rows from the given one on, counted from the top, and of each as much as there is room for.
static void CopyRows(Surface surface, Pixels& into, int firstRow, int rows)
{
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) return;
    const int copied = std::min(into.m_width, surface->w);
    for (int y = 0; y < std::min(rows, surface->h); ++y) {
        const auto* row = static_cast<const uint8_t*>(surface->pixels) + ptrdiff_t(y) * surface->pitch;
        std::memcpy(&into.At(0, into.m_height - 1 - firstRow - y), row, size_t(copied) * sizeof(Color32));
    }
}

Pixels Pixels::Decode(std::span<const uint8_t> bytes)
{
    Surface surface(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
    if (!surface) return {};
    Pixels pixels(surface->w, surface->h);
    CopyRows(std::move(surface), pixels, 0, pixels.m_height);
    return pixels;
}

Pixels Pixels::DrawSvg(const std::string& text, int width, int height)
{
    if (text.empty()) return {};
    Pixels pixels(width, height);
    for (int part = 0; part < SvgParts(width, height); ++part) DrawSvgPart(text, part, pixels);
    return pixels;
}

int Pixels::SvgParts(int width, int height)
{
    constexpr int PIXELS = 80000, MOST = 16;
    return std::clamp(width * height / PIXELS, 1, std::min(MOST, height));
}

// A drawing that shows only a strip of itself: what its head says of height and view is replaced.
static std::string Strip(const std::string& text, float start, float height, float ownHeight)
{
    const size_t head = text.find("<svg");
    const auto value = [&](std::string_view name) { return text.find(name, head) + name.size(); };
    const size_t heightAt = value(" height=\""), viewAt = value(" viewBox=\"");
    float view[4] = {};
    std::sscanf(text.c_str() + viewAt, "%f%*[ ,]%f%*[ ,]%f%*[ ,]%f", &view[0], &view[1], &view[2], &view[3]);
    const float scale = view[3] / ownHeight;
    const std::string newHeight = fmt::format("{}", height),
                      newView = fmt::format("{} {} {} {}", view[0], view[1] + start * scale, view[2], height * scale);
    std::string strip = text;
    const auto put = [&](size_t at, const std::string& words) { strip.replace(at, strip.find('"', at) - at, words); };
    put(std::max(heightAt, viewAt), heightAt > viewAt ? newHeight : newView);
    put(std::min(heightAt, viewAt), heightAt > viewAt ? newView : newHeight);
    return strip;
}

static bool SaysHeightAndView(const std::string& text)
{
    const size_t start = std::min(text.find("<svg"), text.size());
    const std::string_view head = std::string_view(text).substr(start, text.find('>', start) - start);
    return head.find(" height=\"") != head.npos && head.find(" viewBox=\"") != head.npos;
}

void Pixels::DrawSvgPart(const std::string& text, int part, Pixels& into)
{
    // The renderer keeps the proportions and fits the drawing inside: ask for the size that covers the wanted one.
    const Vector2 own = SvgSize(text);
    const float scale = std::max(float(into.m_width) / own.x, float(into.m_height) / own.y);
    const int across = std::max(into.m_width, int(std::ceil(own.x * scale - 0.001f))),
              up = std::max(into.m_height, int(std::ceil(own.y * scale - 0.001f)));
    const auto draw = [&](const std::string& drawing, int first, int rows) {
        SDL_RWops* stream = SDL_RWFromConstMem(drawing.data(), int(drawing.size()));
        Surface surface(IMG_LoadSizedSVG_RW(stream, across, rows));
        SDL_RWclose(stream);
        CopyRows(std::move(surface), into, first, std::min(rows, into.m_height - first));
    };
    const int parts = SvgParts(into.m_width, into.m_height);
    if (parts == 1 || !SaysHeightAndView(text)) return part == 0 ? draw(text, 0, up) : void();
    const int first = into.m_height * part / parts, rows = into.m_height * (part + 1) / parts - first;
    const float drawnScale = std::min(float(across) / own.x, float(up) / own.y);
    draw(Strip(text, float(first) / drawnScale, float(rows) / drawnScale, own.y), first, rows);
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
