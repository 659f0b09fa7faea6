#include "engine/picture/Texture.h"
#include "engine/core/Element.h"
#include "engine/core/Utf8.h"
#include "engine/picture/gl/GpuTexture.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include <fmt/format.h>

namespace engine {

static constexpr float LARGEST_SIDE = 4096; // of a drawn vector picture: more than a screen can show
static constexpr size_t MOST_SIZES = 8;     // of a vector picture, kept although nobody shows them

std::shared_ptr<Texture> Texture::FromFile(const std::string& file)
{
    std::string bytes = ReadFile(file);
    if (!file.ends_with(".svg")) return Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    if (bytes.find("<svg") == bytes.npos || !Trimmed(bytes).ends_with('>') || bytes.rfind("</svg>") == bytes.npos)
        throw ContentError(fmt::format("{}:{}: the drawing has no end", file, 1 + std::ranges::count(bytes, '\n')));
    std::shared_ptr<Texture> texture(new Texture);
    texture->m_svg = std::make_shared<const std::string>(std::move(bytes));
    const Vector2 size = Pixels::SvgSize(*texture->m_svg);
    texture->m_width = int(std::ceil(size.x)), texture->m_height = int(std::ceil(size.y));
    const std::string_view text = *texture->m_svg;
    texture->m_isSoft = text.substr(0, text.find('>', text.find("<svg"))).find(" class=\"soft\"") != std::string_view::npos;
    if (texture->m_isSoft) Picture::Instance().Prepare(*texture);
    return texture;
}

std::shared_ptr<Texture> Texture::Create(int width, int height, Color32 color) { return Create(Pixels(width, height, color)); }

std::shared_ptr<Texture> Texture::Create(Pixels pixels)
{
    std::shared_ptr<Texture> texture(new Texture);
    texture->SetPixels(std::move(pixels));
    return texture;
}

std::shared_ptr<Texture> Texture::Decode(std::span<const uint8_t> bytes)
{
    Pixels pixels = Pixels::Decode(bytes);
    return pixels.IsEmpty() ? nullptr : Create(std::move(pixels));
}

std::shared_ptr<Texture> Texture::CreateTarget(int width, int height)
{
    std::shared_ptr<Texture> texture(new Texture);
    texture->m_width = std::max(width, 1), texture->m_height = std::max(height, 1);
    texture->m_isTarget = true;
    return texture;
}

Texture::~Texture() = default;

// Drivers make shaders of their own for powers of two: one pixel more spares them, and who waits for them.
static int DrawnSide(float length)
{
    const int side = std::max(int(std::lround(length)), 1);
    return side > Texture::LARGEST_SHARED && std::has_single_bit(unsigned(side)) ? side + 1 : side;
}

std::shared_ptr<Texture> Texture::ForSize(Vector2 pixels)
{
    if (!m_svg || m_isSoft) return shared_from_this();
    const float wanted = std::max(std::max(pixels.x / float(m_width), pixels.y / float(m_height)), 0.001f);
    const float scale = std::min(wanted, LARGEST_SIDE / float(std::max(m_width, m_height)));
    const std::pair size(DrawnSide(float(m_width) * scale), DrawnSide(float(m_height) * scale));
    if (size == std::pair(m_width, m_height)) return shared_from_this();
    if (const auto drawn = m_drawn.find(size); drawn != m_drawn.end()) return drawn->second;
    if (m_drawn.size() >= MOST_SIZES) std::erase_if(m_drawn, [](const auto& one) { return one.second.use_count() == 1; });
    std::shared_ptr<Texture> texture(new Texture);
    texture->m_svg = m_svg;
    texture->m_width = size.first, texture->m_height = size.second;
    texture->m_filter = m_filter, texture->m_wrap = m_wrap;
    return m_drawn[size] = texture;
}

const Pixels& Texture::GetPixels() const
{
    if (m_isTarget)
        m_pixels = GpuTexture::ReadBack(*this);
    else if (m_pixels.IsEmpty() && m_svg && !m_isReleased)
        m_pixels = Pixels::DrawSvg(*m_svg, m_width, m_height);
    if (m_pixels.IsEmpty()) m_pixels = Pixels(m_width, m_height);
    return m_pixels;
}

void Texture::SetPixels(Pixels pixels)
{
    m_width = pixels.m_width, m_height = pixels.m_height;
    m_pixels = std::move(pixels);
    m_svg.reset();
    m_drawn.clear();
    m_isReleased = false;
    m_gpu.reset();
}

void Texture::SetFilter(eFilter filter)
{
    if (std::exchange(m_filter, filter) != filter) m_gpu.reset();
}

void Texture::SetWrap(eWrap wrap)
{
    if (std::exchange(m_wrap, wrap) != wrap) m_gpu.reset();
}

size_t Texture::Bytes() const
{
    const size_t bytes = size_t(m_width) * size_t(m_height) * sizeof(Color32);
    return m_isReleased ? 0 : m_filter == eFilter::Trilinear ? bytes * 4 / 3 : bytes;
}

void Texture::Release()
{
    m_isReleased = true;
    m_pixels = {};
    m_drawn.clear();
    m_gpu.reset();
}

const bool Texture::g_kind = Assets::AddKind<Texture>(
    {{"Textures/", "pictures/", {".svg", ".png", ".jpg"}}, {"", "pictures/", {".svg", ".png", ".jpg"}}}, &Texture::FromFile);

}
